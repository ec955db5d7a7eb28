import type { ShenshaDetail } from '../../../contracts/bazi/chart.ts'
import { branches, clashBranch, mod, nayinElement, stems, voidBranches } from '../../calendar/ganzhi.ts'
import { say, type Listener, type Said } from '../../classics/listener.ts'
import { noblesOf } from '../../classics/nobles.ts'
import { spiritOf, type SpiritName } from '../../classics/spirits.ts'
import type { BaziCast } from './cast.ts'

/**
 * The stars (神煞) that the classical verses put on a pillar. The rules are public; where schools differ, the wider
 * used one is taken and named. The explanations are ours: what the star stands for, and how it was found.
 */

type Position = 'year' | 'month' | 'day' | 'hour'
type Birth = Pick<BaziCast, 'pillars' | 'isMale'>

/** Whether a pillar bears the star. The pillar of a luck cycle or of a year has no position in the birth. */
type Rule = (birth: Birth, pillar: string, position?: Position) => boolean

const stemOf = (pillar: string) => stems.indexOf(pillar.charAt(0))
const branchOf = (pillar: string) => branches.indexOf(pillar.charAt(1))

/** Branches by stem from 甲 to 癸, looked up from the stems of the given pillars. */
const byStem =
  (from: Position[], table: string): Rule =>
  ({ pillars }, pillar) =>
    from.some((name) => table.split(' ')[stemOf(pillars[name])]!.includes(pillar.charAt(1)))

/** Branches by branch from 子 to 亥. A pillar never marks itself. */
const byBranch =
  (from: Position[], table: string): Rule =>
  ({ pillars }, pillar, position) =>
    from.some((name) => name !== position && table[branchOf(pillars[name])] === pillar.charAt(1))

/** A spirit by the branches of the given pillars. A pillar never marks itself. */
const bySpirit =
  (name: SpiritName, from: Position[] = ['year', 'day']): Rule =>
  ({ pillars }, pillar, position) =>
    from.some((each) => each !== position && spiritOf(name, pillars[each][1]!) === pillar.charAt(1))

const byDayStem =
  (name: SpiritName): Rule =>
  ({ pillars }, pillar) =>
    spiritOf(name, pillars.day[0]!) === pillar.charAt(1)

/** A stem or a branch by the month. */
const byMonth =
  (name: SpiritName): Rule =>
  ({ pillars }, pillar) =>
    pillar.includes(spiritOf(name, pillars.month[1]!))

/** Whole pillars, for the given positions only. */
const among =
  (positions: Position[], list: string): Rule =>
  (_birth, pillar, position) =>
    !!position && positions.includes(position) && list.split(' ').includes(pillar)

/** Whole day pillars by season: spring, summer, autumn, winter. */
const daysBySeason =
  (...lists: string[]): Rule =>
  ({ pillars }, pillar, position) =>
    position === 'day' && lists[Math.floor(mod(branchOf(pillars.month) - 2, 12) / 3)]!.includes(pillar)

/** Whole pillars by the day's stem. */
const pillarByDayStem =
  (table: string): Rule =>
  ({ pillars }, pillar) =>
    table.split(' ')[stemOf(pillars.day)] === pillar

const stemsInARow =
  (...rows: string[]): Rule =>
  ({ pillars }, _pillar, position) => {
    const order: Position[] = ['year', 'month', 'day', 'hour']
    const all = order.map((name) => pillars[name].charAt(0)).join('')
    const place = position ? order.indexOf(position) : -1
    return rows.some((row) => {
      const from = all.indexOf(row)
      return from >= 0 && place >= from && place < from + 3
    })
  }

/** Branches that lie some places from the year's, the other way for yin men and yang women. */
const fromYear =
  (steps: number, from = (branch: string) => branch): Rule =>
  ({ pillars, isMale }, pillar, position) => {
    const isForward = (stemOf(pillars.year) % 2 === 0) === isMale
    const target = branches.indexOf(from(pillars.year[1]!)) + (isForward ? steps : -steps)
    return position !== 'year' && branchOf(pillar) === mod(target, 12)
  }

/** The other one of two branches, for years whose sound (纳音) has one of the elements. */
const caughtInNet =
  (net: string, elements: string): Rule =>
  ({ pillars: { year } }, pillar, position) =>
    position !== 'year' &&
    elements.includes(nayinElement(year)) &&
    net.includes(year[1]!) &&
    net.replace(year[1]!, '') === pillar.charAt(1)

