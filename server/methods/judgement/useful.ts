import { elementBearing, elementBornBy, elementRuling } from '../../calendar/element-relation.ts'
import { branches, mod, stemElement, stems } from '../../calendar/ganzhi.ts'
import type { FourPillars } from '../../calendar/pillars.ts'
import type { ElementTag, Family, Judged, UsefulElements } from './judged.ts'
import { standsIn, weightIn, type Place } from './places.ts'
import { elementOfFamily } from './signs.ts'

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

interface Chart extends Pick<Judged, 'pillars' | 'strength' | 'special'> {
  places: Place[]
}
type Choice = Pick<UsefulElements, 'method' | 'yong'> & { why: string; curbs?: boolean }

/** What a strong day's stem is best worked with, the first that the chart has (滴天髓阐微, 论天干). */
const outlets: Record<string, string> = {
  木: '火土金',
  火: '水金土',
  土: '金水木',
  金: '火水木',
  水: '木火土',
}

const workings: Partial<Record<Family, string>> = { 食: '来泄', 财: '来耗', 官: '来制' }

/** Wood alone asks for its season first: in summer it burns, in winter it freezes. */
function seasonalChoice({ pillars, places }: Chart): Choice | undefined {
  const month = pillars.month[1]!
  if (stemElement(pillars.day[0]!) !== '木') return undefined
  if ('巳午未'.includes(month)) return { method: '调候', yong: '水', why: '木生夏月，先要水润' }
  const showsFire = places.some(({ isBranch, element }) => !isBranch && element === '火')
  if (!showsFire || !'亥子丑寅'.includes(month)) return undefined
  return { method: '调候', yong: '火', why: `木生${month === '寅' ? '初春' : '冬月'}见火，用火来暖` }
}

function choose(chart: Chart): Choice {
  const { pillars, places, strength, special } = chart
  const dayStem = pillars.day[0]!
  if (special) return { method: '顺势', yong: special.yong, why: `${special.name}，顺势而行` }
  const seasonal = seasonalChoice(chart)
  if (seasonal) return seasonal

  const of = (family: Family) => elementOfFamily(dayStem, family)
  // Nearly even charts lean to one side too, but aren't called strong or weak.
  const self = `${strength.level === '中和' ? '中和略' : '身'}${strength.isStrong ? '强' : '弱'}`
  if (strength.isStrong) {
    const wanted = [...outlets[stemElement(dayStem)]!]
    const found = wanted.find((element) => standsIn(places, element))
    const yong = found ?? wanted[0]!
    const family = (['食', '财', '官'] as const).find((each) => of(each) === yong)!
    return {
      method: '扶抑',
      yong,
      why: `${self}，${found ? `命中有${yong}` : `宜见${yong}`}，用它${workings[family]}`,
    }
  }
  if (standsIn(places, of('印'))) return { method: '扶抑', yong: of('印'), why: `${self}，用印来生` }
  const [officer, money, works] = (['官', '财', '食'] as const).map((family) => weightIn(places, family))
  return officer! > money! && officer! >= 2 * works!
    ? { method: '扶抑', yong: of('食'), why: '官杀重而无印，用食伤来制', curbs: true }
    : { method: '扶抑', yong: of('比'), why: '无印，用比劫来帮' }
}

export function usefulElementsOf(chart: Chart): UsefulElements {
  const { pillars, strength, special } = chart
  const { method, yong, why, curbs } = choose(chart)
  // Whoever rules the officers by his works, or spends an overflow on them, fears the officers and what bears them.
  if (curbs || (special?.kind === '专旺' && yong !== special.element))
    return byWorks(pillars.day[0]!, method, why)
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

  return {
    ...tagged({ yong, xi, ji, chou, xian }),
    method,
    basis: [
      `${why}：用${yong}`,
      `${xi}${xi === bearer ? `生${yong}` : `由${yong}所生`}，为喜；${ji}克${yong}，为忌；${chou}生${ji}，为仇；${xian}为闲`,
    ],
  }
}

type Five = Pick<UsefulElements, 'yong' | 'xi' | 'ji' | 'chou' | 'xian'>

const tagged = ({ yong, xi, ji, chou, xian }: Five): Five & { tags: Record<string, ElementTag> } => ({
  yong,
  xi,
  ji,
  chou,
  xian,
  tags: { [yong]: '用', [xi]: '喜', [ji]: '忌', [chou]: '仇', [xian]: '闲' },
})

function byWorks(dayStem: string, method: UsefulElements['method'], why: string): UsefulElements {
  const [yong, xi, xian, chou, ji] = (['食', '比', '印', '财', '官'] as const).map((family) =>
    elementOfFamily(dayStem, family),
  ) as [string, string, string, string, string]
  return {
    ...tagged({ yong, xi, ji, chou, xian }),
    method,
    basis: [
      `${why}：用${yong}`,
      `${xi}生${yong}，为喜；${ji}与日主相争，为忌；${chou}生${ji}，为仇；${xian}为闲`,
    ],
  }
}
