import { isBug } from '@/utils/app/crash-reporter'
import type { ApiResult } from './cloud-adapter'
import { ComputeError } from './compute-api'

/**
 * What the server answers to a reader, read. Rejects with a sentence for the user; a `ComputeError` with the status 404
 * means that there is no such thing for this reader, anything else that asking again may help.
 */
export async function answerTo<Answer>(
  ask: () => Promise<ApiResult>,
  read: (answer: unknown) => Answer,
): Promise<Answer> {
  let { result } = await ask()
  // A login that has ended for good was refused once; as a guest one may read all the same.
  if (result.code === 401) ({ result } = await ask())
  const { code, msg, success, data } = result
  if (!success) throw new ComputeError(msg || '加载失败', { business: code > 0, statusCode: code })
  try {
    return read(data)
  } catch (error) {
    if (isBug(error)) throw error
    throw new Error('内容没有读全，请重试', { cause: error })
  }
}
