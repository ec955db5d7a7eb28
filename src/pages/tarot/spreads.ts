import type { CardSpread, Deck } from '@contracts/cards'
import { defineComponent } from 'vue'
import { cardBack } from '@/components/cards/card-back'
import { ownQuestion } from '@/components/cards/own-question'
import { pages } from '@/host/pages'
import { lateAnswers } from '@/mixins/late-answers'
import { pageFailureText } from '@/services/charts/failure-text'
import { fetchLenormandMeta, fetchTarotMeta } from '@/services/methods/cards'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'

/** The question, and the spreads of the chosen deck. */
export const spreads = defineComponent({
  mixins: [ownQuestion, lateAnswers],
  data: () => ({
    topTab: 'tarot' as Deck,
    spreads: [] as CardSpread[],
    spreadsError: '',
  }),
  onLoad({ deck }) {
    if (deck === 'lenormand') this.topTab = deck
    void this.reloadByTab()
    // So that the deck is dealt in one go as soon as a spread is chosen.
    void cardBack.draw()
  },
  methods: {
    async reloadByTab(): Promise<void> {
      const isWanted = this.expectAnswer('spreads')
      const deck = this.topTab
      Object.assign(this, { spreads: [], spreadsError: '' })
      pages.prepare(`/pages/${deck}-draw/${deck}-draw`)
      try {
        const meta = await (deck === 'tarot' ? fetchTarotMeta() : fetchLenormandMeta())
        if (isWanted()) this.spreads = meta.spreads
      } catch (error) {
        if (isWanted()) this.spreadsError = pageFailureText(error, '牌阵加载失败') || '牌阵加载失败'
      }
    },
    switchTopTab(deck: Deck): void {
      if (deck === this.topTab) return
      this.topTab = deck
      void this.reloadByTab()
    },
    selectAndStart(spreadId: string): void {
      const spread = this.spreads.find(({ id }) => id === spreadId)
      if (!spread) return
      const { id, name, cardCount } = spread
      const query = { spreadId: id, spreadName: name, question: this.question.trim(), cardCount }
      pages.open(pageUrlWithQuery(`${this.topTab}-draw/${this.topTab}-draw`, query))
    },
  },
})
