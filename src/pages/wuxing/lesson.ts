import type { MinuteDate, MomentInfo } from '@contracts/calendar'
import type { JsonRecord } from '@contracts/read'
import { readWuxing, type WuxingAnswer, type WuxingRequest } from '@contracts/wuxing-ke'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { remoteResult } from '@/mixins/remote-result'
import { shareMixin } from '@/mixins/share'
import { computeChart } from '@/services/charts/chart-compute'
import { calendarSource, requestCalendarAction } from '@/services/dates/calendar'
import { currentMinuteParts, hourBranch, momentText } from '@/utils/dates/dates'
import type { WuxingCast } from '@/utils/methods/wuxing'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { withReadings } from '@/utils/sharing/share-readings'
import { cast } from './cast'

interface CastOnPage extends WuxingCast {
  castAt: MinuteDate
  methodMoment: MinuteDate
  info: MomentInfo | null
}

async function askForLesson(page: CastOnPage): Promise<WuxingAnswer> {
  const { year, month, day, hour } = page.castAt
  const [lunar, info] = await Promise.all([
    calendarSource.getLunarMonthDay(year, month, day, hour),
    requestCalendarAction('info', page.methodMoment),
  ])
  page.info = info
  const request: WuxingRequest = {
    action: 'divine',
    method: page.methodType,
    month: lunar.lunarMonth,
    day: lunar.lunarDay,
    hour: hourBranch(hour),
    n1: page.numberFirst,
    n2: page.numberSecond,
    timeMinute: page.timeMinute,
  }
  return computeChart('wuxing-ke', request, { silent: true, read: readWuxing })
}

/** The lesson of the cast, and what people do with it. */
export const lesson = defineComponent({
  mixins: [cast, remoteResult(askForLesson), shareMixin],
  computed: {
    /** Without the second name that stands in brackets behind it. */
    useStarName(): string {
      return (this.result?.result.useStar ?? '').replace(/\s*[（(][^）)]*[）)]\s*/g, '')
    },
  },
  methods: {
    /** Only a page that was opened without a cast follows the clock. */
    autoTimeRefresh(): void {
      const now = currentMinuteParts()
      if (momentText(now) === momentText(this.castAt)) return
      this.castAt = now
      void this.retryRemoteResult()
    },
    caseOfChart(): CaseOfChart {
      const { result, matterResults } = this.result!
      const [first] = matterResults
      return {
        storageKey: 'wuxingCaseList',
        caseDraft: {
          matter: this.matter,
          judgment: first ? `${first.name}：${first.text}` : `用星：${this.useStarName}`,
        },
        baseData: {
          type: 'wuxing_case',
          dateStr: this.info!.dateDisplay,
          method: this.methodDisplay,
          sizhu: { ...this.info!.sizhu },
          useStar: result.useStar,
          monthGeneral: result.monthGeneral,
          dayPosition: result.dayPosition,
        },
      }
    },
    onAiAnalyze(): void {
      openAiChat('wuxing')
    },
    getAiPanData(): JsonRecord | null {
      if (!this.result) return null
      const { matter, methodDisplay: method, info } = this
      return { ...this.result, matter, method, dateStr: info!.dateDisplay, sizhu: { ...info!.sizhu } }
    },
    /** In words, for whoever opens the link. */
    shareState(): JsonRecord {
      if (!this.result) return {}
      const { result, matterResults } = this.result
      return withReadings(
        {
          事项: this.matter,
          时间: this.info!.dateDisplay,
          排法: this.methodDisplay,
          月建: result.monthGeneral,
          季节: result.season,
          日宫: result.dayPosition,
          用星: this.useStarName,
          状态: result.relationship,
          解释: result.explanation,
          ...Object.fromEntries(matterResults.map(({ name, text }) => [name, text])),
        },
        '解释',
      )
    },
  },
})
