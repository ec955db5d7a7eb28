import type { QimenChartAnswer, QimenSurroundings } from '../../../contracts/qimen/chart.ts'
import type {
  QimenDateHeader,
  QimenPalaceSurface,
  QimenYuejiangDisplay,
} from '../../../contracts/qimen/layers.ts'
import { asRecord, isRecord, listOf, text, type JsonRecord } from '../../../contracts/read.ts'
import { branches, pillars60, voidBranches } from '../../calendar/ganzhi.ts'
import { lunarDateAt, lunarDayText } from '../../calendar/lunar-date.ts'
import { readMoment, readStandardTime, readWhole, twoDigits } from '../../calendar/moment.ts'
import { termRange } from '../../calendar/solar-terms.ts'
import { badField } from '../../frame/call.ts'
import { markPalace } from './palace-marks.ts'
import { generalOf, generalRing } from './rings.ts'

/** What every page of a Qimen chart shows around its board. Each can be asked for by itself, as older apps do. */

export function dateHeader({ date, sunAhead }: JsonRecord): QimenDateHeader {
  const moment = readMoment(date)
  const { year, month, day, hour, minute } = moment
  const lunarDate = lunarDayText(lunarDateAt(moment))
  return {
    action: 'header',
    dateStr: `${year}年${month}月${twoDigits(day)}日 ${hour}时${twoDigits(minute)}分 (${lunarDate})`,
    lunarDate,
    jieqiRangeDisplay: termRange(readStandardTime(date, sunAhead)),
  }
}

/** 月将 and 建除 of a moment, of which older apps send the branches of month and hour alone. */
export function generalsAround(input: JsonRecord): QimenYuejiangDisplay & { action: 'display' } {
  const [month, hour] = [text(input, 'monthZhi', ''), text(input, 'hourZhi', '')]
  if (!branches.includes(month)) throw badField('月支')
  if (!branches.includes(hour)) throw badField('时支')
  const { date, sunAhead } = input
  const general = generalOf(month, date === undefined ? undefined : readStandardTime(date, sunAhead))
  return { action: 'display', ...generalRing(general, hour) }
}

/** The traditional pages may send the void branches themselves: "戌亥空亡". */
const voidsOf = (decade: string) =>
  pillars60.includes(decade)
    ? voidBranches(decade)
    : /^[子丑寅卯辰巳午未申酉戌亥]{2}$/.test(decade)
      ? decade
      : ''

/** What ails each palace that is sent, and which ones are void in the decade of `info.xun`. */
export function palaceSurface(input: JsonRecord): { action: 'display'; rows: QimenPalaceSurface[] } {
  const decade = text(isRecord(input.info) ? input.info : {}, 'xun', '').slice(0, 2)
  const voids = voidsOf(decade)
  const school = input.variant === 'qimen-chuantong-result' ? 'traditional' : 'yin'
  return {
    action: 'display',
    rows: listOf(input, 'palaces', (value) => {
      const palace = asRecord(value)
      const id = readWhole(palace.id, '宫位', 1, 9)
      const stems = text(palace, 'stemSky', '') + text(palace, 'stemEarth', '')
      return markPalace({ id, stems, door: text(palace, 'door', '') }, voids, school)
    }),
  }
}

/** The chart, and with it what its page would ask next: each question costs a phone a way there and back. */
export function withSurroundings(
  input: JsonRecord,
  answer: QimenChartAnswer,
): QimenChartAnswer & { around?: QimenSurroundings } {
  if (!input.aroundFor) return answer
  const { year, month, day, hour, minute, sunAhead, aroundFor: variant } = input
  const moment = { date: { year, month, day, hour, minute }, sunAhead }
  const [, monthPillar, , hourPillar] = answer.info.ganzhi.split(' ')
  return {
    ...answer,
    around: {
      surface: palaceSurface({ variant, info: answer.info, palaces: answer.palaces }),
      header: dateHeader(moment),
      generals: generalsAround({ ...moment, monthZhi: monthPillar?.[1], hourZhi: hourPillar?.[1] }),
    },
  }
}
