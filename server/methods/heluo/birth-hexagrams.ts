import { branches, branchElement, stems } from '../../calendar/ganzhi.ts'
import type { Moment } from '../../calendar/moment.ts'
import { pillarYear, type FourPillars } from '../../calendar/pillars.ts'
import { termAt } from '../../calendar/solar-terms.ts'
import { moveLine, trigramNamed, type Lines, type Trigram } from '../../classics/zhouyi.ts'

/** 河洛理数: the numbers of the four pillars make the hexagram of a birth, and its 元堂 line makes the later one. */

/** 天干取数, the trigrams of the stems in the numbers of the 洛书. */
const stemNumbers: Record<string, number> = {
  戊: 1,
  乙: 2,
  癸: 2,
  庚: 3,
  辛: 4,
  甲: 6,
  壬: 6,
  丁: 7,
  丙: 8,
  己: 9,
}

/** 地支取数, the two numbers of each element in the 河图. */
const elementNumbers: Record<string, [number, number]> = {
  水: [1, 6],
  火: [2, 7],
  木: [3, 8],
  金: [4, 9],
  土: [5, 10],
}

export const pillarNumbers = ([stem, branch]: string): number[] => [
  stemNumbers[stem!]!,
  ...elementNumbers[branchElement(branch!)]!,
]

/** By number; the fifth is the middle, which has none. */
const trigramNumbers = [...'　坎坤震巽中乾兑艮离']

/** Heaven and earth own 25 and 30. What is left counts without its tens, or by them when there is nothing else. */
function restOf(sum: number, own: number): number {
  const rest = sum > own ? sum - own : sum
  return rest % 10 || rest / 10
}

export const eras = ['上元', '中元', '下元']

/** 1864 began an 上元. Years before it give a negative remainder, which three cycles bring back. */
export const eraOf = (year: number): number => (Math.floor((year - 1864) / 60) + 3) % 3

export interface HeluoBirth {
  pillars: FourPillars
  isMale: boolean
  /** The year of the year pillar: before 立春 it is the one before. */
  year: number
  /** Position in `eras`. */
  era: number
  /** From 冬至 to 夏至. */
  isWaxing: boolean
}

export function heluoBirth(birth: Moment, pillars: FourPillars, isMale: boolean): HeluoBirth {
  const year = pillarYear(birth)
  const term = termAt(birth).position
  return {
    pillars,
    isMale,
    year,
    era: eraOf(year),
    isWaxing: term < 11 || term === 23,
  }
}

/** 阳男阴女 */
const isInStep = ({ pillars, isMale }: HeluoBirth) => (stems.indexOf(pillars.year[0]!) % 2 === 0) === isMale

/** 五数寄宫: where a five is lodged, since the middle has no trigram. */
function lodging(birth: HeluoBirth): string {
  if (birth.era === 0) return birth.isMale ? '艮' : '坤'
  if (birth.era === 2) return birth.isMale ? '离' : '兑'
  return isInStep(birth) ? '艮' : '坤'
}

export interface HeluoNumber {
  /** 天数 or 地数 */
  sum: number
  /** What is left of it, 1 to 9. */
  rest: number
  trigram: Trigram
  /** The trigram's own number. It differs from `rest` when that is five. */
  number: number
}

function numberOf(sum: number, own: number, birth: HeluoBirth): HeluoNumber {
  const rest = restOf(sum, own)
  const name = rest === 5 ? lodging(birth) : trigramNumbers[rest]!
  return {
    sum,
    rest,
    trigram: trigramNamed(name),
    number: trigramNumbers.indexOf(name),
  }
}

/**
 * 元堂, the line that the hour falls on. The hours from 子 on take the yang lines, those from 午 on the yin lines, from
 * the bottom up: one or two lines are gone through twice, three fill the six hours, and whatever hours are left over
 * go to the lines of the other kind.
 */
export function yuantangOf(
  lines: Lines,
  hourBranch: string,
  { isMale, isWaxing }: Pick<HeluoBirth, 'isMale' | 'isWaxing'>,
): number {
  const hour = branches.indexOf(hourBranch)
  const kind = hour < 6 ? 1 : 0
  const positions = [0, 1, 2, 3, 4, 5]
  if (new Set(lines).size === 1) {
    // 纯爻男女不相同. A woman's 乾 in the waxing half of the year and a man's 坤 in the waning one run from the top.
    const isReversed = lines[0] ? !isMale && isWaxing : isMale && !isWaxing
    const place = (kind ? 0 : 3) + (hour % 3)
    return isReversed ? 5 - place : place
  }
  const own = positions.filter((at) => lines[at] === kind)
  const other = positions.filter((at) => lines[at] !== kind)
  return [...own, ...(own.length <= 3 ? own : []), ...other][hour % 6]!
}

export interface PlacedHexagram {
  lines: Lines
  yuantang: number
}

/** 三至尊卦: 坎, 屯 and 蹇 when the 元堂 stands on the throne or above it. */
export const isSovereign = ({ lines, yuantang }: PlacedHexagram): boolean =>
  yuantang >= 4 && ['010010', '100010', '001010'].includes(lines.join(''))

/** 后天卦: the 元堂 line moves, and the trigrams change places with it. */
export function laterHexagram(natal: PlacedHexagram, isWaxing: boolean): PlacedHexagram {
  const lines = moveLine(natal.lines, natal.yuantang)
  // A sovereign doesn't leave the throne in the waning half of the year, nor the place above it in the waxing one.
  if (isSovereign(natal) && (natal.yuantang === 4) !== isWaxing) return { lines, yuantang: natal.yuantang }
  return { lines: [...lines.slice(3), ...lines.slice(0, 3)], yuantang: (natal.yuantang + 3) % 6 }
}

export interface BirthHexagrams {
  heaven: HeluoNumber
  earth: HeluoNumber
  isHeavenAbove: boolean
  natal: PlacedHexagram
  later: PlacedHexagram
}

/** The hour must be known. */
export function birthHexagrams(birth: HeluoBirth): BirthHexagrams {
  const { year, month, day, hour } = birth.pillars
  const numbers = [year, month, day, hour].flatMap(pillarNumbers)
  const sumOf = (remainder: number) =>
    numbers.filter((number) => number % 2 === remainder).reduce((sum, number) => sum + number, 0)
  const heaven = numberOf(sumOf(1), 25, birth)
  const earth = numberOf(sumOf(0), 30, birth)
  const isHeavenAbove = isInStep(birth)
  const [upper, lower] = isHeavenAbove ? [heaven, earth] : [earth, heaven]
  const lines = [...lower.trigram.lines, ...upper.trigram.lines]
  const natal = { lines, yuantang: yuantangOf(lines, hour[1]!, birth) }
  return { heaven, earth, isHeavenAbove, natal, later: laterHexagram(natal, birth.isWaxing) }
}
