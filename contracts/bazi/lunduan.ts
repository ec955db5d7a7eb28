import { UnreadableField, asRecord, flag, integer, isRecord, listOf, text, type JsonRecord } from '../read.ts'
import { figure, many, maybe, members, named, oneOf, words, type Of, type Shape } from '../shape.ts'

/** Favourable, a warning, or neither. Whatever else a server says is neither. */
export type LunduanTone = 'ji' | 'xiong' | 'zhong'
const tone: Shape<LunduanTone> = oneOf('ji', 'xiong', 'zhong')

/**
 * The judgement of a chart (命理论断), kept with it on the device. It goes back to the server as it came when its
 * statements are asked for ("lunduanView"), so that members which no page reads stay.
 */
export interface LunduanResult extends JsonRecord {
  overview: JsonRecord & { dayGan: string; dayZhi: string }
}

export function readLunduanResult(answer: unknown): LunduanResult {
  const raw = asRecord(answer)
  const { overview } = raw
  if (!isRecord(overview)) throw new UnreadableField('overview')
  return { ...raw, overview: { ...overview, dayGan: words(overview.dayGan), dayZhi: words(overview.dayZhi) } }
}

const kin = members({ parents: words, children: words })

/** What the portrait of the pillars says of one's family. Empty in judgements from before. */
export type LunduanKin = Of<typeof kin>
export const readLunduanKin = ({ overview }: LunduanResult): LunduanKin => kin(overview.kin)

/** What the local server answers to POST /v2/bazi/lunduan/compute. */
export interface LunduanAnswer extends LunduanResult {
  overview: {
    dayGan: string
    dayZhi: string
    wealthLevel: LunduanWealth
    careerHeight: LunduanCareer
    kin: LunduanKin
  }
  yingqiCombo: YingqiCombo
  /** What the judgement was made from: the statements are made from it anew. */
  input: LunduanInput
}

const yingqiCandidate = members({
  year: figure,
  ganzhi: words,
  age: maybe(figure),
  event: words,
  /** "dayun-year" when the luck period and the year are read together. */
  scope: words,
  duanyu: words,
  dayunGanzhi: words,
  dayunStartYear: figure,
  dayunEndYear: figure,
  matches: many(members({ evidence: many(words) })),
})

/** The years in which the judgement's events come due (应期). */
export const readYingqiCombo = members({
  candidates: many(yingqiCandidate),
  /** How many luck periods could be checked; 0 without luck cycles. */
  periodCount: figure,
  /** In which months an event falls. */
  yingYuePrinciple: words,
})

/** How the events are called on the pages: chances, risks, and what luck period and year do to each other. */
export const yingqiEvents: Record<string, { label: string; group: 'good' | 'risk' | 'suiyun' }> = {
  婚变: { label: '感情变动', group: 'risk' },
  破财: { label: '财务波动', group: 'risk' },
  升迁: { label: '发展机会', group: 'good' },
  病灾: { label: '健康留意', group: 'risk' },
  凶死: { label: '安全留意', group: 'risk' },
  岁运并临: { label: '岁运并临', group: 'suiyun' },
  岁运交争: { label: '岁运交争', group: 'suiyun' },
  身宫双冲: { label: '身宫双冲', group: 'suiyun' },
  提纲双冲: { label: '提纲双冲', group: 'suiyun' },
}

export type YingqiCombo = Of<typeof readYingqiCombo>
export type YingqiCandidate = Of<typeof yingqiCandidate>

/** What the judgement and its report are computed from. */
export interface LunduanInput {
  basic: Record<
    'yearGan' | 'yearZhi' | 'monthGan' | 'monthZhi' | 'dayGan' | 'dayZhi' | 'timeGan' | 'timeZhi',
    string
  > & {
    birthYear?: number
    /** By which ages count. */
    lunarYear?: number
    unknownHour: boolean
  }
  /** 1 male, 0 female. */
  gender: 0 | 1
  daYun: LunduanPeriod[]
  /** The `currentYear` of the chart; 0 when it isn't known. */
  nowYear: number
}

export interface LunduanPeriod {
  pillar: string
  startYear: number
  endYear: number
  startAge: number
  endAge: number
  isTongxian: boolean
  /** In force today. */
  isCurrent: boolean
}

