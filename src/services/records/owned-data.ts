import { isRecord } from '@contracts/read'
import { storage } from '@/host/storage'
import {
  claimedSourceKeys,
  guestClaimKey,
  isAccountScopedKey,
  legacyClaimKey,
  logicalStorageKey,
  physicalStorageKey,
  safeGet,
  type LocalDataClaim,
} from '@/utils/storage/safe-storage'

/** What the device keeps of somebody who isn't signed in, for moving it to who is. */

export interface OwnedEntry {
  /** As the account names it, and as it is stored. */
  key: string
  physicalKey: string
  text: string
}

/** Bookkeeping, which would lie about another account. */
const untransferableKeys = new Set([
  'aiInflightTasks',
  'joined_accounts',
  'offline_action_queue',
  'open_record_deletions',
  'record_source_imports_v1',
  'record_source_mappings_v2',
  'record_sync_sender',
  'record_sync_state',
  'unsent_cases',
  '_history_last_sync_ts',
])

/** Whatever can be computed or fetched again. */
const isCache = (key: string): boolean => key.startsWith('pp_cache_') || /_cache(_|$)/.test(key)

/** Of an account or the guest; of the time before accounts were kept apart when none is given. */
export function listOwnedEntries(account?: string): OwnedEntry[] {
  const own = storage.keys().flatMap((physicalKey) => {
    const key = logicalStorageKey(physicalKey)
    const isOwned =
      account === undefined
        ? key === physicalKey && isAccountScopedKey(key)
        : key !== physicalKey && physicalStorageKey(key, account) === physicalKey
    return isOwned ? [{ key, physicalKey }] : []
  })
  return [...own, ...(account === undefined ? [] : readThrough(account))].flatMap((place) => {
    const text = storage.get(place.physicalKey)
    const isWanted = !untransferableKeys.has(place.key) && !isCache(place.key)
    return isWanted && text && hasContent(text) ? [{ ...place, text }] : []
  })
}

/** What the account has claimed and still reads where it was. */
const readThrough = (account: string): Omit<OwnedEntry, 'text'>[] =>
  [legacyClaimKey, guestClaimKey]
    .flatMap((claimKey) => safeGet<LocalDataClaim>(claimKey)?.aliases ?? [])
    .filter((key, index, keys) => keys.indexOf(key) === index)
    .filter((key) => !storage.get(physicalStorageKey(key, account)!))
    .flatMap((key) => claimedSourceKeys(key, account).map((physicalKey) => ({ key, physicalKey })))

export const valueOf = ({ text }: OwnedEntry): unknown => JSON.parse(text)

function hasContent(text: string): boolean {
  try {
    const value: unknown = JSON.parse(text)
    if (Array.isArray(value)) return value.length > 0
    return isRecord(value) ? Object.keys(value).length > 0 : Boolean(value)
  } catch {
    return false
  }
}
