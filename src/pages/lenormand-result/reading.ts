import {
  lenormandTopics,
  type LenormandReadingAnswer,
  type LenormandReadingCard,
  type LenormandTopic,
} from '@contracts/cards'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { drawnCards, someCards } from '@/components/cards/drawn-cards'
import { remoteResult } from '@/mixins/remote-result'
import { shareMixin } from '@/mixins/share'
import { requestLenormandReading } from '@/services/methods/cards'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { withReadings } from '@/utils/sharing/share-readings'

const draw = drawnCards('lenormand')

type Practical = NonNullable<LenormandReadingCard['practical']>

const fieldOfTopic: Record<
  Exclude<LenormandTopic, 'overview'>,
  Exclude<keyof Practical, 'polarity' | 'do'>
> = {
  love: 'love',
  work: 'work',
  money: 'money',
  person: 'people',
  timing: 'timing',
}

/** What a card says on a topic; "" where it has no line for it. */
export const topicLine = ({ practical }: LenormandReadingCard, topic: LenormandTopic): string =>
  topic === 'overview' || !practical ? '' : practical[fieldOfTopic[topic]]

/** What the server says of the cards on the page, by topic, and what people do with it. */
export const reading = defineComponent({
  mixins: [
    draw,
    remoteResult<LenormandReadingAnswer, InstanceType<typeof draw>>(
      async ({ spreadId, question, cardsParam }) =>
        requestLenormandReading({ spreadId, question, cards: someCards(cardsParam) }, { silent: true }),
    ),
    shareMixin,
  ],
  data: () => ({ activeTopic: 'overview' as LenormandTopic }),
  computed: {
    topicLabel(): string {
      const named = this.result?.topics.find(({ key }) => key === this.activeTopic)
      return named?.label ?? lenormandTopics[this.activeTopic]
    },
    overallTitle(): string {
      return this.activeTopic === 'overview' ? '综合解读' : `${this.topicLabel}综合解读`
    },
    overallNow(): LenormandReadingAnswer['overall'][string] {
      const { overall = {}, summaries = {} } = this.result ?? {}
      return (
        overall[this.activeTopic] ??
        overall.overview ?? { verdict: summaries[this.activeTopic] ?? '', rows: [] }
      )
    },
  },
  watch: {
    result() {
      if (this.result) this.activeTopic = this.result.topic
    },
  },
  methods: {
    onAiAnalyze(): void {
      openAiChat('lenormand')
    },
    getAiPanData(): JsonRecord | null {
      if (!this.result) return null
      const { spreadId, spreadName, question, formattedTime: dateStr } = this
      const { answer, cards, combos, overall } = this.result
      return {
        type: 'lenormand',
        typeName: '雷诺曼牌',
        spreadId,
        spreadName,
        question,
        // What is asked in the chat takes the place of `question`.
        matter: question,
        dateStr,
        answer,
        cards,
        combos,
        overall,
      }
    },
    /** In words, for whoever opens a shared link. */
    shareState(): JsonRecord {
      if (!this.result) return {}
      const { cards, combos } = this.result
      const told = cards.map((card) => [
        card.positionName,
        `${card.cn}。${card.practical?.verdict || card.meaning}`,
      ])
      return withReadings(
        {
          question: this.question,
          dateStr: this.formattedTime,
          牌阵: this.spreadName,
          ...Object.fromEntries(told),
          ...Object.fromEntries(combos.map(({ pair, text }) => [pair, text])),
          [this.overallTitle]: this.overallNow.verdict,
        },
        this.overallTitle,
      )
    },
  },
})
