import { readDadingshu, type DadingshuChart, type DadingshuRequest } from '@contracts/dadingshu'
import { apiClient } from '@/services/api/cloud-adapter'
import { ComputeError } from '@/services/api/compute-api'
import { isBug } from '@/utils/app/crash-reporter'

export const dadingshuHistoryKey = 'dadingshu_history'
/** The last cast, for a page that is opened without one. */
export const dadingshuStoreKey = 'dadingshu_result_params'

const failure = '排盘失败，请稍后重试'

export async function fetchDadingshu(request: DadingshuRequest): Promise<DadingshuChart> {
  const { result } = await apiClient.callServerAPI('/paipan/dadingshu-compute', request)
  const { code, msg } = result
  if (code >= 400 && code < 500) throw new ComputeError(msg || failure, { business: true, statusCode: code })
  try {
    if (code === 0) return readDadingshu(result.data)
  } catch (error) {
    if (isBug(error)) throw error
    // Half a chart is as good as none.
  }
  throw new Error(failure)
}
