import { isRecord, type JsonRecord } from '@contracts/read'
import { apiClient } from '@/services/api/cloud-adapter'
import { reportBug } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'
import { genderNumber, type Gender } from '@/utils/people/genders'

/** The reading of a birth by 生肖神数. */
export interface ShenshuReading extends JsonRecord {
  /** The verdicts, as the method's own result page reads them. */
  duanyu: unknown[]
}

interface ShenshuBirth {
  yearZhi: string
  /** "" when the hour is unknown. */
  timeZhi: string
  lunarMonth: number
  lunarDay: number
  gender: Gender
}

const branches = '子丑寅卯辰巳午未申酉戌亥'

/** 子 is 1, 亥 is 12, and whatever is no branch is 0. */
export const branchNumber = (branch: string): number => (branch ? branches.indexOf(branch) + 1 : 0)

/** Null when it failed; undefined when the server doesn't have the method, so that a retry won't help. Never rejects. */
export async function computeChartShenshu(birth: ShenshuBirth): Promise<ShenshuReading | null | undefined> {
  const { yearZhi, timeZhi, lunarMonth, lunarDay, gender } = birth
  if (!branchNumber(yearZhi)) return null
  const params = {
    yearZhi,
    lunarMonth: lunarMonth || 0,
    lunarDay: lunarDay || 0,
    hour: branchNumber(timeZhi),
  }
  try {
    const gua = await post('/api/shenshu/qigua', { method: 'renshi', params })
    if (!gua) return gua
    const verdicts = await post('/api/shenshu/duanyu', {
      guaResult: gua,
      options: { gender: genderNumber(gender), category: 'all' },
    })
    return { ...gua, duanyu: Array.isArray(verdicts?.duanyu) ? verdicts.duanyu : [] }
  } catch (error) {
    if (!reportBug(error)) logWithSource('warn', 'utils/shenshu-calc', '[shenshu-calc] API调用失败:', error)
    return null
  }
}

async function post(url: string, data: object): Promise<JsonRecord | null | undefined> {
  const answer = await apiClient.request({ url, data })
  if (answer.code === 404) return undefined
  return answer.success && isRecord(answer.data) ? answer.data : null
}
