import {
  practicalReadingSource,
  readJinkueAssistItems,
  readJinkueDunfaAssist,
  readJinkueFangwei,
  readJinkueLesson,
  readJinkuePage,
  readJinkuePractical,
  type JinkueAssistItem,
  type JinkueDunfaAssist,
  type JinkueDunfaView,
  type JinkueFangwei,
  type JinkueFangweiRequest,
  type JinkueLesson,
  type JinkueLessonRequest,
  type JinkuePageAction,
  type JinkuePageAnswer,
  type JinkuePageRequests,
  type JinkuePracticalRequest,
  type JinkueReading,
} from '@contracts/jinkue'
import { apiClient } from '@/services/api/cloud-adapter'
import type { ApiResult } from '@/services/api/rest-client'
import { computeChart } from '@/services/charts/chart-compute'
import { isBug } from '@/utils/app/crash-reporter'

/** What the 金口诀 page asks. Each call rejects with an error whose message can be shown. */

/** The page shows a failure itself, in the place where the lesson would stand. */
export const computeJinkueLesson = (request: JinkueLessonRequest): Promise<JinkueLesson> =>
  computeChart('jinkue', request, { silent: true, read: readJinkueLesson })

/** Once, since the lesson itself brings something to show in its place. */
export const askJinkuePage = <Action extends JinkuePageAction>(
  action: Action,
  fields: JinkuePageRequests[Action],
): Promise<JinkuePageAnswer<Action>> =>
  computeChart(
    'jinkue-page',
    { action, ...fields },
    { silent: true, once: true, loading: false, read: readJinkuePage(action) },
  )

function readOrFail<Answer>({ result }: ApiResult, read: (data: unknown) => Answer, failure: string): Answer {
  if (result.code !== 0) throw new Error(result.msg || failure)
  try {
    return read(result.data)
  } catch (error) {
    if (isBug(error)) throw error
    throw new Error(failure, { cause: error })
  }
}

const askPaipan = (action: string, fields: object) =>
  apiClient.callFunction({ name: 'paipan', data: { action, ...fields } })

export async function fetchJinkueReading(request: JinkuePracticalRequest): Promise<JinkueReading> {
  const failure = '参考解读加载失败'
  const answer = await askPaipan('jinkuePracticalAssist', request)
  const reading = readOrFail(answer, readJinkuePractical, failure)
  // A server that only echoes the page's own reading has none of its own.
  if (reading.source !== practicalReadingSource) throw new Error(failure)
  return reading
}

export const fetchJinkueAssistItems = async (context: object): Promise<JinkueAssistItem[]> =>
  readOrFail(
    await askPaipan('jinkueFengshuiAssist', { context }),
    readJinkueAssistItems,
    '风水辅助资料加载失败',
  )

export const fetchStepVerdicts = async (assist: JinkueDunfaView['assist']): Promise<JinkueDunfaAssist> =>
  readOrFail(await askPaipan('jinkueDunfaAssist', assist), readJinkueDunfaAssist, '遁法扩展资料返回不完整')

export const fetchJinkueDirections = async (request: JinkueFangweiRequest): Promise<JinkueFangwei> =>
  readOrFail(
    await apiClient.callServerAPI('/paipan/jinkue-fangwei-fengshui', request, 'POST', { timeout: 8000 }),
    readJinkueFangwei,
    '方位没有排出来',
  )
