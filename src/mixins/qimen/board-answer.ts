import { readAnswer, type Answer } from '@contracts/answer'
import { asRecord } from '@contracts/read'
import type { QimenAnswerRequest } from '@contracts/qimen/palace-detail'
import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import type { PartState } from '@/mixins/part-state'
import { privateState } from '@/mixins/private-state'
import type { QimenPalace } from '@/utils/methods/qimen-chart'
import { qimenLayer } from './layer'
import { detailRequest, detailType } from './palace-reading'
import { plates } from './plates'

/** Somebody is still typing. */
const typingMs = 600

const typingOf = privateState(() => ({ timer: undefined as ReturnType<typeof setTimeout> | undefined }))

const question = defineComponent({
  mixins: leansOn(plates),
  data: () => ({
    /** The question as the board was asked it: none while somebody types. */
    askedMatter: '',
    isTyping: false,
  }),
  computed: {
    boardWithMatter(): { matter: string; palaces: readonly QimenPalace[] } {
      const { matter, palaces } = this
      return { matter, palaces }
    },
  },
  watch: {
    boardWithMatter: {
      immediate: true,
      // At once, or the former answer could still be shared beside the new words.
      flush: 'sync',
      handler({ matter, palaces }: typeof this.boardWithMatter, before?: typeof this.boardWithMatter) {
        const typing = typingOf(this)
        clearTimeout(typing.timer)
        // A question that changes with its board comes from that one's record.
        const isTyped = palaces.length > 0 && palaces === before?.palaces && matter.trim() !== ''
        const settle = () => Object.assign(this, { askedMatter: matter, isTyping: false })
        if (!isTyped) return void settle()
        Object.assign(this, { askedMatter: '', isTyping: true })
        typing.timer = setTimeout(settle, typingMs)
      },
    },
  },
  beforeUnmount() {
    clearTimeout(typingOf(this).timer)
  },
})

type Page = PartState<typeof question> & { birthYearGanzhi?: string }

function answerRequest(page: Page): QimenAnswerRequest | null {
  const { askedMatter: matter, gender, birthYearGanzhi } = page
  // The plate of a life answers no question.
  const board = matter.trim() && !page.isOfBirth && detailRequest(page, 'main')
  return board
    ? { ...board, action: 'answer', matter, gender, ...(birthYearGanzhi && { birthYearGanzhi }) }
    : null
}

/** What the main board says to the question, and the words in the heads of its palaces. */
export const boardAnswer = defineComponent({
  mixins: [
    question,
    qimenLayer({
      name: 'boardAnswer',
      type: detailType,
      request: answerRequest,
      read: (answer) => readAnswer(asRecord(answer).answer),
      empty: (): Answer | null => null,
      ownStatus: true,
    }),
  ],
  computed: {
    /** Whether the page keeps room for an answer. An older server has none. */
    isAnswerable(): boolean {
      return this.boardAnswer !== null || this.isAnswerAwaited || this.answerError !== ''
    },
    isAnswerAwaited(): boolean {
      return (this.isTyping && !this.isOfBirth) || 'boardAnswer' in this.guishenPending
    },
    answerError(): string {
      const { boardAnswer: failed } = this.guishenFailures
      return failed ? failed.failure || '没有解出来，请稍后再试' : ''
    },
    answerMarks(): Record<number, string> {
      const marks: Record<number, string> = {}
      for (const { at, word } of this.boardAnswer?.marks ?? []) {
        const id = this.palaces.find(({ name }) => name === at)?.id
        if (id) marks[id] = marks[id] ? `${marks[id]}·${word}` : word
      }
      return marks
    },
  },
})

/** For the AI; undefined leaves the member out. */
export const toldAnswer = (answer: Answer | null): Answer | undefined =>
  answer ? { ...answer, marks: [] } : undefined
