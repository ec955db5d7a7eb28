import {
  astrologyChartTypes,
  type AstrologyAspect,
  type AstrologyChart,
  type AstrologyTechnique,
} from '@contracts/astrology'
import type { JsonRecord } from '@contracts/read'
import { relationText } from '@contracts/relation'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import type { ShownStars } from '@/components/stars/shown-stars'
import { pageChat } from '@/mixins/page-chat'
import { requireLoginForFeature } from '@/utils/account/login-gate'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { setByPath } from '@/utils/set-by-path'
import { casting } from './casting'

const ringNames = ['内圈', '外圈']

/** The closest come first; what is wide of the mark says little, and hides them. */
const mostAspects = 16

const aspectText = (
  { firstLabel, secondLabel, label, orb }: AstrologyAspect,
  [first = '', second = '']: string[],
) => `${first}${firstLabel} ${label} ${second}${secondLabel}，容许度 ${orb.toFixed(2)}°`

const chartOf = ({ moment, offset, houseSystemLabel, points, housePositions }: AstrologyChart) => ({
  moment: `${moment.date} ${moment.time} UTC${offset} ${moment.placeLabel}`,
  positions: points.map(
    ({ label, text, house, retrograde }) => `${label} ${text} 第${house}宫${retrograde ? ' 逆行' : ''}`,
  ),
  houseSystem: houseSystemLabel,
  houses: housePositions.map(({ text }, at) => `第${at + 1}宫 ${text}`),
})

const techniqueOf = ({ label, summary, rows, periods }: AstrologyTechnique) => ({
  [label]: [
    ...(summary ? [summary] : []),
    ...(rows.length ? rows : periods).map(({ label, value, detail, start, end, active }) =>
      [label, value, detail, start && `${start}至${end}`, active && '现行'].filter(Boolean).join(' '),
    ),
  ],
})

/** What the page says first of all. Two people are told apart by their rings there, too. */
function readingOf({ layers, interpretation, compared }: ShownStars): string[] {
  const { overview, sections } = interpretation
  const said = [overview, ...sections.map(({ title, text }) => `${title}：${text}`)].filter(Boolean)
  const people = compared ? layers.map(({ name }) => name) : []
  return said.map((text) =>
    people.reduce((left, name, at) => (name ? left.replaceAll(name, ringNames[at] ?? '') : left), text),
  )
}

/** The chart in words: a model that gets a birth alone invents the planets. */
const starsInWords = ({ layers, aspects, techniques }: ShownStars): JsonRecord => ({
  // Two people are told apart by their rings; their names are nobody's business.
  rings: layers.map(({ chart }, at) => ({
    type:
      (layers.length > 1 ? `${ringNames[at]}：` : '') +
      // A chart with another one around it is called by that one.
      (chart.overlay ? '本命盘' : chart.chartTypeLabel),
    ...chartOf(chart),
  })),
  aspects: aspects
    .slice(0, mostAspects)
    .map((aspect) => aspectText(aspect, layers.length > 1 ? ringNames : [])),
  techniques: Object.assign({}, ...techniques.map(techniqueOf)) as JsonRecord,
})

export const aiHandOff = defineComponent({
  mixins: [casting, pageChat],
  computed: {
    /** Two who ask in one minute have one sky. */
    talkOf(): string {
      return this.shownName
    },
    /** Another one has another conversation. */
    chartKey(): string {
      return JSON.stringify([this.shownName, this.chartInput, this.shownPair])
    },
  },
  watch: {
    chartKey() {
      this.aiChatHistory = []
    },
  },
  methods: {
    openAi(): void {
      const isInvented = this.isExample && !this.pair && this.chartInput?.chartType !== 'sky'
      if (isInvented) return feedback.toast('这是示例盘，请先填写出生资料')
      if (this.stars && requireLoginForFeature('AI解析')) openAiChat('astrology')
    },
    getAiPanData(): JsonRecord | null {
      const { chartInput: input, stars, pair } = this
      if (!input || !stars) return null
      const chart = starsInWords(stars)
      if (input.chartType === 'synastry') {
        // The births of the others are nobody's business.
        const births = [pair!.first, pair!.second].map((index) => input.participants[index]!.input)
        return {
          input: { ...input, participants: births, relations: [pair!.relation], selectedPair: [0, 1] },
          title: '合盘',
          dateStr: `${input.participants.length} 人合盘`,
          reading: [relationText(pair!.relation), ...readingOf(stars)].filter(Boolean),
          chart,
        }
      }
      const { date, time } = input.target ?? input
      return {
        input,
        title: astrologyChartTypes[input.chartType].label,
        dateStr: `${date} ${time}`,
        ...(input.isTimeAssumed && { assumedTime: input.time }),
        reading: readingOf(stars),
        // Whoever asks about a year hears where to look, not a guess.
        ...(input.chartType === 'natal' && { note: '本命盘不分年月。问某一年的事，要看行运盘。' }),
        chart,
      }
    },
    setData(patch: JsonRecord): void {
      setByPath(this, patch)
    },
  },
})
