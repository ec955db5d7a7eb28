import type { CastTime, MinuteDate } from '@contracts/calendar'
import {
  readLiuyaoChart,
  type LiuyaoCastContext,
  type LiuyaoCastRequest,
  type LiuyaoChart,
  type LiuyaoDateInfo,
  type LiuyaoLines,
} from '@contracts/liuyao'
import { computeChart, type ChartOptions } from '@/services/charts/chart-compute'
import { standardTimeOf } from '@/utils/dates/cast-time'
import { dateText, momentText } from '@/utils/dates/dates'
import { cnlunarSource } from '@/services/dates/calendar'
import { twoDigits } from '@/utils/util'

/** What the calendar says of the moment of a cast, as payloads and records keep it. */
export interface LiuyaoMoment extends Omit<LiuyaoCastContext, 'occupy' | 'gender'> {
  dateInfo: LiuyaoDateInfo
}

const weekdayOf = ({ year, month, day }: MinuteDate) =>
  `周${'日一二三四五六'[new Date(Date.UTC(year, month - 1, day)).getUTCDay()]}`

/** The form asks for it while it is filled in, and the cast for the same one. */
let newest: { key: string; moment: Promise<LiuyaoMoment> } | undefined

export function fetchLiuyaoMoment(at: CastTime): Promise<LiuyaoMoment> {
  const key = momentText(at) + at.sunAhead
  if (newest?.key !== key) {
    const asked = { key, moment: askCalendar(at) }
    newest = asked
    asked.moment.catch(() => {
      if (newest === asked) newest = undefined
    })
  }
  return newest.moment
}

async function askCalendar(at: CastTime): Promise<LiuyaoMoment> {
  const { year, month, day, hour, minute, sunAhead } = at
  const askAbout = (time: MinuteDate) =>
    cnlunarSource.getCalendarInfo(time.year, time.month, time.day, time.hour, time.minute)
  const [{ ganZhi, lunar }, standard] = await Promise.all([
    askAbout(at),
    sunAhead ? askAbout(standardTimeOf(at)) : null,
  ])
  // Solar terms begin everywhere at once.
  const ofTerms = standard?.ganZhi ?? ganZhi
  return {
    solarDate: dateText(at),
    lunarDate: lunar.monthCn + lunar.dayCn,
    weekDay: weekdayOf(at),
    yearGanZhi: ofTerms.year,
    monthGanZhi: ofTerms.month,
    dayGanZhi: ganZhi.day,
    hourGanZhi: ganZhi.hour,
    currentHour: twoDigits(hour),
    currentMinute: twoDigits(minute),
    dateInfo: {
      year,
      month,
      day,
      hour,
      minute,
      ...(sunAhead && { sunAhead }),
      lunarMonth: lunar.month,
      lunarDay: lunar.day,
      yearZhi: ofTerms.year[1]!,
      hourZhi: ganZhi.hour[1]!,
      dayGan: ganZhi.day[0]!,
    },
  }
}

/** By the moment itself, by numbers, or with lines that are known. */
export type LiuyaoWay =
  | { method: 'time'; nums: null }
  | { method: 'manual'; nums: number[] }
  | { yaoData: LiuyaoLines }

export function castLiuyao(
  { dateInfo, dayGanZhi }: LiuyaoMoment,
  way: LiuyaoWay,
  options?: ChartOptions,
  shown?: object,
): Promise<LiuyaoChart & { board?: unknown }> {
  const request: LiuyaoCastRequest = {
    mode: 'paipan',
    ...way,
    dateInfo,
    dayGan: dateInfo.dayGan,
    dayGanZhi,
    ...(shown && { shown }),
  }
  return computeChart('liuyao', request, { ...options, read: readLiuyaoChart })
}
