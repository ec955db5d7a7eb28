import type { BaziAssistReadings } from '../../../../contracts/bazi/assist.ts'
import type { CompareMethod, MatchCompareItem } from '../../../../contracts/bazi/match.ts'
import { branchRelation } from '../../../calendar/branch-relations.ts'
import { nayin } from '../../../calendar/ganzhi.ts'
import { assistMethod, assistReadings } from '../assist.ts'
import { elementRelation } from '../../../calendar/element-relation.ts'
import { pairWord } from '../pair-words.ts'
import type { MatchParty } from './person.ts'

/** Sets what the auxiliary methods say of two people side by side. A method without a reading of both is left out. */

interface Side extends MatchParty {
  readings: Partial<BaziAssistReadings>
}

type Comparison = Omit<MatchCompareItem, 'name' | 'icon'>
type Compare = (one: Side, other: Side) => Comparison | null

/** The nearer two figures are, the easier it is to keep step. */
const closeness = (distance: number, widest: number) => Math.round(95 - 55 * Math.min(1, distance / widest))

const branchSenses = {
  六合: '两人投缘',
  三合: '力气使得到一处',
  同支: '脾气相近',
  '': '各有各的步子，互不妨碍',
  相害: '容易有小误会',
  相刑: '容易互相挑剔',
  六冲: '想法常常相反',
}

const elementScores = { same: 80, bears: 90, isBornBy: 90, rules: 50, isRuledBy: 50 }

const chenggu: Compare = (one, other) => {
  const [first, second] = [one.readings.chengguResult, other.readings.chengguResult]
  if (!first || !second) return null
  const score = closeness(Math.abs(first.weight - second.weight), 4)
  return {
    score,
    label: pairWord(score),
    details: `骨重${first.totalDisplay}与${second.totalDisplay}，${
      score >= 80 ? '轻重相近，起落的步子接近' : score >= 60 ? '有些差别' : '差得多，高低起落难在同一年'
    }。`,
    dataA: { weight: first.weight },
    dataB: { weight: second.weight },
  }
}

const zhangpanjue: Compare = (one, other) => {
  const [first, second] = [one.readings.zhangpanjueResult, other.readings.zhangpanjueResult]
  if (!first || !second) return null
  const [own, others] = [first, second].map(({ yearStar, monthStar, dayStar, hourStar }) => [
    yearStar,
    monthStar,
    dayStar,
    hourStar,
  ]) as [string[], string[]]
  const shared = [...new Set(own)].filter((star) => others.includes(star))
  const score = 58 + 12 * Math.min(3, shared.length)
  // 天奸 and 天厄 sound worse than they are.
  const senses = shared.map((star) => `${star}（${one.readings.zpjStarBasic![star]!.slice(star.length)}）`)
  return {
    score,
    label: pairWord(score),
    details: shared.length ? `四宫同见${senses.join('、')}，看重的事相近。` : '四宫所落之星不同，各有所长。',
    dataA: own.join('·'),
    dataB: others.join('·'),
  }
}

const yizhangjing: Compare = (one, other) => {
  const [first, second] = [one.readings.yizhangjingResult, other.readings.yizhangjingResult]
  if (!first?.mingGong || !second?.mingGong) return null
  const [own, others] = [first.mingGong, second.mingGong]
  const relation = branchRelation(own.gongZhi, others.gongZhi)
  const score = { 六合: 95, 三合: 90, 同支: 82, '': 72, 相害: 52, 相刑: 50, 六冲: 42 }[relation]
  return {
    score,
    label: pairWord(score),
    details: `命宫${own.gongZhi}、${others.gongZhi}${relation || '不冲不合'}，${branchSenses[relation]}。`,
    dataA: { mingGong: { star: own.star } },
    dataB: { mingGong: { star: others.star } },
  }
}

/** The two methods that compare people themselves. */
const pairScore = (name: 'lingshu' | 'xingzuo', one: Side, other: Side) => {
  const readings = assistMethod(name)?.pair?.(one.cast, other.cast)
  const found = name === 'lingshu' ? readings?.vsLingshuCompat : readings?.vsXingzuoCompat
  if (!found) return found
  const { score, label, sections } = found
  // What speaks for the label: any other point may say the opposite.
  const sign = label === pairWord(0) ? 1 : -1
  const [told] = sections.toSorted((first, second) => sign * ((first.score ?? 0) - (second.score ?? 0)))
  // They speak to the owner of one chart; here two people are named.
  const text = told!.text.replace(/你|对方/g, (word) => (word === '你' ? one : other).name)
  return { score, label, details: `${told!.title}，${text}` }
}

const lingshu: Compare = (one, other) => {
  const found = pairScore('lingshu', one, other)
  const dataOf = ({ readings: { lingshuResult } }: Side) =>
    lingshuResult && {
      lifePathNumber: lingshuResult.lifePathNumber,
      missingNumbers: lingshuResult.missingNumbers,
    }
  return found ? { ...found, dataA: dataOf(one) ?? null, dataB: dataOf(other) ?? null } : null
}

