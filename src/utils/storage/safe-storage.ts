import { isRecord, type JsonRecord } from '@contracts/read'
import { registerJoins } from '@/host/joins'
import { storage } from '@/host/storage'
import { logWithSource } from '@/utils/logger'
import { joinOfKey, recordLists } from './joined-keys'

/**
 * Everything that the app keeps on the device goes through here. What belongs to a user is stored under the account
 * that is signed in, so that two people with one phone never see each other's lists, drafts and caches. Work that
 * waits for something takes a session first and asks afterwards whether it still counts.
 */

/** Who was signed in at a moment. Plain data: copy it, keep it in records, compare it by its fields. */
export interface SessionToken {
  account: string
  epoch: number
}

export interface WriteOptions {
  /** Writes only while this session is current. */
  session?: SessionToken
  /** Whose copy is written, the signed-in user's when absent. */
  account?: string
  /** Characters that the value's JSON text may have. */
  maxSize?: number
  /** Says nothing when the write fails. */
  silent?: boolean
}

const guest = 'guest'
const accountKeyPrefix = 'account_data_v1:'
const defaultMaxSize = 100 * 1024

// ---- Whose data ----

/** A change of these can change the account. The refresh token can't. */
const authKeys = new Set(['access_token', 'token', 'authToken', 'userInfo'])

let accountEpoch = 0
let authGeneration = 0
// Every access to the storage asks for the account; reading four keys each time would be slow.
let knownAccount = { epoch: -1, generation: -1, value: guest }

/** The signed-in user's id, or "guest". */
export function currentAccountId(): string {
  if (knownAccount.epoch !== accountEpoch || knownAccount.generation !== authGeneration)
    knownAccount = { epoch: accountEpoch, generation: authGeneration, value: readAccountId() }
  return knownAccount.value
}

function readAccountId(): string {
  try {
    const hasToken = ['access_token', 'token', 'authToken'].some((key) => readValue(key))
    return (hasToken && storedUserId()) || guest
  } catch {
    return guest
  }
}

/** The id in the stored user, "" without one. Servers have spelt it in three ways. */
export function storedUserId(): string {
  try {
    const user = readValue('userInfo') as { id?: unknown; userId?: unknown; user_id?: unknown } | undefined
    return String(user?.id || user?.userId || user?.user_id || '')
  } catch {
    return ''
  }
}

/**
 * Looks again who is signed in, after another tab of the browser changed it. Answers whether it is somebody else now;
 * then what still runs for the account before is stale.
 */
export function recheckAccount(): boolean {
  const before = currentAccountId()
  authGeneration += 1
  if (currentAccountId() === before) return false
  bumpAccountEpoch()
  return true
}

export const captureSession = (): SessionToken => ({ account: currentAccountId(), epoch: accountEpoch })

export const isSessionCurrent = (session: SessionToken | null | undefined): boolean =>
  session?.epoch === accountEpoch && session.account === currentAccountId()

/** Makes every session taken so far stale, even if the same user signs in again. */
export function bumpAccountEpoch(): void {
  accountEpoch += 1
}

// ---- Under which key ----

const accountScopedKeys = new Set([
  '_history_last_sync_ts',
  'qimenAiChatMap',
  'aiInflightTasks',
  'case_reminders',
  'case_note_links',
  'pendingCaseSave',
  'publishPrefill',
  'divination_current_context',
  'liuyao_last_result_payload',
  'tieban_calibration_draft',
  'fortune_card_cache',
  'fortune_profile_cache',
  'fortune_user_profile',
  'personalSettings',
  'wuyun_fortune_data',
  'local_group_ids',
  'local_group_members',
  'local_groups',
  'local_user_profile',
  'favorites',
  'cart',
  'vipReportForm',
  'qizheng_last_input',
  'sukuyo_last_input',
  'mbtiDraft',
  'crowdfunding_orders',
  'crowdfunding_address',
  'crowdfunding_phone',
  'merchant_orders',
  'merchant_products',
  'offline_action_queue',
  'open_record_deletions',
  'record_source_imports_v1',
  'record_source_mappings_v2',
  'record_sync_sender',
  'record_sync_state',
  'unsent_cases',
  'joined_accounts',
])

