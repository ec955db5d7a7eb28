import { isMbtiType, type MbtiType } from '@contracts/mbti'
import { asRecord, integer, text } from '@contracts/read'
import { apiClient } from '@/services/api/cloud-adapter'
import { callGroups, clearPickerCache } from '@/services/people/people'
import { hasLoginToken } from '@/utils/account/login-gate'
import { reportBug } from '@/utils/app/crash-reporter'
import { closeMbtiType, getMbtiRecords } from '@/utils/methods/mbti-records'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { useUserStore } from './user'

/** The personality types that the account knows: the user's own and those of the people in his groups. */

/**
 * Null when there is none, or nobody could say. A test that is newer than the account's type never reached it: it counts
 * all the same, and is sent again.
 */
export async function fetchProfileMbtiType(): Promise<MbtiType | null> {
  if (!hasLoginToken()) return null
  try {
    const { result } = await apiClient.callFunction({ name: 'user', data: { action: 'getProfile' } })
    if (!result.success) return null
    const profile = asRecord(result.data)
    const type = text(profile, 'mbti_type', '')
    const knownAt = integer(profile, 'mbti_updated_at', 0) || (type ? Infinity : 0)
    const tested = getMbtiRecords().find(({ isSelf }) => isSelf)
    const isMissed = tested && tested.mbtiType !== type && Number(tested.timestamp) > knownAt
    if (!isMissed || !isMbtiType(tested.mbtiType)) return isMbtiType(type) ? type : null
    void syncSelfMbtiType(tested.mbtiType).catch(reportBug)
    return tested.mbtiType
  } catch (error) {
    reportBug(error)
    return null
  }
}

/** False when nobody is signed in. Rejects with a sentence when the server refuses. */
export async function syncSelfMbtiType(mbtiType: string): Promise<boolean> {
  if (!hasLoginToken()) return false
  const session = captureSession()
  const { result } = await apiClient.callFunction({
    name: 'user',
    data: { action: 'updateMbti', data: { mbtiType } },
  })
  if (!result.success) throw new Error(result.msg || '保存失败')
  if (isSessionCurrent(session)) useUserStore().setUserInfo({ mbtiType })
  clearPickerCache()
  return true
}

/** The types of members whose groups didn't hear of their last test. */
export async function sendOpenMemberTypes(): Promise<void> {
  if (!hasLoginToken()) return
  const newest = new Map(
    getMbtiRecords()
      .filter(({ memberId }) => memberId)
      .reverse()
      .map((record) => [String(record.memberId), record]),
  )
  const session = captureSession()
  for (const { id, memberId, mbtiType, isTypeOpen } of newest.values()) {
    if (!isTypeOpen || !memberId) continue
    const { success, code } = await callGroups('updateMember', { memberId: Number(memberId), mbtiType })
    if (!isSessionCurrent(session)) return
    // 404: he isn't in a group any more.
    if (success || code === 404) closeMbtiType(id)
  }
}

export async function syncMemberMbtiType(memberId: string | number, mbtiType: string): Promise<void> {
  const { success, msg } = await callGroups('updateMember', { memberId: Number(memberId), mbtiType })
  if (!success) throw new Error(msg || '保存失败')
}
