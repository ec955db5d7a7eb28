import { UnreadableField } from '@contracts/read'
import type { ComputeError } from '@/services/api/compute-api'
import { bugText, reportBug } from '@/utils/app/crash-reporter'

const isForPeople = (message: string) => /\p{Script=Han}/u.test(message)

/**
 * What to tell after something failed; "" when the user has seen it already. A bug is reported, and called one. What
 * was thrown with a sentence for the user says it; `otherwise` stands in for all that have none.
 */
export const failureText = (error: unknown, otherwise = '没有完成，请稍后再试'): string => {
  if (reportBug(error)) return bugText
  const { handled, business, message = '' } = Object(error) as Partial<ComputeError>
  if (handled) return ''
  return business || (isForPeople(message) && !(error instanceof UnreadableField)) ? message : otherwise
}

/** The same on a page that has words of its own for a lost connection. */
export const pageFailureText = (error: unknown, words: string): string => {
  const { name, handled, business } = Object(error) as Partial<ComputeError>
  return name === 'ComputeError' && !handled && !business ? words : failureText(error, words)
}
