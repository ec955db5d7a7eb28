import type { Calls, Service } from '@contracts/calls'
import type { JsonRecord } from '@contracts/read'
import {
  addPostComment,
  fetchPostComments,
  fetchPostDetail,
  mapAnswerList,
  normalizePost,
} from './community-calls'
import { fetchCourseDetail } from './course-calls'
import { endpointCatalogue } from './endpoint-catalogue'
import { fillEndpointPath } from './endpoint-path'
import { answerOf, callServerAPI, type ApiResult } from './rest-client'

/** Calls that pages name by a service and an action. */

const handlers = new Map<string, (params: JsonRecord) => Promise<ApiResult>>([
  ['community:getPostDetail', fetchPostDetail],
  ['community:getComments', fetchPostComments],
  ['community:addComment', addPostComment],
  ['course:getDetail', fetchCourseDetail],
])

const postLists = new Set(
  ['getPostList', 'getCaseMarket', 'getHotRank', 'getHotPosts', 'getMyPosts', 'getUserPosts'].map(
    (action) => `community:${action}`,
  ),
)

/** Undefined when there is no such call. */
export async function dispatchCloudCall(
  service: string,
  action = '',
  params: object = {},
): Promise<ApiResult | undefined> {
  // This one service is asked with several actions, which the server doesn't tell apart.
  const key = action && service !== 'ziwei-calc' ? `${service}:${action}` : service
  const entry = endpointCatalogue.get(key)
  if (!entry) return undefined
  const values = params as JsonRecord
  const handler = handlers.get(key)
  if (handler) return handler(values)
  const path = fillEndpointPath(entry.endpoint, values)
  const options = { timeout: entry.timeoutMs }
  if (entry.method !== 'GET') return callServerAPI(path, params, entry.method, options)
  const answer = await callServerAPI(path + queryOf(values), {}, 'GET', options)
  if (postLists.has(key)) answer.result.data = mapAnswerList(answer.result.data, normalizePost)
  return answer
}

function queryOf(params: JsonRecord): string {
  const given = Object.entries(params).filter(([, value]) => value !== undefined && value !== null)
  return given.length ? `?${new URLSearchParams(given.map(([name, value]) => [name, String(value)]))}` : ''
}

export interface CloudCall<Name extends Service, Action extends keyof Calls[Name]> {
  name: Name
  /** The fields stand in `data`, or beside the action when there is no `data`. */
  data: { action: Action; data: Calls[Name][Action] } | ({ action: Action } & Calls[Name][Action])
}

/** Never rejects. */
export const callFunction = async <Name extends Service, Action extends keyof Calls[Name] & string>({
  name,
  data,
}: CloudCall<Name, Action>): Promise<ApiResult> => {
  const { action, data: fields = data } = data as { action: string; data?: object }
  return (await dispatchCloudCall(name, action, fields)) ?? answerOf(-1, '服务暂时不可用，请稍后重试')
}
