import { readAnswer } from './answer.ts'
import { asRecord, list, record, type JsonRecord } from './read.ts'
import { figure, many, maybe, members, named, oneOf, words, yes, type Of, type Shape } from './shape.ts'

/** Tarot and Lenormand: the compute types "tarot" and "lenormand". Both decks are drawn on the device. */

export type Deck = 'tarot' | 'lenormand'

// ---- The cards ----

const greaterArcana =
  `fool magician high-priestess empress emperor hierophant lovers chariot strength hermit wheel justice hanged-man death
  temperance devil tower star moon sun judgement world`.split(/\s+/)

export const tarotSuits = ['wands', 'cups', 'swords', 'pentacles'] as const
export type TarotSuit = (typeof tarotSuits)[number]

export const tarotRanks = 'ace 2 3 4 5 6 7 8 9 10 page knight queen king'.split(' ')

/**
 * All ids in the deck's order: 78, such as "fool" and "cups-ace", and 36, such as "rider". Records keep them for years,
 * and each is the name of its picture.
 */
export const cardIds: Record<Deck, readonly string[]> = {
  tarot: [...greaterArcana, ...tarotSuits.flatMap((suit) => tarotRanks.map((rank) => `${suit}-${rank}`))],
  lenormand:
    `rider clover ship house tree clouds snake coffin bouquet scythe whip birds child fox bear stars stork dog
    tower garden mountain crossroads mice heart ring book letter man woman lily sun moon key fish anchor cross`.split(
      /\s+/,
    ),
}

/** The face of a card, as a page shows it. */
export const cardImage = (deck: Deck, id: string): string => `/static/images/${deck}/${id}.svg`

// ---- Drawn cards ----

/** A drawn card as it travels between pages and into requests. */
export interface CardRef {
  id: string
  /** Always false in Lenormand, which reads no orientations. */
  isReversed: boolean
  positionName: string
  /** Empty when the place has none. */
  positionDesc: string
}

/**
 * The cards in a page's address, as JSON text, or in a stored record, as a list. What isn't a card of the deck is left
 * out, and so is everything that a record keeps beside these four.
 */
export function readCardRefs(cards: unknown, deck: Deck): CardRef[] {
  const known = new Set(cardIds[deck])
  return many(cardRef)(typeof cards === 'string' ? parsed(cards) : cards)
    .filter(({ id }) => known.has(id))
    .map((card) => (deck === 'tarot' ? card : { ...card, isReversed: false }))
}

const cardRef: Shape<CardRef> = members({
  id: words,
  isReversed: yes,
  positionName: words,
  positionDesc: words,
})

function parsed(json: string): unknown {
  try {
    return JSON.parse(json)
  } catch {
    return undefined
  }
}

// ---- What the decks and spreads are: action "meta" ----

const spread = members({
  id: words,
  name: words,
  cardCount: figure,
  /** "quick" and "focus" have labels of their own. */
  tone: words,
  description: words,
  /** One for each card, in the order of drawing. */
  positions: many(members({ name: words, description: words })),
})
export type CardSpread = Of<typeof spread>

const tarotCardMembers = {
  id: words,
  /** Stands for an empty id in lists. */
  key: words,
  name: words,
  englishName: words,
  arcana: oneOf('major', 'minor'),
  /** Empty for the greater arcana. */
  suit: oneOf(...tarotSuits, ''),
  keywords: many(words),
  image: words,
}
const tarotCard = members(tarotCardMembers)
export type TarotCard = Of<typeof tarotCard>

const lenormandCard = members({
  id: words,
  name: words,
  /** The Chinese name. */
  cn: words,
  emoji: words,
  /** Of the playing card in its corner: "红桃", "9". */
  suit: words,
  rank: words,
  keywords: many(words),
  image: words,
})
export type LenormandCard = Of<typeof lenormandCard>

const tarotMeta = members({ cards: many(tarotCard), spreads: many(spread) })
export type TarotMeta = Of<typeof tarotMeta>

const lenormandMeta = members({ cards: many(lenormandCard), spreads: many(spread) })
export type LenormandMeta = Of<typeof lenormandMeta>

/** Without a deck there is nothing to draw from: the page then offers to try again. */
const withCards =
  <Answer>(shape: Shape<Answer>) =>
  (answer: unknown): Answer => {
    list(asRecord(answer), 'cards')
    return shape(answer)
  }

export const readTarotMeta = withCards(tarotMeta)
export const readLenormandMeta = withCards(lenormandMeta)

// ---- One tarot card: action "card" ----

/** An empty text has no row. */
const cardMeanings = members({
  core: words,
  love: words,
  career: words,
  money: words,
  advice: words,
  warning: words,
  timing: words,
  person: words,
})
export type CardMeanings = Of<typeof cardMeanings>

/** In the order in which a card's sheet shows them. */
export const meaningLabels: Record<keyof CardMeanings, string> = {
  core: '核心',
  love: '感情',
  career: '事业',
  money: '财务',
  advice: '建议',
  warning: '提醒',
  timing: '时机',
  person: '人物',
}

const tarotCardDetail = members({
  ...tarotCardMembers,
  practical: maybe(members({ upright: cardMeanings, reversed: cardMeanings })),
})
export type TarotCardDetail = Of<typeof tarotCardDetail>

