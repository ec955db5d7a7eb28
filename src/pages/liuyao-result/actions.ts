import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import type { MethodLink } from '@/components/chart/method-links.vue'
import { feedback } from '@/host/feedback'
import { shareMixin } from '@/mixins/share'
import { snapshotMixin } from '@/mixins/snapshot'
import { exportTextFile } from '@/services/api/file-export'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { castStampQuery, castTimeQuery, onDeviceClock } from '@/utils/dates/cast-time'
import { currentMinuteParts } from '@/utils/dates/dates'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { readingsToShare } from '@/utils/sharing/share-readings'
import { formatDate } from '@/utils/util'
import { findCast } from './own-cast'
import { reading } from './reading'
import { buildLiuyaoReport } from './report'
import { lineText, sectionsOf, shortReading } from './reading-texts'
import { recordOf } from './saving'
import { momentOf } from './stepping'

/** What people do with the chart. */
export const actions = defineComponent({
  mixins: [reading, shareMixin, snapshotMixin],
  computed: {
    methodLinks(): MethodLink[] {
      const matter = this.occupy
      return [
        { icon: 'qimen', label: '阴盘奇门', url: this.qimenUrl },
        {
          icon: 'qimen-chuantong',
          label: '传统奇门',
          url: pageUrlWithQuery('qimen-chuantong/qimen-chuantong', { matter }),
        },
        { icon: 'jinkue', label: '金口诀', url: this.jinkueUrl },
        { icon: 'meihua', label: '梅花易数', url: pageUrlWithQuery('meihua/meihua', { matter }) },
      ]
    },
  },
  onShareAppMessage() {
    return { title: `六爻排盘 - ${this.benGua.guaName}`, path: '/pages/liuyao/liuyao' }
  },
  methods: {
    /** The day alone doesn't say for when it was asked. */
    shareState(): JsonRecord {
      const { solarDate, currentHour, currentMinute, occupy, wholeReading: reading } = this
      const { yearGanZhi, monthGanZhi, dayGanZhi, hourGanZhi, benGua, bianGua, yaoDisplay } = this
      const { lunarDate, method, kongWangDay, guaShen, yiMa, taoHua, riLu } = this
      return {
        occupy,
        solarDate: `${solarDate} ${currentHour}:${currentMinute}`,
        yearGanZhi,
        monthGanZhi,
        dayGanZhi,
        hourGanZhi,
        benGua,
        bianGua,
        yaoDisplay,
        lunarDate,
        method,
        kongWangDay,
        guaShen,
        yiMa,
        taoHua,
        riLu,
        interpretations: readingsToShare(
          reading?.answer,
          ['结论', reading?.answer ? '' : reading?.flow.verdict.headline],
          ...(reading
            ? sectionsOf(reading).map(({ title, text }) => [title.replace(/^\d．|：$/g, ''), text] as const)
            : []),
        ),
      }
    },
    /** A question to Qimen is cast for the moment in which it is asked there. */
    qimenUrl(): string {
      return pageUrlWithQuery('qimen-result/qimen-result', {
        ...castTimeQuery(onDeviceClock(currentMinuteParts())),
        matter: this.occupy,
        gender: 'male',
        panMode: '时盘',
        customJu: '',
      })
    },
    jinkueUrl(): string {
      return pageUrlWithQuery('jinkue-result/jinkue-result', {
        ...castStampQuery(momentOf(this.rawData) ?? onDeviceClock(currentMinuteParts())),
        difen: this.hourGanZhi.slice(1) || '子',
        difenMode: 'select',
        matter: this.occupy,
      })
    },
    recordShown(): void {
      const { rawData, occupy } = this
      if (rawData && !this.findOwnRecord())
        this.recordLike(findCast(rawData), { ...recordOf({ ...rawData, occupy }) })
    },
    caseOfChart(): CaseOfChart {
      const { solarDate, lunarDate, benGua, bianGua, benGuaGong, bianGuaGong, method } = this
      const { yearGanZhi, monthGanZhi, dayGanZhi, hourGanZhi, currentHour, currentMinute } = this
      return {
        storageKey: 'liuyaoCaseList',
        caseDraft: { matter: this.occupy },
        baseData: {
          type: 'liuyao_case',
          dateStr: `${solarDate} ${currentHour}:${currentMinute}`,
          solarDate,
          lunarDate,
          benGuaGong,
          bianGuaGong,
          method,
          benGuaName: benGua.guaName,
          bianGuaName: bianGua.guaName,
          yearGanZhi,
          monthGanZhi,
          dayGanZhi,
          hourGanZhi,
        },
      }
    },
    onAiAnalyze(): void {
      // The model weighs it too; it is there before a question is typed.
      if (!this.wholeReading && !this.jieshuoLoading) void this.buildJieshuo()
      openAiChat('liuyao')
    },
    getAiPanData(): JsonRecord {
      const { rawData, occupy, benGua, bianGua, guaXing, guaXingTags, yaoDisplay, wholeReading } = this
      return {
        ...rawData,
        type: 'liuyao',
        typeName: '六爻',
        occupy,
        benGua,
        bianGua,
        // As the board has them: the payload knows neither what a line turns into nor what lies hidden under it.
        guaXing: [guaXing, ...guaXingTags],
        liuYao: yaoDisplay.map(lineText).reverse(),
        ...(wholeReading && { answer: wholeReading.answer, jieshuoCore: shortReading(wholeReading) }),
      }
    },
    async onExportLiuyaoReport(): Promise<void> {
      if (!this.wholeReading && this.liuyaoRawForJieshuo && !(await this.buildJieshuo()))
        return feedback.toast('解读生成失败，请重试')
      const matter = this.occupy.replace(/[\\/:*?"<>|]/g, '') || '未填'
      const name = `六爻参考解读报告_${matter}_${formatDate(Date.now(), 'YYYY-MM-DD')}.txt`
      exportTextFile(buildLiuyaoReport(this, this.jieshuoData), name)
    },
  },
})
