import { MoonPhase } from 'astronomy-engine'
import { LunarUtil } from 'lunar-typescript'
import { branches, mod } from './ganzhi.ts'
import { lunarDateOf, lunarDayName, monthsOfLunarYear } from './lunar-date.ts'
import { addDays, clockMs, dayNumber, momentAt, type SolarDate } from './moment.ts'
import { datePillars } from './pillars.ts'
import { endOfDay, termAt, termFrom, termStarting, type SolarTerm } from './solar-terms.ts'

/**
 * What stands on a day after 协纪辨方书: its gods, good and bad, its officer of the twelve ("成"), its stem and branch
 * ("丁日"), and whatever else its rules ask for. All of them are names, so that the rules are lists of names too.
 */

const officers = [...'建除满平定执破危成收开闭']

/** The library's lists of gods are those of the book but for these days: what is missing (+) and what is too much (-). */
const misprints: Record<string, string> = {
  寅: '辛未-解神-普护 丙戌+月恩-天恩 乙酉-天恩',
  卯: '丁丑+天仓 壬申+除神 甲寅+八专 庚午+鸣吠-鸣吠对 辛卯-鸣吠+鸣吠对',
  辰: '壬寅+天德',
  午: '戊戌+普护 戊午-月德+月恩',
  未: '癸酉-劫煞+灾煞-天贼',
  申: '戊午+灾煞 壬申+天仓-土符+除神+鸣吠+不将 丁卯+土符 庚寅+解神 戊申+除神 壬午+天恩-天德 甲子+时德',
  酉: '己酉+月刑-月厌 己巳+重日',
  戌: '辛丑-福德+福生 甲子+天巫 庚戌-月德+月恩 丙申+鸣吠',
  亥: '己丑+月厌+归忌+九空+守日+福德+天巫-六合-五合-五富-相日-游祸-鸣吠对-时德-不将 庚申+除神 乙亥-月德+月恩 己酉-月德+月德合 己卯+天恩-天德',
  子: '丁卯+月刑+天吏 庚午-五富 戊子-小耗 庚子-土符 甲午+解神',
  丑: '甲申+福生 丙寅-月德+时德 庚寅+鸣吠对 壬子+鸣吠对',
}

const corrections = new Map(
  Object.entries(misprints).flatMap(([month, days]) =>
    days.split(' ').map((day) => [month + day.slice(0, 2), day.match(/[+-][^+-]+/g) ?? []] as const),
  ),
)

/** The bad ones among those that are missing. */
const missingBad = new Set('八专 灾煞 土符 月刑 重日 月厌 归忌 九空 天吏'.split(' '))

/** Names that the library lost. Its fourth, sn.siLi, stands where no 四离 is. */
const lostNames: Record<string, string> = { 'sn.sanSang': '三丧', 'sn.guiKu': '鬼哭', 'sn.daTui': '大退' }

/** What the library's lists hold where no god stands. */
const none = '无'

function correctedGods(month: string, pillar: string): { good: string[]; bad: string[] } {
  const place = branches.indexOf(month)
  const changes: readonly string[] = corrections.get(month + pillar) ?? []
  const corrected = (gods: string[], isOfList: (god: string) => boolean) => {
    const named = gods
      .map((god) => lostNames[god] ?? god)
      .filter((god) => god !== none && !god.startsWith('sn.'))
    const missing = changes.filter((change) => change.startsWith('+')).map((change) => change.slice(1))
    return [...new Set([...named, ...missing.filter(isOfList)])].filter((god) => !changes.includes(`-${god}`))
  }
  return {
    good: corrected(LunarUtil.getDayJiShen(place, pillar), (god) => !missingBad.has(god)),
    bad: corrected(LunarUtil.getDayXiongSha(place, pillar), (god) => missingBad.has(god)),
  }
}

const beginsSeason = ({ position }: SolarTerm) => position % 6 === 2
const halvesSeason = ({ position }: SolarTerm) => position % 6 === 5

/** Earth rules for the last 18 days of each season (土王用事). */
function isOfEarth(date: SolarDate): boolean {
  let next = termFrom(termAt(endOfDay(date)), 1)
  while (!beginsSeason(next)) next = termFrom(next, 1)
  return dayNumber(momentAt(next.at)) - dayNumber(date) <= 18
}

/** 上弦 or 下弦 falls on the day. */
function halvesMoon(date: SolarDate): boolean {
  const midnight = clockMs({ ...date, hour: 0, minute: 0 }) - 8 * 3_600_000
  const [first, last] = [midnight, midnight + 86_400_000].map((at) => MoonPhase(new Date(at)) % 180)
  return first! < 90 && last! >= 90
}

export interface GodsOfDay {
  /** The branch of the month's pillar, by which the rules are graded. */
  month: string
  pillar: string
  names: ReadonlySet<string>
  /** The gods alone, as an almanac lists them. */
  good: string[]
  bad: string[]
}

export function godsOfDay(date: SolarDate): GodsOfDay {
  const { year, month, day } = datePillars(date)
  const { good, bad } = correctedGods(month[1]!, day)
  const [stem, branch] = [day[0]!, day[1]!]
  const placeIn = (other: string) => mod(branches.indexOf(branch) - branches.indexOf(other), 12)
  const names = new Set([...good, ...bad, officers[placeIn(month[1]!)]!, `${stem}日`, `${branch}日`])
  if (placeIn(year[1]!) === 6) names.add('岁破')

  const lunar = lunarDateOf(date)
  names.add(lunarDayName(lunar.day))
  const { days } = monthsOfLunarYear(lunar.year).find(
    (each) => each.month === lunar.month && each.isLeap === lunar.isLeap,
  )!
  if (lunar.day === days) names.add('晦日')
  // On others it can't be: the moon takes about a week from new or full to half.
  if ([7, 8, 9, 10, 22, 23, 24].includes(lunar.day) && halvesMoon(date)) names.add('弦日')

  // 四离 and 四绝: the eves of the equinoxes and solstices, and of the first days of the seasons.
  const [term, next] = [termStarting(date), termStarting(addDays(date, 1))]
  if (next && beginsSeason(next)) names.add('四绝')
  if (next && halvesSeason(next)) names.add('四离')
  if (term && halvesSeason(term)) names.add('分至')
  if (isOfEarth(date)) names.add('土王用事')
  // Nobody sees these by the pillars, and they bar more than most gods do.
  const barring = ['岁破', '四离', '四绝', '晦日'].filter((name) => names.has(name))
  return { month: month[1]!, pillar: day, names, good, bad: [...barring, ...bad] }
}
