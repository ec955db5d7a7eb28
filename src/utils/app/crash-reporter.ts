import { onLostError } from '@/host/errors'
import { pages } from '@/host/pages'
import { runtime } from '@/host/runtime'
import { logWithSource } from '@/utils/logger'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'

/** The last errors of the app, for a developer who has the phone in his hands. They never leave the device. */

export interface CrashRecord {
  /** Milliseconds. */
  timestamp: number
  message: string
  stack: string
  /** Of the page on top, such as "pages/bazi/bazi". */
  route: string
  device: Record<string, string | number>
  level: string
  context: string
  category: string
}

const queueKey = 'crash_report_queue'
const crashQueueLimit = 50
const maxSize = 100 * 1024

let isInstalled = false

/** From now on errors that nobody caught are kept too. */
export function initCrashReporter(): void {
  if (isInstalled) return
  isInstalled = true
  onLostError(({ error, kind }) => reportCrash(error, { category: `global_${kind}` }))
}

/** Never throws. */
export function reportCrash(error: unknown, extra: Partial<CrashRecord> = {}): void {
  try {
    const record = buildCrashRecord(error, extra)
    logWithSource('error', 'utils/crash-reporter', '[CrashReport]', record.message, record.stack)
    const records = [...safeGet<CrashRecord[]>(queueKey, []), record].slice(-crashQueueLimit)
    // Fifty long stacks are more than a list may hold.
    while (JSON.stringify(records).length > maxSize) records.shift()
    safeSet(queueKey, records, { maxSize })
  } catch {
    // An error about an error helps nobody.
  }
}

/** What a failed import() says in each engine, and a failed fetch(); the last of them is the build's about styles. */
const connectionWords =
  /dynamically imported module|^Importing a module script failed|^Failed to fetch|^Load failed|^NetworkError|^Unable to preload/

export const isLostConnection = (error: unknown): boolean =>
  error instanceof Error && connectionWords.test(error.message)

/** Thrown by the engine: the app did what can't be done. Nobody's network or input is to blame. */
export const isBug = (error: unknown): boolean =>
  (error instanceof TypeError || error instanceof ReferenceError || error instanceof RangeError) &&
  !isLostConnection(error)

const reported = new WeakSet<object>()
let lastBugAt = -Infinity

/**
 * For whoever catches what may fail for good reasons, such as a missing network: a bug among it is reported, once
 * however often it is thrown on. Answers whether it was one.
 */
export function reportBug(error: unknown): boolean {
  if (!isBug(error)) return false
  lastBugAt = Date.now()
  if (!reported.has(error as Error)) reportCrash(error, { category: 'caught' })
  reported.add(error as Error)
  return true
}

/** `.catch(standIn(null))`: for answers that a page can do without. */
export const standIn =
  <Value>(value: Value) =>
  (error: unknown): Value => {
    reportBug(error)
    return value
  }

export const bugText = '程序出错了，请重新打开应用再试'

/** For words that appear right after a failure and know no more than that there was one. */
export const unlessBug = (words: string): string => (Date.now() - lastBugAt < 500 ? bugText : words)

export function buildCrashRecord(error: unknown, extra: Partial<CrashRecord> = {}): CrashRecord {
  return {
    timestamp: Date.now(),
    message: messageOf(error),
    stack: error instanceof Error ? (error.stack ?? '').slice(0, 2000) : '',
    route: pages.top()?.route ?? 'unknown',
    device: { ...runtime.systemInfo() },
    level: 'error',
    context: '',
    category: 'js_error',
    ...extra,
  }
}

function messageOf(error: unknown): string {
  if (error instanceof Error) return error.message || String(error)
  if (typeof error === 'string') return error.slice(0, 2000)
  try {
    return (JSON.stringify(error) ?? String(error)).slice(0, 500)
  } catch {
    return String(error).slice(0, 500)
  }
}
