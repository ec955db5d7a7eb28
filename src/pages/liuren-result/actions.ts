import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import type { MethodLink } from '@/components/chart/method-links.vue'
import { feedback } from '@/host/feedback'
import { shareMixin } from '@/mixins/share'
import { snapshotMixin } from '@/mixins/snapshot'
import { exportTextFile } from '@/services/api/file-export'
import { pageUrlWithQuery, sanshiUrl } from '@/utils/charts/record-reopen'
import { timestampOf } from '@/utils/dates/birth-clock'
import { castStampQuery } from '@/utils/dates/cast-time'
import { momentText } from '@/utils/dates/dates'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { readingsToShare } from '@/utils/sharing/share-readings'
import { formatDate } from '@/utils/util'
import { lesson } from './lesson'
import { buildLiurenReport, reportTitle } from './report'

/** What people do with the chart. */
export const actions = defineComponent({
  mixins: [lesson, shareMixin, snapshotMixin],
  computed: {
    typeName(): string {
      return this.panMode === 'yinpan' ? '阴盘六壬' : '大六壬'
    },
    /** The moment of the lesson, on the device's clock. */
    shiPanTimestamp(): number {
      const { year, month, day, hour, minute } = this.moment
      return timestampOf([year, month, day, hour, minute])
    },
    methodLinks(): MethodLink[] {
      const { matter, moment, sizhu } = this
      const begin = (icon: string, label: string) => ({
        icon,
        label,
        url: pageUrlWithQuery(`${icon}/${icon}`, { matter }),
      })
      const lesson = { ...castStampQuery(moment), difen: sizhu.hourZhi || '子', difenMode: 'select', matter }
      return [
        begin('qimen', '阴盘奇门'),
        begin('qimen-chuantong', '传统奇门'),
        { icon: 'jinkue', label: '金口诀', url: pageUrlWithQuery('jinkue-result/jinkue-result', lesson) },
        begin('meihua', '梅花易数'),
        begin('liuyao', '六爻排盘'),
        { icon: 'sanshi', label: '三式合一', url: () => sanshiUrl(moment, matter) },
      ]
    },
  },
  onShareAppMessage() {
    const { chuChuan, zhongChuan, moChuan } = this.result.sanChuan
    const isYinpan = this.panMode === 'yinpan'
    const title = !this.hasChart
      ? '大六壬排盘'
      : isYinpan
        ? '阴六壬，排盘'
        : `大六壬 ${chuChuan}${zhongChuan}${moChuan}`
    return { title, path: '/pages/liuren/liuren' }
  },
  methods: {
    shareState(): JsonRecord {
      const { dateStr, matter, sizhu, sanChuanDisplay, siKeDisplay } = this
      const { jieqiInfo, nianMing, xingNian, kongWang, answer, duanyuMatch, jieShuo } = this
      return {
        dateStr,
        matter,
        sizhu,
        sanChuanDisplay,
        siKeDisplay,
        jieqiInfo,
        nianMing,
        xingNian,
        kongWang,
        interpretations: readingsToShare(
          matter ? answer : null,
          ['总断', matter && answer ? '' : duanyuMatch?.verdict.headline],
          ['课义', jieShuo?.keYi],
          ['解曰', jieShuo?.jieYue],
          ['断曰', jieShuo?.duanYue],
        ),
      }
    },
    recordShown(): void {
      if (this.result) this.recordLesson(this.result)
    },
    caseOfChart(): CaseOfChart {
      const { year, month, day, hour, minute, gender, panMode, sizhu, result, matter } = this
      return {
        typeName: this.typeName,
        storageKey: 'liurenCaseList',
        caseDraft: { matter },
        baseData: {
          type: 'liuren_case',
          dateStr: `${momentText(this.moment)} (${this.lunarDate})`,
          year,
          month,
          day,
          hour,
          minute,
          gender,
          panMode,
          sizhu,
          result,
        },
      }
    },
    exportJieshuoText(): void {
      if (!this.hasChart) return feedback.toast('请先排盘')
      const date = formatDate(this.shiPanTimestamp, 'YYYYMMDD')
      exportTextFile(buildLiurenReport(this), `${reportTitle(this)}_${date}.txt`)
    },
    onAiAnalyze(): void {
      openAiChat('liuren')
    },
    getAiPanData(): JsonRecord {
      const { result, typeName, matter, dateStr, panMode, sizhu, kongWang, keTiNames, lunarMonth } = this
      const { year, month, day, hour, minute } = this
      const { sanChuanDisplay, duanKeAnalysis, duanyuMatch, answer } = this
      const { info, pan, siKe, sanChuan, tianJiang, tianJiangInfo, shenSha } = result
      return {
        type: 'liuren',
        typeName,
        matter,
        dateStr,
        panMode,
        year,
        month,
        day,
        hour,
        minute,
        sizhu,
        kongWang,
        keTiNames,
        lunarMonth,
        yueJiang: info.yueJiang,
        zhanShi: info.zhanShi,
        siKe,
        sanChuan,
        tianJiang,
        tianJiangInfo,
        shenSha,
        ...pan,
        sanChuanLiuQin: sanChuanDisplay.map(({ liuqin, tiangan, dizhi }) => `${liuqin} ${tiangan}${dizhi}`),
        // The rest of the analysis is in the judgement, by its steps.
        keGe: duanKeAnalysis?.keGeHints,
        duanyu: duanyuMatch,
        answer,
        // Other lines of 毕法赋 have nothing to do with the question.
        biFa: duanKeAnalysis?.biFaHints.filter(({ isAsked }) => isAsked),
      }
    },
  },
})
