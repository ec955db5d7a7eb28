import type {
  LunduanLuckReading,
  LunduanPeriod,
  LunduanTone,
  LunduanYearReading,
  LunduanYearSignal,
} from '../../../contracts/bazi/lunduan.ts'
import { stemsCombine } from '../../calendar/branch-relations.ts'
import { clashBranch, stemElement, stems } from '../../calendar/ganzhi.ts'
import { elementRelation } from '../../calendar/element-relation.ts'
import { yearPillar } from '../../calendar/pillars.ts'
import { firstWorkingAge, say, type Line } from '../../classics/listener.ts'
import { passingStarMarks } from '../bazi/star-marks.ts'
import { gradePillar } from './grades.ts'
import {
  ageIn,
  currentPeriod,
  isChild,
  isRetired,
  lastWorkingAge,
  periodIn,
  type GradedStem,
  type Judged,
} from './judged.ts'

/** How the ten-year periods and the single years go. */

export const rules = (stem: string, other: string): boolean =>
  elementRelation(stemElement(stem), stemElement(other)) === 'rules'

/** 天克地冲: the stems fight and the branches clash. */
export const opposes = ([stem, branch]: string, [other, otherBranch]: string): boolean =>
  (rules(stem!, other!) || rules(other!, stem!)) && clashBranch(branch!) === otherBranch

/** What a time turns on, by what its stem is to the day's: for infants, children, the young, grown-ups and the old. */
const focuses = new Map(
  `
  比肩 玩伴与家里人 玩伴与同学 同学与朋友 同辈与合作 老友往来
  劫财 兄弟姐妹 兄弟姐妹与分享 朋友与花钱 人情与开销 人情与家用
  食神 吃睡与玩耍 兴趣与口福 兴趣与才艺 手艺与生活 口福与兴致
  伤官 学说话与学样 表达与点子 表达与主见 表达与作品 爱好与聊天
  偏财 出门见识 见识与玩耍 人缘与见识 机会与人情 走动与见识
  正财 动手与玩耍 手工与零花钱 手艺与零花钱 收入与家庭 积蓄与家里人
  七杀 胆量与安全 胆量与管教 压力与考试 压力与突破 身体与作息
  正官 作息与规矩 规矩与功课 规矩与名次 责任与名声 日常安排与规矩
  偏印 大人的看护 好奇心与课外书 钻研与独处 钻研与进修 静养与琢磨
  正印 长辈的照顾 读书与长辈的照顾 学业与长辈的支持 学习与长辈的支持 休养与读书
  `
    .trim()
    .split('\n')
    .map((row) => row.trim().split(' '))
    .map(([god, ...words]) => [god!, words]),
)

/** Up to which age; the year of birth counts. */
const stages = [6, 12, firstWorkingAge - 1, lastWorkingAge, Infinity]

export const focusAt = (age: number | null, god: string): string =>
  focuses.get(god)![age === null ? 3 : stages.findIndex((to) => age <= to)]!

/** In whose words ten years are told: those of their middle, and while they run, those of today's age. */
const toldAge = (judged: Judged, period: LunduanPeriod): number =>
  (judged.nowYear && period === currentPeriod(judged) && ageIn(judged, judged.nowYear)) || period.startAge + 5

/** What a grade means. What befalls nobody is left out: death isn't in the pillars, and a slow time is an advice. */
export const paces: Record<string, { text: string; child?: string; youth?: string; late: string }> = {
  顺: { text: '多有进展', child: '样样顺当', youth: '多有进展', late: '精神好，事情顺心' },
  平顺: { text: '稳中有进', child: '平平顺顺', youth: '稳中有进', late: '平稳顺心' },
  平: { text: '有得有失', child: '按自己的步子来', late: '有得有失' },
  缓: { text: '进展慢些，先把手上的做稳', child: '慢慢来，不和别人比', late: '慢慢来，不赶时间' },
  守: {
    text: '费力的事多，一步一步来，留足余地',
    child: '容易累着，吃好睡足最要紧',
    late: '费神的事放一放，多歇息',
  },
}

