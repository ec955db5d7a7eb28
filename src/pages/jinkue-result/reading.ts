import type {
  JinkueAssistItem,
  JinkueFangwei,
  JinkuePageData,
  JinkuePositionKey,
  JinkuePracticalRequest,
  JinkueReading,
  JinkueReadingExtra,
} from '@contracts/jinkue'
import { defineComponent } from 'vue'
import { lateAnswers } from '@/mixins/late-answers'
import { failureText } from '@/services/charts/failure-text'
import {
  askJinkuePage,
  fetchJinkueAssistItems,
  fetchJinkueDirections,
  fetchJinkueReading,
} from '@/services/methods/jinkue'
import { reportBug, standIn } from '@/utils/app/crash-reporter'
import { lesson } from './lesson'
import { mergeReadings } from './merged-reading'

/** What the lesson says of the matter, and where it points in the house. */
export const reading = defineComponent({
  mixins: [lesson, lateAnswers],
  data: () => ({
    jieshuoData: null as JinkueReading | null,
    readingError: '',
    fangweiFengshui: null as JinkueFangwei | null,
    /** What a server with more books adds to the lesson; asked for once, since it serves the hours beside it too. */
    fengshuiAssistItems: [] as JinkueAssistItem[],
    showJieshuoPanel: false,
  }),
  computed: {
    positions(): Pick<JinkueReadingExtra, JinkuePositionKey> {
      const { renyuan, guishen, jiangshen, difenDisplay } = this
      return { renyuan, guishen, jiangshen, difenDisplay }
    },
    /** The lesson as the server takes it back. */
    jinkuePageData(): JinkuePageData {
      const { renyuan, guishen, jiangshen, difenDisplay } = this
      return {
        ...this.positions,
        renyuanShenshaArr: renyuan.shensha,
        guishenShenshaArr: guishen.shensha,
        jiangshenShenshaArr: jiangshen.shensha,
        difenShenshaArr: difenDisplay.shensha,
        matter: this.matter,
        topic: this.topic,
      }
    },
    readingExtra(): JinkueReadingExtra {
      const { yongYaoSummary, motionSummary, yongYaoKey, rikong, dayGan, siweiGuanxi, yingqi } = this
      return {
        ...this.positions,
        yongYaoSummary,
        motionSummary,
        yongYaoKey,
        rikong,
        dayGan,
        siweiGuanxi,
        yingqi,
        moment: this.castMoment,
        matter: this.matter,
        topic: this.topic,
      }
    },
    practicalRequest(): JinkuePracticalRequest {
      const { yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, hourGan, hourZhi } = this
      const { renyuan, guishen, jiangshen, difenDisplay } = this
      return {
        ...this.readingExtra,
        yearGan,
        yearZhi,
        monthGan,
        monthZhi,
        dayZhi,
        hourGan,
        hourZhi,
        ganZhi: {
          year: yearGan + yearZhi,
          month: monthGan + monthZhi,
          day: dayGan + dayZhi,
          hour: hourGan + hourZhi,
        },
        yuejiang: this.yuejiang,
        xunshou: this.xunshou,
        sidaKongwang: this.sidaKongwang,
        shensha: {
          renyuan: renyuan.shensha.join('、'),
          guishen: guishen.shensha.join('、'),
          jiangshen: jiangshen.shensha.join('、'),
          difen: difenDisplay.shensha.join('、'),
        },
        keTi: '',
        fandingFanwei: '',
        kongSummary: '',
        yongYaoQushiText: '',
        siweiRelations: [],
        yingqiItems: [],
        gender: this.gender,
      }
    },
  },
  methods: {
    /** For a new lesson: nothing that was said of the one before may stand beside it. */
    readLesson(): void {
      Object.assign(this, { jieshuoData: null, fangweiFengshui: null })
      void this.fetchProfessionalJieshuo()
      void this.fetchFangweiFengshui()
    },
    async fetchProfessionalJieshuo(): Promise<void> {
      const isWanted = this.expectAnswer('reading')
      this.readingError = ''
      try {
        const base = await this.buildJieshuoData()
        const practical = await fetchJinkueReading({ ...this.practicalRequest, ...partsOf(base) })
        if (!isWanted()) return
        const merged = mergeReadings(base, practical)
        this.jieshuoData = merged
        const combinedSections = await this.supplementShenshaSections(merged.combinedSections)
        if (isWanted()) this.jieshuoData = { ...merged, combinedSections }
      } catch (error) {
        if (isWanted()) this.readingError = failureText(error)
      }
    },
    /** Only from what a server with more books adds. */
    async buildJieshuoData(): Promise<JinkueReading | null> {
      const items = this.fengshuiAssistItems
      if (!items.length) return null
      const answer = await askJinkuePage('jieshuo', { items, extra: this.readingExtra }).catch(standIn(null))
      return answer?.value ?? null
    },
    async supplementShenshaSections(
      existing: JinkueReading['combinedSections'],
    ): Promise<JinkueReading['combinedSections']> {
      const asked = askJinkuePage('supplement', { data: this.jinkuePageData, existing })
      const sections = await asked.then(({ value }) => value).catch(standIn([]))
      return sections.length ? sections : existing
    },
    async fetchFangweiFengshui(): Promise<void> {
      const isWanted = this.expectAnswer('directions')
      const request = { dayGan: this.dayGan, yongYaoZhi: this.usedPosition?.zhi ?? '' }
      // Worth a table in the reading, not a word when it is missing.
      const directions = await fetchJinkueDirections(request).catch(standIn(null))
      if (isWanted()) this.fangweiFengshui = directions
    },
    async fetchJinkueKbFromApi(): Promise<void> {
      const isWanted = this.expectAnswer('assist')
      try {
        const items = await fetchJinkueAssistItems({ ...this.practicalRequest, difenMode: this.difenMode })
        if (!isWanted() || !items.length) return
        this.fengshuiAssistItems = items
        void this.fetchProfessionalJieshuo()
      } catch (error) {
        reportBug(error)
      }
    },
    async onMatterInput(matter: string): Promise<void> {
      this.setCast({ matter })
      this.keepMatter(matter)
      // What was said to other words goes with them, also when it is still on its way.
      this.dropAnswers('reading')
      Object.assign(this, { jieshuoData: null, readingError: '' })
      if ((await this.typingPauses('typing')) && this.keshiReady) void this.fetchProfessionalJieshuo()
    },
    toggleJieshuoPanel(): void {
      this.showJieshuoPanel = !this.showJieshuoPanel
    },
  },
})

function partsOf(base: JinkueReading | null): Partial<JinkuePracticalRequest> {
  if (!base) return {}
  const { keTi, fandingFanwei, kongSummary, yongYaoQushiText, siweiRelations, yingqiItems } = base
  return { keTi, fandingFanwei, kongSummary, yongYaoQushiText, siweiRelations, yingqiItems }
}
