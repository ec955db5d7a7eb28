import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { shareMixin } from '@/mixins/share'
import { currentMinuteParts, dateText } from '@/utils/dates/dates'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { withReadings } from '@/utils/sharing/share-readings'
import { reading } from './reading'

const statusOf = ({ isReversed }: { isReversed: boolean }) => (isReversed ? '逆位' : '正位')

/** What people do with a reading. */
export const actions = defineComponent({
  mixins: [reading, shareMixin],
  onShareAppMessage: () => ({ title: '塔罗牌易占结果', path: '/pages/tarot/tarot' }),
  methods: {
    caseOfChart(): CaseOfChart {
      const cards = this.result?.cards ?? []
      const drawn = currentMinuteParts(new Date(this.drawnAt))
      return {
        storageKey: 'tarotCaseList',
        caseDraft: {
          matter: this.question,
          judgment: cards.map((card) => `${card.positionName}：${card.name}(${statusOf(card)})`).join('；'),
        },
        baseData: {
          type: 'tarot_case',
          dateStr: `${dateText(drawn)} ${drawn.hour}时${drawn.minute}分`,
          spreadId: this.spreadId,
          spreadName: this.spreadName,
          cards: cards.map(({ name, isReversed, positionName }) => ({ name, isReversed, positionName })),
        },
      }
    },
    onAiAnalyze(): void {
      openAiChat('tarot')
    },
    getAiPanData(): JsonRecord | null {
      if (!this.result) return null
      const { spreadId, spreadName, question, formattedTime: dateStr } = this
      const { answer, cards, comprehensiveReading } = this.result
      return {
        type: 'tarot',
        typeName: '塔罗牌',
        spreadId,
        spreadName,
        question,
        // What is asked in the chat takes the place of `question`.
        matter: question,
        dateStr,
        answer,
        cards,
        comprehensiveReading,
      }
    },
    /** In words, for whoever opens a shared link. */
    shareState(): JsonRecord {
      if (!this.result) return {}
      const { cards, interpretations, comprehensiveReading } = this.result
      const told = cards.map((card, index) => [
        card.positionName,
        `${card.name} ${statusOf(card)}。${interpretations[index]?.summary ?? ''}`,
      ])
      return withReadings(
        {
          question: this.question,
          dateStr: this.formattedTime,
          牌阵: this.spreadName,
          ...Object.fromEntries(told),
          综合解读: comprehensiveReading.verdict || comprehensiveReading.lead,
          ...Object.fromEntries(comprehensiveReading.rows.map(({ label, value }) => [label, value])),
        },
        '综合解读',
      )
    },
  },
})
