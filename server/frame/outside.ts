import type { Database } from 'better-sqlite3'
import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { PaymentLaunch } from '../../contracts/shop/payment.ts'
import { languageModel } from './language-model.ts'
import { plainMarkdown } from './plain-markdown.ts'
import { loadStandIns } from './stand-ins.ts'
import type { ServerSettings } from './settings.ts'

/** Who somebody is for 微信. The unionid is the same in all apps of one maker. */
export interface WechatIdentity {
  openid: string
  unionid?: string
  nickname?: string
}

/** How a payment stands at the payment service. Cents count what was paid, which may differ from what was asked. */
export interface PaymentState {
  state: 'open' | 'closed' | 'paid'
  cents: number
}

/** A sum that was paid, as the payment service tells it. */
export interface PaymentNotice {
  paymentId: string
  cents: number
  /** What the service wants to hear back. */
  reply?: Response
}

/** What a language model is asked to write. */
export interface ModelOrder {
  /** All that somebody typed for it, as he wrote it: it is read for danger before any model is asked. */
  ownWords: string[]
  instructions: string
  request: string
}

/**
 * Services of other companies, one function each. What is missing isn't available, and users are told so.
 * The local stand-ins offer them all; OUTSIDE_SERVICES names a module that exports real ones, as few or as many as
 * there are.
 */
export interface OutsideServices {
  /** Throws when the message can't be handed over. */
  sendText?: (phone: string, text: string) => Promise<void> | void
  /** Redeems a one-time code. Null when it isn't known or was used. */
  exchangeWechatCode?: (code: string) => Promise<WechatIdentity | null> | WechatIdentity | null
  /**
   * Opens a payment and answers what the phone needs to pay it. The same payment may be started again. All four below
   * throw when the service can't be reached.
   */
  startPayment?: (payment: { id: string; cents: number; title: string }) => Promise<PaymentLaunch>
  /** "open" also for one that never reached the service. */
  findPayment?: (id: string) => Promise<PaymentState>
  /** After "closed" no money can come for it any more. It answers "paid" when somebody was faster. */
  closePayment?: (id: string) => Promise<PaymentState>
  /** A second time for the same payment it sends nothing, and answers like the first. */
  refundPayment?: (payment: { id: string; cents: number }) => Promise<void>
  /** Reads what the payment service sends to /api/payment/notice. Null when its seal isn't right. */
  readPaymentNotice?: (
    body: string,
    header: (name: string) => string,
  ) => Promise<PaymentNotice | null> | PaymentNotice | null
  /** Has a language model write. Without one, whoever needs it says so. Throws when nothing came. */
  writeText?: (order: ModelOrder) => Promise<string>
}

export async function outsideServices(db: Database, settings: ServerSettings): Promise<OutsideServices> {
  const standIns = settings.standIns ? (await loadStandIns()).map(({ services }) => services?.(db)) : []
  const real =
    settings.outsideServices && (await import(pathToFileURL(resolve(settings.outsideServices)).href))
  if (real?.startPayment && !(real.findPayment && real.closePayment && real.refundPayment))
    throw new Error(
      'OUTSIDE_SERVICES: startPayment needs findPayment, closePayment and refundPayment of the same service',
    )
  const model = settings.languageModel && { writeText: languageModel(settings.languageModel) }
  const services: OutsideServices = Object.assign({}, ...standIns, model, real)
  const { writeText } = services
  return writeText
    ? { ...services, writeText: async (order) => plainMarkdown(await writeText(order)) }
    : services
}