const accountScopedForms = [
  recordLists,
  /^(caseSaveDraft:|publishDraft:|mbtiDraft:|qimenSnapshot_|sanshi_params:|pp_cache_)/,
  /_result(_|$)/,
]

const isPhysicalKey = (key: string) => key.startsWith(accountKeyPrefix)

/** Whether a key holds a user's own data. Settings, tokens and the device's identity are everybody's. */
export const isAccountScopedKey = (key: unknown): boolean =>
  typeof key === 'string' &&
  !isPhysicalKey(key) &&
  (accountScopedKeys.has(key) || accountScopedForms.some((form) => form.test(key)))

const prefixOf = (account: string) => `${accountKeyPrefix}${encodeURIComponent(account)}:`

/** Undefined for what may not be read or written by this name: another account's copy, or no text at all. */
export function physicalStorageKey(key: unknown, account = currentAccountId()): string | undefined {
  if (typeof key !== 'string' || isPhysicalKey(key)) return undefined
  return isAccountScopedKey(key) ? prefixOf(account) + key : key
}

export function logicalStorageKey(physicalKey: string): string {
  const end = isPhysicalKey(physicalKey) ? physicalKey.indexOf(':', accountKeyPrefix.length) : -1
  return end < 0 ? physicalKey : physicalKey.slice(end + 1)
}

registerJoins((physicalKey) => joinOfKey(logicalStorageKey(physicalKey)))

/** What the current account has stored of its own, by logical keys. */
export function listAccountScopedKeys(): string[] {
  try {
    const prefix = prefixOf(currentAccountId())
    return storage
      .keys()
      .filter((key) => key.startsWith(prefix))
      .map((key) => key.slice(prefix.length))
  } catch {
    return []
  }
}

// ---- Data taken over from the time before the login ----

/**
 * An account can claim what was stored before accounts had keys of their own, and what a guest left. The claimed
 * lists stay where they are and are read through until the account writes its own copy.
 */
export interface LocalDataClaim {
  owner: string
  aliases: string[]
  importedKeys: string[]
  /** What each of them held, so that later additions can be claimed too. Older versions wrote none. */
  marks?: Record<string, string>
  /** The ids in each of the lists. */
  taken?: Record<string, string[]>
  complete: boolean
}

export const legacyClaimKey = 'account_legacy_claim_v1'
export const guestClaimKey = 'account_guest_claim_v1'

const claims = [
  { record: legacyClaimKey, sourceOf: (key: string) => key },
  { record: guestClaimKey, sourceOf: (key: string) => prefixOf(guest) + key },
]

function claimOf(record: string, key: string, account: string): LocalDataClaim | undefined {
  const claim = readValue(record) as LocalDataClaim | undefined
  return claim?.owner === account && claim.aliases?.includes(key) ? claim : undefined
}

/** Where else an account's data may be found, as physical keys: first the oldest, then the guest's. */
export function claimedSourceKeys(key: string, account = currentAccountId()): string[] {
  if (account === guest || !isAccountScopedKey(key)) return []
  const sources: string[] = []
  try {
    for (const { record, sourceOf } of claims) if (claimOf(record, key, account)) sources.push(sourceOf(key))
  } catch {
    // What was found so far counts.
  }
  return sources
}

/** Whose data lie on this device, signed in or not. The notes name their account themselves. */
export const listStoredAccounts = (): string[] => {
  const owners = storage
    .keys()
    .map((key) => /^(?:account_data_v1:|inspiration_notes_v2_)([1-9]\d*)(?::|$)/.exec(key)?.[1])
  return [...new Set(owners.filter((id) => id !== undefined))]
}

