import type { JsonRecord } from '../../../contracts/read.ts'
import type { TiebanResult } from '../../../contracts/tieban.ts'
import { branches } from '../../calendar/ganzhi.ts'
import { lunarAge, lunarDateAt, lunarDateOf, lunarDateText } from '../../calendar/lunar-date.ts'
import { beijingNow, readDateText, solarText, twoDigits, type SolarDate } from '../../calendar/moment.ts'
import { hexagramOf, trigramOf } from '../../classics/zhouyi.ts'
import {
  birthHexagrams,
  heluoBirth,
  yuantangOf,
  type HeluoBirth,
  type PlacedHexagram,
} from '../heluo/birth-hexagrams.ts'
import { lifeLine } from '../heluo/life-line.ts'
import { heluoPeriods, type Period } from '../heluo/periods.ts'
import { readBirth } from './birth.ts'

/**
 * 铁板神数 as far as it can be computed: its first steps are those of 河洛理数. How their numbers lead to the 12,000
 * sayings, the sayings themselves, 六亲卦, 行运卦 and 考刻 stand in no readable book, so the chart has none of them.
 */

const disclaimer =
  '大运前六段走先天卦，后六段走后天卦（不配时辰）。本盘只列可以照古法核对的部分，一万二千条文与其数序、六亲卦、行运卦、考刻没有可靠的原书可据，因此不列。'

/** The day for which the age is told. */
function readingDate({ queryTime }: JsonRecord, today: unknown): SolarDate {
  const [date] = String(queryTime || today || '').split(' ')
  return date ? readDateText(date, '推算日期') : beijingNow()
}

function hexagramIn(placed: PlacedHexagram, half: '前半生' | '后半生') {
  const { lines, yuantang } = placed
  const { name, lineTexts } = hexagramOf(lines)
  const { quote, plain } = lifeLine(placed, half)
  return {
    name,
    lines: [...lines],
    inner: trigramOf(lines.slice(0, 3)).name,
    outer: trigramOf(lines.slice(3)).name,
    yuantang: { name: lineTexts[yuantang]!.name, position: yuantang, quote, plain },
  }
}

/** Our own choice: the hour that stands on a line of the natal hexagram, from the birth's half of the day if it can. */
function hourOn({ lines, position, isLater }: Period, natal: PlacedHexagram, birth: HeluoBirth): string {
  if (isLater) return ''
  const own = birth.pillars.hour[1]!
  if (position === natal.yuantang) return own
  const halves = [branches.slice(0, 6), branches.slice(6)]
  const hours = (halves[0]!.includes(own) ? halves : halves.toReversed()).flat()
  return hours.find((hour) => yuantangOf(lines, hour, birth) === position) ?? ''
}

/** `today` is the device's day, "2024-3-5". */
export function tiebanChart(params: JsonRecord, today: unknown): TiebanResult {
  const { moment, standard, sect, pillars } = readBirth(params.birthParts, params)
  const gender = params.gender === '女' ? '女' : '男'
  const birth = heluoBirth(standard, pillars, gender === '男')
  const hexagrams = birthHexagrams(birth)
  const { heaven, earth, natal, later } = hexagrams
  // The lunar day changes when the day pillar does.
  const lunar = sect === 1 ? lunarDateAt(moment) : lunarDateOf(moment)
  const age = lunarAge(lunar, lunarDateOf(readingDate(params, today)).year)
  const { year, month, day, hour } = pillars
  return {
    subject: String(params.subject ?? ''),
    gender,
    age: age > 0 ? age : null,
    birth: {
      solarText: `${solarText(moment)} ${twoDigits(moment.hour)}:${twoDigits(moment.minute)}`,
      lunarText: lunarDateText(lunar),
      bazi: { year, month, day, time: hour },
    },
    input: { yearGZ: year, monthGZ: month, dayGZ: day, hourGZ: hour },
    tianDiShu: {
      sky: String(heaven.sum),
      skyGua: heaven.trigram.name,
      earth: String(earth.sum),
      earthGua: earth.trigram.name,
    },
    xiantian: hexagramIn(natal, '前半生'),
    houtian: hexagramIn(later, '后半生'),
    dayun: heluoPeriods(hexagrams).map((period) => ({
      hourZhi: hourOn(period, natal, birth),
      yinyang: period.lines[period.position] ? '阳' : '阴',
      years: period.endAge - period.startAge + 1,
      ageStart: period.startAge,
      ageEnd: period.endAge,
    })),
    liuqinGua: null,
    xingyunGua: null,
    kefen: null,
    disclaimer,
    summary: { methodName: '先后天卦', primaryHexName: hexagramOf(natal.lines).name, primaryMainNum: '' },
  }
}
