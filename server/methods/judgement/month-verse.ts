import type { LunduanMonthVerse } from '../../../contracts/bazi/lunduan.ts'
import { branchRelation, stemsCombine } from '../../calendar/branch-relations.ts'
import { clashBranch, hiddenStems, stemElement, stems } from '../../calendar/ganzhi.ts'
import { spiritOf } from '../../classics/spirits.ts'
import type { Judged } from './judged.ts'
import { isVisible } from './judged.ts'
import { tellSelf } from './plain-words.ts'
import { branchesOf, kindOf, knownPillars } from './signs.ts'
import { calledStar, signsNamed, tellSign } from './telling.ts'

/** What the month is to the day, and what the old rhyme wants beside it (三命通会 卷四). */

type Kind = '印' | '正官' | '七杀' | '财' | '食' | '比' | '杂气官' | '杂气财' | '杂气印' | '余气' | '自库'

/** The months of store, for 甲乙, 丙丁, 戊己, 庚辛, 壬癸. */
const storeKinds: Record<string, Kind[]> = {
  丑: ['杂气官', '杂气财', '余气', '自库', '杂气印'],
  辰: ['杂气印', '杂气官', '杂气财', '余气', '自库'],
  未: ['自库', '杂气印', '杂气官', '杂气财', '余气'],
  戌: ['杂气财', '自库', '杂气印', '杂气官', '杂气财'],
}

function kindIn(dayStem: string, month: string): Kind {
  const store = storeKinds[month]
  if (store) return store[stems.indexOf(dayStem) >> 1]!
  // Water in 巳 and 午 takes the earth that lives there with the fire.
  const isWater = stemElement(dayStem) === '水'
  const ruling = isWater && month === '巳' ? '戊' : isWater && month === '午' ? '己' : hiddenStems[month]![0]!
  const { god, family } = kindOf(dayStem, ruling)
  return family === '官' ? (god as '正官' | '七杀') : family
}

/** One thing that the verse names, and whether this chart has it; undefined where nobody can know. */
type Found = [said: string, isMet?: boolean]

const checks = {
  star:
    (name: string, wish: '喜' | '忌') =>
    (judged: Judged): Found => {
      const [sign] = signsNamed(judged, name).filter(({ layer }) => layer === 'visible')
      const found = sign ? tellSign(judged.pillars, sign) : `天干不见${calledStar(name)}`
      return [`${wish}${calledStar(name)}：${found}`, !sign === (wish === '忌')]
    },
  strong: (judged: Judged): Found => [`喜身旺：${tellSelf(judged)}`, judged.strength.isStrong],
  bond: ({ pillars }: Judged): Found => {
    const month = pillars.month[1]!
    const partners = branchesOf({ ...pillars, month: '' }).filter((branch) =>
      ['六合', '三合'].includes(branchRelation(month, branch)),
    )
    return partners.length
      ? [`喜三合六合：月令${month}与${partners.join('、')}相合`, true]
      : [`喜三合六合：月令${month}没有合`, false]
  },
  clash: (judged: Judged, family: '官' | '财' | '印'): Found => {
    const month = judged.pillars.month[1]!
    const isClashed = branchesOf(judged.pillars).includes(clashBranch(month))
    const isOpen = isVisible(judged, family)
    const state = isClashed ? `${clashBranch(month)}来冲${month}` : `没有${clashBranch(month)}来冲${month}`
    return [`${isOpen ? '既透怕冲' : '不透要冲'}：${state}`, isClashed !== isOpen]
  },
  /** 七杀 is to be held by a combining stem or ruled by 食神, not both. */
  rein: (judged: Judged): Found => {
    const { pillars } = judged
    const killers = signsNamed(judged, '七杀').filter(({ layer }) => layer === 'visible')
    const killer = killers[0]?.stem ?? hiddenStems[pillars.month[1]!]![0]!
    const isHeld = knownPillars(pillars).some(([, pillar]) => stemsCombine(pillar[0]!, killer))
    const isRuled = isVisible(judged, '食神')
    const state = isHeld && isRuled ? '合与制都有' : isHeld ? '有合' : isRuled ? '有制' : '合与制都没有'
    return [`有合莫制，有制莫合：${killer}${state}`, isHeld !== isRuled]
  },
  blade: ({ pillars }: Judged): Found => {
    const isOn = spiritOf('羊刃', pillars.day[0]!) === pillars.day[1]
    return [`忌坐刃：日柱${pillars.day}${isOn ? '坐羊刃' : '不坐羊刃'}`, !isOn]
  },
  hour: ({ pillars }: Judged): Found => {
    if (!pillars.hour) return ['宜时带偏官：时辰不明，无从核对']
    const { god } = kindOf(pillars.day[0]!, pillars.hour[0]!)
    return [`宜时带偏官：时干${pillars.hour[0]}是${god}`, god === '七杀']
  },
}

type Check = (judged: Judged) => Found
const { star, strong, bond, clash, rein, blade, hour } = checks

const verses: Record<Kind, [verse: string, checks: Check[]]> = {
  印: ['月令为印：喜见官，喜印透；忌财来伤印。', [star('官', '喜'), star('印', '喜'), star('财', '忌')]],
  正官: [
    '月令为正官：喜身旺，喜透财露官，喜三合六合；忌七杀与伤官。',
    [strong, star('财', '喜'), star('正官', '喜'), bond, star('七杀', '忌'), star('伤官', '忌')],
  ],
  七杀: ['月令为七杀：喜身旺，有合莫制，有制莫合；忌身弱，忌露正官。', [strong, rein, star('正官', '忌')]],
  财: ['月令为财：喜身旺，喜财露；忌坐刃，忌透比肩。', [strong, star('财', '喜'), blade, star('比', '忌')]],
  食: ['月令为长生之财：喜财透；没有财，只算伤官背禄。', [star('财', '喜')]],
  比: ['建禄旺相：月中无格可取，宜时带偏官。', [hour]],
  杂气官: ['月令为杂气官：喜官透；不透要冲，既透怕冲。', [star('官', '喜'), (each) => clash(each, '官')]],
  杂气财: ['月令为杂气财：喜财透；不透要冲，既透怕冲。', [star('财', '喜'), (each) => clash(each, '财')]],
  杂气印: ['月令为杂气印：喜印透；不透要冲，既透怕冲。', [star('印', '喜'), (each) => clash(each, '印')]],
  余气: ['月令有余气之财：月初生人，喜财露身强。', [star('财', '喜'), strong]],
  自库: ['月令为自家之库：身强少病，宜时带偏官。', [strong, hour]],
}

export function monthVerse(judged: Judged): LunduanMonthVerse {
  const { day, month } = judged.pillars
  const [verse, wanted] = verses[kindIn(day[0]!, month[1]!)]
  const found = wanted.map((check) => check(judged))
  const met = found.filter(([, isMet]) => isMet).length
  return {
    title: `${month[1]}月${day[0]}日歌诀`,
    verse,
    evidence: found.map(([said, isMet]) =>
      isMet === undefined ? said : `${said}，${isMet ? '符合' : '不符'}`,
    ),
    note: `歌诀提到${found.length}件事，本盘符合${met}件。它只看月令与日干，旺衰喜忌以命局总评为准。`,
  }
}