/** Takes off the device what an account has stored, along with the lists that it claimed. */
export function eraseAccountData(account: string): void {
  const own = prefixOf(account)
  const keys = storage.keys().filter((key) => key.startsWith(own))
  for (const { record, sourceOf } of claims) {
    const claim = readValue(record) as LocalDataClaim | undefined
    if (claim?.owner !== account) continue
    keys.push(record)
    for (const key of new Set([...(claim.aliases ?? []), ...(claim.importedKeys ?? [])]))
      if (!keepOthers(sourceOf(key), claim.taken?.[key])) keys.push(sourceOf(key))
  }
  for (const key of keys) storage.remove(key)
}

/** What a guest has added to a list since others were taken over isn't that account's. False when there is nothing. */
function keepOthers(physicalKey: string, taken: readonly string[] = []): boolean {
  const value = readValue(physicalKey)
  if (!Array.isArray(value) || !taken.length) return false
  const ids = new Set(taken)
  const others = value.filter((entry) => isRecord(entry) && !ids.has(String(entry.id)))
  if (others.length) storage.set(physicalKey, JSON.stringify(others))
  return others.length > 0
}

const isAbsent = (value: unknown) => value === undefined || value === null || value === ''

/** Joins two copies of one thing. The existing one wins wherever both say something. */
export function mergeStoredValues(existing: unknown, incoming: unknown): unknown {
  if (isAbsent(existing)) return incoming
  if (Array.isArray(existing) && Array.isArray(incoming)) return mergeLists(existing, incoming)
  if (!isRecord(existing) || !isRecord(incoming)) return existing
  const merged: JsonRecord = { ...incoming, ...existing }
  for (const [name, value] of Object.entries(incoming))
    if (existing[name] !== undefined && existing[name] !== null)
      merged[name] = mergeStoredValues(existing[name], value)
  return merged
}

function mergeLists(existing: unknown[], incoming: unknown[]): unknown[] {
  const merged = [...existing]
  const places = new Map(existing.map((entry, place) => [identityOf(entry), place]))
  for (const entry of incoming) {
    const identity = identityOf(entry)
    const place = places.get(identity)
    if (place === undefined) places.set(identity, merged.push(entry) - 1)
    else if (isRecord(entry)) merged[place] = mergeStoredValues(merged[place], entry)
  }
  return merged
}

const identityOf = (entry: unknown) =>
  isRecord(entry) && !isAbsent(entry.id) ? `id:${entry.id}` : `value:${JSON.stringify(entry)}`

// ---- Read, write, remove: none of them ever throws ----

function readValue(physicalKey: string): unknown {
  const text = storage.get(physicalKey)
  return text ? JSON.parse(text) : undefined
}

/** `account` is the signed-in user's when absent. */
export function safeGet<T = unknown>(key: string): T | undefined
export function safeGet<T>(key: string, fallback: T, account?: string): T
export function safeGet(key: string, fallback?: unknown, account = currentAccountId()): unknown {
  try {
    const physicalKey = physicalStorageKey(key, account)
    if (!physicalKey) return fallback
    let value = readValue(physicalKey)
    if (isAbsent(value))
      for (const source of claimedSourceKeys(key, account))
        value = mergeStoredValues(value, readValue(source))
    return isAbsent(value) ? fallback : value
  } catch {
    return fallback
  }
}

/** False when nothing was written. Give long lists a `maxSize`: the default is 100 KB. */
export function safeSet(key: string, value: unknown, options: WriteOptions = {}): boolean {
  const { session, account, maxSize = defaultMaxSize, silent = false } = options
  if (session && !isSessionCurrent(session)) return false
  const physicalKey = physicalStorageKey(key, account)
  if (!physicalKey) return false
  const warn = (...values: unknown[]) => {
    if (!silent) logWithSource('warn', 'utils/safe-storage', ...values)
    return false
  }
  if (value === undefined || value === null) return warn('[safeStorage] skip nullish value', key)
  let text: string
  try {
    text = JSON.stringify(value)
    if (text === undefined) throw new Error('not a JSON value')
  } catch (error) {
    return warn('[safeStorage] serialize failed', key, messageOf(error))
  }
  if (text.length > maxSize)
    return warn('[safeStorage] skip oversize', key, kilobytes(text.length), '> max', kilobytes(maxSize))
  try {
    const evicted = writeWithQuotaRecovery(physicalKey, text)
    if (evicted) warn('[safeStorage] quota recovered', key, 'evicted', evicted, 'cache(s)')
  } catch (error) {
    return warn('[safeStorage] write failed', key, messageOf(error))
  }
  if (authKeys.has(key)) authGeneration += 1
  return true
}

