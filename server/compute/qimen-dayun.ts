import type { QimenDayunResult, QimenLuckYear } from '../../contracts/qimen/luck-cycles.ts'
import { list } from '../../contracts/read.ts'
import { addMinutes, beijingNow, readMoment, readSunAhead } from '../calendar/moment.ts'
import type { Compute } from '../frame/call.ts'
import { castBazi } from '../methods/bazi/cast.ts'
import { yearsOf } from '../methods/bazi/luck.ts'

/** The luck cycles of a birth with all their years: those of the BaZi page. */
export const compute: Compute = (input): QimenDayunResult & { action: 'chart' } => {
  const [year, month, day, hour, minute] = list(input, 'date', [])
  const sunAhead = readSunAhead(input.sunAhead)
  const birth = addMinutes(readMoment({ year, month, day, hour, minute }, '出生时间'), -sunAhead)
  const gender = input.gender === 0 ? 2 : 1
  const cast = castBazi(birth, gender, 1, false, beijingNow(), {}, sunAhead)
  const { daYun, selected } = cast.luck!
  const liunianByDayun = daYun.map((cycle): QimenLuckYear[] =>
    yearsOf(cycle, cast, cast.thisYear).map((each) => ({
      ...each,
      pillar: each.gan + each.zhi,
    })),
  )
  const currentLnByDayun = liunianByDayun.map((years) =>
    Math.max(
      0,
      years.findIndex(({ isCurrentYear }) => isCurrentYear),
    ),
  )
  return {
    action: 'chart',
    dayunList: daYun,
    liunianList: liunianByDayun[selected.dayun]!,
    liunianByDayun,
    currentLnByDayun,
    currentDayunIdx: selected.dayun,
    currentLnIdx: currentLnByDayun[selected.dayun]!,
  }
}
