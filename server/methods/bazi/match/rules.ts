import type { HehunItem, HehunRule } from '../../../../contracts/bazi/match.ts'
import type { Relation } from '../../../../contracts/relation.ts'
import { branchRelation, stemsCombine, type BranchRelation } from '../../../calendar/branch-relations.ts'
import { hiddenStems, nayin, stemElement, tenGod, voidBranches } from '../../../calendar/ganzhi.ts'
import { elementRelation } from '../../../calendar/element-relation.ts'
import { judge } from '../../judgement/judge.ts'
import { starMarks } from '../star-marks.ts'
import { elementCounts } from './elements.ts'
import type { MatchParty } from './person.ts'

/**
 * Twelve things that the almanacs look at before a marriage. Each rule says yes or no, how clearly, and why. A rule
 * that needs an unknown hour says nothing. Nine of them also tell how two people work together, or how friends and
 * relatives get on, in other words.
 */

const isFamily = (aim: Relation): boolean => aim === 'kin' || aim === 'parent'

type Verdict = Omit<HehunItem, 'name'> | null
type Rule = (one: MatchParty, other: MatchParty, aim: Relation) => Verdict

const yes = (score: number, detail: string): Verdict => ({ pass: true, score, detail })
const no = (score: number, detail: string): Verdict => ({ pass: false, score, detail })

const animals: Record<string, string> = Object.fromEntries(
  [...'子丑寅卯辰巳午未申酉戌亥'].map((branch, at) => [branch, [...'鼠牛虎兔龙蛇马羊猴鸡狗猪'][at]!]),
)

const relationScores: Record<BranchRelation, number> = {
  六合: 100,
  三合: 95,
  同支: 78,
  '': 72,
  相害: 42,
  相刑: 38,
  六冲: 25,
}

/** When two branches get along, and when they don't. */
type Words = [good: string, bad: string]

/**
 * Two who choose each other match where their branches join or are the same: most branches have nothing to do with each
 * other, and that is no sign of luck. A family didn't choose, and gets along unless something stands against it.
 */
function branchesMeet(aim: Relation, one: string, other: string, what: string, words: Words): Verdict {
  const [good, bad] = words
  const relation = branchRelation(one, other)
  const score = relationScores[relation]
  if (!relation && !isFamily(aim)) return no(score, `${what}${one}、${other}不合也不冲，平平常常`)
  const how = `${what}${one}、${other}${relation || '无冲刑害'}`
  // 自刑: classmates are often born in one such year.
  if (relation === '相刑' && one === other) return no(score, `${how}，脾气太像，都容易较真`)
  return score < 50 ? no(score, `${how}，${bad}`) : yes(score, `${how}，${good}`)
}

const wordsFor = (aim: Relation, couple: Words, work: Words, others: Words): Words =>
  aim === 'couple' ? couple : aim === 'work' ? work : others

const shengxiao: Rule = ({ cast: one }, { cast: other }, aim) => {
  const [first, second] = [one.pillars.year[1]!, other.pillars.year[1]!]
  return branchesMeet(
    aim,
    first,
    second,
    first === second ? `都属${animals[first]}，年支` : `属${animals[first]}与属${animals[second]}，年支`,
    wordsFor(
      aim,
      ['家里老少容易说到一处', '两家的习惯要多磨合'],
      ['谈事容易说到一处', '做事的习惯要多磨合'],
      ['容易说到一处', '习惯差得多，各让一点'],
    ),
  )
}

const sounds: Rule = ({ cast: one }, { cast: other }) => {
  const [first, second] = [nayin(one.pillars.year), nayin(other.pillars.year)]
  const relation = elementRelation(first.at(-1)!, second.at(-1)!)
  if (relation === 'same') return yes(82, `${first}与${second}比和，气味相投`)
  if (relation === 'bears' || relation === 'isBornBy') return yes(95, `${first}与${second}相生，彼此扶持`)
  return no(45, `${first}与${second}相克，遇事易各持己见`)
}

const hungong: Rule = ({ cast: one }, { cast: other }, aim) =>
  branchesMeet(
    aim,
    one.pillars.day[1]!,
    other.pillars.day[1]!,
    '日支',
    wordsFor(
      aim,
      ['起居相安', '住在一起要留各自的余地'],
      ['共事相安', '各管一摊，少插手对方的事'],
      ['常来常往也相安', '天天在一起时，要留各自的余地'],
    ),
  )

