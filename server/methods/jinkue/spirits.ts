import { branches, clashBranch } from '../../calendar/ganzhi.ts'
import { nobleOf } from '../../classics/nobles.ts'
import { spiritOf, spiritsOfCast, type SpiritName } from '../../classics/spirits.ts'
import type { Cast } from './cast.ts'
import { placeKeys, tieBetween, type Place, type PlaceKey, type Places } from './lesson.ts'

interface Spirit {
  isBad: boolean
  /** What it is looked up from. */
  from: string
  says: string
}

const good = (from: string, says: string): Spirit => ({ isBad: false, from, says })
const bad = (from: string, says: string): Spirit => ({ isBad: true, from, says })

/** By the name that is shown. */
export const spirits: Record<string, Spirit> = {
  天德: good('月支', '凶事渐解，长辈与上司肯出面帮忙。'),
  月德: good('月支', '长辈和气，忧患能化开。'),
  月德合: good('月支', '有人从中调和，担心的事会松动。'),
  天赦: good('季节', '拘束、追责与忧愁得以解除，修造、嫁娶、出入都合适。'),
  天喜: good('月支', '危中得安，忧转为喜，占官事也得理。'),
  天马: good('月支', '事情来得急，出行、盼信都快；走失的则已去远。'),
  驿马: good('日支、月支', '出行、书信、求职调动都快。'),
  天医: good('月支', '病人有望康复。'),
  地医: good('月支', '病人有望康复。'),
  生气: good('月支', '困顿中有出路。'),
  太岁: good('年支', '牵动尊长、上级或官方，宜求见有地位的人。'),
  六甲: good('人元', '人元见甲，主和合喜庆。'),
  飞廉: bad('月支', '事发突然，防受惊吓；盼人则很快就到。'),
  丧车: bad('季节', '旧名吓人，只说病去得慢，早些看医生。'),
  三丘: bad('季节', '病去得慢，也主祖坟、旧地的纠葛。'),
  四墓: bad('季节', '事情收着不动，病也去得慢。'),
  劫煞: bad('日支', '防钱物被夺、事情突然生变。'),
  灾煞: bad('日支', '防意外之灾。'),
  地煞: bad('日支', '道路阻隔，行人与走失者难通消息。'),
  望门: bad('日支', '多空想与疑虑，感情上易有非分之念。'),
  截命: bad('日干', '旧名吓人，只说谋事中途受阻，要重新安排。'),
  岁破: bad('年支', '钱财耗散，音信不通。'),
  丧门: bad('年支', '旧名吓人，指家里有操心的事，多问候长辈。'),
  吊客: bad('年支', '指探望、慰问一类的事，身体不适早看医生。'),
  病符: bad('年支', '旧毛病容易犯，按时复查。'),
  六丁: bad('人元', '人元见丁，家门不安，多惊疑。'),
  官符: bad('贵人', '与本日贵人相冲，防公事官非。'),
  天盗: bad('贵神', '玄武克将神，防失窃与走失。'),
}

const fromCast = [
  ...([
    '天德',
    '月德',
    '月德合',
    '天赦',
    '逐月天喜',
    '天马',
    '驿马',
    '天医',
    '地医',
    '生气',
    '太岁',
  ] as const),
  ...([
    '飞廉',
    '丧车',
    '三丘',
    '四墓',
    '劫煞',
    '灾煞',
    '地煞',
    '望门',
    '截命',
    '岁破',
    '丧门',
    '吊客',
  ] as const),
  '病符',
] satisfies SpiritName[]

/** Where a spirit of the table stands: on a branch, a stem, either of two branches, or on a whole pillar. */
const standsOn = (at: string, { stem, branch }: Place): boolean =>
  at.length === 2 && !branches.includes(at[0]!)
    ? stem + branch === at
    : [...at].some((sign) => sign === stem || sign === branch)

/** Names of the spirits on each position, kind ones first. */
export function spiritsOn(cast: Cast, places: Places): Record<PlaceKey, string[]> {
  const { day, hour, month, year } = cast
  // Only the branches of year and month count here.
  const found = spiritsOfCast(fromCast, { day, month: ` ${month}`, year: ` ${year}` })
  if (month) found.push({ name: '驿马', at: spiritOf('驿马', month) })
  const opposite = clashBranch(nobleOf(day[0]!, hour, cast))
  const onPlace = (key: PlaceKey) => {
    const place = places[key]
    const names = found
      .filter(({ at }) => at && standsOn(at, place))
      .map(({ name }) => (name === '逐月天喜' ? '天喜' : name) as string)
    if (key === '干' && place.stem === '甲') names.push('六甲')
    if (key === '干' && place.stem === '丁') names.push('六丁')
    if (key === '将' && place.branch === opposite) names.push('官符')
    if (key === '神' && place.name === '玄武' && tieBetween(places, '神', '将').tie === '神克将')
      names.push('天盗')
    return [...new Set(names)].sort(
      (one, other) => Number(spirits[one]!.isBad) - Number(spirits[other]!.isBad),
    )
  }
  return Object.fromEntries(placeKeys.map((key) => [key, onPlace(key)])) as Record<PlaceKey, string[]>
}
