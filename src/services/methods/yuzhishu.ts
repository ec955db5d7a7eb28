import type { JsonRecord } from '@contracts/read'
import type { ChartRequests } from '@contracts/chart-requests'
import {
  readYuzhishuReading,
  readYuzhishuToss,
  type YuzhishuReading,
  type YuzhishuReadRequest,
  type YuzhishuTossAnswer,
  type YuzhishuTossRequest,
} from '@contracts/yuzhishu'
import { computeChart, type ChartReader } from '@/services/charts/chart-compute'

/** Pages show for themselves that they wait and what failed. */
const ask = <Answer>(
  request: ChartRequests['yuzhishu'],
  read: ChartReader<Answer>,
  unreadable: string,
): Promise<Answer> => computeChart('yuzhishu', request, { silent: true, loading: false, read, unreadable })

export const tossYuzhishu = (request: YuzhishuTossRequest): Promise<YuzhishuTossAnswer> =>
  ask(request, (answer) => readYuzhishuToss(answer, request), '摇卦数据不完整，请重试本轮')

/** The values go out as a record or an address holds them. */
export function fetchYuzhishuReading({ first, second, line, method }: JsonRecord): Promise<YuzhishuReading> {
  const request = { action: 'read', first, second, line, method } as YuzhishuReadRequest
  return ask(request, (answer) => readYuzhishuReading(answer, request), '卦辞数据未就绪，请重试。')
}
