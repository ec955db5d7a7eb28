import type { LineMark, LineSymbol } from '@contracts/liuyao'
import { defineComponent } from 'vue'
import { castRecords } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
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
  mixins: [oneCast, coinRun, castRecords('liuyao_history')],
  data: () => ({
    method: 'time' as LiuyaoMethod,
    /** Places in `yaoOptions`, the bottom line first. */
    yaoSelections: [0, 0, 0, 0, 0, 0],
  }),
  methods: {
    async startPaiPan(): Promise<void> {
      if (this.isCasting || this.isYaoing) return
      const { method } = this
      const question = await this.takeQuestion()
      if (!question) return
      if (method === 'yao') return this.startYaoGua(question)
      const session = captureSession()
      const chosen = this.yaoSelections.map((place) => yaoOptions[place]!)
      const lines =
        method === 'manual'
          ? { yaoList: chosen.map(({ yao }) => yao), yaoMark: chosen.map(({ mark }) => mark) }
          : null
      await this.castOnce(async (isWanted) => {
        const cast = await castQuestion(question, method, lines)
        if (!isWanted() || !isSessionCurrent(session)) return false
        openResult(cast)
        return true
      }, '排盘失败，请重试')
    },
  },
})
