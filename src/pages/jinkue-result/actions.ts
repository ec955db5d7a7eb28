import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import type { MethodLink } from '@/components/chart/method-links.vue'
import { shareMixin } from '@/mixins/share'
import { snapshotMixin } from '@/mixins/snapshot'
import { deliverTextFile } from '@/services/api/file-export'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { visitUrl } from '@/utils/charts/visit'
import { birthClockText, clockAt } from '@/utils/dates/birth-clock'
import { castTimeOf, castTimeQuery } from '@/utils/dates/cast-time'
import { findCastRecord } from '@/utils/records/history-storage'
import { readingsToShare } from '@/utils/sharing/share-readings'
import { formatDate } from '@/utils/util'
import { castUrl } from './cast'
import { buildLessonReport } from './lesson-report'
import { reading } from './reading'

/** What people do with the lesson. */
export const actions = defineComponent({
  mixins: [reading, shareMixin, snapshotMixin],
  computed: {
    methodLinks(): MethodLink[] {
      const { matter } = this
      const withMatter = (name: string) => pageUrlWithQuery(`${name}/${name}`, { matter })
      return [
        { icon: 'qimen', label: '阴盘奇门', url: this.qimenUrl },
        { icon: 'qimen-chuantong', label: '传统奇门', url: withMatter('qimen-chuantong') },
        { icon: 'liuren', label: '大六壬', url: withMatter('liuren') },
        { icon: 'liuyao', label: '六爻排盘', url: withMatter('liuyao') },
        { icon: 'chuxing', label: '出行诀', url: () => visitUrl('chuxing') },
      ]
    },
  },
  onShareAppMessage() {
    return { title: this.matter || `金口诀 - 地分${this.difen}`, path: castUrl(this) }
  },
  methods: {
    /** The lesson itself in words, for whoever opens a link without a picture. */
    shareState(): JsonRecord {
      const { renyuan, guishen, jiangshen, difen, matter, dateDisplay, jieqiDisplay, yuejiang, rikong } = this
      const { yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, hourGan, hourZhi } = this
      return {
        人元: renyuan.gan,
        贵神: `${guishen.ganzhi}（${guishen.name}）`,
        将神: `${jiangshen.ganzhi}（${jiangshen.name}）`,
        地分: difen,
        matter,
        dateDisplay,
        jieqiDisplay,
        yuejiang,
        rikong,
        yearGan,
        yearZhi,
        monthGan,
        monthZhi,
        dayGan,
        dayZhi,
        hourGan,
        hourZhi,
        interpretations: readingsToShare(
          null,
          ['结论', this.jieshuoData?.ironVerdict?.headline],
          ['综断', this.jieshuoData?.conclusionText],
          ['范围', this.jieshuoData?.fandingFanwei],
        ),
      }
    },
    qimenUrl(): string {
      const moment = castTimeOf(clockAt(this.timestamp + this.clockShift), this.sunAhead, this.zoneAhead)
      return pageUrlWithQuery('qimen/qimen', { ...castTimeQuery(moment), matter: this.matter })
    },
    recordShown(): void {
      if (this.findOwnRecord()) return
      const { timestamp, clockShift, sunAhead, zoneAhead, difen, difenMode, matter } = this
      const { renyuan, guishen, jiangshen } = this
      this.recordLike(findCastRecord(this.historyStorageKey, this.castKey), {
        timestamp,
        castClock: birthClockText(clockAt(timestamp + clockShift)),
        sunAhead,
        zoneAhead,
        difen,
        difenMode,
        matter,
        renyuan: renyuan.gan,
        guishen: guishen.ganzhi,
        jiangshen: jiangshen.ganzhi,
      })
    },
    caseOfChart(): CaseOfChart {
      const { timestamp, difen, difenMode, dateDisplay, matter, renyuan, guishen, jiangshen } = this
      return {
        storageKey: 'jinkueCaseList',
        caseDraft: { matter },
        baseData: {
          timestamp,
          difen,
          difenMode,
          dateDisplay,
          dateStr: dateDisplay,
          renyuanGan: renyuan.gan,
          guishenName: guishen.name,
          guishenGanzhi: guishen.ganzhi,
          jiangshenName: jiangshen.name,
          jiangshenGanzhi: jiangshen.ganzhi,
        },
      }
    },
    onDownloadAssistTxt(): void {
      const name = `金口诀断课文本_${formatDate(this.timestamp + this.clockShift, 'YYYYMMDD_HHmm')}.txt`
      void deliverTextFile(buildLessonReport(this), name)
    },
  },
})
