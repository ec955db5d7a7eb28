import type { LunduanPeriod, YingqiCandidate, YingqiCombo } from '../../../contracts/bazi/lunduan.ts'
import { branchRelation } from '../../calendar/branch-relations.ts'
import { clashBranch } from '../../calendar/ganzhi.ts'
import { yearPillar } from '../../calendar/pillars.ts'
import { say, type Line } from '../../classics/listener.ts'
import { specialPillars } from '../bazi/chart.ts'
import { gradePillar } from './grades.ts'
import { isThere, isVisible, lastWorkingAge, type Judged, type PillarGrade } from './judged.ts'
import { opposes } from './luck.ts'
import { branchesOf } from './signs.ts'

/** 应期: the years in which something in the chart is stirred. Each fact that it takes is a line of evidence. */

interface Moment {
  judged: Judged
  luck: string
  year: string
  /** Grades of the luck period and of the year. */
  byLuck: PillarGrade
  byYear: PillarGrade
}

/** A fact that holds, in words, or that doesn't. */
type Fact = string | false

interface Event {
  event: string
  text: Line
  /** Of a year that is over: nothing can be done about it any more. */
  past: Line
  /** The ages to which it can happen. */
  ages?: [from: number, to: number]
  /** All of them must hold. */
  facts(moment: Moment): Fact[]
  /** Whether luck and year do it together. */
  isShared?(moment: Moment): boolean
}

const bladeOf: Record<string, string> = { 甲: '卯', 丙: '午', 戊: '午', 庚: '酉', 壬: '子' }

/** 身宫, which is counted from the hour. */
const bodyPalace = ({ pillars }: Judged) => specialPillars({ pillars }).shenGong.charAt(1)

const bothClash = ({ luck, year }: Moment, branch: string, name: string): Fact[] => [
  clashBranch(luck[1]!) === branch && `大运${luck[1]}冲${name}${branch}`,
  clashBranch(year[1]!) === branch && `流年${year[1]}冲${name}${branch}`,
]

