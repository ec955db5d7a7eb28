import { readJoinedAccounts, readRecordMappings, type RecordIdMapping } from '@contracts/account/account'
import { historyMaxBytes } from '@/utils/records/history-storage'
import {
  isSessionCurrent,
  listStoredAccounts,
  safeGet,
  safeSet,
  type SessionToken,
} from '@/utils/storage/safe-storage'
import { callServerAPI, isUnanswered, type ApiResult } from '@/services/api/rest-client'

/**
 * Accounts that were joined to the signed-in one and have left something on this device. The joining may have happened
 * on another phone, or its answer got lost: so the device asks whenever it holds data of somebody else. Where the
 * records are now is asked once for each account and kept, since cases and notes name each other by their ids.
 */

export interface JoinedAccountRecords {
  sourceUserId: string
  mappings: RecordIdMapping[]
}

const joinedAccountsKey = 'joined_accounts'
const pauseMs = 60_000

export const joinedAccounts = (): JoinedAccountRecords[] =>
  Object.entries(safeGet<Record<string, RecordIdMapping[]>>(joinedAccountsKey, {})).map(
    ([sourceUserId, mappings]) => ({ sourceUserId, mappings }),
  )

/** Whom the server said not to be joined, and when. */
let strangers: { session: SessionToken; ids: string[]; at: number } | undefined

/** False when there was no answer, or no room for it. */
export async function learnJoinedAccounts(session: SessionToken): Promise<boolean> {
  const known = new Set([session.account, ...joinedAccounts().map(({ sourceUserId }) => sourceUserId)])
  const others = listStoredAccounts().filter((id) => !known.has(id))
  let joined = others.filter((id) => readJoinedAccounts(safeGet('userInfo', {})).includes(id))
  if (!joined.length && others.some((id) => !isStranger(id))) {
    const { success, code, data } = await ask('/user/profile', session)
    if (!success) return !isUnanswered(code)
    joined = others.filter((id) => readJoinedAccounts(data).includes(id))
    strangers = { session, ids: others.filter((id) => !joined.includes(id)), at: Date.now() }
  }
  for (const id of joined) {
    const { success, code, data } = await ask(`/user/joined-accounts/${id}`, session)
    if (!success && isUnanswered(code)) return false
    if (success && !keep(id, readRecordMappings(data), session)) return false
  }
  return true
}

const isStranger = (id: string): boolean =>
  strangers !== undefined &&
  isSessionCurrent(strangers.session) &&
  Date.now() - strangers.at < pauseMs &&
  strangers.ids.includes(id)

const ask = async (path: string, session: SessionToken): Promise<ApiResult['result']> =>
  (
    await callServerAPI(path, {}, 'GET', {
      expectedUserId: session.account,
      isCurrentSession: () => isSessionCurrent(session),
    })
  ).result

const keep = (id: string, mappings: RecordIdMapping[], session: SessionToken): boolean =>
  safeSet(
    joinedAccountsKey,
    { ...safeGet<object>(joinedAccountsKey, {}), [id]: mappings },
    { session, maxSize: historyMaxBytes },
  )