/** Takes the chart of the result page as well, with its 1 and 2: whoever isn't 1 is a woman. */
export function readLunduanInput(request: unknown): LunduanInput {
  const raw = asRecord(request)
  const basic = asRecord(raw.basic, 'basic')
  const unknownHour = !!basic.unknownHour
  const hour = (name: string) => (unknownHour ? '' : text(basic, name, ''))
  const birthYear = figure(basic.birthYear ?? raw.birthYear)
  const lunarYear = figure(basic.lunarYear)
  return {
    basic: {
      ...(birthYear && { birthYear }),
      ...(lunarYear && { lunarYear }),
      yearGan: text(basic, 'yearGan'),
      yearZhi: text(basic, 'yearZhi'),
      monthGan: text(basic, 'monthGan'),
      monthZhi: text(basic, 'monthZhi'),
      dayGan: text(basic, 'dayGan'),
      dayZhi: text(basic, 'dayZhi'),
      timeGan: hour('timeGan'),
      timeZhi: hour('timeZhi'),
      unknownHour,
    },
    gender: figure(raw.gender) === 1 ? 1 : 0,
    daYun: listOf(raw, 'daYun', readPeriod),
    nowYear: integer(raw, 'nowYear', 0),
  }
}

function readPeriod(value: unknown): LunduanPeriod {
  const raw = asRecord(value, 'daYun')
  const pillar = text(raw, 'pillar', '')
  return {
    pillar,
    startYear: integer(raw, 'startYear'),
    endYear: integer(raw, 'endYear'),
    startAge: integer(raw, 'startAge'),
    endAge: integer(raw, 'endAge'),
    isTongxian: flag(raw, 'isTongxian', !pillar),
    isCurrent: flag(raw, 'isCurrent', false),
  }
}

/** One sentence on the chart, with what it rests on. */
const readingItem = members({
  tone,
  /** The school that says so; "" when nobody disputes it. */
  school: words,
  /** The group of a line in one of the old books, such as "career" or "lxz-noble". */
  topic: words,
  text: words,
  basis: many(words),
  /** How a line of an old book is to be understood here. Null for the themes of life. */
  reading: maybe(
    members({
      title: words,
      /** What the lines of this topic don't say. */
      boundary: words,
      interpretation: words,
      /** The pillars that meet the rule. */
      evidence: many(words),
      /** What else the chart says about it. */
      context: many(words),
      condition: words,
    }),
  ),
  /** Each line of an old book has its own: it opens and counts by them. */
  sourceIds: many(words),
})

const readingSection = members({
  key: words,
  title: words,
  description: words,
  overview: many(words),
  principles: many(members({ title: words, text: words, basis: many(words) })),
  items: many(readingItem),
})

const monthVerse = members({ title: words, verse: words, evidence: many(words), note: words })

const yearOfLuck = members({
  year: figure,
  pillar: words,
  /** What the year's stem is to the day's. */
  shiShen: words,
  tone,
  /** As in `yearReading`. */
  grade: words,
  /** The stars that stand on the year, such as 桃花. */
  events: many(words),
})

const luckReading = members({
  pillar: words,
  startYear: figure,
  endYear: figure,
  startAge: figure,
  text: words,
  notes: many(words),
  basis: many(words),
  tone,
  /** One or two characters, such as 平顺. */
  grade: words,
  years: many(yearOfLuck),
})

const yearSignal = members({ domain: words, tone, text: words, basis: words })

const yearReading = members({
  year: figure,
  pillar: words,
  focus: words,
  signals: many(yearSignal),
  notes: many(words),
  tone,
  grade: words,
})

const readV3 = members({
  chart: members({ dayGan: words, dayWx: words }),
  summary: many(words),
  currentYunLine: words,
  judgement: members({
    root: members({ level: words }),
    /** `pct`: how much of the chart carries the day's stem, in percent. */
    strength: members({ level: words, pct: figure, basis: many(words) }),
    geju: members({
      name: words,
      grade: words,
      basis: many(words),
      ok: many(words),
      bad: many(words),
      save: many(words),
    }),
    /** Takes the place of `geju` in titles. */
    special: maybe(members({ name: words, basis: many(words) })),
    /** Elements as 木火土金水. */
    yongshen: members({
      method: words,
      yong: words,
      xi: many(words),
      ji: many(words),
      chou: words,
      basis: many(words),
    }),
  }),
  sections: many(readingSection),
  monthVerse: maybe(monthVerse),
  dayun: many(luckReading),
  /** The pillar of the period in force. */
  currentDayun: words,
  liunian: many(yearReading),
})

/** The compute type "bazi-lunduan-v3". */
export type LunduanV3Result = Of<typeof readV3>
export type LunduanSection = Of<typeof readingSection>
export type LunduanReadingItem = Of<typeof readingItem>
export type LunduanMonthVerse = Of<typeof monthVerse>
export type LunduanLuckReading = Of<typeof luckReading>
export type LunduanYearReading = Of<typeof yearReading>
export type LunduanYearSignal = Of<typeof yearSignal>

export function readLunduanV3(answer: unknown): LunduanV3Result {
  if (!isRecord(asRecord(answer).judgement)) throw new UnreadableField('judgement')
  return readV3(answer)
}

const joined = (parts: unknown[], by: string) => parts.map(words).filter(Boolean).join(by)