/** Null when the server doesn't know the card. */
export const readTarotCard = (answer: unknown): TarotCardDetail | null =>
  maybe(tarotCardDetail)(asRecord(answer).card)

// ---- Readings: action "reading" ----

export interface CardReadingRequest {
  spreadId: string
  question: string
  cards: readonly CardRef[]
}

const row = members({ label: words, value: words })

const tarotCardInPlace = members({
  ...tarotCardMembers,
  isReversed: yes,
  positionName: words,
  positionDescription: words,
  /** What the card says in its orientation, in a sentence. */
  meaning: words,
})

const tarotInterpretation = members({
  /** "正位" */
  statusLabel: words,
  positionTitle: words,
  summary: words,
  sections: many(row),
})

const comprehensiveReading = members({
  verdict: words,
  /** Shown when there is no verdict. */
  lead: words,
  rows: many(row),
})

export interface SpreadLayout {
  rows: number
  cols: number
  /** [row, column] of each card, from 1. No two cards share a cell. */
  positions: [number, number][]
}

const cell: Shape<[number, number]> = (value) => {
  const [row, column] = many(figure)(value)
  return [row || 1, column || 1]
}

const tarotReading = members({
  cards: many(tarotCardInPlace),
  spread: members({
    name: words,
    layout: maybe<SpreadLayout>(members({ rows: figure, cols: figure, positions: many(cell) })),
  }),
  /** One for each card, in the same order. */
  interpretations: many(tarotInterpretation),
  comprehensiveReading,
  /** Marks name a card by its place in the list. */
  answer: readAnswer,
})
export type TarotReadingAnswer = Of<typeof tarotReading>
export type TarotReadingCard = TarotReadingAnswer['cards'][number]

/** The rows of a server that names its five parts in place of a list. */
const namedRows = {
  pattern: '牌阵气候',
  majorTone: '结构主轴',
  suitTone: '能量落点',
  action: '先做什么',
  outcome: '后续走势',
}

/** Rows without a value are left out. */
export function readTarotReading(answer: unknown): TarotReadingAnswer {
  const reading = withCards(tarotReading)(answer)
  const whole = record(asRecord(answer), 'comprehensiveReading', {})
  const rows = Array.isArray(whole.rows) ? reading.comprehensiveReading.rows : rowsOf(whole)
  return {
    ...reading,
    comprehensiveReading: { ...reading.comprehensiveReading, rows: rows.filter(({ value }) => value) },
  }
}

const rowsOf = (whole: JsonRecord) =>
  Object.entries(namedRows).map(([name, label]) => ({ label, value: words(whole[name]) }))

/** The topics that the page has tabs for, in the order of the tabs. */
export const lenormandTopics = {
  overview: '综合',
  love: '感情',
  work: '工作',
  money: '财务',
  person: '人物',
  timing: '时机',
} as const
export type LenormandTopic = keyof typeof lenormandTopics

const isTopic = (key: string): key is LenormandTopic => Object.hasOwn(lenormandTopics, key)

const lenormandPractical = members({
  /** Above 0 good, below 0 bad, 0 as the neighbouring cards are. */
  polarity: figure,
  verdict: words,
  love: words,
  work: words,
  money: words,
  /** For the topic "person". */
  people: words,
  timing: words,
  do: many(words),
})

const lenormandReading = members({
  /** To be shown first. */
  topic: words,
  topics: many(members({ key: words, label: words })),
  cards: many(
    members({
      id: words,
      cn: words,
      image: words,
      emoji: words,
      positionName: words,
      meaning: words,
      practical: maybe(lenormandPractical),
    }),
  ),
  /** Of neighbouring cards. */
  combos: many(members({ pair: words, text: words })),
  summaries: named(words),
  /** By topic; "overview" stands in for one that is missing. */
  overall: named(members({ verdict: words, rows: many(row) })),
  /** Marks name a card by its place in the list. */
  answer: readAnswer,
})

type LenormandAnswer = Of<typeof lenormandReading>
export type LenormandReadingCard = LenormandAnswer['cards'][number]

export interface LenormandReadingAnswer extends LenormandAnswer {
  topic: LenormandTopic
  /** Those that the page has tabs for. */
  topics: { key: LenormandTopic; label: string }[]
}

export function readLenormandReading(answer: unknown): LenormandReadingAnswer {
  const reading = withCards(lenormandReading)(answer)
  return {
    ...reading,
    topic: isTopic(reading.topic) ? reading.topic : 'overview',
    topics: reading.topics.flatMap(({ key, label }) => (isTopic(key) ? [{ key, label }] : [])),
  }
}

// ---- Stored readings ----

const savedCard = members({
  ...tarotCardMembers,
  cn: words,
  emoji: words,
  isReversed: yes,
  positionName: words,
  positionDesc: words,
})

const savedReading = members({
  question: words,
  spreadId: words,
  spreadName: words,
  cards: many(savedCard),
  /** "2027-01-01 12:30" */
  createTime: words,
  /** Of the draw, in ms. 0 in records that have none. */
  timestamp: figure,
  hasAiAnalysis: yes,
})
export type SavedReading = Of<typeof savedReading>

/** A record of either deck, for lists and for the head of a reopened reading. */
export const readSavedReading: Shape<SavedReading> = savedReading