const shizhu: Rule = ({ cast: one }, { cast: other }, aim) =>
  one.pillars.hour && other.pillars.hour
    ? branchesMeet(
        aim,
        one.pillars.hour[1]!,
        other.pillars.hour[1]!,
        '时支',
        wordsFor(
          aim,
          ['晚年的打算一致', '往后的日子怎么过，要先商量'],
          ['长远的打算一致', '长远的打算要先商量'],
          ['想做的事容易合拍', '想做的事不同，先听对方说'],
        ),
      )
    : null

const nianzhu: Rule = ({ cast: one }, { cast: other }, aim) => {
  const [first, second] = [one.pillars.year, other.pillars.year]
  if (stemsCombine(first[0]!, second[0]!)) return yes(90, `${first}与${second}天干相合，根基投合`)
  const relation = elementRelation(stemElement(first[0]!), stemElement(second[0]!))
  const fights = relation === 'rules' || relation === 'isRuledBy'
  const clashes = branchRelation(first[1]!, second[1]!) === '六冲'
  if (fights && clashes)
    return no(20, `${first}与${second}天克地冲，${aim === 'couple' ? '两家的来路不同，' : ''}大事多商量`)
  if (clashes) return no(40, `${first}与${second}地支相冲，天干不克，冲力减半`)
  if (fights)
    return isFamily(aim)
      ? yes(70, `${first}与${second}天干相克而地支不冲，无大碍`)
      : no(58, `${first}与${second}天干相克，地支不冲，大事上容易各有主张`)
  return yes(85, `${first}与${second}不克不冲，根基平稳`)
}

/** Of eight characters about three are of two elements, whatever the chart. */
const enoughHelp = 3

/** What each needs, the other should have. */
const yongshen: Rule = (one, other) => {
  const brings = (from: MatchParty, to: MatchParty) => {
    const { useful } = judge(to.cast)
    const helpful = [useful.yong, useful.xi]
    const counts = elementCounts(from.cast.pillars)
    const share = helpful.reduce((sum, element) => sum + counts[element]!, 0)
    return {
      share,
      text: `${from.name}的八字里${share ? `有${share}个字` : '没有字'}助${to.name}（喜${helpful.join('')}）`,
    }
  }
  const [toOther, toOne] = [brings(one, other), brings(other, one)]
  const score = Math.min(100, 30 + 8 * (toOther.share + toOne.share))
  const detail = `${toOther.text}，${toOne.text}`
  const isMutual = Math.min(toOther.share, toOne.share) >= enoughHelp
  return isMutual
    ? yes(score, `${detail}，互相补得上`)
    : no(Math.min(score, 58), `${detail}，两边都到${enoughHelp}个才算互补`)
}

/** 正财 and 偏财 stand for a wife, 正官 and 七杀 for a husband. */
const shishen: Rule = (one, other) => {
  const finds = ({ name, cast }: MatchParty) => {
    const { pillars, isMale } = cast
    const wanted = isMale ? ['正财', '偏财'] : ['正官', '七杀']
    const isWanted = (stem: string) => wanted.includes(tenGod(pillars.day[0]!, stem))
    const isVisible = [pillars.year, pillars.month, pillars.hour].some(
      (pillar) => pillar && isWanted(pillar[0]!),
    )
    const isHidden = Object.values(pillars).some(
      (pillar) => pillar && hiddenStems[pillar[1]!]!.some(isWanted),
    )
    const how = isVisible ? '见' : isHidden ? '支中藏' : '不见'
    return { found: isVisible || isHidden, text: `${name}${how}${isMale ? '财' : '官杀'}` }
  }
  const [first, second] = [finds(one), finds(other)]
  const star = one.cast.isMale === other.cast.isMale ? '伴侣星' : '配偶星'
  const detail = `${star}：${first.text}，${second.text}`
  return first.found && second.found ? yes(88, detail) : no(first.found || second.found ? 50 : 35, detail)
}

/** Births of winter want fire, births of summer water, unless their charts are harmed by it. */
const tiaohou: Rule = (one, other) => {
  const wants = ({ cast }: MatchParty) => {
    const month = cast.pillars.month[1]!
    const element = '亥子丑'.includes(month) ? '火' : '巳午未'.includes(month) ? '水' : ''
    // A chart that fears it isn't helped by it, however cold its month.
    return ['忌', '仇'].includes(judge(cast).useful.tags[element] ?? '') ? '' : element
  }
  const missing = (to: MatchParty, from: MatchParty) => {
    const element = wants(to)
    return element && !elementCounts(from.cast.pillars)[element]
      ? `${to.name}生在${element === '火' ? '冬天，要火来暖' : '夏天，要水来润'}，${from.name}的八字里没有${element}`
      : ''
  }
  if (!wants(one) && !wants(other)) return yes(76, '两人都不缺寒暖')
  const gaps = [missing(one, other), missing(other, one)].filter(Boolean)
  return gaps.length
    ? no(gaps.length === 2 ? 35 : 48, gaps.join('；'))
    : yes(92, '一方所需的寒暖，另一方正好带来')
}