/** Of a time that has gone by he knows better himself. */
const pastPaces: Record<string, Line> = {
  顺: { text: '多半有进展', child: '多半样样顺当', youth: '多半有进展' },
  平顺: { text: '多半稳中有进', child: '多半平平顺顺', youth: '多半稳中有进' },
  平: { text: '多半有得有失', child: '多半有顺有不顺', youth: '多半有得有失' },
  缓: { text: '多半进展慢些', child: '多半比别人慢些', youth: '多半进展慢些' },
  守: '多半费力些',
}

/** When stem and branch pull different ways. */
export const halfPaces = {
  first: {
    ahead: {
      text: '前五年有进展，后五年放慢，及早留余地',
      child: '前五年长得快，后五年放慢些',
      youth: '前五年有进展，后五年放慢些',
      late: '前五年顺心，后五年多歇息',
    },
    past: { text: '多半前五年有进展，后五年放慢', child: '多半前五年顺当，后五年平常' },
  },
  second: {
    ahead: {
      text: '前五年费力些，后五年渐渐打开局面',
      child: '前五年慢慢来，后五年长得快',
      youth: '前五年费力些，后五年好起来',
      late: '前五年多歇息，后五年顺心',
    },
    past: { text: '多半前五年费力，后五年打开局面', child: '多半前五年费力，后五年顺起来' },
  },
}

const isOver = (judged: Judged, period: LunduanPeriod): boolean =>
  !!judged.nowYear && period.endYear < judged.nowYear && period !== currentPeriod(judged)

/** The first good year of a period, of which only one half may be good. */
const goodFrom = (judged: Judged, { pillar, startYear }: LunduanPeriod): number =>
  startYear + (gradePillar(judged, pillar, 'luck').betterHalf === 'second' ? 5 : 0)

/** How the ten years go, in words. After a slow time somebody wants to know when it ends. */
function paceOf(judged: Judged, period: LunduanPeriod): string {
  const { grade, tone, betterHalf } = gradePillar(judged, period.pillar, 'luck')
  const when = isOver(judged, period) ? 'past' : 'ahead'
  const listener = { ages: [toldAge(judged, period)] }
  if (betterHalf) return say(listener, halfPaces[betterHalf][when])
  if (when === 'past') return say(listener, pastPaces[grade]!)
  const next = judged.periods[judged.periods.indexOf(period) + 1]
  const turns = tone === 'xiong' && next && gradePillar(judged, next.pillar, 'luck').tone === 'ji'
  return `${say(listener, paces[grade]!)}${turns ? `；${goodFrom(judged, next)}年起转顺` : ''}`
}

/**
 * When the useful element is wrong, every period is reversed. So he shall hold the last clear one against what he
 * remembers, before he plans by the others.
 */
function lookBack(judged: Judged, period: LunduanPeriod): string[] {
  // The old plan by the day, not by ten years.
  if (period !== currentPeriod(judged) || isRetired(ageIn(judged, judged.nowYear))) return []
  const told = judged.periods.slice(0, judged.periods.indexOf(period)).findLast(({ endAge, pillar }) => {
    const { grade, betterHalf } = gradePillar(judged, pillar, 'luck')
    return endAge > 16 && grade !== '平' && !betterHalf
  })
  return told
    ? [
        `先对一对${told.pillar}运（${told.startYear}–${told.endYear}年）：说得对，后面的可作参考；说反了，就别按它安排大事。`,
      ]
    : []
}

const signed = (score: number) => (score > 0 ? `+${score}` : String(score))

/** What a practitioner checks, unsoftened. The sum stands first, since some pages show it alone. */
function reasonsOf(judged: Judged, pillar: string): string[] {
  const graded = gradePillar(judged, pillar, 'luck')
  const { score, grade, byStem, byBranch, group, isSpent, openness, betterHalf } = graded
  const [stem, branch] = [pillar[0]!, pillar[1]!]
  const lines: [is: unknown, line: string][] = [
    [true, `天干${stem}${signed(byStem)}，地支${branch}${signed(byBranch)}计两份，合计${signed(score)}`],
    [group, `${branch}与命中会成${group?.branches}，地支按${group?.element}算`],
    [isSpent, '身强宜泄：食伤多算一分，官杀少算一分'],
    [betterHalf, '干支一喜一忌：前五年看天干，后五年看地支'],
    [openness === '中和', '中和之命，喜忌难分，十年好坏只作参考'],
    [openness === '极弱', '极弱之命，扶与从两说相反，只作参考'],
    [grade === '守', '忌仇当运，旧书断为刑耗；寿数从命式看不出'],
  ]
  return lines.filter(([is]) => is).map(([, line]) => line)
}

