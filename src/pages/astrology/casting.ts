import type {
  AstrologyChartRequest,
  AstrologyCompareRequest,
  AstrologyCompareResult,
  AstrologyPair,
} from '@contracts/astrology'
import { defineComponent, markRaw } from 'vue'
import { starsOfChart, starsOfPair, type ShownStars } from '@/components/stars/shown-stars'
import { privateState } from '@/mixins/private-state'
import { networkState } from '@/services/api/network-guard'
import { failureText } from '@/services/charts/failure-text'
import { requestAstrology } from '@/services/methods/astrology'
import { birthOfTexts } from '@/utils/people/birth'
import { loadPlaces } from '@/services/people/member-place'
import { hoursLater } from './births'
import { starForm } from './form'
import { returnHours } from './kinds'

/** A name is typed letter by letter. */
const typingMs = 600
/** So long the chart before may stay while only its type or hour changes. */
const patienceMs = 600

interface Wanted {
  /** Days and places: with others the old chart goes at once, but for a step past midnight. */
  births: string
  steps: number
  names: string
  /** All that makes another chart. */
  request: string
}

const workOf = privateState(() => ({
  running: new AbortController(),
  delay: undefined as ReturnType<typeof setTimeout> | undefined,
  asked: null as Wanted | null,
}))

/** The chart of what stands in the form. It follows the form by itself. */
export const casting = defineComponent({
  mixins: [starForm],
  data: () => ({
    /** What is on the screen, and the request that it answers. */
    stars: null as ShownStars | null,
    chartInput: null as AstrologyChartRequest | AstrologyCompareRequest | null,
    /** Whose chart it is. */
    shownName: '',
    compared: null as AstrologyCompareResult | null,
    shownPair: 0,
    isCasting: false,
    castError: '',
  }),
  computed: {
    wanted(): Wanted {
      const people = this.compareMode ? this.participants : [this.birth]
      const { date, site } = this.target
      return {
        births: JSON.stringify([people.map((person) => [person.date, person.site]), date, site]),
        steps: this.steps,
        names: JSON.stringify(people.map(({ name }) => name)),
        request: JSON.stringify(this.buildAstrologyRequest()),
      }
    },
    pair(): AstrologyPair | null {
      return this.compared?.pairs[this.shownPair] ?? null
    },
  },
  watch: {
    wanted(now: Wanted) {
      // Not the form before, but the chart that is there or on its way.
      const before = workOf(this).asked!
      if (now.names === before.names && now.request === before.request) return
      const isSamePeople = now.births === before.births || now.steps !== before.steps
      const isTyped = isSamePeople && now.names !== before.names
      if (!isSamePeople || isTyped) this.clearAstrologyResults()
      workOf(this).asked = now
      this.castError = ''
      this.castSoon(isTyped ? typingMs : 0)
    },
  },
  onLoad() {
    workOf(this).asked = this.wanted
    this.$watch(() => networkState.online, this.retryCast)
    // For whoever is picked then: before the first chart nobody waits for the places.
    void this.generateAstrologyChart().then(() => this.stars && loadPlaces())
  },
  onShow() {
    this.retryCast()
  },
  onUnload() {
    this.stopCasting()
  },
  methods: {
    /** What failed without a network may come now. */
    retryCast(): void {
      if (this.castError && networkState.online) void this.generateAstrologyChart()
    },
    stopCasting(): void {
      const work = workOf(this)
      clearTimeout(work.delay)
      work.running.abort()
      this.isCasting = false
    },
    clearAstrologyResults(): void {
      Object.assign(this, { stars: null, chartInput: null, compared: null })
    },
    castSoon(delayMs: number): void {
      this.stopCasting()
      if (!delayMs) return void this.generateAstrologyChart()
      workOf(this).delay = setTimeout(() => void this.generateAstrologyChart(), delayMs)
    },
    async generateAstrologyChart(): Promise<void> {
      this.stopCasting()
      if (!this.isFormWhole) return this.clearAstrologyResults()
      const running = (workOf(this).running = new AbortController())
      const { signal } = running
      const late = setTimeout(() => !signal.aborted && this.clearAstrologyResults(), patienceMs)
      const input = this.buildAstrologyRequest()
      const shown = { chartInput: input, shownName: this.birth.name }
      Object.assign(this, { isCasting: true, castError: '' })
      try {
        if (input.chartType === 'synastry') {
          const compared = markRaw(await requestAstrology('compare', input, signal))
          if (signal.aborted) return
          Object.assign(this, shown, { compared })
          this.onPair(0)
        } else {
          const chart = await requestAstrology('chart', input, signal)
          if (signal.aborted) return
          Object.assign(this, shown, { compared: null, stars: markRaw(starsOfChart(chart)) })
        }
      } catch (error) {
        if (signal.aborted) return
        this.clearAstrologyResults()
        this.castError = failureText(error, '星盘服务暂不可用，请稍后重试。')
      } finally {
        clearTimeout(late)
        if (!signal.aborted) this.isCasting = false
      }
    },
    /** To the hour next to it, or to the return next to it: an hour on, the same one would be found again. */
    onStep(step: 1 | -1): void {
      const round = returnHours[this.chartType]
      if (!round) return this.stepAstrologyHour(step)
      const shown = this.stars?.layers[0]?.chart
      const isFound = shown?.chartType === this.chartType && !this.isCasting
      // From half a round before a return that one is found, and from there each whole round leads to one other.
      const before = isFound && hoursLater(birthOfTexts(shown.moment.date, shown.moment.time), -round / 2)
      this.stepAstrologyHour(step * round, { ...this.target, ...before })
    },
    /** Needs no request: the answer holds all pairs. */
    onPair(index: number): void {
      const pair = this.compared?.pairs[index]
      if (!pair) return
      this.shownPair = index
      this.stars = markRaw(starsOfPair(this.compared!, pair))
    },
  },
})
