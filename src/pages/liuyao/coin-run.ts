import { readLiuyaoCoinLine, type CoinFace, type LiuyaoCoinLine } from '@contracts/liuyao'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { lateAnswers } from '@/mixins/late-answers'
import { privateState } from '@/mixins/private-state'
import { computeChart } from '@/services/charts/chart-compute'
import { bugText, reportBug } from '@/utils/app/crash-reporter'
import { pause } from '@/utils/pause'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import { castQuestion, openResult, question, type Question } from './question'

/** From the hand until the coins lie still. */
export const flightMs = 1500
/** To look at a line before the next throw, and at the whole hexagram before it opens. */
const lookMs = 1000
const lastLookMs = 2000

const throwCoins = (): CoinFace[] => Array.from({ length: 3 }, () => (Math.random() < 0.5 ? 'front' : 'back'))

interface Run {
  question: Question
  session: SessionToken
  /** The throw whose line the server hasn't named yet. It is never thrown again: that would be another answer. */
  faces: CoinFace[] | null
}

const stateOf = privateState(() => ({ run: null as Run | null }))

/** Three coins, thrown six times. What has fallen stays, also when the connection breaks. */
export const coinRun = defineComponent({
  mixins: [question, lateAnswers],
  data: () => ({
    isYaoing: false,
    coinSpinning: false,
    /** The line that is being thrown, from 1 at the bottom. */
    currentYao: 1,
    coinFaces: ['front', 'front', 'front'] as CoinFace[],
    /** The bottom line first. */
    yaoResults: [] as LiuyaoCoinLine[],
    yaoError: '',
  }),
  onShow() {
    const { run } = stateOf(this)
    // Somebody else signed in meanwhile: it isn't his question.
    if (run && !isSessionCurrent(run.session)) this.endYaoGua()
  },
  methods: {
    startYaoGua(question: Question): void {
      if (this.isYaoing) return
      stateOf(this).run = { question, session: captureSession(), faces: null }
      Object.assign(this, { isYaoing: true, yaoResults: [], yaoError: '' })
      void this.goOn()
    },
    endYaoGua(): void {
      this.dropAnswers('coins')
      stateOf(this).run = null
      this.isYaoing = false
    },
    /** From where the run stands to its end, or to the next failure. */
    async goOn(): Promise<void> {
      const { run } = stateOf(this)
      if (!run) return
      const isAnswerWanted = this.expectAnswer('coins')
      const isCurrent = () => {
        if (!isSessionCurrent(run.session) && isAnswerWanted()) this.endYaoGua()
        return isAnswerWanted()
      }
      this.yaoError = ''
      try {
        while (this.yaoResults.length < 6) {
          const line = await this.shakeOneYao(run)
          if (!isCurrent()) return
          run.faces = null
          this.coinSpinning = false
          this.yaoResults.push(line)
          await pause(this.yaoResults.length < 6 ? lookMs : lastLookMs)
          if (!isCurrent()) return
        }
        const cast = await castQuestion(run.question, 'yao', linesOf(this.yaoResults), { silent: true })
        if (!isCurrent()) return
        this.endYaoGua()
        openResult(cast)
      } catch (error) {
        if (!isCurrent()) return
        this.coinSpinning = false
        const failure = this.yaoResults.length < 6 ? '爻象加载失败，钱币结果已保留' : '排盘加载失败，请重试'
        this.yaoError = reportBug(error) ? bugText : failure
      }
    },
    /** The server names the line while the coins are in the air. */
    async shakeOneYao(run: Run): Promise<LiuyaoCoinLine> {
      const isThrown = run.faces !== null
      const faces = (run.faces ??= throwCoins())
      Object.assign(this, { currentYao: this.yaoResults.length + 1, coinSpinning: true, coinFaces: faces })
      const [line] = await Promise.allSettled([
        computeChart(
          'liuyao',
          { mode: 'coin', faces },
          { read: readLiuyaoCoinLine, silent: true, loading: false },
        ),
        pause(isThrown ? 0 : flightMs),
      ])
      if (line.status === 'rejected') throw line.reason
      return line.value
    },
    retryYao(): void {
      if (this.yaoError) void this.goOn()
    },
    /** The back key, or the way out when there is no connection. */
    async onLeaveCoins(): Promise<void> {
      if (!this.isYaoing) return
      // Another page may be about to cover this one: then nobody is asked.
      await this.$nextTick()
      const page = pages.of(this)
      if (page && !pages.isOnTop(page)) return
      const { confirm } = await feedback.modal({
        title: '放弃这一卦？',
        content: '已经摇出的爻不会保留。',
        confirmText: '放弃',
        cancelText: '继续',
      })
      if (confirm) this.endYaoGua()
    },
  },
})

const linesOf = (results: readonly LiuyaoCoinLine[]) => ({
  yaoList: results.map(({ yao }) => yao),
  yaoMark: results.map(({ mark }) => mark),
})
