import { UnreadableField, asRecord, isRecord, list, record } from './read.ts'
import { figure, many, maybe, members, oneOf, words, type Of } from './shape.ts'

/** 西方地占: the compute type "geomancy". */

export type GeomancyMethod = 'random' | 'manual'

export interface GeomancyReadingRequest {
  action: 'reading'
  matter: string
  /** "" when nobody picked one. */
  topicKey: string
  method: GeomancyMethod
  /** "2027-01-01T12:30:00", local time. */
  castDateTime: string
  /** The four mothers of a random cast follow from it alone, for as long as records keep it. */
  seed: string
  /** Sent with both methods: in "random" these are the hidden pickers' values, and mean nothing. */
  motherKeys: readonly string[]
}

export const geomancyElements = { fire: '火', air: '风', water: '水', earth: '土' } as const

const geomancyFigure = members({
  key: words,
  zhName: words,
  /** The Latin name. */
  name: words,
  element: words,
  summary: words,
  /** From the top: 1 is one dot, 0 two. */
  lines: many(figure),
})
export type GeomancyFigure = Of<typeof geomancyFigure>

// ---- Action "meta" ----

const geomancyMeta = members({
  /** "general" comes first. */
  topics: many(members({ key: words, label: words })),
  /** All sixteen. The first four are what a manual cast begins with. */
  figures: many(geomancyFigure),
})
export type GeomancyMeta = Of<typeof geomancyMeta>

export function readGeomancyMeta(answer: unknown): GeomancyMeta {
  const raw = asRecord(answer)
  list(raw, 'topics')
  list(raw, 'figures')
  return geomancyMeta(answer)
}

// ---- Action "reading" ----

const house = members({
  index: figure,
  latin: words,
  label: words,
  figure: geomancyFigure,
  houseReading: words,
})
export type GeomancyHouse = Of<typeof house>

const geomancyReading = members({
  meta: members({
    topic: members({ key: words, label: words }),
    method: oneOf('manual', 'random'),
    matter: words,
    castDateTime: words,
  }),
  /** The mothers that were really cast, with both methods. */
  input: members({ motherKeys: many(words), motherLabels: many(words) }),
  verdict: members({ label: words, summary: words }),
  focus: members({ house, supportHouse: house }),
  shield: members({
    mothers: many(geomancyFigure),
    daughters: many(geomancyFigure),
    nieces: many(geomancyFigure),
    rightWitness: geomancyFigure,
    leftWitness: geomancyFigure,
    judge: geomancyFigure,
    reconciler: geomancyFigure,
  }),
  /** The judge's entry has the key "judge". */
  court: many(members({ key: words, label: words, role: words, figure: geomancyFigure })),
  houses: many(house),
  modernSections: many(members({ key: words, label: words, text: words })),
  counts: members({
    /** Null when two elements are level at the top. */
    dominantElement: maybe(members({ key: words, count: figure })),
    qualityCountMap: members({ stable: figure, mobile: figure }),
    repeatedFigures: many(members({ figure: geomancyFigure, count: figure })),
  }),
})
export type GeomancyReading = Of<typeof geomancyReading>

const houseCount = 12

/** Half a chart would be a wrong one: whatever the page draws has to be there. */
export function readGeomancyReading(answer: unknown): GeomancyReading {
  const raw = asRecord(answer)
  for (const path of [
    'meta.topic',
    'verdict',
    'shield.judge',
    'shield.rightWitness',
    'shield.leftWitness',
    'shield.reconciler',
    'focus.house.figure',
    'focus.supportHouse.figure',
    'counts.qualityCountMap',
  ])
    path.split('.').reduce((part, name) => record(part, name), raw)
  list(raw, 'modernSections')
  const houses = list(raw, 'houses')
  if (houses.length !== houseCount || !houses.every((each) => isRecord(each) && isRecord(each.figure)))
    throw new UnreadableField('houses')
  const reading = geomancyReading(answer)
  const { mothers, daughters, nieces } = reading.shield
  if ([mothers, daughters, nieces].some(({ length }) => length !== 4)) throw new UnreadableField('shield')
  return reading
}
