import type { TutingReading } from '../../../contracts/tuting.ts'
import { elementRelation, type ElementRelation } from '../../calendar/element-relation.ts'
import { pillarAt } from '../../calendar/ganzhi.ts'
import {
  lunarAge,
  lunarDateAt,
  lunarDateOf,
  lunarDateText,
  monthsOfLunarYear,
} from '../../calendar/lunar-date.ts'
import { dateOfDayNumber, solarText, twoDigits, type Moment, type SolarDate } from '../../calendar/moment.ts'
import { dayPosition, fourPillars, monthPillar, yearPillar } from '../../calendar/pillars.ts'
import { trigramElement } from '../../classics/hexagram-layout.ts'
import { hexagramSense } from '../../classics/hexagram-senses.ts'
import { readLine } from '../../classics/zhouyi-lines.ts'
import { hexagramOf, moveLine, trigrams, type Hexagram } from '../../classics/zhouyi.ts'
import { Refusal } from '../../frame/call.ts'
import { codeOf } from './codes.ts'
import { branchOfMonth, readMonths } from './months.ts'

/** What is left over after division; nothing left counts as all. */
const among = (count: number, all: number) => ((count - 1) % all) + 1

/** How the year goes, by what the upper trigram at rest gets from the lower one. */
const outlooks: Record<ElementRelation, string> = {
  isBornBy: '下卦生上卦，这一年有人从旁相助',
  same: '上下两卦比和，这一年身边的人合得来',
  rules: '上卦克下卦，这一年出力就有收获',
  bears: '上卦生下卦，这一年要多出力、多花费，宜节用',
  isRuledBy: '下卦克上卦，这一年阻力不小，宜稳不宜急',
}

const sourceNote = '（断辞取自《周易》，各月按体用推断。）'

const judgementOf = ({ short, judgement }: Hexagram) => `《周易》${short}卦：${judgement}`

/**
 * The birthday as it falls in a lunar year. A leap month counts as its twin, and a 30th that the month lacks has the
 * pillar of its 29th.
 */
function birthdayIn(year: number, birth: { month: number; day: number }) {
  const month = monthsOfLunarYear(year).find((each) => each.month === birth.month && !each.isLeap)!
  const day = dateOfDayNumber(month.first + Math.min(birth.day, month.days) - 1)
  const yearGanzhi = yearPillar(year)
  return {
    yearGanzhi,
    lunarMonthSize: month.days,
    monthGanzhi: monthPillar(yearGanzhi[0]!, branchOfMonth(birth.month)),
    dayGanzhi: pillarAt(dayPosition(day)),
  }
}

/**
 * The book has verses of its own for its 144 entries, which aren't to be had. In their place stand the words of the
 * 周易 for the same hexagram and line, which say so themselves.
 */
export function readYear(birth: Moment, asked: SolarDate, surname: string): TutingReading {
  const born = lunarDateAt(birth)
  const today = lunarDateOf(asked)
  const nominalAge = lunarAge(born, today.year)
  if (nominalAge < 1) throw new Refusal('流年日期早于出生之年，请重新选择')

  const { yearGanzhi, ...calcBasis } = birthdayIn(today.year, born)
  const yearCode = codeOf('year', yearGanzhi)
  const monthCode = codeOf('month', calcBasis.monthGanzhi)
  const dayCode = codeOf('day', calcBasis.dayGanzhi)
  const upperRaw = nominalAge + yearCode
  const middleRaw = calcBasis.lunarMonthSize + monthCode
  const lowerRaw = born.day + dayCode
  const [upperIndex, middleIndex, lowerIndex] = [among(upperRaw, 8), among(middleRaw, 6), among(lowerRaw, 3)]

  const [upper, lower] = [trigrams[upperIndex - 1]!, trigrams[middleIndex - 1]!]
  const lines = [...lower.lines, ...upper.lines]
  const source = hexagramOf(lines)
  const target = hexagramOf(moveLine(lines, lowerIndex - 1))
  const line = readLine(lines, lowerIndex - 1)
  const outlook = outlooks[elementRelation(trigramElement(upper.name), trigramElement(lower.name))]
  const monthReadings = readMonths(upper.name, yearGanzhi[0]!, { ages: [nominalAge] })
  const pillars = fourPillars(birth)
  return {
    entry: {
      title: `${source.short}之${target.short}`,
      heading: `${upperIndex}${middleIndex}${lowerIndex}`,
      note: `${outlook}。`,
      imagery: `《周易》${source.short}卦大象：${source.image}\n${sourceNote}`,
      sourceHex: source.short,
      targetHex: target.short,
      targetHexNumber: target.number,
      judgments: [
        [judgementOf(source), `本卦看年初的处境：${hexagramSense(source.number)}。`],
        [line.quote, `小象：${line.image}`, `动爻看这一年的关键：${line.plain}`],
        [judgementOf(target), `之卦看年末的去向：${hexagramSense(target.number)}。`],
      ].map((texts, at) => ({ rowIndex: at + 1, texts })),
      monthReadings,
    },
    meta: { surname },
    birth: {
      solar: `${solarText(birth)} ${twoDigits(birth.hour)}:${twoDigits(birth.minute)}`,
      lunarText: lunarDateText(born),
      lunarMonthSize: monthsOfLunarYear(born.year).find(
        ({ month, isLeap }) => month === born.month && isLeap === born.isLeap,
      )!.days,
      lunarDay: born.day,
      yearGanzhi: pillars.year,
      monthGanzhi: pillars.month,
      dayGanzhi: pillars.day,
      hourGanzhi: pillars.hour,
    },
    query: { solar: solarText(asked), lunarText: lunarDateText(today), yearGanzhi },
    calcBasis,
    calculation: {
      nominalAge,
      yearCode,
      monthCode,
      dayCode,
      upperRaw,
      upperIndex,
      middleRaw,
      middleIndex,
      lowerRaw,
      lowerIndex,
    },
    currentMonthReading: monthReadings[today.month - 1]!,
    // Nobody has the whole table of surnames by the five tones.
    surnameProfile: [],
  }
}