const events: Event[] = [
  {
    event: '岁运并临',
    text: {
      text: '大运与流年同一干支，好坏都加倍，大事分两步走。',
      child: '变化来得集中，一件一件慢慢来。',
    },
    past: '多半好事坏事都来得集中。',
    facts: ({ luck, year }) => [`大运${luck}`, luck === year && `流年${year}，与大运相同`],
    isShared: () => true,
  },
  {
    event: '岁运交争',
    text: {
      text: '大环境与当年的事方向相反，变动多，先稳住手上的。',
      child: '环境容易有变动，先把作息稳住。',
    },
    past: '多半变动多，计划常被打乱。',
    facts: ({ luck, year }) => [
      opposes(luck, year) && `大运${luck[0]}与流年${year[0]}相克`,
      `大运${luck[1]}与流年${year[1]}相冲`,
    ],
    isShared: () => true,
  },
  {
    event: '提纲双冲',
    text: {
      text: '家里与外面的根基都在动，换地方、换安排之前先留退路。',
      child: '住处或学校容易有变动，早一点准备。',
    },
    past: { text: '多半搬过家，或换过地方做事。', child: '多半搬过家，或换过学校。' },
    facts: (moment) => bothClash(moment, moment.judged.pillars.month[1]!, '月令'),
    isShared: () => true,
  },
  {
    event: '身宫双冲',
    text: {
      text: '容易劳累分心，作息与出行都留些空当。',
      child: '容易累，作息排松一些。',
    },
    past: '多半劳累，常常分心。',
    facts: (moment) => bothClash(moment, bodyPalace(moment.judged), '身宫'),
    isShared: () => true,
  },
  {
    event: '婚变',
    text: {
      text: '两人之间容易生出距离，多当面谈。',
      late: '和家里人容易生出距离，多当面谈。',
    },
    past: '两人之间多半有过距离。',
    ages: [22, 70],
    facts: ({ judged, year, byYear, byLuck }) => {
      const { pillars, isMale } = judged
      const [star, name] = isMale ? ['财', '妻星'] : ['官', '夫星']
      const disturbs = ({ stem }: PillarGrade) => (isMale ? stem.family === '比' : stem.god === '伤官')
      const stem = disturbs(byYear)
        ? `流年${byYear.stem.stem}`
        : disturbs(byLuck) && `大运${byLuck.stem.stem}`
      return [
        clashBranch(year[1]!) === pillars.day[1] && `流年${year[1]}冲日支${pillars.day[1]}，夫妻宫动`,
        isThere(judged, star) && `命中有${name}`,
        stem && `${stem}为${isMale ? '比劫，争妻星' : '伤官，伤夫星'}`,
      ]
    },
    isShared: ({ judged, byYear }) =>
      judged.isMale ? byYear.stem.family !== '比' : byYear.stem.god !== '伤官',
  },
  {
    event: '破财',
    text: '开销容易超出计划，大额支出隔一天再定，少替人担保。',
    past: '开销多半超出计划。',
    ages: [22, Infinity],
    facts: ({ judged, byYear, byLuck, year }) => [
      byYear.stem.family === '比' && `流年${byYear.stem.stem}为${byYear.stem.god}`,
      isVisible(judged, '财') && !isVisible(judged, '官') && '财星露在天干，没有官星守着',
      byYear.main.family === '比'
        ? `流年${year[1]}中${byYear.main.stem}也是${byYear.main.god}`
        : byLuck.stem.family === '比' && `大运${byLuck.stem.stem}也是${byLuck.stem.god}`,
    ],
  },
  {
    event: '升迁',
    text: '担子加重，位置也有机会往上走，主动把成果报上去。',
    past: '担子多半加重，位置也有机会往上走。',
    ages: [22, lastWorkingAge],
    facts: ({ judged, byYear, byLuck, luck }) => {
      const brought = [byLuck.stem, byLuck.main].find(({ family }) => family === '财' || family === '官')
      return [
        isThere(judged, '官') && '命中原有官星',
        brought ? `大运${luck}带来${brought.god}` : false,
        byYear.stem.family === '官' && `流年${byYear.stem.stem}为${byYear.stem.god}`,
        byLuck.score > 0 && byYear.score > 0 && '大运与流年都合喜用',
      ]
    },
    isShared: () => true,
  },
  {
    event: '病灾',
    text: {
      text: '身体容易累，按时体检，旧毛病复查。',
      child: '容易累，按时体检，吃好睡足。',
    },
    past: '身体多半容易累。',
    facts: ({ judged, byYear, year }) => {
      const { day, month } = judged.pillars
      const clashed = [day, month].find((pillar) => clashBranch(year[1]!) === pillar[1])
      const isHeavy = ['忌', '仇'].includes(byYear.main.tag)
      return [
        byYear.stem.god === '七杀' &&
          !['用', '喜'].includes(byYear.stem.tag) &&
          `流年${byYear.stem.stem}为七杀，不是喜用`,
        !isVisible(judged, '食') && !isVisible(judged, '印') && '天干没有食伤来制，也没有印来化',
        clashed
          ? `流年${year[1]}冲${clashed === day ? '日支' : '月令'}${clashed[1]}`
          : isHeavy && `流年${year[1]}中${byYear.main.stem}为${byYear.main.tag}神`,
      ]
    },
  },
  {
    event: '凶死',
    text: {
      text: '出行、器械与水火多留一分心，危险的事让给专业的人做。',
      child: '出行、玩水和用火用电，多留一分心。',
    },
    past: '出行、器械或水火上，多半有过惊险。',
    facts: ({ judged, byYear, luck, year }) => {
      const blade = bladeOf[judged.pillars.day[0]!]
      if (!blade || !branchesOf(judged.pillars).includes(blade)) return [false]
      const stirs = (branch: string, name: string): Fact => {
        const relation = branchRelation(branch, blade)
        return ['六冲', '六合', '三合'].includes(relation) && `${name}${branch}与羊刃${blade}${relation}`
      }
      return [
        stirs(luck[1]!, '大运'),
        stirs(year[1]!, '流年'),
        byYear.stem.god === '七杀' && `流年${byYear.stem.stem}为七杀`,
      ]
    },
    isShared: () => true,
  },
]

function candidatesIn(judged: Judged, period: LunduanPeriod, year: number): YingqiCandidate[] {
  const { pillar: luck, startYear, endYear, startAge } = period
  const ganzhi = yearPillar(year)
  const age = startAge + year - startYear
  const moment: Moment = {
    judged,
    luck,
    year: ganzhi,
    byLuck: gradePillar(judged, luck, 'luck'),
    byYear: gradePillar(judged, ganzhi, 'year'),
  }
  return events.flatMap(({ event, text, past, ages: [from, to] = [0, Infinity], facts, isShared }) => {
    if (age < from || age > to) return []
    const evidence = facts(moment)
    if (!evidence.every((fact) => fact !== false)) return []
    return [
      {
        year,
        ganzhi,
        age,
        event,
        scope: isShared?.(moment) ? 'dayun-year' : 'year',
        duanyu: say({ ages: [age] }, year < judged.nowYear ? past : text),
        dayunGanzhi: luck,
        dayunStartYear: startYear,
        dayunEndYear: endYear,
        matches: [{ evidence }],
      },
    ]
  })
}

/** Nobody plans for later, but who is older has years ahead as well. */
const lastAge = 90
const yearsAhead = 10

export function yingqiCombo(judged: Judged): YingqiCombo {
  const { periods, nowYear } = judged
  return {
    periodCount: periods.length,
    candidates: periods
      .flatMap((period) =>
        Array.from(
          { length: period.endYear - period.startYear + 1 },
          (_, at) => period.startYear + at,
        ).flatMap((year) => candidatesIn(judged, period, year)),
      )
      .filter(({ year, age }) => Number(age) <= lastAge || year <= nowYear + yearsAhead),
    yingYuePrinciple: periods.length
      ? '一年之中，多应在与被引动的地支相同、相冲或相合的月份：如冲动子，则看子、午、丑三个月。'
      : '',
  }
}
