import type { YapaiFind, YapaiRoundResult, YapaiShuffle, YapaiTile } from '@contracts/yapai'
import { defineComponent } from 'vue'
import { askFor } from '@/components/form/ask-for'
import { feedback } from '@/host/feedback'
import { castRecords } from '@/mixins/cast-records'
import { lateAnswers } from '@/mixins/late-answers'
import { pageFailureText } from '@/services/charts/failure-text'
import { shuffleYapai, yapaiHistoryKey } from '@/services/methods/yapai'
import { formatDateTimeMinute } from '@/utils/dates/dates'

const undrawn: YapaiRoundResult = { kaishu: 0, level: '--', code: 0, details: [] }

const noDraws = () => ({
  /** The draw that is being cast, 1 to 3. */
  round: 1,
  results: [undrawn, undrawn, undrawn],
  showTilesModal: false,
  isBusy: false,
})

/** Three draws for one question, and the way to their reading. */
export const draws = defineComponent({
  mixins: [castRecords(yapaiHistoryKey), lateAnswers],
  data: () => ({
    question: '',
    /** What was asked when the last draw was cast. */
    drawnFor: '',
    ...noDraws(),
    /** The dominoes as they were last turned, and what they show. */
    tiles: [] as YapaiTile[],
    finds: [] as YapaiFind[],
    /** The result page is on its way: with it the cast is over. */
    isOpening: false,
  }),
  computed: {
    asked(): string {
      return this.question.trim()
    },
    drawn(): number {
      return this.results.filter(({ code }) => code > 0).length
    },
    isComplete(): boolean {
      return this.drawn === 3
    },
  },
  onHide() {
    if (this.isOpening) this.startOver()
    this.isOpening = false
  },
  methods: {
    startOver(): void {
      this.dropAnswers('draw')
      Object.assign(this, noDraws())
    },
    hasQuestion(): boolean {
      if (!this.asked) askFor(this, '所问事项', '请先输入所问事项')
      return this.asked !== ''
    },
    /** What was drawn for one question says nothing of another, but whoever mended a typo keeps it. */
    async checkMatter(): Promise<void> {
      if (!this.drawn || this.asked === this.drawnFor) return
      const { confirm } = await feedback.modal({
        title: '事项改过了',
        content: `已经抽了${this.drawn}次。只改错字可以接着用，换了别的事就要重抽。`,
        confirmText: '重抽',
        cancelText: '接着用',
      })
      if (confirm) this.startOver()
      this.drawnFor = this.asked
    },
    /** One request at a time. True when its answer was wanted and taken. */
    async take<Answer>(
      ask: () => Promise<Answer>,
      use: (answer: Answer) => void,
      otherwise: string,
    ): Promise<boolean> {
      if (this.isBusy) return false
      const isWanted = this.expectAnswer('draw')
      this.isBusy = true
      this.drawnFor = this.asked
      try {
        const answer = await ask()
        if (isWanted()) use(answer)
      } catch (error) {
        if (isWanted()) feedback.toast(pageFailureText(error, otherwise))
        return false
      } finally {
        if (isWanted()) this.isBusy = false
      }
      return isWanted()
    },

    async startDominoDivine(): Promise<void> {
      if (!this.hasQuestion()) return
      await this.checkMatter()
      if (await this.shuffleAndDisplay()) this.showTilesModal = true
    },
    /** Also once more for the same draw: the new result takes the place of the old one. */
    shuffleAndDisplay(): Promise<boolean> {
      const use = ({ tiles, finds, round }: YapaiShuffle) => {
        Object.assign(this, { tiles, finds })
        this.results = this.results.map((result, at) => (at === this.round - 1 ? round : result))
      }
      return this.take(shuffleYapai, use, '洗牌失败，请检查网络')
    },
    async confirmRound(): Promise<void> {
      if (this.isBusy) return
      if (this.round === 3) return this.saveAndGoToResult()
      this.round += 1
      // The button on the page draws it again.
      if (!(await this.shuffleAndDisplay())) this.showTilesModal = false
    },

    async saveAndGoToResult(): Promise<void> {
      if (!this.hasQuestion()) return
      await this.checkMatter()
      if (!this.isComplete || this.isOpening) return
      const record = this.keepRecord(yapaiHistoryKey, {
        id: Date.now(),
        time: formatDateTimeMinute(),
        question: this.asked,
        // By this name the lists of all methods find it.
        matter: this.asked,
        codes: this.results.map(({ code }) => code),
        levels: this.results.map(({ level }) => level),
        kaishus: this.results.map(({ kaishu }) => kaishu),
      })
      // This page is hidden before the call comes back.
      this.isOpening = true
      if (!this.openRecord(record)) this.isOpening = false
    },
  },
})
