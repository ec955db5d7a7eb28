import { elementBearing, elementBornBy, elementRuling } from '../../calendar/element-relation.ts'
import { branches, mod, stemElement, stems } from '../../calendar/ganzhi.ts'
import type { FourPillars } from '../../calendar/pillars.ts'
import type { ElementTag, Family, Judged, UsefulElements } from './judged.ts'
import { elementOfFamily, kindOf } from './signs.ts'

/** 用神: the element that the chart needs most, and what follows for the other four. */

/** Which stems a day's stem wants in each month from 寅 to 丑, the most wanted first (穷通宝鉴). */
const climateStems =
  `甲 丙癸 庚丙丁戊己 庚丁壬 癸丁庚 癸丁庚 丁庚癸 丁庚壬 丁丙庚 庚甲丁壬癸 庚丁丙戊 丁庚丙 丁庚丙
乙 丙癸 丙癸 癸丙戊 癸 癸丙 癸丙 丙癸己 癸丙丁 癸辛 丙戊 丙 丙
丙 壬庚 壬己 壬甲 壬庚癸 壬庚 壬庚 壬戊 壬癸 甲壬 甲戊庚壬 壬戊己 壬甲
丁 甲庚 庚甲 甲庚 甲庚 壬庚癸 甲壬庚 甲庚丙戊 甲庚丙戊 甲庚戊 甲庚 甲庚 甲庚
戊 丙甲癸 丙甲癸 甲丙癸 甲丙癸 壬甲丙 癸丙甲 丙癸甲 丙癸 甲癸丙 甲丙 丙甲 丙甲
己 丙庚甲 甲癸丙 丙癸甲 癸丙 癸丙 癸丙 癸丙 癸丙 甲丙癸 丙甲戊 丙甲戊 丙甲戊
庚 丙甲丁 丁甲庚丙 甲丁壬癸 壬戊丙丁 壬癸 丁甲 丁甲 丁甲丙 甲壬 丁甲丙 丁甲丙 丙丁甲
辛 己壬庚 壬甲 壬甲 壬甲癸 壬己癸 壬庚甲 壬甲戊 壬甲 壬甲 壬丙 丙壬戊 丙壬戊己
壬 庚丙戊 戊辛庚 甲庚 壬辛庚癸 癸庚辛 辛甲癸 戊丁 甲庚 甲丙 戊丙庚 戊丙 丙丁甲
癸 辛丙 庚辛 丙辛甲 辛庚 庚辛壬癸 庚辛壬癸 丁甲 辛丙 辛甲壬癸 庚辛戊丁 丙辛 丙丁壬`
    .split('\n')
    .map((line) => line.split(' ').slice(1))

export const climateStemsOf = ({ day, month }: Pick<FourPillars, 'day' | 'month'>): string[] => [
  ...climateStems[stems.indexOf(day[0]!)]![mod(branches.indexOf(month[1]!) - 2, 12)]!,
]

type Chart = Pick<Judged, 'pillars' | 'signs' | 'weights' | 'strength' | 'special'>
type Choice = Pick<UsefulElements, 'method' | 'yong'> & { why: string }

function choose(chart: Chart): Choice {
  const { pillars, signs, weights, strength, special } = chart
  const [dayStem, month] = [pillars.day[0]!, pillars.month[1]!]
  if (special)
    return { method: '顺势', yong: special.element, why: `${special.name}，顺着${special.element}的势走` }

  const wanted = climateStemsOf(pillars)[0]!
  const element = stemElement(wanted)
  const season = '亥子丑'.includes(month) ? '火' : '巳午未'.includes(month) ? '水' : ''
  const carries = ['比', '印'].includes(kindOf(dayStem, wanted).family)
  if (element === season && (strength.margin > -2 || carries))
    return {
      method: '调候',
      yong: element,
      why: `${dayStem}生${month}月，天气${season === '火' ? '寒，先要火来暖' : '热，先要水来润'}`,
    }

  const weight = (family: Family) => weights[family] ?? 0
  const helped = (family: Family, why: string): Choice => ({
    method: '扶抑',
    yong: elementOfFamily(dayStem, family),
    why,
  })
  // Nearly even charts lean to one side too, but aren't called strong or weak.
  const self = `${strength.level === '中和' ? '中和略' : '身'}${strength.isStrong ? '强' : '弱'}`
  if (strength.isStrong) {
    if (weight('印') > weight('比')) return helped('财', `${self}而印重，用财来制印`)
    const hasOfficer = signs.some((sign) => sign.family === '官' && sign.layer !== 'hidden')
    return hasOfficer
      ? helped('官', `${self}而比劫重，用官杀来管`)
      : helped('食', `${self}而不见官杀，用食伤来泄`)
  }
  const heaviest = (['官', '财', '食'] as const).reduce((most, family) =>
    weight(family) > weight(most) ? family : most,
  )
  return heaviest === '财'
    ? helped('比', `${self}而财重，用比劫来担`)
    : helped('印', heaviest === '官' ? `${self}而官杀重，用印来化` : `${self}而食伤重，用印来制`)
}

export function usefulElementsOf(chart: Chart): UsefulElements {
  const { pillars, strength, special } = chart
  const { method, yong, why } = choose(chart)
  const ji = elementRuling(yong)
  const chou = elementBearing(ji)
  const [bearer, borne] = [elementBearing(yong), elementBornBy(yong)]

  const self = stemElement(pillars.day[0]!)
  const carries = (element: string) => element === self || element === elementBearing(self)
  const spends = strength.isStrong || special?.kind === '从'
  const suits = (element: string) => carries(element) !== spends
  const isOneWay = special?.kind === '专旺' || special?.kind === '化气'
  const xi = !isOneWay && suits(borne) && !suits(bearer) ? borne : bearer
  const xian = xi === borne ? bearer : borne

  const tags: Record<string, ElementTag> = {
    [yong]: '用',
    [xi]: '喜',
    [ji]: '忌',
    [chou]: '仇',
    [xian]: '闲',
  }
  return {
    ...{ method, yong, xi, ji, chou, xian, tags },
    basis: [
      `${why}：用${yong}`,
      `${xi}${xi === bearer ? `生${yong}` : `由${yong}所生`}，为喜；${ji}克${yong}，为忌；${chou}生${ji}，为仇；${xian}为闲`,
    ],
  }
}