export function safeRemove(key: string, options: Pick<WriteOptions, 'session' | 'account'> = {}): boolean {
  const { session, account = currentAccountId() } = options
  if (session && !isSessionCurrent(session)) return false
  try {
    const physicalKey = physicalStorageKey(key, account)
    if (!physicalKey) return false
    if (!endClaims(key, account)) return false
    storage.remove(physicalKey)
    if (authKeys.has(key)) authGeneration += 1
    return true
  } catch {
    return false
  }
}

/** Without this a removed list would come back, read through from the copy that it was claimed from. */
function endClaims(key: string, account: string): boolean {
  if (!claimedSourceKeys(key, account).length) return true
  return claims.every(({ record }) => {
    const claim = claimOf(record, key, account)
    return !claim || safeSet(record, { ...claim, aliases: claim.aliases.filter((alias) => alias !== key) })
  })
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

const kilobytes = (characters: number) => `${(characters / 1024).toFixed(1)}KB`

// ---- A full store ----

/** What people read wherever something they wrote was refused. */
export const fullPhoneText = '手机空间不足，没有保存。内容还在这一页'

/** Caches that can be computed again. Not "pp_cache_index": it says which of them there are. */
function isEvictable(physicalKey: string): boolean {
  const key = logicalStorageKey(physicalKey)
  return (
    (key.startsWith('pp_cache_') && key !== 'pp_cache_index') ||
    ['calendar-results-v2', 'qimen-input-results-v1', 'fortune_result_cache_v2'].includes(key)
  )
}

/** Makes room where only the user's own things should be. */
export const dropCaches = (): void => storage.keys().filter(isEvictable).forEach(storage.remove)

/** Whether the user would miss it: his casts, cases, notes and drafts, and not what can be had again. */
export const isOwnWork = (physicalKey: string): boolean =>
  /^inspiration_notes/.test(physicalKey) || (isPhysicalKey(physicalKey) && !isEvictable(physicalKey))

/** Other people's caches go first, the current account's last, and large ones before small ones. */
function listEvictableCaches(): string[] {
  const own = prefixOf(currentAccountId())
  return storage
    .keys()
    .filter(isEvictable)
    .map((key) => ({ key, size: storage.size(key), isOwn: key.startsWith(own) }))
    .sort((a, b) => Number(a.isOwn) - Number(b.isOwn) || b.size - a.size)
    .map(({ key }) => key)
}

/** Answers how many caches had to go. Trying after each of them costs nothing, since a full store refuses at once. */
function writeWithQuotaRecovery(physicalKey: string, text: string): number {
  let quotaError = tryWrite(physicalKey, text)
  if (!quotaError) return 0
  const caches = listEvictableCaches().filter((key) => key !== physicalKey)
  for (const [index, key] of caches.entries()) {
    storage.remove(key)
    quotaError = tryWrite(physicalKey, text)
    if (!quotaError) return index + 1
  }
  throw quotaError
}

/** Answers the error of a full store; any other is thrown. */
function tryWrite(physicalKey: string, text: string): unknown {
  try {
    storage.set(physicalKey, text)
    return undefined
  } catch (error) {
    if (!isQuotaError(error)) throw error
    return error
  }
}

function isQuotaError(error: unknown): boolean {
  const { name, code, message } = Object(error) as { name?: string; code?: number; message?: string }
  return (
    name === 'QuotaExceededError' ||
    name === 'NS_ERROR_DOM_QUOTA_REACHED' ||
    code === 22 ||
    code === 1014 ||
    /quota|exceed/i.test(message ?? '')
  )
}
