import { events } from '@/host/events'
import { network } from '@/host/network'
import { logWithSource } from '@/utils/logger'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import { registerSessionHooks, type HistorySyncResult } from '@/utils/account/session-hooks'
import { reportBug } from '@/utils/app/crash-reporter'
import { flushQueue, onQueueSent } from './history-queue'
import { smartSync } from './history-sync-service'

/**
 * Synchronises without being asked: when the app starts or comes to the front, after a login, and when the network is
 * back. A failure is tried again a few times; then the next of these moments has to come.
 */

/** Between two runs that nobody forced. */
const minimumPauseMs = 60_000
const retryDelaysMs = [5000, 15_000, 60_000]

interface Account {
  session: SessionToken
  succeededAt: number
  retries: number
}

interface Run {
  result: Promise<HistorySyncResult>
  /** Synchronise once more before telling the result. */
  again: boolean
}

let account: Account | undefined
let running: Run | undefined
let isPaused = false
let isOnline = true
let isListening = false
let retryTimer: ReturnType<typeof setTimeout> | undefined

const failure = (reason: string): HistorySyncResult => ({ success: false, reason })

export async function runHistoryAutoSync({
  force = false,
  afterCurrent = false,
} = {}): Promise<HistorySyncResult> {
  listenOnce()
  const session = captureSession()
  if (session.account === 'guest') {
    resetHistoryAutoSync()
    return failure('not_logged_in')
  }
  if (!account || !isSessionCurrent(account.session)) {
    resetHistoryAutoSync()
    account = { session, succeededAt: -Infinity, retries: 0 }
  }
  if (running) {
    running.again ||= afterCurrent
    return running.result
  }
  if (isPaused && !force) return failure('background')
  if (!force && Date.now() - account.succeededAt < minimumPauseMs)
    return { success: true, skipped: 'recent_sync' }
  stopRetry()
  return start(account, afterCurrent)
}

function start(own: Account, afterCurrent: boolean): Promise<HistorySyncResult> {
  const run: Run = { again: false, result: Promise.resolve(failure('incomplete')) }
  running = run
  run.result = synchronise(own, run, afterCurrent)
  return run.result
}

async function synchronise(own: Account, run: Run, afterCurrent: boolean): Promise<HistorySyncResult> {
  const isStale = () => running !== run || !isSessionCurrent(own.session)
  let result = await trySync(afterCurrent)
  while (run.again && !isStale()) {
    run.again = false
    result = await trySync(false)
  }
  if (isStale()) return failure('account_changed')
  running = undefined
  if (result.success) Object.assign(own, { succeededAt: Date.now(), retries: 0 })
  else retryLater(own)
  return result
}

const trySync = (afterCurrent: boolean): Promise<HistorySyncResult> =>
  smartSync({ afterCurrent }).catch((error) => {
    reportBug(error)
    logWithSource(
      'warn',
      'services/history-auto-sync',
      '[history-auto-sync] Sync failed; keeping local records for retry',
    )
    return failure('error')
  })

function retryLater(own: Account): void {
  const delay = retryDelaysMs[own.retries]
  if (isPaused || !isOnline || delay === undefined) return
  own.retries += 1
  retryTimer = setTimeout(() => {
    retryTimer = undefined
    if (account === own && !isPaused) void runHistoryAutoSync({ force: true })
  }, delay)
}

function stopRetry(): void {
  clearTimeout(retryTimer)
  retryTimer = undefined
}

/** The records that were just saved go by themselves. When they don't get through, or do so again, all have to follow. */
function followQueue(isSent: boolean): void {
  if (running || !account || !isSessionCurrent(account.session)) return
  if (!isSent && retryTimer === undefined) retryLater(account)
  else if (isSent && account.retries) void runHistoryAutoSync({ force: true })
}

function listenOnce(): void {
  if (isListening) return
  isListening = true
  events.on('auth:cleared', resetHistoryAutoSync)
  network.onChange(({ isConnected }) => {
    isOnline = isConnected
    if (!isConnected) stopRetry()
    else if (!isPaused) void runHistoryAutoSync({ force: true })
  })
}

export function resumeHistoryAutoSync(): void {
  isPaused = false
  void runHistoryAutoSync()
}

export function pauseHistoryAutoSync(): void {
  isPaused = true
  stopRetry()
  // A phone may end the app at any time from now on, and the cast should be on the other one by then.
  void flushQueue()
}

export function resetHistoryAutoSync(): void {
  stopRetry()
  account = undefined
  running = undefined
}

onQueueSent(followQueue)
registerSessionHooks({
  runHistoryAutoSync,
  resumeHistoryAutoSync,
  pauseHistoryAutoSync,
  resetHistoryAutoSync,
})
