/** A line of a chat with the AI. Pages write who speaks into `type` or into `role`. */
export interface ChatLine {
  type?: 'user' | 'ai' | 'system'
  role?: 'user' | 'ai' | 'system'
  content: string
  /** "09:05", or with its date. */
  time: string
  /** Of a question: by it the server knows that it was asked before. */
  requestId?: string
  model?: string
  /** Of the server's record of this answer. */
  recordId?: string | null
  isError?: boolean
}

export const speakerOf = ({ type, role }: ChatLine) => type ?? role ?? 'system'

/** What is worth keeping: failures are over when the next question is asked. */
export const withoutFailures = (chat: readonly ChatLine[]): ChatLine[] =>
  chat.filter((line) => speakerOf(line) !== 'system' && !line.isError)

/**
 * Two tabs that wait for one answer write down different minutes: the one when it came, the other when it was asked for.
 * The server's id tells that it is the same.
 */
function isSameLine(one: ChatLine, other: ChatLine): boolean {
  if (speakerOf(one) !== speakerOf(other) || one.content !== other.content) return false
  const isSameOf = (name: 'recordId' | 'requestId') => !!one[name] && one[name] === other[name]
  return one.time === other.time || isSameOf('recordId') || isSameOf('requestId')
}

/**
 * The chat of a page, with what its record got meanwhile: another phone may have asked too. Those lines come where both
 * part.
 */
export function joinChats(stored: unknown, shown: readonly ChatLine[]): ChatLine[] {
  const kept = Array.isArray(stored) ? (stored as ChatLine[]) : []
  const missing = kept.filter((line) => !shown.some((each) => isSameLine(each, line)))
  const parting = kept.findIndex((line, at) => !shown[at] || !isSameLine(line, shown[at]))
  const common = parting < 0 ? kept.length : parting
  return [...shown.slice(0, common), ...missing, ...shown.slice(common)]
}
