import type { ZeriLuckyMonths } from '../../../contracts/zeri.ts'
import { branches, mod } from '../../calendar/ganzhi.ts'
import type { Party } from './matching.ts'

/**
 * 行嫁月: which lunar months suit a bride, by the branch of her birth year. Six kinds of months follow each other,
 * twice a year. A yang branch counts them forward from the month after its own, a yin branch back from the one before.
 */
const kinds = ['大利', '小利', '妨翁姑', '妨父母', '妨夫', '妨妇'] as const

export type MarriageMonth = (typeof kinds)[number]

export function marriageMonth(yearBranch: string, lunarMonth: number): MarriageMonth {
  const place = branches.indexOf(yearBranch)
  // 寅 is the first month, so 子 is the eleventh.
  const steps = lunarMonth - (place + 11)
  return kinds[mod(place % 2 ? -steps - 1 : steps - 1, 6)]!
}

const animals = [...'鼠牛虎兔龙蛇马羊猴鸡狗猪']

export const animalOf = (branch: string): string => animals[branches.indexOf(branch)]!

/** Like the year pillar, the animal changes with 立春. */
export function luckyMonths({ yearBranch: branch }: Party): ZeriLuckyMonths {
  const months = Array.from({ length: 12 }, (_, at) => at + 1)
  const ofKind = (kind: MarriageMonth) => months.filter((month) => marriageMonth(branch, month) === kind)
  return { zodiac: animalOf(branch), big: ofKind('大利'), small: ofKind('小利') }
}
