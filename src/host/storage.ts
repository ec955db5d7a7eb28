import { capability } from './capability'
import { browserStorage } from './browser/storage'

/**
 * Key and text, read and written at once. Keys are used exactly as given.
 * Await `ready` before the first read: the values live in a memory copy that is loaded when the app starts.
 */
export interface KeyValueStorage {
  ready(): Promise<void>
  get(key: string): string | null
  /** Throws an error named "QuotaExceededError" (code 22) when the text doesn't fit; then nothing was written. */
  set(key: string, text: string): void
  remove(key: string): void
  keys(): string[]
  /** Characters of the stored text, 0 when absent. */
  size(key: string): number
  /** Until this tab and the browser's others know what each has written. */
  settled(): Promise<void>
}

/**
 * Told by the event "storage:unsaved": what was already called saved waits in memory, and is lost if the app ends. Told
 * once more with no keys as soon as all of it is written.
 */
export interface Unsaved {
  keys: string[]
  /** The disk is full, the connection to the database was cut, or the browser lets no page keep anything. */
  cause: 'full' | 'cut' | 'forbidden'
}

export const storage: KeyValueStorage = capability({ browser: browserStorage })
