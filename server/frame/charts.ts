import type { Chart } from './call.ts'
import { bodyOf, limitTexts, textOf } from './json-body.ts'
import { replyToError, replyWith, type Envelope, type Reply } from './reply.ts'

/** A question for a chart, as it can be handed to another thread. */
export interface WrittenQuestion {
  /** In bytes, so that the server's own thread needn't read it. */
  json: Uint8Array<ArrayBuffer>
  query: Record<string, string>
  /** By the server's clock. */
  now: number
  envelope: Envelope
}

/** A reply whose body is written already: as text, or in bytes, which another thread can hand over. */
export interface WrittenReply {
  status: number
  json: string | Uint8Array<ArrayBuffer>
  failure?: string
}

/** A question that brings a whole chart along has some thousand. More would keep a thread from others' charts. */
const mostMembers = 50_000

export async function computeReply(chart: Chart, question: WrittenQuestion): Promise<WrittenReply> {
  try {
    const { json, query, now, envelope } = question
    const body = await bodyOf(await textOf(json), undefined, mostMembers)
    limitTexts([body, query])
    return written(replyWith(await chart({ body, query, now: () => now }), envelope))
  } catch (error) {
    return written(replyToError(error))
  }
}

export const written = ({ body, ...reply }: Reply): WrittenReply => ({
  ...reply,
  json: JSON.stringify(body),
})
