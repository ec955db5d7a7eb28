import type { ClockParts } from './bazi/chart.ts'
import { asRecord, record } from './read.ts'
import { asItStands, figure, many, maybe, members, words, yes, type Of } from './shape.ts'

/** 铁板神数: the compute type "tieban-view", for a whole chart and for finding the 刻 of a birth. */

/** What only links and the calibration hand on. The app sets none but the chosen 刻, "1" to "8"; the server knows the rest. */
export const tiebanOverrides = [
  'knownConditionsMainNumOverride',
  'taixuan2LiuqinNumber',
  'dingkeKeIndexOverride',
  'dingkeBaseCodeOverride',
  'huangjiMutualNumber',
  'taixuan2OrientationMode',
  'huangjiDayMutualMode',
  'liuqinPreBase',
  'liuqinPostBase',
  'birthBazi',
  'queryBazi',
] as const

type TiebanOverrides = Partial<Record<(typeof tiebanOverrides)[number], string>>

export interface TiebanFamilyFacts {
  fatherZodiac?: string
  motherZodiac?: string
  fatherBranch?: string
  motherBranch?: string
  /** As they were typed. */
  fatherBirthYear?: string
  motherBirthYear?: string
  fatherAlive?: boolean
  motherAlive?: boolean
  /** What the server adopted. */
  [fact: string]: unknown
}

/** All that decides a chart, and how its birth was told. */
export interface TiebanResultParams extends TiebanOverrides {
  method?: string
  gender?: string
  subject?: string
  /** "1990-05-06 08:30", already on standard time, or on the sun's. */
  birthTime?: string
  queryTime?: string
  /** With "early" the day lasts until midnight. Old records say "true-selected" for "true". */
  timeOption?: string
  cityName?: string
  cityLongitude?: number | null
  /** By how many minutes the clocks of a birthplace abroad are ahead of Beijing's. */
  zoneAhead?: number
  dstNoAdjust?: boolean
  dstAdjusted?: boolean
  /** Why the hour isn't sure. */
  hourNote?: string
  assumedTime?: string
  familyFacts?: TiebanFamilyFacts | null
}

export interface TiebanResultRequest {
  action: 'result'
  params: TiebanResultParams & { birthParts?: ClockParts | null[] }
}

export interface TiebanParent {
  birthYear: string
  alive: boolean
}

export interface TiebanCalibrationContext {
  rawParams: TiebanResultParams &
    Pick<TiebanFamilyFacts, 'fatherZodiac' | 'motherZodiac' | 'fatherBranch' | 'motherBranch'>
  /** 1 to 8, 0 while none is chosen. */
  selectedKe: number
  /** 0 to 14. */
  selectedFen: number
  advancedFather: TiebanParent
  advancedMother: TiebanParent
}

export interface TiebanCalibrationRequest {
  action: 'calibration'
  ctx: TiebanCalibrationContext
}

// ---- The chart ----

/** One of the book's sayings. */
const clause = members({
  text: words,
  /** It speaks of the other sex. */
  sexFiltered: yes,
  filterReason: words,
  missing: yes,
})
export type TiebanClause = Of<typeof clause>

const hexagram = {
  name: words,
  /** The trigrams by name. */
  inner: words,
  outer: words,
  /** From the bottom up, 1 for a yang line. Empty when there is nothing to draw. */
  lines: many(figure),
}

const placedHexagram = members({
  ...hexagram,
  /** "六四", its position from 0 at the bottom, its words in the 周易 and what they say today. */
  yuantang: maybe(members({ name: words, position: maybe(figure), quote: words, plain: words })),
})
export type TiebanHexagram = Of<typeof placedHexagram>

const saidHexagram = members({ ...hexagram, shuxu: words, tiaowen: maybe(clause) })

const result = members({
  subject: words,
  gender: words,
  /** 虚岁, null before the birth. */
  age: maybe(figure),
  birth: members({
    solarText: words,
    lunarText: words,
    bazi: members({ year: words, month: words, day: words, time: words }),
  }),
  input: members({ yearGZ: words, monthGZ: words, dayGZ: words, hourGZ: words }),
  tianDiShu: members({ sky: words, skyGua: words, earth: words, earthGua: words }),
  xiantian: maybe(placedHexagram),
  houtian: maybe(placedHexagram),
  dayun: many(
    members({
      /** The double hour that stands on the line. */
      hourZhi: words,
      yinyang: words,
      years: figure,
      ageStart: figure,
      ageEnd: figure,
    }),
  ),
  liuqinGua: maybe(saidHexagram),
  xingyunGua: maybe(saidHexagram),
  kefen: maybe(
    members({
      base: words,
      upGua: words,
      downGua: words,
      huUpGua: words,
      huDownGua: words,
      benmingKe: words,
      items: many(members({ ke: words, benming: yes, shuxu: words, tiaowen: maybe(clause) })),
    }),
  ),
  disclaimer: words,
  summary: members({ methodName: words, primaryHexName: words, primaryMainNum: words }),
})
export type TiebanResult = Of<typeof result>

const projection = members({
  /** The whole text of 导出文本. */
  exportText: words,
  normalizedSections: many(
    members({
      status: words,
      summary: maybe(
        members({ hexName: words, mainNum: words, congNum: words, pnNum: words, momentCn: words }),
      ),
    }),
  ),
  completedCount: figure,
  pendingCount: figure,
})
type TiebanProjection = Of<typeof projection>

export interface TiebanResultView {
  result: TiebanResult
  projection: TiebanProjection
}

export function readTiebanResult(answer: unknown): TiebanResultView {
  const raw = asRecord(answer)
  return { result: result(record(raw, 'result')), projection: projection(record(raw, 'projection')) }
}

// ---- The 刻 of a birth ----

/** The eight 刻 of a double hour, a quarter of an hour each. */
export const keLabels = [
  '初刻',
  '正一刻',
  '正二刻',
  '正三刻',
  '正四刻',
  '正五刻',
  '正六刻',
  '正七刻',
] as const

const parentOption = members({
  zodiac: words,
  branch: words,
  label: words,
  number: words,
  selected: yes,
  suggested: yes,
  fallbackSuggested: yes,
})
export type TiebanParentOption = Of<typeof parentOption>

const parent = members({ options: many(parentOption) })

const calibration = members({
  calibrationGuide: members({
    yearBranch: words,
    yearZodiac: words,
    birth: members({ timePillar: words, baziText: words }),
    calibration: members({
      /** 1 to 8, 0 when unknown: by the clock, and as the server settles it. */
      clockKe: figure,
      clockKeLabel: words,
      chosenKe: figure,
      chosenKeLabel: words,
      displayLabel: words,
      displayMethod: words,
      routeMethod: words,
      changedByParentZodiac: yes,
    }),
    father: parent,
    mother: parent,
    selectedFamilyFacts: asItStands,
  }),
  /** The three columns of the table of 96 刻. */
  ninetySixKeResult: maybe(members({ parentSibling: words, spouse: words, children: words })),
  liuqinKeFenEntries: many(members({ relation: words, description: words, matched: yes })),
  /** The cells that fit the parents. */
  highlightedRange: maybe(members({ ke: figure, startFen: figure, endFen: figure })),
})
export type TiebanCalibrationView = Of<typeof calibration>
export type TiebanGuide = TiebanCalibrationView['calibrationGuide']

export function readTiebanCalibration(answer: unknown): TiebanCalibrationView {
  const raw = asRecord(answer)
  record(raw, 'calibrationGuide')
  return calibration(raw)
}
