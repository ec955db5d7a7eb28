import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { requestBaziReport } from '@/services/methods/bazi-chart'
import { exportTextFile } from '@/services/api/file-export'
import { failureText } from '@/services/charts/failure-text'
import { buildLunduanInput } from '@/utils/methods/lunduan-input'
import { formatDate } from '@/utils/util'
import { birth } from './birth'
import { judgement } from './judgement'
import { readings } from './readings'
import { request } from './request'

/** The whole judgement, or its references alone. */
export type ReportKind = 'v3' | 'legacy'
const reportTitles = { v3: '命理论断报告', legacy: '命书综述' }

/** The chart and its judgement as a text file. */
export const report = defineComponent({
  mixins: [birth, request, readings, judgement],
  methods: {
    /** Without a kind, what the open panel shows. */
    async onExportLunduan(asked?: ReportKind): Promise<void> {
      const kind = asked ?? (this.readingView === 'legacy' ? 'legacy' : 'v3')
      const isWanted = this.expectAnswer('report')
      this.baziError = ''
      try {
        const text = await this.buildLunduanReport(kind)
        if (!isWanted()) return
        const name = `${reportTitles[kind]}_${this.name || '匿名'}_${formatDate(Date.now(), 'YYYY-MM-DD')}.txt`
        if (text) exportTextFile(text, name)
        else feedback.toast('暂无可导出内容')
      } catch (error) {
        if (isWanted())
          this.failBazi(failureText(error, '报告加载失败，请联网后重试'), () => this.onExportLunduan(kind))
      }
    },
    async buildLunduanReport(kind: ReportKind): Promise<string> {
      const input = buildLunduanInput({ ...this.$data, nowYear: this.currentYear })
      if (!input) return ''
      if (!this.lunduanResult) await this.loadLunduan()
      if (!this.lunduanResult) throw new Error('命理画像未能加载，请稍后重试')
      const { name, birthText, lunduanResult } = this
      const person = { name, birthTime: birthText, lunduanResult }
      const { basic, gender, nowYear } = input
      const answer = await requestBaziReport(
        kind === 'v3'
          ? { ...input, ...person, reportVersion: 3 }
          : { basic, gender, nowYear, ...person, reportScope: 'reference' },
      )
      return answer.report
    },
  },
})
