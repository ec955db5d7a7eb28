import {
  readPickerData,
  type GroupCalls,
  type GroupMember,
  type MemberGroup,
  type PickerData,
} from '@contracts/account/groups'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import { apiClient } from '@/services/api/cloud-adapter'

/**
 * The people for whom the user casts charts, in his own groups. The server has them; the app keeps its last answer in
 * memory, so that a picker that was opened before opens at once.
 */

/** What the pickers show. Another account's people count as none. */
let kept: { session: SessionToken; data: PickerData } | null = null
/** An answer that was asked for before a change must not be kept after it. */
let changes = 0

export const getPickerCache = (): PickerData | null =>
  kept && isSessionCurrent(kept.session) ? kept.data : null

export function setPickerCache(groups: MemberGroup[], members: GroupMember[]): void {
  kept = { session: captureSession(), data: { groups, members } }
}

/** For whoever changes a person by another way than `callGroups`: his profile, say. */
export function clearPickerCache(): void {
  changes += 1
  kept = null
}

/** An action such as "createMember". Never rejects: show `msg` unless `success`. */
export async function callGroups<Action extends keyof GroupCalls>(
  action: Action,
  fields: GroupCalls[Action],
) {
  const { result } = await apiClient.callFunction({ name: 'group', data: { action, data: fields } })
  if (result.success && !action.startsWith('get')) clearPickerCache()
  return result
}

/** Rejects with a sentence for the user. */
export async function fetchPickerData(): Promise<PickerData> {
  const before = changes
  const { success, msg, data } = await callGroups('getPickerData', {})
  if (!success) throw new Error(msg || '群组加载失败，请重试。')
  const { groups, members } = readPickerData(data)
  if (before === changes) setPickerCache(groups, members)
  return { groups, members }
}
