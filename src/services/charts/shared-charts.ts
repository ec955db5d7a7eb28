import { isRecord, text } from '@contracts/read'
import { isShareToken, type ChartToShare } from '@contracts/records/shared-chart'
import { logWithSource } from '@/utils/logger'
import { pathSegment } from '@/services/api/api-base'
import { apiClient } from '@/services/api/cloud-adapter'

/** Charts that the server keeps so that a link can open them. */

const timeout = 8000

/** Answers the record's id, or throws what the server said. */
export async function saveSharedChart(chart: ChartToShare): Promise<string> {
  const { result } = await apiClient.callServerAPI('/paipan/share-save', chart, 'POST', { timeout })
  const id = isRecord(result.data) ? text(result.data, 'id', '') : ''
  if (result.code === 0 && id) return id
  logWithSource('warn', 'services/shared-charts', '[ShareMixin] 保存排盘记录失败:', result.msg)
  throw new Error(result.msg || '排盘未能保存，链接暂不可用')
}

/** What opens the record besides its id. Only its owner gets one. */
export async function requestShareToken(recordId: string): Promise<string> {
  const path = `/share/${pathSegment(recordId)}/token`
  const { result } = await apiClient.callServerAPI(path, {}, 'POST', { timeout })
  const token = isRecord(result.data) ? result.data.token : undefined
  if (result.code !== 0 || !isShareToken(token)) throw new Error('获取分享凭据失败，请登录后重试')
  return token
}

/** Never rejects: without its picture the link shows the chart's data. */
export async function bindSharedPicture(recordId: string, snapshotUrl: string): Promise<void> {
  const { result } = await apiClient.callServerAPI('/paipan/bind-snapshot', { recordId, snapshotUrl })
  if (result.code !== 0)
    logWithSource('warn', 'services/shared-charts', '[ShareMixin] 快照绑定记录失败:', result.msg)
}
