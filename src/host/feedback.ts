import { capability } from './capability'
import { browserFeedback } from './browser/feedback'

export interface ToastOptions {
  title: string
  /** "none" when absent. */
  icon?: 'none' | 'success' | 'error' | 'loading'
  /** 1,500 ms when absent. */
  durationMs?: number
  /** Near the lower edge, where it hides nothing of what a form has just filled in. */
  low?: boolean
}

export interface ModalOptions {
  title?: string
  /** Line breaks show. */
  content?: string
  /** True when absent. */
  showCancel?: boolean
  confirmText?: string
  cancelText?: string
  confirmColor?: string
  cancelColor?: string
  /** Adds a text field; the answer carries what was typed. */
  editable?: boolean
  placeholderText?: string
  /** What stands in the text field at first. */
  text?: string
  success?: (answer: ModalAnswer) => void
}

/** Both flags are false when the modal was closed without a button: by the back key, Escape or navigation. */
export interface ModalAnswer {
  confirm: boolean
  cancel: boolean
  content?: string
}

/**
 * Short words to the user. Each kind is a layer of its own above every page: a toast never ends a loading indicator,
 * and the next modal or action sheet waits until the open one is answered.
 */
export interface Feedback {
  /** Replaces the toast that is shown. */
  toast(options: ToastOptions | string): void
  hideToast(): void
  /** The mask keeps taps from the page. */
  showLoading(options?: { title?: string; mask?: boolean }): void
  hideLoading(): void
  /** Always settles and never rejects. */
  modal(options: ModalOptions): Promise<ModalAnswer>
  /** The index of the chosen item, -1 when closed. */
  actionSheet(options: {
    title?: string
    items: string[]
    itemColor?: string
    /** The item that takes something away. */
    dangerIndex?: number
  }): Promise<number>
  /** Full-screen pictures to swipe through: addresses or paths of the files capability. */
  previewImages(options: { urls: string[]; current?: number }): void
  /** Every modal passes through it from then on: the launch changes the order of buttons there. */
  wrapModal(
    wrap: (
      options: ModalOptions,
      show: (options: ModalOptions) => Promise<ModalAnswer>,
    ) => Promise<ModalAnswer>,
  ): void
}

export const feedback: Feedback = capability({ browser: browserFeedback })
