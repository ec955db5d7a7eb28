import type { TarotReadingAnswer } from '@contracts/cards'
import { defineComponent } from 'vue'
import { drawnCards, someCards } from '@/components/cards/drawn-cards'
import { remoteResult } from '@/mixins/remote-result'
import { requestTarotReading } from '@/services/methods/cards'

const draw = drawnCards('tarot')

/** What the server says of the cards on the page. */
export const reading = defineComponent({
  mixins: [
    draw,
    remoteResult<TarotReadingAnswer, InstanceType<typeof draw>>(async ({ spreadId, question, cardsParam }) =>
      requestTarotReading({ spreadId, question, cards: someCards(cardsParam) }, { silent: true }),
    ),
  ],
  methods: {
    onQuestionInput(question: string): void {
      this.question = question
      this.keepWords(question, 'question')
      if (this.result)
        void this.askAnew({
          ...this.result,
          answer: null,
          comprehensiveReading: { verdict: '', lead: '', rows: [] },
        })
    },
  },
})
