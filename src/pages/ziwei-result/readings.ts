import { bornOn } from '@contracts/ziwei/chart'
import { buildZiweiLifeBook, type ZiweiBookChapter, type ZiweiBookSource } from '@contracts/ziwei/life-book'
import type { ZiweiKnowledge, ZiweiSayings } from '@contracts/ziwei/readings'
import { defineComponent } from 'vue'
import { afterDrawing } from '@/host/frames'
import type { ComputeError } from '@/services/api/compute-api'
import { pageFailureText } from '@/services/charts/failure-text'
import { fetchPalaceSayings, fetchZiweiKnowledge } from '@/services/methods/ziwei'
import { chart } from './chart'
import { sayingsRequest } from './sayings-request'

/**
 * What is said about the chart. The board shows none of it: the life book, the report and the AI page take it from
 * here, also while they lie above this page, so answers are kept whenever they come.
 */
export const readings = defineComponent({
  mixins: [chart],
  data: () => ({
    knowledgeData: null as ZiweiKnowledge | null,
    knowledgeLoading: false,
    /** The sayings of all palaces. */
    batchSayings: null as ZiweiSayings | null,
    knowledgeError: '',
    /** What is said of the selected palace lies above the chart. */
    showPalaceModal: false,
    palaceModalLoading: false,
  }),
  computed: {
    bookSource(): ZiweiBookSource {
      const { clientName, sex, hourZhi, center, palaces, knowledgeData, batchSayings } = this
      const { palaceDuanyu, yunxian, heluoJifa, classical } = batchSayings ?? {}
      return {
        ...knowledgeData,
        clientName,
        sex,
        birthDate: bornOn(this.birthDate, this.calculationProfile),
        hourZhi,
        center,
        palaces,
        classicalDuanyuData: classical?.length ? classical : knowledgeData?.classicalDuanyuData,
        batchPalaceDuanyuMap: palaceDuanyu,
        batchYunxianDuanyu: yunxian,
        batchHeluoJifa: heluoJifa,
      }
    },
    /** The AI page reads them, too. */
    mingshuChapters(): ZiweiBookChapter[] {
      return this.chartSnapshot ? buildZiweiLifeBook(this.bookSource) : []
    },
  },
  watch: {
    chartSnapshot() {
      void this.refreshZiweiReadings()
    },
  },
  methods: {
    async refreshZiweiReadings(): Promise<void> {
      this.dropAnswers('knowledge', 'sayings')
      Object.assign(this, {
        knowledgeData: null,
        batchSayings: null,
        knowledgeError: '',
        knowledgeLoading: false,
        showPalaceModal: false,
        palaceModalLoading: false,
      })
      const { chartSnapshot } = this
      await afterDrawing()
      if (!chartSnapshot || this.chartSnapshot !== chartSnapshot) return
      void this.loadKnowledge()
      void this.loadBatchPalaceDuanyu()
    },
    async loadKnowledge(): Promise<void> {
      const { center, palaces, horoscope, calculationProfile } = this.chartSnapshot!
      const { birthDate, sex } = this
      const isWanted = this.expectAnswer('knowledge')
      this.knowledgeLoading = true
      try {
        const chart = { center, palaces, horoscope, calculationProfile, birthDate, sex }
        const answer = await fetchZiweiKnowledge(chart)
        if (isWanted()) this.knowledgeData = Object.freeze(answer)
      } catch (error) {
        // A server that has no readings won't have them a moment later.
        const isMissing = (error as ComputeError).statusCode === 404
        if (isWanted() && !isMissing) this.knowledgeError = pageFailureText(error, '解读加载失败，点击重试')
      } finally {
        if (isWanted()) this.knowledgeLoading = false
      }
    },
    /** The sayings come with each chart; without a network they may have failed to. */
    async openPalaceDuanyu(): Promise<void> {
      this.showPalaceModal = true
      if (!this.batchSayings) await this.loadBatchPalaceDuanyu()
    },
    closePalaceModal(): void {
      this.showPalaceModal = false
    },
    async loadBatchPalaceDuanyu(): Promise<void> {
      const isWanted = this.expectAnswer('sayings')
      this.palaceModalLoading = true
      try {
        const answer = await fetchPalaceSayings(sayingsRequest(this.chartSnapshot!))
        if (isWanted()) this.batchSayings = answer && Object.freeze(answer)
      } catch (error) {
        if (isWanted()) this.knowledgeError ||= pageFailureText(error, '部分解读加载失败，点击重试')
      } finally {
        if (isWanted()) this.palaceModalLoading = false
      }
    },
  },
})
