import { UnreadableField } from '../../contracts/read.ts'
import { PlainAnswer, Refusal } from './call.ts'

/** What leaves as JSON. */
export interface Reply {
  status: number
  body: unknown
  /** For the log: what went wrong in here, and isn't the fault of who asked. */
  failure?: string
}

export type Envelope = 'rest' | 'compute'

export function replyWith(result: unknown, envelope: Envelope): Reply {
  if (result instanceof PlainAnswer) return result
  const data = result ?? null
  return {
    status: 200,
    body: envelope === 'compute' ? { success: true, data, msg: '' } : { code: 0, msg: '', data },
  }
}

export function replyToError(error: unknown): Reply {
  if (error instanceof Refusal) {
    const { status, code, message, data } = error
    return { status, body: { code, success: false, msg: message, data } }
  }
  if (error instanceof UnreadableField) return replyToError(new Refusal(error.message))
  const failure = String((error as Error | undefined)?.stack ?? error)
  return { ...replyToError(new Refusal('服务器出错，请稍后重试', 500)), failure }
}
