import { readLiuyaoJieshuo, type LiuyaoJieshuoAnswer } from '@contracts/liuyao'
import { defineComponent } from 'vue'
import { computeChart, type ChartOptions } from '@/services/charts/chart-compute'
import { reportBug, unlessBug } from '@/utils/app/crash-reporter'
import { ownCast } from './own-cast'
import { stepping } from './stepping'

export type Reading = LiuyaoJieshuoAnswer | { error: string }

/** The reference reading. It speaks of one chart and one matter, and goes with either. */
export const reading = defineComponent({
  mixins: [stepping, ownCast],
  data: () => ({
    jieshuoData: null as Reading | null,
    jieshuoLoading: false,
    showJieshuoPanel: false,
  }),
  computed: {
    wholeReading(): LiuyaoJieshuoAnswer | null {
      return this.jieshuoData && !('error' in this.jieshuoData) ? this.jieshuoData : null
    },
    readingError(): string {
      return this.jieshuoData && 'error' in this.jieshuoData ? this.jieshuoData.error : ''
    },
    isAsked(): boolean {
      return this.occupy.trim() !== ''
    },
  },
  watch: {
    liuyaoRawForJieshuo() {
      this.dropReading()
      // A question is answered below the chart, whether or not the rest is open.
      if (this.showJieshuoPanel || this.isAsked) void this.buildJieshuo()
    },
  },
  methods: {
    dropReading(): void {
      this.dropAnswers('reading')
      Object.assign(this, { jieshuoData: null, jieshuoLoading: false })
    },
    toggleJieshuoPanel(): void {
      this.showJieshuoPanel = !this.showJieshuoPanel
      if (this.showJieshuoPanel && !this.jieshuoData && !this.jieshuoLoading) void this.buildJieshuo()
    },
    async onOccupyInput(occupy: string): Promise<void> {
      this.occupy = occupy
      this.keepMatter(occupy, this.rawData)
      this.dropReading()
      if (!this.showJieshuoPanel && !this.isAsked) return
      this.jieshuoLoading = true
      if (await this.typingPauses('reading')) await this.buildJieshuo()
    },
    /** The AI page asks for it too. Null when there is none, or when the chart has changed meanwhile. */
    async buildJieshuo(options: ChartOptions = {}): Promise<LiuyaoJieshuoAnswer | null> {
      const raw = this.liuyaoRawForJieshuo
      if (!raw) {
        this.jieshuoData = { error: '排盘数据未就绪' }
        return null
      }
      const isWanted = this.expectAnswer('reading')
      Object.assign(this, { jieshuoData: null, jieshuoLoading: true })
      await this.labelsSettled()
      if (!isWanted()) return null
      const { occupy, gender, benGuaGong, guaShen, guaShenYaoIndex, liuShen, benGua, bianGua } = this
      const request = {
        action: 'buildJieshuo' as const,
        raw,
        occupy,
        gender,
        benGuaGong,
        guaShen,
        guaShenYaoIndex,
        liuShen,
        benGuaName: benGua.guaName,
        bianGuaName: bianGua.guaName,
        shenshaExt: this.liuyaoShenshaExt ?? {},
      }
      let answer: LiuyaoJieshuoAnswer | null = null
      try {
        const read = readLiuyaoJieshuo
        answer = await computeChart('liuyao-jieshuo', request, {
          silent: true,
          loading: false,
          ...options,
          read,
        })
      } catch (error) {
        reportBug(error)
        // The panel says so, and can be tapped.
      }
      if (!isWanted()) return null
      this.jieshuoData = answer ?? { error: unlessBug('解读加载失败，请检查网络后重试') }
      this.jieshuoLoading = false
      return answer
    },
  },
})
