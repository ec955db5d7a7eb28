import { readCardRefs, readSavedReading, type CardRef, type Deck } from '@contracts/cards'
import { defineComponent } from 'vue'
import { decodeQuery, pages } from '@/host/pages'
import { ownRecord } from '@/mixins/own-record'
import { cardHistoryKeys } from '@/services/methods/cards'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import { canonicalJson } from '@/utils/json'
import { recordTimeMillis } from '@/utils/records/record-time'

interface Draw {
  spreadId: string
  question: string
  cardsParam: CardRef[]
}

/** Nothing is asked for a page without cards. */
export function someCards(cards: CardRef[]): CardRef[] {
  if (!cards.length) throw new Error('没有抽出的牌')
  return cards
}

/** Right after the draw the cards are seen to turn over. */
const freshMs = 5000

/** The cards that a result page was opened with, and the record that keeps them. */
export const drawnCards = (deck: Deck) =>
  defineComponent({
    mixins: [
      ownRecord<Draw>({
        key: cardHistoryKeys[deck],
        isOwn: ({ spreadId, question, cardsParam }, record) =>
          record.spreadId === spreadId &&
          (record.question ?? '') === question &&
          canonicalJson(readCardRefs(record.cards, deck)) === canonicalJson(cardsParam),
      }),
    ],
    data: () => ({
      spreadId: '',
      spreadName: '',
      question: '',
      cardsParam: [] as CardRef[],
      /** Of the draw, in ms: an old reading wears its own date. */
      drawnAt: 0,
      isFresh: false,
    }),
    computed: {
      formattedTime(): string {
        return this.drawnAt ? formatDateTimeMinute(new Date(this.drawnAt)) : ''
      },
    },
    onLoad(query) {
      this.spreadId = decodeQuery(query.spreadId)
      this.spreadName = decodeQuery(query.spreadName)
      this.question = decodeQuery(query.question)
      this.cardsParam = readCardRefs(decodeQuery(query.cards), deck)
      const record = this.findOwnRecord()
      // The address still says what was asked at first.
      if (typeof record?.question === 'string') this.question = record.question
      const keptAt = record && (readSavedReading(record).timestamp || recordTimeMillis(record))
      this.drawnAt = keptAt || Date.now()
      this.isFresh = Boolean(keptAt) && Date.now() - this.drawnAt < freshMs
    },
    methods: {
      /** To the page where spreads are chosen: back to it when the reading was opened from there. */
      drawAgain(): void {
        if (pages.below(pages.of(this))?.route === 'pages/tarot/tarot') pages.back()
        else pages.replace(`/pages/tarot/tarot?deck=${deck}`)
      },
    },
  })
