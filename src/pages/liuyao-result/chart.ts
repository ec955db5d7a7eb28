import { emptyLiuyaoDisplay, readLiuyaoShensha, type LiuyaoShenshaAnswer } from '@contracts/liuyao'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { lateAnswers } from '@/mixins/late-answers'
import { privateState } from '@/mixins/private-state'
import { computeChart } from '@/services/charts/chart-compute'
import { pageFailureText } from '@/services/charts/failure-text'
import { reportBug } from '@/utils/app/crash-reporter'
import { fetchLiuyaoView, keepView, type LiuyaoView } from './display'

const stateOf = privateState(() => ({
  /** What was to be shown last. */
  payload: null as JsonRecord | null,
  view: null as LiuyaoView | null,
  /** The question for labels and spirits while it is under way. */
  shensha: null as Promise<void> | null,
}))

const noLabels = () => ({
  /** Labels of the lines and further spirits: they come after the chart, which never waits for them. */
  liuyaoShenshaExt: null as LiuyaoShenshaAnswer | null,
  shenshaExtError: false,
  /** Of the whole hexagram, such as "六冲卦". */
  guaXingTags: [] as string[],
})

const wholeFlags = [
  ['liuChongGua', '六冲卦'],
  ['liuHeGua', '六合卦'],
  ['wholeFuYin', '伏吟卦'],
  ['wholeFanYin', '反吟卦'],
] as const

/** The chart on the page, member by member as the server answers it. */
export const chart = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    ...emptyLiuyaoDisplay(),
    ...noLabels(),
    hexReferenceLoading: false,
    hexReferenceError: '',
    showMoreShenshaFlag: false,
  }),
  computed: {
    hasChart(): boolean {
      return this.yaoDisplay.length > 0
    },
    moreShensha(): LiuyaoShenshaAnswer['moreShensha'] {
      return this.liuyaoShenshaExt?.moreShensha ?? this.moreShenshaFallback
    },
  },
  methods: {
    async initData(payload: JsonRecord, options: { refresh?: boolean } = {}): Promise<void> {
      const isWanted = this.expectAnswer('chart')
      stateOf(this).payload = payload
      // It stands there while the chart is awaited.
      if (!this.hasChart && typeof payload.occupy === 'string') this.occupy = payload.occupy
      Object.assign(this, { hexReferenceLoading: true, hexReferenceError: '' })
      try {
        const view = await fetchLiuyaoView(payload, options)
        if (isWanted()) this.showChart(view)
      } catch (error) {
        if (isWanted()) this.hexReferenceError = pageFailureText(error, '排盘资料加载失败，请检查网络后重试')
      }
      if (isWanted()) this.hexReferenceLoading = false
    },
    retryHexReferences(): void {
      const { payload } = stateOf(this)
      if (payload && !this.hexReferenceLoading) void this.initData(payload, { refresh: true })
    },
    /** Nothing of the chart before stays. */
    showChart(view: LiuyaoView): void {
      stateOf(this).view = view
      Object.assign(this, emptyLiuyaoDisplay(), noLabels(), view.display)
      if (view.shensha) this.showLabels(view.shensha)
      else void this.loadLiuyaoShensha()
    },
    loadLiuyaoShensha(): Promise<void> {
      const state = stateOf(this)
      return (state.shensha = this.askLabels(state.view!).finally(() => (state.shensha = null)))
    },
    async askLabels(view: LiuyaoView): Promise<void> {
      const isWanted = this.expectAnswer('shensha')
      this.shenshaExtError = false
      try {
        const request = { ctx: view.shenshaCtx, view: 'more-v1' as const }
        const read = readLiuyaoShensha
        const shensha = await computeChart('liuyao-shensha', request, { silent: true, read })
        if (!isWanted()) return
        this.showLabels(shensha)
        keepView({ ...view, shensha })
      } catch (error) {
        reportBug(error)
        if (isWanted()) this.shenshaExtError = true
      }
    },
    showLabels(answer: LiuyaoShenshaAnswer): void {
      this.liuyaoShenshaExt = answer
      this.guaXingTags = wholeFlags.flatMap(([flag, tag]) => (answer.wholeFlags[flag] ? tag : []))
      // The lists begin at the bottom line, the rows at the top one.
      this.yaoDisplay = this.yaoDisplay.map((row, at) => ({
        ...row,
        shenshaLabels: answer.movingLabels[5 - at] ?? [],
      }))
    },
    /** For readings, which are better with the labels and can do without. */
    async labelsSettled(): Promise<void> {
      await stateOf(this).shensha
    },
    toggleMoreShensha(): void {
      if (this.moreShensha.length) this.showMoreShenshaFlag = !this.showMoreShenshaFlag
      else feedback.toast('数据加载中')
    },
  },
})
