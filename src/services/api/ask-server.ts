import type { Calls, Service } from '@contracts/calls'
import { reportBug } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'
import { answerTo } from './answer-to'
import { apiClient } from './cloud-adapter'

/** What a named call answers, read. Undefined when it failed: whatever stood on the page then stays. */
export async function askServer<Answer, Name extends Service, Action extends keyof Calls[Name] & string>(
  name: Name,
  action: Action,
  read: (answer: unknown) => Answer,
  ...[params]: object extends Calls[Name][Action] ? [Calls[Name][Action]?] : [Calls[Name][Action]]
): Promise<Answer | undefined> {
  const { result } = await apiClient.callFunction({ name, data: { action, data: params! } })
  if (!result.success) return undefined
  try {
    return read(result.data)
  } catch (error) {
    if (!reportBug(error)) logWithSource('error', `${name}:${action}`, 'unreadable answer', error)
    return undefined
  }
}

/** The same, but rejects as `answerTo` says when it fails. */
export const requireAnswer = <Answer, Name extends Service, Action extends keyof Calls[Name] & string>(
  name: Name,
  action: Action,
  read: (answer: unknown) => Answer,
  params: Calls[Name][Action],
): Promise<Answer> => answerTo(() => apiClient.callFunction({ name, data: { action, data: params } }), read)

/** Has the server change something. Answers "" when it did, else what to tell the user. */
export async function tellServer<Name extends Service, Action extends keyof Calls[Name] & string>(
  name: Name,
  action: Action,
  params: Calls[Name][Action],
  refusal: string,
): Promise<string> {
  const { result } = await apiClient.callFunction({ name, data: { action, data: params } })
  return result.code === 0 ? '' : result.msg || refusal
}
