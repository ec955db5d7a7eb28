import { reportBug } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'
import { apiClient } from './cloud-adapter'

/** What a named call answers, read. Undefined when it failed: whatever stood on the page then stays. */
export async function askServer<Answer>(
  name: string,
  action: string,
  read: (answer: unknown) => Answer,
  params: object = {},
): Promise<Answer | undefined> {
  const { result } = await apiClient.callFunction({ name, data: { action, data: params } })
  if (!result.success) return undefined
  try {
    return read(result.data)
  } catch (error) {
    if (!reportBug(error)) logWithSource('error', `${name}:${action}`, 'unreadable answer', error)
    return undefined
  }
}

/** Has the server change something. Answers "" when it did, else what to tell the user. */
export async function tellServer(
  name: string,
  action: string,
  params: object,
  refusal: string,
): Promise<string> {
  const { result } = await apiClient.callFunction({ name, data: { action, data: params } })
  return result.code === 0 ? '' : result.msg || refusal
}