const kongwang: Rule = (one, other) => {
  const falls = (from: MatchParty, to: MatchParty) =>
    voidBranches(to.cast.pillars.day).includes(from.cast.pillars.day[1]!)
      ? `${from.name}的日支${from.cast.pillars.day[1]}落在${to.name}的空亡`
      : ''
  const found = [falls(one, other), falls(other, one)].filter(Boolean)
  return found.length
    ? no(found.length === 2 ? 30 : 45, `${found.join('，')}，期待易落空，话要说实`)
    : yes(84, '日支互不落空亡')
}

const xingge: Rule = ({ cast: one }, { cast: other }, aim) => {
  const [first, second] = [one.pillars.day[0]!, other.pillars.day[0]!]
  if (stemsCombine(first, second))
    return yes(98, `日主${first}、${second}相合，${isFamily(aim) ? '天生亲近' : '一见投缘'}`)
  const relation = elementRelation(stemElement(first), stemElement(second))
  if (relation === 'same') return yes(74, `日主${first}、${second}同类，脾气相近`)
  if (relation === 'bears' || relation === 'isBornBy')
    return yes(88, `日主${first}、${second}相生，一方愿让一方`)
  return no(48, `日主${first}、${second}相克，争执时先停一停`)
}

const starsOf = ({ cast }: MatchParty) => Object.values(starMarks(cast)).flat()

const taohua: Rule = (one, other) => {
  const heavy = [one, other].filter((party) => starsOf(party).filter((star) => star === '桃花').length > 1)
  return heavy.length
    ? no(45, `${heavy.map(({ name }) => name).join('、')}桃花两重以上，人缘好，身边总有人围着`)
    : yes(82, '两人桃花都不重')
}

/** Men shun 孤辰, women 寡宿: those who were born in its month, not whoever has it in any pillar. */
const shensha: Rule = (one, other) => {
  const lonely = [one, other].filter((party) =>
    starMarks(party.cast).month.includes(party.cast.isMale ? '孤辰' : '寡宿'),
  )
  return lonely.length
    ? no(
        lonely.length === 2 ? 60 : 46,
        `${lonely.map(({ name }) => name).join('、')}喜独处，要多留陪伴的时间`,
      )
    : yes(
        84,
        one.cast.isMale !== other.cast.isMale
          ? '男不生在孤辰月，女不生在寡宿月'
          : `两人都不生在${one.cast.isMale ? '孤辰' : '寡宿'}月`,
      )
}

const rules: Record<HehunRule, [name: string, rule: Rule]> = {
  shengxiao: ['生肖', shengxiao],
  nayin: ['纳音', sounds],
  hungong: ['婚宫', hungong],
  shizhu: ['时柱', shizhu],
  nianzhu: ['年柱', nianzhu],
  yongshen: ['用神', yongshen],
  shishen: ['十神', shishen],
  tiaohou: ['调候', tiaohou],
  kongwang: ['空亡', kongwang],
  xingge: ['性格', xingge],
  taohua: ['桃花', taohua],
  shensha: ['神煞', shensha],
}

/** They tell of love and marriage alone. */
const rulesOfLove: string[] = ['shishen', 'taohua', 'shensha'] satisfies HehunRule[]

/** Whoever is named first, the answer is the same. */
export function judgePair(
  one: MatchParty,
  other: MatchParty,
  aim: Relation = 'couple',
): Partial<Record<HehunRule, HehunItem>> {
  const isOfSpouses = aim === 'couple' && one.cast.isMale !== other.cast.isMale
  const judged = Object.entries(rules).map(([key, [name, rule]]) => {
    const verdict = aim !== 'couple' && rulesOfLove.includes(key) ? null : rule(one, other, aim)
    return [key, verdict && { name: key === 'hungong' && !isOfSpouses ? '日柱' : name, ...verdict }] as const
  })
  return Object.fromEntries(judged.filter(([, item]) => item)) as Partial<Record<HehunRule, HehunItem>>
}