const xingzuo: Compare = (one, other) => {
  const found = pairScore('xingzuo', one, other)
  const dataOf = ({ readings: { xingzuoJiedu } }: Side) =>
    xingzuoJiedu && { name: xingzuoJiedu.name, element: `${xingzuoJiedu.element}象` }
  return found ? { ...found, dataA: dataOf(one) ?? null, dataB: dataOf(other) ?? null } : null
}

const jiuxing: Compare = (one, other) => {
  const [first, second] = [one.readings.jiuxingResult?.star, other.readings.jiuxingResult?.star]
  if (!first || !second) return null
  const score = elementScores[elementRelation(first.wuxing, second.wuxing)]
  const sense = score === 80 ? '步子一致' : score > 80 ? '一方帮得上另一方' : '快慢不一，互相等一等'
  const dataOf = (star: typeof first, { cast }: Side) => ({
    star: star.name,
    nayin: nayin(cast.pillars.year),
  })
  return {
    score,
    label: pairWord(score),
    details: `今年照命星${first.wuxing === second.wuxing ? `同属${first.wuxing}` : `一属${first.wuxing}，一属${second.wuxing}`}，${sense}。`,
    dataA: dataOf(first, one),
    dataB: dataOf(second, other),
  }
}

/** The spirits of one year, by the year branch of each. */
const tuiyun: Compare = (one, other) => {
  const [first, second] = [one.readings.tuiyunData?.liunianName, other.readings.tuiyunData?.liunianName]
  if (!first || !second) return null
  const score = first === second ? 85 : 70
  return {
    score,
    label: pairWord(score),
    details:
      first === second
        ? '今年逢同一神煞，容易同进同退。'
        : '今年所逢神煞不同，一方劲头低时，另一方正好带一带。',
    dataA: { name: first },
    dataB: { name: second },
  }
}

const heluo: Compare = (one, other) => {
  const [first, second] = [one.readings.heluoResult?.xiantian, other.readings.heluoResult?.xiantian]
  if (!first || !second) return null
  const same = first.lines.filter((line, at) => line === second.lines[at]).length
  const score = 55 + 6 * same
  return {
    score,
    label: pairWord(score),
    details: `先天卦六爻里${same ? `有${same}爻相同` : '没有一爻相同'}，${same > 3 ? '看事情的角度相近' : '看事情的角度不同，正好互相提醒'}。`,
    dataA: { name: first.name },
    dataB: { name: second.name },
  }
}

const fendinging: Compare = (one, other) => {
  const [first, second] = [one.readings.fendinging, other.readings.fendinging]
  if (!first || !second) return null
  const score = first.gua === second.gua ? 85 : 70
  return {
    score,
    label: pairWord(score),
    details: `两人的格局为${first.geju}与${second.geju}，${first.geju === second.geju ? '路子相同' : '路子不同，可以分工'}。`,
    dataA: { geju: first.geju },
    dataB: { geju: second.geju },
  }
}

const gongdu: Compare = (one, other) => {
  const [first, second] = [one.readings.gongduResult, other.readings.gongduResult]
  if (!first || !second) return null
  const relation = branchRelation(first.gong, second.gong)
  const score = { 六合: 92, 三合: 90, 同支: 80, '': 70, 相害: 52, 相刑: 50, 六冲: 45 }[relation]
  return {
    score,
    label: pairWord(score),
    details: `命度${first.gong === second.gong ? `同在${first.gong}宫` : `落${first.gong}宫与${second.gong}宫${relation && `，${relation}`}`}，${branchSenses[relation]}。`,
    dataA: { gong: first.gong, du: first.du },
    dataB: { gong: second.gong, du: second.du },
  }
}

const methods: Record<CompareMethod, [name: string, icon: string, compare: Compare]> = {
  chenggu: ['称骨', '⚖️', chenggu],
  zhangpanjue: ['掌判诀', '✋', zhangpanjue],
  yizhangjing: ['一掌经', '🖐', yizhangjing],
  lingshu: ['生命灵数', '🔢', lingshu],
  xingzuo: ['星座', '✨', xingzuo],
  jiuxing: ['九星', '🌟', jiuxing],
  tuiyun: ['推运', '📈', tuiyun],
  heluo: ['河洛理数', '☯️', heluo],
  fendinging: ['分定经', '📜', fendinging],
  gongdu: ['宫度', '🧭', gongdu],
}

export function compareByMethods(
  one: MatchParty,
  other: MatchParty,
): Partial<Record<CompareMethod, MatchCompareItem>> {
  const [first, second] = [one, other].map((party) => ({
    ...party,
    readings: assistReadings(party.cast),
  })) as [Side, Side]
  const compared = Object.entries(methods).map(([key, [name, icon, compare]]) => {
    const found = compare(first, second)
    return [key, found && { name, icon, ...found }] as const
  })
  return Object.fromEntries(compared.filter(([, item]) => item))
}
