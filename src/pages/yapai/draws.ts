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
    isComplete(): boolean {
      return this.results.every(({ code }) => code > 0)
    },
  },
  watch: {
    // What was drawn for one question says nothing of another.
    asked: 'startOver',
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
    /** One request at a time. True when its answer was wanted and taken. */
    async take<Answer>(
      ask: () => Promise<Answer>,
      use: (answer: Answer) => void,
      otherwise: string,
    ): Promise<boolean> {
      if (this.isBusy) return false
      const isWanted = this.expectAnswer('draw')
      this.isBusy = true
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
      if (this.hasQuestion() && (await this.shuffleAndDisplay())) this.showTilesModal = true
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

    saveAndGoToResult(): void {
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
