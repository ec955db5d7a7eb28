import type { GeomancyFigure, GeomancyMethod, GeomancyReading } from '@contracts/geomancy'
import { defineComponent } from 'vue'
import { castMoment } from '@/mixins/cast-moment'
import { lateAnswers } from '@/mixins/late-answers'
import { privateState } from '@/mixins/private-state'
import { pageFailureText } from '@/services/charts/failure-text'
import { fetchGeomancyMeta, requestGeomancyReading, type GeomancyCast } from '@/services/methods/geomancy'
import { reportBug } from '@/utils/app/crash-reporter'
import { clockText, isoDate } from '@/utils/dates/dates'
import { randomText } from '@/utils/random-text'

const newSeed = () => `G-${Date.now().toString(36)}-${randomText(6)}`

/** So that a sentence is asked once and not letter by letter. */
const typingMs = 400

const timerOf = privateState(() => ({ id: undefined as ReturnType<typeof setTimeout> | undefined }))

/** What is chosen for a chart, and how that chart looks before it is cast. */
export const form = defineComponent({
  mixins: [castMoment, lateAnswers],
  data: () => ({
    topics: [] as { key: string; label: string }[],
    figures: [] as GeomancyFigure[],
    /** Why there are no topics to choose from. */
    metaError: '',
    matter: '',
    /** "" until somebody picks one: the server tells it from the question then. */
    topicKey: '',
    method: 'random' as GeomancyMethod,
    /** The four mothers of a random chart follow from it. */
    seed: newSeed(),
    manualMotherIndexes: [0, 1, 2, 3],
    previewResult: null as GeomancyReading | null,
    /** The cast, as a text, to which the preview belongs. */
    previewOf: '',
    isPreviewFailed: false,
  }),
  computed: {
    shownTopic(): string {
      return this.topicKey || this.previewResult?.meta.topic.key || 'general'
    },
    isRandomMethod(): boolean {
      return this.method === 'random'
    },
    manualMothers(): (GeomancyFigure | null)[] {
      return this.manualMotherIndexes.map((index) => this.figures[index] ?? null)
    },
    cast(): GeomancyCast {
      return {
        matter: this.matter.trim(),
        topicKey: this.topicKey,
        method: this.method,
        seed: this.seed,
        motherKeys: this.manualMothers.map((figure) => figure?.key ?? ''),
      }
    },
    castText(): string {
      return this.topics.length ? JSON.stringify(this.cast) : ''
    },
    isPreviewCurrent(): boolean {
      return this.previewResult !== null && this.previewOf === this.castText
    },
  },
  watch: {
    method: 'refreshSeed',
    castText(_text: string, before: string) {
      const isTyping = before !== '' && JSON.parse(before).matter !== this.cast.matter
      this.dropAnswers('preview')
      clearTimeout(timerOf(this).id)
      timerOf(this).id = setTimeout(() => void this.loadPreview(), isTyping ? typingMs : 0)
    },
  },
  onLoad() {
    void this.loadMeta()
  },
  onUnload() {
    clearTimeout(timerOf(this).id)
  },
  methods: {
    pickTopic(key: string): void {
      if (key !== this.shownTopic) this.refreshSeed()
      this.topicKey = key
    },
    refreshSeed(): void {
      if (this.isRandomMethod) this.seed = newSeed()
    },
    async loadMeta(): Promise<void> {
      const isWanted = this.expectAnswer('meta')
      this.metaError = ''
      try {
        const { topics, figures } = await fetchGeomancyMeta({ silent: true })
        if (isWanted()) Object.assign(this, { topics, figures })
      } catch (error) {
        if (isWanted())
          this.metaError = pageFailureText(error, '加载失败，请检查网络') || '加载失败，请检查网络'
      }
    },
    requestReading(): Promise<GeomancyReading> {
      return requestGeomancyReading(this.cast, { date: isoDate(this.castAt), time: clockText(this.castAt) })
    },
    async loadPreview(): Promise<void> {
      const isWanted = this.expectAnswer('preview')
      const previewOf = this.castText
      try {
        const previewResult = await this.requestReading()
        if (isWanted()) Object.assign(this, { previewResult, previewOf, isPreviewFailed: false })
      } catch (error) {
        reportBug(error)
        if (isWanted()) Object.assign(this, { previewResult: null, isPreviewFailed: true })
      }
    },
  },
})