/** 庚为偏财，属金（用） */
const told = ({ stem, god, tag }: GradedStem) => `${stem}为${god}，属${stemElement(stem)}（${tag}）`

/** The stars that people ask about a year, and what they mean. */
export const yearStars: [type: string, label: string, meaning: Line][] = [
  ['tianyi', '天乙贵人', '容易遇到肯帮忙的人'],
  ['hongluan', '红鸾', { text: '感情上容易有进展', child: '家里容易有喜事', late: '家里容易有喜事' }],
  ['tianxi', '天喜', '家里容易添喜事'],
  ['taohua', '桃花', { text: '人缘好，也容易心动', child: '招人喜欢，伙伴多', late: '招人喜欢，来往的人多' }],
  ['yima', '驿马', '出门、搬家、换环境的机会多'],
  ['lushen', '禄神', { text: '靠自己的本事有收获', child: '手上的本事有长进', late: '手上的本事还有长进' }],
  [
    'yangren',
    '羊刃',
    {
      text: '做事容易冲动，花钱和出行多想一步',
      child: '性子急，容易磕碰，走路当心些',
      late: '性子急，容易磕碰，走路当心些',
    },
  ],
]

function yearsOf(judged: Judged, { startYear, endYear }: LunduanPeriod): LunduanLuckReading['years'] {
  return Array.from({ length: endYear - startYear + 1 }, (_, at) => {
    const year = startYear + at
    const pillar = yearPillar(year)
    const { grade, tone, stem } = gradePillar(judged, pillar, 'year')
    const marks = passingStarMarks(judged, pillar)
    return {
      year,
      pillar,
      shiShen: stem.god,
      grade,
      tone,
      events: yearStars.map(([, label]) => label).filter((star) => marks.includes(star)),
    }
  })
}

/** What ten years turn on, and how they go. */
export function focusOfPeriod(judged: Judged, period: LunduanPeriod): string {
  const { main } = gradePillar(judged, period.pillar, 'luck')
  return `重心在${focusAt(toldAge(judged, period), main.god)}，${paceOf(judged, period)}。`
}

export function luckReadings(judged: Judged): LunduanLuckReading[] {
  const { day } = judged.pillars
  return judged.periods.map((period) => {
    const { pillar, startYear, endYear, startAge } = period
    const { grade, tone, stem, main } = gradePillar(judged, pillar, 'luck')
    const meetsDay = opposes(pillar, day) ? '返吟' : pillar === day ? '伏吟' : ''
    return {
      pillar,
      startYear,
      endYear,
      startAge,
      tone,
      grade,
      text: `${focusOfPeriod(judged, period)}天干${told(stem)}；地支${pillar[1]}中${told(main)}。`,
      notes: [
        ...lookBack(judged, period),
        ...(meetsDay
          ? [
              `大运${pillar}与日柱${day}${meetsDay === '返吟' ? '天克地冲' : '相同'}（${meetsDay}），家里人的事多留心。`,
            ]
          : []),
      ],
      basis: [
        ...reasonsOf(judged, pillar),
        ...(meetsDay ? ['三命通会：岁运与日相对谓之返吟，压日谓之伏吟，二者不利六亲'] : []),
      ],
      years: yearsOf(judged, period),
    }
  })
}

/** Empty when no luck period is in force: in childhood, or when the hour isn't known. */
export function currentLuckLine(judged: Judged): string {
  const period = currentPeriod(judged)
  if (!period) return ''
  const { pillar, startYear, endYear } = period
  const { grade } = gradePillar(judged, pillar, 'luck')
  return `现行${pillar}大运（${startYear}–${endYear}年）：${grade}，${paceOf(judged, period)}。`
}

