import type { FortuneProfile, WuyunFortuneData } from '@contracts/fortune'
import { isRecord, text, type JsonRecord } from '@contracts/read'
import { currentAccountId, safeGet, safeSet } from '@/utils/storage/safe-storage'
import { genderSign } from '@/utils/people/genders'

/**
 * The birth that the daily fortune is for: the user's own, kept on the device and, by services/methods/fortune-sync, in
 * his account.
 */

export type { FortuneProfile, WuyunFortuneData } from '@contracts/fortune'
type BirthField = 'name' | 'gender' | 'birthDate' | 'birthTime'
export type FortuneBirth = Pick<FortuneProfile, BirthField | 'birthPlace'>
export type StoredWuyunFortune = WuyunFortuneData & { saveTime: number }

const profileKey = 'fortune_user_profile'
const wuyunKey = 'wuyun_fortune_data'
const visibleKey = 'fortune_card_visible'

/** Values are stored as JSON text; older versions of the app left some as they were. */
function readStored(key: string): JsonRecord | null {
  try {
    const stored = safeGet<unknown>(key)
    const value: unknown = typeof stored === 'string' ? JSON.parse(stored) : stored
    return isRecord(value) ? value : null
  } catch {
    return null
  }
}

const store = (key: string, value: object): boolean => safeSet(key, JSON.stringify(value))

/** The parts that come from a person, in a fixed order: two profiles can be compared by their JSON text. */
const birthOf = ({ name, gender, birthDate, birthTime, birthPlace }: FortuneBirth): FortuneBirth => ({
  name,
  gender,
  birthDate,
  birthTime,
  ...(birthPlace && { birthPlace }),
})

export const isSameBirth = (one: FortuneBirth | null, other: FortuneBirth | null): boolean =>
  JSON.stringify(one && birthOf(one)) === JSON.stringify(other && birthOf(other))

export function loadFortuneProfile(): FortuneProfile | null {
  const stored = readStored(profileKey)
  if (stored?.setupDone !== true) return null
  return {
    name: text(stored, 'name', ''),
    gender: genderSign(stored.gender),
    birthDate: text(stored, 'birthDate', ''),
    birthTime: text(stored, 'birthTime', ''),
    ...(stored.birthPlace ? { birthPlace: text(stored, 'birthPlace', '') } : {}),
    setupDone: true,
    updateTime: Number(stored.updateTime) || 0,
  }
}

const birthFields: BirthField[] = ['name', 'gender', 'birthDate', 'birthTime']

function storeProfile(birth: FortuneBirth, unsent: BirthField[]): FortuneProfile {
  const profile = {
    ...birthOf({ ...birth, name: birth.name.trim() }),
    setupDone: true as const,
    updateTime: Date.now(),
  }
  // One write for both, so that an edit is never there without its mark.
  store(profileKey, unsent.length ? { ...profile, unsent } : profile)
  return profile
}

/** An edit by the user. It waits for its upload, and until then the account's older data must not replace it. */
export function saveFortuneProfile(birth: FortuneBirth): FortuneProfile {
  if (currentAccountId() === 'guest') return storeProfile(birth, [])
  const before = loadFortuneProfile()
  const waiting = unsentFortuneFields()
  return storeProfile(
    birth,
    birthFields.filter((name) => waiting.includes(name) || birth[name] !== before?.[name]),
  )
}

/** What the user changed and the server doesn't have yet. The rest may have been corrected on another device. */
export function unsentFortuneFields(): BirthField[] {
  const stored = readStored(profileKey)
  // Older versions only noted that there was something.
  if (stored?.isUnsent === true) return birthFields
  return birthFields.filter((name) => Array.isArray(stored?.unsent) && stored.unsent.includes(name))
}

/** The edit that waits for its upload. */
export const unsentFortuneProfile = (): FortuneProfile | null =>
  unsentFortuneFields().length ? loadFortuneProfile() : null

/** The account has none of it. */
export const markFortuneProfileUnsent = (birth: FortuneBirth): FortuneProfile =>
  storeProfile(birth, birthFields)

/** After an upload. A newer edit goes on waiting. */
export function markFortuneProfileSent(sent: FortuneBirth): void {
  const stored = loadFortuneProfile()
  if (stored && isSameBirth(stored, sent)) store(profileKey, stored)
}

/**
 * Takes over what the account knows. A birth that is new here brings its name; beside the same one stays the name of this
 * device, which the account may have refused.
 */
export function mergeServerFortuneProfile(served: FortuneBirth): FortuneProfile {
  const local = loadFortuneProfile()
  const servedName = isMaskedName(served.name) ? '' : served.name.trim()
  const unnamed = (birth: FortuneBirth) => ({ ...birth, name: '', birthPlace: '' })
  const isSame = local !== null && isSameBirth(unnamed(local), unnamed(served))
  const hasLocalName = local && local.name && !isMaskedName(local.name)
  const name = hasLocalName && (isSame || !servedName) ? local.name : servedName
  const merged = { ...served, name }
  // A new time of change would make today's kept answer one to another question.
  return local && isSameBirth(local, merged) ? local : storeProfile(merged, [])
}

/** A telephone number, in full or as the app masks it, is nobody's name. */
export const isMaskedName = (name: string | undefined): boolean =>
  /^(\d{3}\*+\d{4}|1\d{10})$/.test((name ?? '').trim())

/** What the 五运六气 page found for the current year; it stays until the next one. False when it wasn't stored. */
export const saveWuyunFortune = (summary: WuyunFortuneData): boolean =>
  store(wuyunKey, { ...summary, saveTime: Date.now() })

export const loadWuyunFortune = (): StoredWuyunFortune | null =>
  readStored(wuyunKey) as StoredWuyunFortune | null

/** Whether the home page shows the card. */
export const isFortuneCardVisible = (): boolean => Number(safeGet(visibleKey)) === 1
export const setFortuneCardVisible = (isVisible: boolean): void => void safeSet(visibleKey, isVisible ? 1 : 0)