const inVoid: Rule = ({ pillars }, pillar, position) =>
  position !== 'day' && voidBranches(pillars.day).includes(pillar.charAt(1))

const yearAndDay: Position[] = ['year', 'day']

/** An explanation begins with how the star is found; what a small child hears behind it may differ. */
type Star = [
  name: string,
  nature: ShenshaDetail['nature'],
  rule: Rule,
  explanation: string,
  forChild?: string,
]

const stars: Star[] = [
  [
    '天乙贵人',
    'ji',
    ({ pillars }, pillar) =>
      yearAndDay.some((name) => noblesOf(pillars[name][0]!).includes(pillar.charAt(1))),
    '最受看重的贵人星，由年干、日干查地支。遇难处时常有人出手相助，平日结下的善缘尤其管用。',
  ],
  [
    '太极贵人',
    'ji',
    byStem(yearAndDay, '子午 子午 卯酉 卯酉 辰戌丑未 辰戌丑未 寅亥 寅亥 巳申 巳申'),
    '由年干、日干查地支。好学深思，对哲理与传统学问有缘，做事能善始善终。',
  ],
  ['天德贵人', 'ji', byMonth('天德'), '由月支查干支。心地宽厚，遇险有缓，是化解不顺的吉星。'],
  ['月德贵人', 'ji', byMonth('月德'), '由月支查天干。待人和气，少惹是非，遇事好化解。'],
  [
    '天德合',
    'ji',
    ({ pillars }, pillar) => pillar.includes('申乙壬巳丁丙寅己戊亥辛庚'[branchOf(pillars.month)]!),
    '与天德相合的干支。作用与天德相近而稍轻，主得人体谅。',
  ],
  ['月德合', 'ji', byMonth('月德合'), '与月德相合的天干。作用与月德相近而稍轻，主平和。'],
  [
    '文昌贵人',
    'ji',
    byStem(yearAndDay, '巳 午 申 酉 申 酉 亥 子 寅 卯'),
    '由年干、日干查地支。领悟力好，利读书写作。',
  ],
  [
    '国印贵人',
    'ji',
    byStem(yearAndDay, '戌 亥 丑 寅 丑 寅 辰 巳 未 申'),
    '由年干、日干查地支。守规矩、重信用，适合掌管印信与公共事务。',
  ],
  [
    '福星贵人',
    'ji',
    byStem(yearAndDay, '寅子 卯丑 寅子 亥 申 未 午 巳 辰 卯丑'),
    '由年干、日干查地支。衣食较为安稳，容易知足，也常得小便利。',
  ],
  [
    '天厨贵人',
    'ji',
    byStem(yearAndDay, '巳 午 巳 午 申 酉 亥 子 寅 卯'),
    '食神得禄之支，由年干、日干查。有口福，也利餐饮与照料他人的行业。',
    '有口福，也爱照顾人。',
  ],
  [
    '三奇贵人',
    'ji',
    stemsInARow('甲戊庚', '乙丙丁', '辛壬癸'),
    '甲戊庚、乙丙丁或辛壬癸依次相连于三柱。才思与众不同，志向较高；次序错乱则不算。',
  ],
  ['禄神', 'ji', byDayStem('日禄'), '日干临官之支。代表自身的力气与俸禄，主能自食其力；怕逢冲。'],
  [
    '金舆',
    'ji',
    byStem(['day'], '辰 巳 未 申 未 申 戌 亥 丑 寅'),
    '禄前二位，古时指华美的车。主举止温和，出行与婚姻多得助力。',
    '主举止温和，出门常有人照应。',
  ],
  [
    '学堂',
    'ji',
    pillarByDayStem('己亥 壬午 丙寅 丁酉 戊寅 己酉 辛巳 甲子 甲申 乙卯'),
    '日干长生之柱。求学有耐心，根基打得牢。',
  ],
  [
    '词馆',
    'ji',
    pillarByDayStem('庚寅 辛卯 乙巳 戊午 丁巳 庚午 壬申 癸酉 癸亥 丙子'),
    '日干临官之支，且该柱纳音与日干五行相同。善于表达，利写作、讲学与文艺。',
  ],
  ['将星', 'ji', bySpirit('将星'), '年支、日支三合局的中心。有主见，能带领他人，宜担责任。'],
  [
    '天医',
    'ji',
    ({ pillars }, pillar) => mod(branchOf(pillars.month) - 1, 12) === branchOf(pillar),
    '月支的前一位：寅月在丑，卯月在寅。《星历考原》另有一法，寅月起戌，用来择日。与医药、养生、心理有缘，懂得调养自己。',
  ],
  [
    '红鸾',
    'ji',
    bySpirit('红鸾', ['year']),
    '由年支查。主喜庆与姻缘，逢岁运时感情易有进展。',
    '主喜庆，家里添热闹。',
  ],
  [
    '天喜',
    'ji',
    bySpirit('年支天喜', ['year']),
    '与红鸾相对的地支。主开朗与添喜，利婚嫁、添丁。',
    '主开朗，爱笑。',
  ],
  [
    '天赦',
    'ji',
    ({ pillars }, pillar, position) => position === 'day' && pillar === spiritOf('天赦', pillars.month[1]!),
    '春戊寅、夏甲午、秋戊申、冬甲子日生。主宽恕，过失容易得到补救的机会。',
  ],
  ['日德', 'ji', among(['day'], '甲寅 丙辰 戊辰 庚辰 壬戌'), '五个特定的日柱。性情仁厚，乐于助人。'],
  ['日贵', 'ji', among(['day'], '丁酉 丁亥 癸巳 癸卯'), '日干坐在自己的天乙贵人上。待人有礼，得人喜爱。'],
  [
    '十灵日',
    'ji',
    among(['day'], '甲辰 乙亥 丙辰 丁酉 戊午 庚戌 庚寅 辛亥 壬寅 癸未'),
    '十个特定的日柱。直觉灵敏，学东西快。',
  ],
  ['驿马', 'zhong', bySpirit('驿马'), '年支、日支三合局首字所冲之支。主走动、迁移与变化，吉凶看所配之星。'],
  [
    '桃花',
    'zhong',
    bySpirit('桃花'),
    '又名咸池，由年支、日支查。有人缘，也懂得美，旁人乐意亲近。',
    '讨人喜欢，也爱漂亮。',
  ],
  ['华盖', 'zhong', bySpirit('华盖'), '三合局的墓库。喜独处、爱思考，与艺术、宗教、玄学有缘。'],
  [
    '红艳',
    'zhong',
    byStem(['day'], '午 申 寅 未 辰 辰 戌 酉 子 申'),
    '由日干查地支。富于魅力与情感，宜专一。',
    '讨人喜欢，心思细。',
  ],
  [
    '魁罡',
    'zhong',
    among(['day'], '庚辰 庚戌 壬辰 戊戌'),
    '四个特定的日柱。刚强果断，成败都来得快，宜留余地。',
  ],
  [
    '金神',
    'zhong',
    ({ pillars }, pillar, position) =>
      position === 'hour' && pillars.day.startsWith('甲') && ['乙丑', '己巳', '癸酉'].includes(pillar),
    '甲日生人，时柱为乙丑、己巳或癸酉。性情坚毅，得火制炼则成器。',
  ],
  ['空亡', 'zhong', inVoid, '日柱所在一旬缺少的两支。该柱的吉凶都会打折扣，逢冲合时才显出来。'],
  ['羊刃', 'xiong', byDayStem('羊刃'), '禄神顺行一位的地支。力量过盛，易急躁好胜；身弱时反能帮身。'],
  [
    '飞刃',
    'xiong',
    byDayStem('飞刃'),
    '与羊刃相冲之支。留意意外磕碰，使用利器、驾车宜专心。',
    '留意磕碰，利器收好。',
  ],
  [
    '流霞',
    'xiong',
    byStem(['day'], '酉 戌 未 申 巳 午 辰 卯 亥 寅'),
    '由日干查地支。古人用它提醒小心磕碰，用刀、行车时专心些。',
    '古人用它提醒小心磕碰，尖利的东西收好。',
  ],
  [
    '劫煞',
    'xiong',
    bySpirit('劫煞'),
    '由年支、日支查。财物易有意外损耗，签约与出借宜谨慎。',
    '东西容易丢，出门前点一遍。',
  ],
  ['灾煞', 'xiong', bySpirit('灾煞'), '与将星相冲之支。提醒防范水火与意外，做事先留后路。'],
  ['亡神', 'xiong', bySpirit('亡神'), '由年支、日支查。心思深、城府重，失于算计；用在谋划上也能成事。'],
  [
    '孤辰',
    'xiong',
    byBranch(['year'], '寅寅巳巳巳申申申亥亥亥寅'),
    '由年支查。习惯独立，不易倾诉，宜主动与家人往来。',
    '爱自己玩，心里话要大人多问一句。',
  ],
  [
    '寡宿',
    'xiong',
    byBranch(['year'], '戌戌丑丑丑辰辰辰未未未戌'),
    '由年支查。感情上较为慢热，宜多给彼此时间。',
    '和人熟得慢，熟了就长久。',
  ],
  [
    '元辰',
    'xiong',
    fromYear(1, clashBranch),
    '又名大耗，年支对冲的邻位。情绪起落时易破费，大事宜隔日再定。',
    '情绪有起落，先抱一抱再讲道理。',
  ],
  [
    '勾煞',
    'xiong',
    fromYear(3),
    '年支前后三位之一，与绞煞相对。易受人事牵绊，文书往来宜留底。',
    '事情容易被别的岔开，一件一件来。',
  ],
  [
    '绞煞',
    'xiong',
    fromYear(-3),
    '年支前后三位之一，与勾煞相对。易卷入口舌，少替人作保。',
    '容易和小伙伴拌嘴，说开就好。',
  ],
  ['丧门', 'xiong', bySpirit('丧门', ['year']), '年支前二位。旧名吓人，只提醒多去看望亲人。'],
  ['吊客', 'xiong', bySpirit('吊客', ['year']), '年支后二位。情绪易受他人之事影响，宜自我调节。'],
  [
    '天罗',
    'xiong',
    caughtInNet('戌亥', '火'),
    '年柱纳音属火，年支戌见亥、亥见戌。事情易拖延纠缠，按部就班即可解开。',
  ],
  [
    '地网',
    'xiong',
    caughtInNet('辰巳', '水土'),
    '年柱纳音属水或土，年支辰见巳、巳见辰。易被琐事困住，先理清次序再动手。',
  ],
  [
    '阴差阳错',
    'xiong',
    among(['day'], '丙子 丁丑 戊寅 辛卯 壬辰 癸巳 丙午 丁未 戊申 辛酉 壬戌 癸亥'),
    '十二个特定的日柱。婚事与姻亲间易生误会，凡事说开为好。',
    '容易和人误会，说开就好。',
  ],
  [
    '十恶大败',
    'xiong',
    among(['day'], '甲辰 乙巳 丙申 丁亥 戊戌 己丑 庚辰 辛巳 壬申 癸亥'),
    '日干之禄落入空亡的十日。名虽吓人，只说花销容易没有计划，宜学理财。',
    '名虽吓人，只说容易丢三落四。',
  ],
  [
    '孤鸾',
    'xiong',
    among(['day'], '甲寅 乙巳 丙午 丁巳 戊午 戊申 辛亥 壬子'),
    '八个特定的日柱。感情里要强，宜学会示弱与商量。',
    '性子要强，慢慢学着商量。',
  ],
  [
    '四废',
    'xiong',
    daysBySeason('庚申 辛酉', '壬子 癸亥', '甲寅 乙卯', '丙午 丁巳'),
    '日柱干支在当季都失令。做事易半途而废，宜从小目标做起。',
  ],
]

const marks = (birth: Birth, pillar: string, position?: Position): string[] =>
  pillar ? stars.filter(([, , rule]) => rule(birth, pillar, position)).map(([name]) => name) : []

export function starMarks(birth: Birth): Record<Position, string[]> {
  const of = (position: Position) => marks(birth, birth.pillars[position], position)
  return { year: of('year'), month: of('month'), day: of('day'), hour: of('hour') }
}

/** The stars that a luck cycle or a year brings to the birth. */
export const passingStarMarks = (birth: Birth, pillar: string): string[] => marks(birth, pillar)

/** Without a listener as a handbook does. */
export function explainStars(
  names: Iterable<string>,
  listener: Listener = { ages: [] },
): (ShenshaDetail & { explanation: Said })[] {
  const wanted = new Set(names)
  return stars
    .filter(([name]) => wanted.has(name))
    .map(([name, nature, , text, forChild]) => {
      const found = text.slice(0, text.indexOf('。') + 1)
      const line = forChild ? { text, child: found + forChild, youth: text } : text
      return { name, nature, explanation: say(listener, line) }
    })
}
