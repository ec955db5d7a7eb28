import type { BaziBasic, BaziDayunPeriod } from '@contracts/bazi/chart'
import type { LunduanInput } from '@contracts/bazi/lunduan'
import { genderBit, type Gender } from '@/utils/people/genders'

/** A chart as a page or a stored record holds it; any part may be missing. */
interface ChartParts {
  basic?: Partial<BaziBasic> | null
  birthYear?: number
  gender?: Gender
  /** "12:00", where the chart stands on an hour that nobody told: it says nothing of a life. */
  assumedTime?: string
  daYun?: BaziDayunPeriod[] | null
  /** The chart's `currentYear`. */
  nowYear?: number
}

/** What the judgement, its text export and its AI reading are made from. Null when the chart has no day pillar. */
export function buildLunduanInput({
  basic,
  birthYear,
  gender = 'male',
  assumedTime,
  daYun,
  nowYear = 0,
}: ChartParts = {}): LunduanInput | null {
  if (!basic?.dayGan || !basic.dayZhi) return null
  const { yearGan = '', yearZhi = '', monthGan = '', monthZhi = '', dayGan, dayZhi } = basic
  const unknownHour = Boolean(basic.unknownHour || assumedTime)
  return {
    basic: {
      birthYear: basic.birthYear ?? birthYear,
      lunarYear: basic.lunarYear,
      yearGan,
      yearZhi,
      monthGan,
      monthZhi,
      dayGan,
      dayZhi,
      timeGan: unknownHour ? '' : (basic.timeGan ?? ''),
      timeZhi: unknownHour ? '' : (basic.timeZhi ?? ''),
      unknownHour,
    },
    gender: genderBit(gender),
    daYun: (Array.isArray(daYun) ? daYun : []).map(
      ({ pillar, startYear, endYear, startAge, endAge, isTongxian, isCurrent }) => ({
        pillar,
        startYear,
        endYear,
        startAge,
        endAge,
        isTongxian,
        isCurrent,
      }),
    ),
    nowYear,
  }
}