/** What the year's lord and the birth do to each other (三命通会, 论太岁). */
function yearSignals(judged: Judged, year: number): LunduanYearSignal[] {
  const { pillars, nowYear } = judged
  const pillar = yearPillar(year)
  const [stem, dayStem] = [pillar[0]!, pillars.day[0]!]
  const period = year === nowYear ? currentPeriod(judged) : periodIn(judged, year)
  const helpers = [pillars.year, pillars.month, pillars.hour, period?.pillar ?? '']
    .filter(Boolean)
    .map((each) => each[0]!)
  // Of a year that is over only what happened is told.
  const signal = (
    domain: string,
    tone: LunduanTone,
    [happens, more]: [string, string],
    basis: string,
  ): LunduanYearSignal => ({
    domain,
    tone,
    text: year < nowYear ? `${happens}。` : `${happens}，${more}`,
    basis,
  })
  const signals: (LunduanYearSignal | false)[] = []

  if (stemsCombine(dayStem, stem))
    signals.push(
      signal(
        '牵绊',
        'zhong',
        ['事情容易被人情拖住', '答应要慎重。'],
        `日干${dayStem}与岁干${stem}相合：晦气`,
      ),
    )
  else if (rules(dayStem, stem)) {
    const guard = helpers.find((helper) => rules(helper, dayStem))
    const bond = helpers.find((helper) => stemsCombine(helper, stem))
    const saved = [guard && `有${guard}制${dayStem}`, bond && `有${bond}合${stem}`].filter(Boolean)
    signals.push(
      signal(
        '人际',
        saved.length === 2 ? 'ji' : saved.length ? 'zhong' : 'xiong',
        saved.length === 2
          ? ['和管事的人意见不同也说得开', '有人从中调和。']
          : saved.length
            ? ['容易和管事的人起争执', '好在有人劝得住。']
            : ['容易和管事的人顶起来', '话留三分，凭证留好。'],
        [`日干${dayStem}克岁干${stem}：日犯岁君`, ...saved].join('，'),
      ),
    )
  } else if (rules(stem, dayStem))
    signals.push(
      signal(
        '压力',
        'zhong',
        // Two years running have the same element.
        stems.indexOf(stem) % 2 === 0
          ? ['外来的要求多', '先做最要紧的一件。']
          : ['有人盯着进度', '答应过的事要兑现。'],
        `岁干${stem}克日干${dayStem}：岁伤日干，其祸轻`,
      ),
    )

  signals.push(
    opposes(pillar, pillars.day) &&
      signal(
        '变动',
        'xiong',
        ['变动来得急', '合同、行程与住处都留些余地。'],
        `流年${pillar}与日柱${pillars.day}天克地冲：征太岁`,
      ),
    pillar === pillars.year &&
      signal(
        '本命',
        'zhong',
        ['六十年一回的本命干支', '旧事会重提，身体宜检查一次。'],
        `流年与年柱同为${pillar}：真太岁`,
      ),
    pillar === pillars.day &&
      signal(
        '自身',
        'zhong',
        ['自己的事摆在前面', '来往多，闲话也多。'],
        `流年与日柱同为${pillar}：日年相并`,
      ),
  )
  return signals.filter((each) => each !== false)
}

/** They speak of superiors and of deadlines. */
const ofWork = ['人际', '压力']

/** Two years back and two ahead, from the year of birth on. */
export function yearReadings(judged: Judged): LunduanYearReading[] {
  const { nowYear } = judged
  if (!nowYear) return []
  const years = [-2, -1, 0, 1, 2].map((away) => nowYear + away)
  return years
    .filter((year) => year >= nowYear || (ageIn(judged, year) ?? 1) > 0)
    .map((year) => {
      const age = ageIn(judged, year)
      const pillar = yearPillar(year)
      const { grade, tone, stem } = gradePillar(judged, pillar, 'year')
      const isPast = year < nowYear
      return {
        year,
        pillar,
        grade,
        tone,
        focus: `重心在${focusAt(age, stem.god)}，${say({ ages: [age] }, (isPast ? pastPaces : paces)[grade]!)}。`,
        signals: yearSignals(judged, year).filter(
          ({ domain }) => !isChild(age) && !(isRetired(age) && ofWork.includes(domain)),
        ),
        notes: [],
      }
    })
}
