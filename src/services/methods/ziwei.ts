import { readZiweiView, type ZiweiChartView, type ZiweiViewRequest } from '@contracts/ziwei/chart'
import {
  readZiweiKnowledge,
  readZiweiSayings,
  type ZiweiKnowledge,
  type ZiweiReadingContext,
  type ZiweiSayings,
  type ZiweiSayingsRequest,
} from '@contracts/ziwei/readings'
import { apiClient } from '@/services/api/cloud-adapter'
import { fetchViewWithFallback } from '@/services/charts/chart-views'
import { currentClock } from '@/utils/dates/device-clock'

/** What the Ziwei pages ask. Charts and readings reject with an error whose message can be shown. */

/** Without a day of its own the chart is read for today. */
export function fetchZiweiView(request: ZiweiViewRequest): Promise<ZiweiChartView> {
  const clock = currentClock({ dateOnly: true })
  return fetchViewWithFallback({
    type: 'ziwei-view',
    params: {
      ...request,
      timeZone: clock.timeZone,
      input: { ...request.input, horoscopeDate: givenDate(request.input) || clock.date },
    },
    question: request,
    clock,
    key: 'pp_cache_ziwei_view_v2',
    limit: 8,
    maxSize: 1500 * 1024,
    read: readZiweiView,
    message: '紫微盘面数据不完整',
  })
}

const givenDate = (input: object): unknown => 'horoscopeDate' in input && input.horoscopeDate

export const fetchZiweiKnowledge = (context: ZiweiReadingContext): Promise<ZiweiKnowledge> =>
  fetchViewWithFallback({
    type: 'ziwei-jieshuo',
    params: { action: 'view', ctx: context },
    clock: currentClock({ dateOnly: true }),
    key: 'pp_cache_ziwei_knowledge_v1',
    maxSize: 1024 * 1024,
    read: readZiweiKnowledge,
    message: '紫微解说数据不完整',
  })

/** Null when the server has none to give. */
export async function fetchPalaceSayings(request: ZiweiSayingsRequest): Promise<ZiweiSayings | null> {
  const { result } = await apiClient.callFunction({ name: 'ziwei-batch-palace-duanyu', data: { ...request } })
  return result.code === 0 && result.data ? readZiweiSayings(result.data) : null
}
