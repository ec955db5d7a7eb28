import { cardIds, type CardSpread, type Deck } from '@contracts/cards'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { decodeQuery, pages } from '@/host/pages'
import { lateAnswers } from '@/mixins/late-answers'
import { pageFailureText } from '@/services/charts/failure-text'
import {
  cardHistoryKeys,
  saveReading,
  type DrawnLenormandCard,
  type DrawnTarotCard,
} from '@/services/methods/cards'
import { buildRecordReopenUrl } from '@/utils/charts/record-reopen'
import { asSavedRecord } from '@/utils/records/saved-records'
import { historyEntryOfKey } from '@/utils/records/history-registry'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { ownQuestion } from './own-question'
import { isStill } from './shuffle-motion'

/** In place; each order is equally likely. */
export function shuffleArray<Item>(list: Item[]): Item[] {
  for (let last = list.length - 1; last > 0; last -= 1) {
    const other = Math.floor(Math.random() * (last + 1))
    ;[list[last], list[other]] = [list[other]!, list[last]!]
  }
  return list
}

const shuffled = (size: number) => shuffleArray(Array.from({ length: size }, (_, index) => index))

interface Place {
  position: { name: string; description: string }
}

interface CardTable<Card, Drawn> {
  deck: Deck
  fetchDeck: () => Promise<{ cards: Card[]; spreads: CardSpread[] }>
  /** Takes the place of one that the server doesn't know. */
  fallbackSpread?: string
  /** What comes to a card once it is drawn, such as its orientation. */
  turnOver: (
    cards: (Card & Place)[],
    draw: { spreadId: string; question: string },
  ) => Drawn[] | Promise<Drawn[]>
}

/**
 * Draws cards from a whole deck that lies face down. The deck is on the table at once; what its cards are is asked
 * meanwhile, and needed only when they are turned over.
 */
export const cardTable = <Card extends object, Drawn extends DrawnTarotCard | DrawnLenormandCard>({
  deck,
  fetchDeck,
  fallbackSpread,
  turnOver,
}: CardTable<Card, Drawn>) =>
  defineComponent({
    mixins: [ownQuestion, lateAnswers],
    data: () => ({
      spreadId: '',
      spreadName: '',
      cardCount: 1,
      allCards: [] as Card[],
      spread: null as CardSpread | null,
      /** What lies where: place i holds the card `shuffledIndices[i]` of the deck. */
      shuffledIndices: shuffled(cardIds[deck].length),
      /** Of the deck, in the order of drawing. */
      selectedCards: [] as number[],
      /** From the tap until the reading covers the table. */
      submitting: false,
      /** Of the reading that was kept for the cards that lie drawn: opening it again must not keep another. */
      resultUrl: '',
    }),
    computed: {
      remainingCount(): number {
        return Math.max(0, this.cardCount - this.selectedCards.length)
      },
    },
    onLoad(query) {
      this.spreadId = query.spreadId ?? ''
      this.spreadName = decodeQuery(query.spreadName)
      this.question = decodeQuery(query.question)
      const count = Number.parseInt(query.cardCount ?? '', 10) || 1
      this.cardCount = Math.min(Math.max(count, 1), cardIds[deck].length)
      pages.prepare(`/pages/${deck}-result/${deck}-result`)
      void this.loadDeck()
    },
    methods: {
      async loadDeck(): Promise<void> {
        const isWanted = this.expectAnswer('deck')
        try {
          const { cards, spreads } = await fetchDeck()
          if (!isWanted()) return
          const spreadOf = (wanted?: string) => spreads.find(({ id }) => id === wanted)
          this.allCards = cards as typeof this.allCards
          this.spread = spreadOf(this.spreadId) ?? spreadOf(fallbackSpread) ?? null
          if (cards.length !== this.shuffledIndices.length) this.dealCards(cards.length)
        } catch (error) {
          if (isWanted()) feedback.toast(pageFailureText(error, '牌组加载失败，请检查网络'))
        }
      },
      dealCards(size: number): void {
        this.shuffledIndices = shuffled(size)
        this.selectedCards = []
        this.resultUrl = ''
      },
      reshuffleCards(): void {
        if (this.submitting) return
        this.dealCards(this.shuffledIndices.length)
        // Where the cards are seen to move, it would only lie over them.
        if (isStill()) feedback.toast({ title: '已重新洗牌', icon: 'success' })
      },
      /** Draws a card, or puts it back. */
      toggleCard(card: number): void {
        if (this.submitting) return
        const isDrawn = this.selectedCards.includes(card)
        if (!isDrawn && !this.remainingCount) return feedback.toast(`最多选择 ${this.cardCount} 张`)
        this.selectedCards = isDrawn
          ? this.selectedCards.filter((each) => each !== card)
          : [...this.selectedCards, card]
        this.resultUrl = ''
      },
      findCardVisualIndex(card: number): number {
        return this.shuffledIndices.indexOf(card)
      },
      async confirmSelection(): Promise<void> {
        if (this.remainingCount) return feedback.toast(`还需要选择 ${this.remainingCount} 张`)
        if (this.submitting) return
        this.submitting = true
        const page = pages.of(this)
        this.resultUrl ||= await this.keepDraw()
        // Whoever has left the table finds the reading among his records.
        if (!this.resultUrl || !page || !pages.isOnTop(page)) return void (this.submitting = false)
        pages.replace(this.resultUrl, {
          fail: () => {
            this.submitting = false
            feedback.toast('暂时无法打开，请稍后再试')
          },
        })
      },
      /** Answers the address of its reading, "" when there is none. */
      async keepDraw(): Promise<string> {
        const session = captureSession()
        if (!this.spread) await this.loadDeck()
        // Another deck than the one on the table was dealt anew.
        if (!this.allCards.length || this.remainingCount) return ''
        const { spread, question } = this
        if (!spread) {
          feedback.toast('牌阵不存在')
          return ''
        }
        const picked = this.selectedCards.map((card, place) => ({
          ...(this.allCards[card] as Card),
          position: spread.positions[place] ?? { name: `位置${place + 1}`, description: '' },
        }))
        const cards = await turnOver(picked, { spreadId: spread.id, question })
        if (!isSessionCurrent(session)) return ''
        const record = saveReading(deck, { spread, cards: cards as never }, question)
        return buildRecordReopenUrl(asSavedRecord(historyEntryOfKey(cardHistoryKeys[deck])!, record)) ?? ''
      },
    },
  })
