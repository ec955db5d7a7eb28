import {
  readLenormandMeta,
  readLenormandReading,
  readTarotCard,
  readTarotMeta,
  readTarotReading,
  type CardReadingRequest,
  type CardRef,
  type CardSpread,
  type Deck,
  type LenormandCard,
  type LenormandMeta,
  type LenormandReadingAnswer,
  type TarotCard,
  type TarotCardDetail,
  type TarotMeta,
  type TarotReadingAnswer,
} from '@contracts/cards'
import { computeChart, type ChartOptions } from '@/services/charts/chart-compute'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import {
  freeId,
  getHistoryRecords,
  keepHistoryRecord,
  type HistoryRecord,
} from '@/utils/records/history-storage'

/** What the pages of both card decks ask, and how they keep a draw. */

export const fetchTarotMeta = (options?: ChartOptions): Promise<TarotMeta> =>
  computeChart('tarot', { action: 'meta' }, { ...options, read: readTarotMeta })

export const fetchTarotCard = (id: string, options?: ChartOptions): Promise<TarotCardDetail | null> =>
  computeChart('tarot', { action: 'card', id }, { ...options, read: readTarotCard })

type Draw = Partial<Omit<CardReadingRequest, 'cards'>> & { cards: readonly Partial<CardRef>[] }

const placeOf = ({ positionName = '', positionDesc = '' }: Partial<CardRef>) => ({
  positionName,
  positionDesc,
})

export const requestTarotReading = (
  { spreadId, question = '', cards }: Draw,
  options?: ChartOptions,
): Promise<TarotReadingAnswer> =>
  computeChart(
    'tarot',
    {
      action: 'reading',
      spreadId: spreadId || 'single',
      question,
      cards: cards.map((card) => ({ id: card.id, isReversed: Boolean(card.isReversed), ...placeOf(card) })),
    },
    { ...options, read: readTarotReading },
  )

let lenormandMeta: Promise<LenormandMeta> | null = null

/** The same for everybody, so it is asked once; after a failure again. */
export function fetchLenormandMeta(): Promise<LenormandMeta> {
  const asked = (lenormandMeta ??= computeChart('lenormand', { action: 'meta' }, { read: readLenormandMeta }))
  asked.catch(() => {
    if (lenormandMeta === asked) lenormandMeta = null
  })
  return asked
}

export const requestLenormandReading = (
  { spreadId = '', question = '', cards }: Draw,
  options?: ChartOptions,
): Promise<LenormandReadingAnswer> =>
  computeChart(
    'lenormand',
    {
      action: 'reading',
      spreadId,
      question,
      cards: cards.map((card) => ({ id: card.id, ...placeOf(card) })),
    },
    { ...options, read: readLenormandReading },
  )

// ---- Records ----

export const cardHistoryKeys = {
  tarot: 'tarotHistory',
  lenormand: 'lenormand_history',
} as const satisfies Record<Deck, string>

interface Place {
  position: { name: string; description: string }
}
export type DrawnTarotCard = Place & TarotCard & { isReversed: boolean }
export type DrawnLenormandCard = Place & LenormandCard & { meaning?: string }

interface DrawnCards {
  tarot: DrawnTarotCard
  lenormand: DrawnLenormandCard
}

const kept: { [Each in Deck]: (card: DrawnCards[Each]) => object } = {
  tarot: ({ id, name, isReversed, keywords, image }) => ({ id, name, isReversed, keywords, image }),
  lenormand: ({ id, name, cn, emoji, suit, rank, keywords, meaning }) => ({
    id,
    name,
    cn,
    emoji,
    suit,
    rank,
    keywords,
    ...(meaning ? { meaning } : {}),
  }),
}

/**
 * One draw is one record, also when the question is the same as before. Answers it as it stands in the list; a full
 * device gives it no `id`, and its reading then belongs to no record.
 */
export function saveReading<Each extends Deck>(
  deck: Each,
  { spread, cards }: { spread: Pick<CardSpread, 'id' | 'name'>; cards: readonly DrawnCards[Each][] },
  question: string,
): HistoryRecord {
  const key = cardHistoryKeys[deck]
  const record = {
    question,
    spreadId: spread.id,
    spreadName: spread.name,
    cards: cards.map((card) => ({
      ...kept[deck](card),
      positionName: card.position.name,
      positionDesc: card.position.description,
    })),
    timestamp: Date.now(),
    createTime: formatDateTimeMinute(),
  }
  return keepHistoryRecord(key, { id: freeId(getHistoryRecords(key)), ...record }) ?? record
}
