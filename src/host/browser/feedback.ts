import { shallowRef } from 'vue'
import type { Feedback, ModalAnswer, ModalOptions, ToastOptions } from '../feedback'
import { pages } from '../pages'

/**
 * What the feedback layers show. `components/frame/feedback-layers.vue` draws it above all pages; a toast, the loading
 * indicator, questions and picture previews never touch each other's state.
 */

export interface ModalQuestion {
  kind: 'modal'
  id: number
  options: ModalOptions
  answer: (answer: ModalAnswer) => void
}

export interface SheetQuestion {
  kind: 'sheet'
  id: number
  title: string
  items: string[]
  itemColor?: string
  dangerIndex?: number
  answer: (index: number) => void
}

export type Question = ModalQuestion | SheetQuestion

export interface ShownToast {
  id: number
  title: string
  icon: NonNullable<ToastOptions['icon']>
  low: boolean
}

export const shownToast = shallowRef<ShownToast | null>(null)
export const shownLoading = shallowRef<{ title: string; mask: boolean } | null>(null)
/** One question at a time; the others wait. */
export const shownQuestion = shallowRef<Question | null>(null)
export const shownPictures = shallowRef<{ urls: string[]; current: number } | null>(null)

const defaultToastMs = 1500
/**
 * Between two questions. A double tap must not answer the second unseen, and the navigation that often follows an
 * answer must not sweep it away.
 */
const pauseMs = 250

const unanswered: ModalAnswer = { confirm: false, cancel: false }

let lastId = 0
let toastTimer: ReturnType<typeof setTimeout> | undefined
const waiting: Question[] = []
let pausing = false
let leaveQuestion = () => {}
let leavePictures = () => {}

function ask(question: Question): void {
  waiting.push(question)
  if (!shownQuestion.value && !pausing) askNext()
}

function askNext(): void {
  pausing = false
  const question = waiting.shift()
  if (!question) return
  shownQuestion.value = question
  leaveQuestion = pages.addOverlay(() => dismissQuestion(question))
}

/** Puts the question away. False when it was answered already, as by the second tap of two. */
function endQuestion(question: Question): boolean {
  if (shownQuestion.value !== question) return false
  shownQuestion.value = null
  leaveQuestion()
  pausing = true
  setTimeout(askNext, pauseMs)
  return true
}

export function answerModal(question: ModalQuestion, answer: ModalAnswer): void {
  if (endQuestion(question)) question.answer(answer)
}

export function answerSheet(question: SheetQuestion, index: number): void {
  if (endQuestion(question)) question.answer(index)
}

/** Closed without a choice. */
function dismissQuestion(question: Question): void {
  if (question.kind === 'modal') answerModal(question, unanswered)
  else answerSheet(question, -1)
}

export function closePictures(): void {
  shownPictures.value = null
  leavePictures()
}

const askModal = (options: ModalOptions) =>
  new Promise<ModalAnswer>((answer) => ask({ kind: 'modal', id: ++lastId, options, answer }))

export function browserFeedback(): Feedback {
  let show = askModal
  return {
    toast(options) {
      const {
        title,
        icon = 'none',
        durationMs = defaultToastMs,
        low = false,
      } = typeof options === 'string' ? { title: options } : options
      if (!title) return
      clearTimeout(toastTimer)
      shownToast.value = { id: ++lastId, title, icon, low }
      toastTimer = setTimeout(() => (shownToast.value = null), durationMs)
    },
    hideToast() {
      clearTimeout(toastTimer)
      shownToast.value = null
    },
    showLoading({ title = '', mask = false } = {}) {
      shownLoading.value = { title, mask }
    },
    hideLoading() {
      shownLoading.value = null
    },
    async modal(options) {
      let answer = unanswered
      try {
        answer = await show(options)
      } catch (error) {
        // A modal that couldn't be shown counts as closed: callers wait for an answer and handle no failure.
        reportError(error)
      }
      options.success?.(answer)
      return answer
    },
    actionSheet: ({ title = '', ...options }) =>
      new Promise((answer) => ask({ kind: 'sheet', id: ++lastId, title, ...options, answer })),
    previewImages({ urls, current = 0 }) {
      if (!urls.length) return
      leavePictures()
      shownPictures.value = { urls: urls, current }
      leavePictures = pages.addOverlay(closePictures)
    },
    wrapModal(wrap) {
      const inner = show
      show = (options) => wrap(options, inner)
    },
  }
}
