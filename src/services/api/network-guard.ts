import { reactive, readonly } from 'vue'
import { isRecord } from '@contracts/read'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { network, type NetworkChange } from '@/host/network'
import { reportBug } from '@/utils/app/crash-reporter'
import { createLogger } from '@/utils/logger'
import { randomText } from '@/utils/random-text'
import {
  captureSession,
  isSessionCurrent,
  safeGet,
  safeSet,
  type WriteOptions,
} from '@/utils/storage/safe-storage'
import { restBaseUrl } from './api-base'

/**
 * Follows the device's connection: the user hears when it goes and comes, charts are refused at once while it is
 * away, and actions that wait for it are sent when it is back.
 */

interface NetworkState {
  online: boolean
  networkType: string
  /** Milliseconds since 1970, like the next. */
  lastOnlineTime: number
  /** 0: not yet in this run. */
  lastOfflineTime: number
  pendingActions: number
}

/** An action that failed for lack of a connection: a call of the REST client, or a request of any kind. */
export type OfflineAction = { id: string; timestamp: number; attempts: number } & (
  | { type: 'cloudCall'; name: string; action: string; data?: object }
  | { type: 'request'; url: string; method?: string; data?: unknown; header?: Record<string, string> }
)

type Unfinished<Action> = Action extends OfflineAction
  ? Omit<Action, 'id' | 'timestamp' | 'attempts'> & { id?: string; timestamp?: number }
  : never

/** The REST client, as far as the queue needs it. */
export interface CloudAdapter {
  callFunction(call: {
    name: string
    data: { action: string; data?: object }
  }): Promise<{ result?: { code?: unknown } }>
}

const queueKey = 'offline_action_queue'
const maxActions = 30
const maxAttempts = 3
const runDelayMs = 2000
const requestTimeoutMs = 15_000

const log = createLogger('network-guard')

const state = reactive<NetworkState>({
  online: true,
  networkType: 'unknown',
  lastOnlineTime: Date.now(),
  lastOfflineTime: 0,
  pendingActions: 0,
})

export const networkState = readonly(state)

let started = false
let adapter: CloudAdapter | undefined
let runTimer: ReturnType<typeof setTimeout> | undefined
let running = false

export function setCloudAdapter(client: CloudAdapter): void {
  adapter = client
}

/** Only the first call starts the guard. */
export function initNetworkGuard(options: { cloudAdapter?: CloudAdapter } = {}): void {
  if (started) return
  started = true
  if (options.cloudAdapter) setCloudAdapter(options.cloudAdapter)
  state.networkType = network.type()
  state.online = state.networkType !== 'none'
  if (!state.online) state.lastOfflineTime = Date.now()
  network.onChange(onNetworkChange)
  network.watchServer(restBaseUrl())
  const pending = getOfflineQueue().length
  state.pendingActions = pending
  if (pending) scheduleRun()
  log.info(`NetworkGuard: initialized (online=${state.online}, pending=${pending})`)
}

function onNetworkChange({ isConnected, networkType }: NetworkChange): void {
  const wasOnline = state.online
  state.online = isConnected
  state.networkType = networkType
  if (isConnected) state.lastOnlineTime = Date.now()
  else state.lastOfflineTime = Date.now()
  if (isConnected === wasOnline) return
  if (isConnected) {
    log.info('NetworkGuard: 网络恢复')
    feedback.toast({ title: '网络已恢复', durationMs: 2000 })
    scheduleRun()
  } else {
    log.info('NetworkGuard: 网络断开')
    feedback.toast({ title: '网络已断开', durationMs: 3000 })
  }
}

// ---- Actions that wait for the connection ----

export const getOfflineQueue = (): OfflineAction[] => {
  const stored = safeGet<unknown>(queueKey, [])
  return Array.isArray(stored) ? stored.filter(isAction) : []
}

const isAction = (value: unknown): value is OfflineAction =>
  isRecord(value) && typeof value.id === 'string' && typeof value.type === 'string'

function storeQueue(queue: OfflineAction[], options?: WriteOptions): void {
  if (safeSet(queueKey, queue, options)) state.pendingActions = queue.length
}

/** Nothing calls it yet. */
export const clearOfflineQueue = (): void => storeQueue([])

/** False when there is nothing to enqueue. Nothing calls it yet. */
export function enqueueOfflineAction(action: Unfinished<OfflineAction>): boolean {
  if (!action?.type) return false
  const entry = { id: Date.now().toString(36) + randomText(6), timestamp: Date.now(), ...action, attempts: 0 }
  const queue = [...getOfflineQueue(), entry as OfflineAction].slice(-maxActions)
  storeQueue(queue)
  log.info(`NetworkGuard: enqueued action (type=${action.type}, queue=${queue.length})`)
  scheduleRun()
  return true
}

function scheduleRun(): void {
  if (!state.online) return
  runTimer ??= setTimeout(() => {
    runTimer = undefined
    void retryOfflineQueue()
  }, runDelayMs)
}

/**
 * Tries each action once. The stored queue is rewritten after each, so that actions which join meanwhile stay. The
 * queue belongs to an account: when that changes, the rest waits until its owner is back.
 */
export async function retryOfflineQueue(): Promise<void> {
  const queue = getOfflineQueue()
  if (running || !queue.length || !state.online) return
  running = true
  const session = captureSession()
  log.info(`NetworkGuard: 开始重试队列 (${queue.length} 项)`)
  for (const action of queue) {
    if (!state.online || !isSessionCurrent(session)) break
    const tried = { ...action, attempts: (action.attempts || 0) + 1 }
    const isDone = await execute(tried)
    if (!isSessionCurrent(session)) break
    const isGivenUp = !isDone && tried.attempts >= maxAttempts
    if (isGivenUp) log.warn(`NetworkGuard: 操作超过最大重试次数，丢弃 (type=${action.type}, id=${action.id})`)
    const left = getOfflineQueue().flatMap((entry) =>
      entry.id !== action.id ? [entry] : isDone || isGivenUp ? [] : [tried],
    )
    storeQueue(left, { session })
  }
  running = false
  if (getOfflineQueue().length) scheduleRun()
}

/** True when the action needn't be tried again, be it for success or because the server refused it. */
async function execute(action: OfflineAction): Promise<boolean> {
  try {
    if (action.type === 'cloudCall' && adapter) return await callCloud(adapter, action)
    if (action.type === 'request' && action.url) {
      const { url, method = 'POST', data, header = { 'Content-Type': 'application/json' } } = action
      const answer = await http.request({
        url,
        method,
        body: data,
        headers: header,
        timeoutMs: requestTimeoutMs,
      })
      return answer.status >= 200 && answer.status < 300
    }
    return true
  } catch (error) {
    if (!reportBug(error))
      log.warn('NetworkGuard: 重试执行异常:', error instanceof Error ? error.message : error)
    return false
  }
}

async function callCloud(
  client: CloudAdapter,
  { type, name, action, data }: OfflineAction & { type: 'cloudCall' },
): Promise<boolean> {
  const { result } = await client.callFunction({ name, data: { action, data } })
  const code = result?.code ?? -1
  if (code === 0) log.info(`NetworkGuard: 离线操作重试成功 (type=${type}, action=${action})`)
  else if (code !== -1) log.warn(`NetworkGuard: 业务错误，不再重试 (code=${code})`)
  return code !== -1
}
