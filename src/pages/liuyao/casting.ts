import type { LineMark, LineSymbol } from '@contracts/liuyao'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { castRecords } from '@/mixins/cast-records'
import { failureText } from '@/services/charts/failure-text'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { coinRun } from './coin-run'
import { castQuestion, openResult, type LiuyaoMethod } from './question'

/** What a line set by hand can be. */
export const yaoOptions: readonly { name: string; yao: LineSymbol; mark: LineMark }[] = [
  { name: '少阳', yao: '—', mark: '' },
  { name: '少阴', yao: '--', mark: '' },
  { name: '老阳', yao: '—', mark: '○' },
  { name: '老阴', yao: '--', mark: '×' },
]

/** Finds the hexagram by the chosen way, and opens its chart. */
export const casting = defineComponent({
  mixins: [coinRun, castRecords('liuyao_history')],
  data: () => ({
    method: 'time' as LiuyaoMethod,
    /** Places in `yaoOptions`, the bottom line first. */
    yaoSelections: [0, 0, 0, 0, 0, 0],
    /** Until the chart covers the form. */
    isCasting: false,
  }),
  onHide() {
    this.isCasting = false
  },
  methods: {
    async startPaiPan(): Promise<void> {
      if (this.isCasting || this.isYaoing) return
      const { method } = this
      const question = await this.takeQuestion()
      if (!question) return
      if (method === 'yao') return this.startYaoGua(question)
      this.isCasting = true
      const isAnswerWanted = this.expectAnswer('cast')
      const session = captureSession()
      const isWanted = () => isAnswerWanted() && isSessionCurrent(session)
      const chosen = this.yaoSelections.map((place) => yaoOptions[place]!)
      const lines =
        method === 'manual'
          ? { yaoList: chosen.map(({ yao }) => yao), yaoMark: chosen.map(({ mark }) => mark) }
          : null
      try {
        const cast = await castQuestion(question, method, lines)
        if (isWanted()) openResult(cast)
      } catch (error) {
        this.isCasting = false
        if (!isWanted()) return
        feedback.toast(failureText(error, '排盘失败，请重试'))
      }
    },
  },
})
