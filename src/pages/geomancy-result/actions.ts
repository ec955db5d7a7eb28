import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { shareMixin } from '@/mixins/share'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { withReadings } from '@/utils/sharing/share-readings'
import { chart } from './chart'

/** What people do with the chart. */
export const actions = defineComponent({
  mixins: [chart, shareMixin],
  onShareAppMessage() {
    const { asked, castDate, castTime, result } = this
    const title = result
      ? ['西方地占 - ' + result.meta.topic.label, result.verdict.label].filter(Boolean).join(' · ')
      : '西方地占'
    const motherKeys = asked.motherKeys.join(',')
    const matter = result?.meta.matter ?? asked.matter
    const query = { ...asked, matter, castDate, castTime, ...this.ahead, motherKeys }
    return { title, path: pageUrlWithQuery('geomancy-result/geomancy-result', query) }
  },
  methods: {
    onAiAnalyze(): void {
      openAiChat('geomancy')
    },
    getAiPanData(): JsonRecord | null {
      if (!this.result) return null
      const { meta, input, ...read } = this.result
      return {
        type: 'geomancy',
        typeName: '西方地占',
        matter: meta.matter,
        topic: meta.topic.label,
        castDate: this.castDate,
        castTime: this.castTime,
        mothers: input.motherLabels,
        ...read,
      }
    },
    /** In words, for whoever opens a shared link. */
    shareState(): JsonRecord {
      if (!this.result) return {}
      const { meta, verdict, court, modernSections, input } = this.result
      return withReadings(
        {
          事项: meta.matter,
          时间: this.castDateStr,
          主题: meta.topic.label,
          判断: verdict.label && `${verdict.label}：${verdict.summary}`,
          四母: input.motherLabels.join('，'),
          ...Object.fromEntries(
            court.map(({ label, figure }) => [label, `${figure.zhName} · ${figure.name}`]),
          ),
          ...Object.fromEntries(modernSections.map(({ label, text }) => [label, text])),
        },
        '判断',
      )
    },
  },
})