/** A text, a list, or industries with a direction and a description. */
const industry: Shape<string> = (value) =>
  Array.isArray(value)
    ? joined(value, '、')
    : isRecord(value)
      ? joined([industry(value.industries), value.direction, value.desc], ' | ')
      : words(value)

/** A text, or a description with what to look to. */
const careerStage: Shape<string> = (value) =>
  isRecord(value) ? joined([value.desc, value.focus && `重点：${words(value.focus)}`], '，') : words(value)

/** The best luck periods for something, cut to the years of a grown-up. */
const peakTiming = members({
  /** "ready" when there are any. */
  status: words,
  periods: many(
    members({
      pillar: words,
      startAge: figure,
      endAge: figure,
      startYear: figure,
      endYear: figure,
      dayunStartAge: figure,
    }),
  ),
  /** Why there are none. */
  note: words,
})

const wealth = members({
  level: words,
  totalEstimate: words,
  sources: many(words),
  duanyu: words,
  peakTiming,
})

const career = members({
  level: words,
  titles: many(words),
  industry,
  careerStages: members({ early: careerStage, middle: careerStage, late: careerStage }),
  duanyu: words,
  peakTiming,
})

export type LunduanPeakTiming = Of<typeof peakTiming>
export type LunduanWealth = Of<typeof wealth>
export type LunduanCareer = Of<typeof career>

const itemMembers = members({
  /** One of `lunduanSubSections`, and one of its headings. */
  domain: words,
  subCategory: words,
  /** What the heading is called for somebody of this age; "" leaves it as it is. */
  heading: words,
  title: words,
  text: words,
  verdict: tone,
  /** A year, an age or a luck period. */
  timing: words,
  actionAdvice: words,
  /** The kind of rule behind it, such as 十神分析. */
  source: words,
  /** The stems and branches that it rests on. */
  basis: many(words),
})

const item: Shape<Of<typeof itemMembers>> = (value) => {
  const raw = isRecord(value) ? value : {}
  return itemMembers({ ...raw, text: raw.text || raw.content, verdict: raw.verdict || raw.type })
}

/**
 * The statements of a judgement, sorted by fields of life, as the calendar's "lunduanView" gives them. The calendar
 * client keeps the answer as it came; the view that shows it reads it here.
 */
export const readLunduanViewModel = members({
  /** Null when the judgement that was sent had no estimates. */
  baseInfo: members({ wealthLevel: maybe(wealth), careerHeight: maybe(career) }),
  allItems: many(item),
  /** The years on which a spirit star stands. */
  bottomKeyYears: many(
    members({
      type: words,
      label: words,
      years: many(members({ year: figure, ganZhi: words, reason: words })),
    }),
  ),
  dayunListComputed: many(
    members({
      gan: words,
      zhi: words,
      startYear: figure,
      endYear: figure,
      startAge: figure,
      endAge: figure,
      tags: many(members({ name: words })),
    }),
  ),
  dayunTagDescriptions: named(words),
})

export type LunduanViewModel = Of<typeof readLunduanViewModel>
export type LunduanItem = Of<typeof item>

/** GET /v2/bazi/rizhu-analysis?dayPillar=甲子&age=30. What is "" has no source, and its row goes. */
export const readRizhuAnalysis = members({
  dayPillar: words,
  xingge: words,
  /** Tenths. */
  lianaiNao: words,
  lianaiCore: words,
  chikuName: words,
  chikuDesc: words,
  chikuGrow: words,
  nengliangDesc: words,
  tianfu: words,
})

/** POST /v2/bazi/rizhu-analysis/four-pillars with the stems `yearGan`, `monthGan`, `dayGan`, `hourGan`, and `age`. */
export const readFourPillarSayings = members({
  yearPillar: maybe(members({ image: words, zuye: words, tongNian: words, waiZai: words })),
  monthPillar: maybe(members({ shiye: words, sheHui: words, fuMu: words })),
  /** Null when the hour isn't known. */
  hourPillar: maybe(members({ ziNv: words, wanNian: words, neiXin: words })),
})

export type RizhuAnalysis = Of<typeof readRizhuAnalysis>
export type FourPillarSayings = Of<typeof readFourPillarSayings>

/** The compute type "bazi-report": a text to keep or to send on. */
export interface BaziReportRequest extends Partial<Omit<LunduanInput, 'gender'>> {
  basic: LunduanInput['basic']
  /** 1 male, 0 or 2 female. */
  gender: number
  name: string
  birthTime: string
  nowYear: number
  lunduanResult?: LunduanResult | null
  /** The report on the whole judgement, or … */
  reportVersion?: 3
  /** … on its references alone. */
  reportScope?: 'reference'
}

export function readBaziReport(answer: unknown): { report: string } {
  return { report: text(asRecord(answer), 'report') }
}
