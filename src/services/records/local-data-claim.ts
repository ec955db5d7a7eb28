import { fingerprintOf } from '@contracts/records/fingerprint'
import { isRecord } from '@contracts/read'
import { events } from '@/host/events'
import { storage } from '@/host/storage'
import { historyMaxBytes } from '@/utils/records/history-storage'
import {
  captureSession,
  currentAccountId,
  guestClaimKey,
  legacyClaimKey,
  mergeStoredValues,
  physicalStorageKey,
  safeGet,
  safeSet,
  type LocalDataClaim,
  type SessionToken,
} from '@/utils/storage/safe-storage'
import { isDraftKey } from '@/utils/storage/form-drafts'
import { doubtSyncState } from './history-sync-state'
import { listOwnedEntries, valueOf, type OwnedEntry } from './owned-data'

/**
 * Casts from before accounts were kept apart, and those of a guest, belong to the first account whose user says that
 * they are his. They stay where they are: an account without a list of its own reads them through, see safe-storage.
 */

const sources = [
  { claimKey: legacyClaimKey, entries: () => listOwnedEntries() },
  {
    claimKey: guestClaimKey,
    // A half-written form is no record: its own page hands it on when the guest signs in.
    entries: () => listOwnedEntries('guest').filter(({ key }) => !isDraftKey(key)),
  },
]

interface Claimable {
  claimKey: string
  claim: LocalDataClaim | undefined
  /** What was not there, or not yet the same, when somebody last claimed it. */
  pending: OwnedEntry[]
  isOthers: boolean
}

const hasOwnCopy = (key: string): boolean => Boolean(storage.get(physicalStorageKey(key)!))

const markOf = ({ text }: OwnedEntry): string => fingerprintOf([text])

function idsIn(entry: OwnedEntry): string[] {
  const value = valueOf(entry)
  return Array.isArray(value)
    ? value.flatMap((each) => (isRecord(each) && each.id ? String(each.id) : []))
    : []
}

const claimables = (): Claimable[] =>
  sources.map(({ claimKey, entries }) => {
    const claim = safeGet<LocalDataClaim>(claimKey)
    const isTaken = (entry: OwnedEntry): boolean => {
      if (!claim) return false
      if (claim.aliases.includes(entry.key) && !hasOwnCopy(entry.key)) return true
      const isImported = claim.importedKeys ? claim.importedKeys.includes(entry.key) : claim.complete
      return isImported && (claim.marks?.[entry.key] ?? markOf(entry)) === markOf(entry)
    }
    return {
      claimKey,
      claim,
      pending: entries().filter((entry) => !isTaken(entry)),
      isOthers: claim !== undefined && claim.owner !== currentAccountId(),
    }
  })

/** `retry`: a claim was cut off half way. */
export function localClaimStatus(): { available: boolean; retry: boolean } {
  if (currentAccountId() === 'guest') return { available: false, retry: false }
  const own = claimables().filter(({ isOthers }) => !isOthers)
  return {
    available: own.some(({ pending }) => pending.length > 0),
    retry: own.some(({ claim }) => claim?.complete === false),
  }
}

export type ClaimResult =
  | { success: true; importedKeys: number }
  | { success: false; reason: 'not_logged_in' | 'storage_failed' | 'account_changed' | 'already_claimed' }

/** Only after the user has said that the data are his. */
export function claimLocalData(): ClaimResult {
  const session = captureSession()
  if (session.account === 'guest') return { success: false, reason: 'not_logged_in' }
  const all = claimables()
  let importedKeys = 0
  for (const { claimKey, claim, pending, isOthers } of all) {
    if (isOthers || !pending.length) continue
    const aliases = new Set(claim?.aliases)
    const merged: [key: string, value: unknown][] = []
    for (const entry of pending) {
      if (hasOwnCopy(entry.key))
        merged.push([entry.key, mergeStoredValues(safeGet(entry.key), valueOf(entry))])
      else aliases.add(entry.key)
    }
    const begun: LocalDataClaim = {
      owner: session.account,
      aliases: [...aliases],
      importedKeys: claim?.importedKeys ?? [],
      marks: claim?.marks ?? {},
      taken: claim?.taken ?? {},
      complete: false,
    }
    const done: LocalDataClaim = {
      ...begun,
      importedKeys: [...new Set([...begun.importedKeys, ...pending.map(({ key }) => key)])],
      marks: { ...begun.marks, ...Object.fromEntries(pending.map((entry) => [entry.key, markOf(entry)])) },
      taken: { ...begun.taken, ...Object.fromEntries(pending.map((entry) => [entry.key, idsIn(entry)])) },
      complete: true,
    }
    const writes: [key: string, value: unknown][] = [[claimKey, begun], ...merged, [claimKey, done]]
    if (!writes.every(([key, value]) => safeSet(key, value, { session, maxSize: historyMaxBytes })))
      return { success: false, reason: 'storage_failed' }
    importedKeys += pending.length
  }
  if (!importedKeys && all.some(({ isOthers }) => isOthers))
    return { success: false, reason: 'already_claimed' }
  if (importedKeys) {
    doubtSyncState(session)
    events.emit('account-records-imported', { session })
  }
  return { success: true, importedKeys }
}

/**
 * For an account that was joined to the signed-in one, once its lists are taken over: what it had claimed is his, and so
 * is what the guest adds from now on.
 */
export function takeOverClaims(from: string, session: SessionToken): void {
  for (const { claimKey, entries } of sources) {
    const claim = safeGet<LocalDataClaim>(claimKey)
    if (claim?.owner !== from) continue
    const hadCopy = (key: string) => Boolean(storage.get(physicalStorageKey(key, from)!))
    const readThrough = entries().filter(({ key }) => claim.aliases.includes(key) && !hadCopy(key))
    const marks = Object.fromEntries(readThrough.map((entry) => [entry.key, markOf(entry)]))
    const own = { ...claim, owner: session.account, aliases: [], marks: { ...claim.marks, ...marks } }
    safeSet(claimKey, own, { session, maxSize: historyMaxBytes })
  }
}
