import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import type { MethodLink } from '@/components/chart/method-links.vue'
import { feedback } from '@/host/feedback'
import { shareMixin } from '@/mixins/share'
import { snapshotMixin } from '@/mixins/snapshot'
import { exportTextFile } from '@/services/api/file-export'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { readingsToShare } from '@/utils/sharing/share-readings'
import { formatDate } from '@/utils/util'
import { castStampQuery } from '@/utils/dates/cast-time'
import { castUrl, timeOnPage } from './cast'
import { chosenHexagram } from './chosen-hexagram'
import { buildMeihuaReport } from './report'

/** What people do with the chart. */
export const actions = defineComponent({
  mixins: [chosenHexagram, shareMixin, snapshotMixin],
  computed: {
    methodLinks(): MethodLink[] {
      const { matter, jinkueDifen: difen } = this
      const lesson = { ...castStampQuery(timeOnPage(this)), difen, difenMode: 'select', matter }
      return [
        { icon: 'qimen', label: '阴盘奇门', url: pageUrlWithQuery('qimen/qimen', { matter }) },
        {
          icon: 'qimen-chuantong',
          label: '传统奇门',
          url: pageUrlWithQuery('qimen-chuantong/qimen-chuantong', { matter }),
        },
        { icon: 'jinkue', label: '金口诀', url: pageUrlWithQuery('jinkue-result/jinkue-result', lesson) },
      ]
    },
  },
  onShareAppMessage() {
    return { title: this.matter || `梅花易数 - ${this.benGua.fullName}`, path: castUrl(this) }
  },
  methods: {
    shareState(): JsonRecord {
      const { matter, dongYao, methodName, dateDisplay, jieqiDisplay, yearGZ, monthGZ, dayGZ, hourGZ } = this
      return {
        matter,
        dongYao,
        methodName,
        dateDisplay,
        jieqiDisplay,
        yearGZ,
        monthGZ,
        dayGZ,
        hourGZ,
        benGua: this.benGua.fullName,
        huGua: this.huGua.fullName,
        bianGua: this.bianGua.fullName,
        cuoGua: this.cuoGua.fullName,
        zongGua: this.zongGua.fullName,
        interpretations: readingsToShare(
          this.matter.trim() ? this.answer : null,
          ...(this.cankaoJiedu?.sections.map(({ title, text }) => [title, text] as const) ?? []),
        ),
      }
    },
    caseOfChart(): CaseOfChart {
      const { timestamp, dateDisplay, upperGua, lowerGua, dongYao, methodName, matter } = this
      return {
        storageKey: 'meihuaCaseList',
        caseDraft: { matter },
        baseData: {
          timestamp,
          dateStr: dateDisplay,
          upperGua,
          lowerGua,
          dongYao,
          methodName,
          benGuaName: this.benGua.fullName,
          huGuaName: this.huGua.fullName,
          bianGuaName: this.bianGua.fullName,
        },
      }
    },
    aiAnalysis(): void {
      openAiChat('meihua')
    },
    getAiPanData(): JsonRecord {
      const { matter, timestamp, methodName, dateDisplay, jieqiDisplay, kongwang, cegui, shensha } = this
      const { benGua, huGua, bianGua, cuoGua, zongGua, dongYao, guaciText, yaociList } = this
      const { upperTiYongLabel: upper, lowerTiYongLabel: lower, tiYongJiedu, cankaoJiedu } = this
      return {
        type: 'meihua',
        typeName: '梅花易数',
        occupy: matter,
        timestamp,
        methodName,
        dateDisplay,
        jieqiDisplay,
        kongwang,
        cegui,
        shensha,
        ganZhi: { year: this.yearGZ, month: this.monthGZ, day: this.dayGZ, hour: this.hourGZ },
        benGua,
        huGua,
        bianGua,
        cuoGua,
        zongGua,
        dongYao,
        guaciText,
        yaociList,
        benGuaName: benGua.fullName,
        huGuaName: huGua.fullName,
        bianGuaName: bianGua.fullName,
        answer: this.answer,
        tiYong: { upper, lower, ...tiYongJiedu },
        cankaoJiedu,
      }
    },
    exportMeihuaReport(): void {
      if (!this.hasChart) return feedback.toast('暂无排盘数据')
      const name = `梅花易数_${this.matter || '排盘'}_${formatDate(Date.now(), 'YYYY-MM-DD')}.txt`
      exportTextFile(buildMeihuaReport(this, new Date()), name)
    },
  },
})
