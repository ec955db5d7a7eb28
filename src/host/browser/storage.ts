import { events } from '../events'
import type { KeyValueStorage, Unsaved } from '../storage'
import { textDatabase } from './text-database'

/**
 * A memory copy over IndexedDB. Local storage holds 5 million characters in all, which two long lists fill, and a
 * browser may lose what it wrote there seconds ago; so only tokens and settings live in it.
 */

/** Characters in all. Above it a write is refused at once; of a full disk the database tells too late for that. */
const defaultCapacity = 64 * 1024 * 1024
const worthKeeping = 64 * 1024

/** Emitted with the key: whoever remembers a value, such as who is signed in, hears that another tab changed it. */
const changedOutside = 'storage:outside'

/** Emitted with `Unsaved`. */
const notSaved = 'storage:unsaved'

/** Read before anything else is loaded, or read by the astrology chart page out of local storage. */
const settingKeys = new Set([
  'access_token',
  'refresh_token',
  'token',
  'authToken',
  'userInfo',
  'device_id',
  'apiBaseUrl',
  'selectedTheme',
  'darkModeEnabled',
  'privacy_consent',
])

/**
 * What the server has of the casts and by whom, and which of them are deleted. A tab whose lists are older would take
 * them for work of its own, and bring back what the user has replaced or deleted in the other.
 */
const isAboutOthers = (key: string) =>
  /:(record_sync_state|record_sync_sender|open_record_deletions)$/.test(key)

const followsOthers = (key: string) => key.endsWith(':record_sync_state')

/** By hand: engines disagree on the code of a DOMException of this name. */
export const quotaError = () =>
  Object.assign(new Error('The storage quota has been exceeded'), { name: 'QuotaExceededError', code: 22 })

export function browserStorage(capacity = defaultCapacity): KeyValueStorage {
  const values = new Map<string, string>()
  const isSetting = hasLocalStorage() ? (key: string) => settingKeys.has(key) : () => false
  let used = 0
  let loading: Promise<void> | null = null

  const keep = (key: string, text: string | undefined) => {
    used -= sizeOf(key, values.get(key))
    if (text === undefined) values.delete(key)
    else values.set(key, text)
    used += sizeOf(key, text)
  }

  const database = textDatabase({
    get: (key) => (key === settingsCopy ? copyOfSettings() : values.get(key)),
    take(key, text) {
      if (key !== settingsCopy) keep(key, text)
      else if (text) restoreSettings(text)
    },
    isAboutOthers,
    followsOthers,
    isSettingsCopy: (key) => key === settingsCopy,
    onOutsideChange: (key) => events.emit(changedOutside, key),
    onUnsaved: (unsaved: Unsaved) => events.emit(notSaved, unsaved),
  })

  async function load() {
    if (typeof window !== 'undefined')
      window.addEventListener('storage', ({ key }) => events.emit(changedOutside, key))
    await database.load()
    // Asks the browser not to clear these data when it needs room, once there is something to lose.
    if (used > worthKeeping) void navigator.storage?.persist?.()
  }

  function changeSetting(change: () => void) {
    change()
    localStorage.setItem(settingsVersion, String(versionOfSettings() + 1))
    database.save(settingsCopy)
  }

  return {
    ready: () => (loading ??= load()),
    get: (key) => (isSetting(key) ? localStorage.getItem(key) : (values.get(key) ?? null)),
    set(key, text) {
      if (isSetting(key)) return changeSetting(() => localStorage.setItem(key, text))
      const growth = sizeOf(key, text) - sizeOf(key, values.get(key))
      if ((growth > 0 && used + growth > capacity) || database.refuses(key, text)) throw quotaError()
      keep(key, text)
      database.save(key)
    },
    remove(key) {
      if (isSetting(key)) return changeSetting(() => localStorage.removeItem(key))
      if (!values.has(key)) return
      keep(key, undefined)
      database.save(key)
    },
    keys: () => [
      ...values.keys(),
      ...[...settingKeys].filter((key) => isSetting(key) && localStorage.getItem(key) !== null),
    ],
    settled: database.settled,
    size(key) {
      return this.get(key)?.length ?? 0
    },
  }
}

/** Denied together with cookies; then settings live beside the rest. */
function hasLocalStorage(): boolean {
  try {
    return localStorage !== null
  } catch {
    return false
  }
}

/*
 * Browsers write local storage to the disk up to a minute late. A login or a setting would be lost with a browser that
 * is killed before, so the database holds a copy. The counter in local storage tells which of the two is older.
 */

const settingsCopy = 'settings copy'
const settingsVersion = 'settings version'

const versionOfSettings = () => Number(localStorage.getItem(settingsVersion) ?? 0)

function copyOfSettings(): string {
  const entries = [...settingKeys].map((key) => [key, localStorage.getItem(key)])
  return JSON.stringify({ version: versionOfSettings(), settings: Object.fromEntries(entries) })
}

function restoreSettings(copy: string): void {
  const { version, settings } = JSON.parse(copy) as {
    version: number
    settings: Record<string, string | null>
  }
  if (!hasLocalStorage() || version <= versionOfSettings()) return
  for (const [key, text] of Object.entries(settings))
    if (text === null) localStorage.removeItem(key)
    else localStorage.setItem(key, text)
  localStorage.setItem(settingsVersion, String(version))
}

const sizeOf = (key: string, text: string | undefined) => (text === undefined ? 0 : key.length + text.length)
