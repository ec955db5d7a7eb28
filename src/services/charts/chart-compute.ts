import type { ChartRequests, ChartType } from '@contracts/chart-requests'
import { events } from '@/host/events'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { currentClock } from '@/utils/dates/device-clock'
import { canonicalJson, copyJson } from '@/utils/json'
import { pause } from '@/utils/pause'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { computeBaseUrl } from '@/services/api/api-base'
import { ComputeError, computeApi } from '@/services/api/compute-api'
import { getToken } from '@/services/api/tokens'
import { isBug, reportBug } from '@/utils/app/crash-reporter'

export { canonicalJson } from '@/utils/json'

/**
 * How pages ask for charts. Equal questions share one request and its answer; a failed one is repeated, and what
 * still fails is offered to the user once, in one dialog for all charts that failed together.
 */

export interface ChartOptions {
  /** Asks the server even if the answer is known, and forgets that answer. */
  noCache?: boolean
  /** False keeps the loading skeletons away. */
  loading?: boolean
  /** Hands the error over instead of showing the dialog. */
  silent?: boolean
  /** Milliseconds for each attempt. */
  timeout?: number
  /** Doesn't repeat a failed attempt: the caller has something else to show. */
  once?: boolean
  /** What the user is told of an answer that can't be read. */
  unreadable?: string
}

/** Turns the answer into its type, or throws. */
export type ChartReader<Chart> = (answer: unknown) => Chart

/** Answers that stay true for a day. All others are asked for anew: they are drawn by lot, or too large to keep. */
const keptTypes: ReadonlySet<ChartType> = new Set([
  'care',
  'hexagram-reference',
  'liuyao',
  'liuyao-display',
  'liuyao-shensha',
  'match-compare',
  'meihua-input',
  'nameAnalysis',
  'qimen',
  'qimen-calendar',
  'qimen-dayun',
  'qimen-feipan',
  'qimen-ganzhi-history',
  'qimen-guishen',
  'qimen-liuqin',
  'qimen-main-detail',
  'qimen-minggong',
  'qimen-nianju',
  'qimen-schools',
  'qimen-shanxiang',
  'qimen-surface',
  'qimen-traditional-detail',
  'qimen-yangua-view',
  'qimen-yuejiang',
  'qimen-zhuanpan',
  'sukuyo',
  'wuxing-ke',
  'wuyun',
  'yuzhishu',
  'zeri',
  'ziwei-view',
])

const maxCachedResults = 40
const retryDelaysMs = [600, 1500]

/** Some answers say what is today, and a phone keeps the app alive for days. */
const keyOf = (type: ChartType, sent: object): string =>
  canonicalJson([captureSession(), getToken(), computeBaseUrl(), currentClock().date, type, sent])

/** JSON texts by call, the least recently used first. */
const computeResultCache = new Map<string, string>()

interface Series {
  result: Promise<unknown>
  cacheable: boolean
}

/** Attempts under way that equal calls may join. */
const seriesUnderWay = new Map<string, Series>()

/**
 * Gives the chart, or rejects with a `ComputeError` whose message is written for the user; with `handled` set he has
 * seen it already. An answer for an account that is no longer signed in never arrives. The chart is the caller's own.
 */
export async function computeChart<Type extends ChartType>(
  type: Type,
  input: ChartRequests[Type],
  options?: ChartOptions,
): Promise<unknown>
export async function computeChart<Type extends ChartType, Chart>(
  type: Type,
  input: ChartRequests[Type],
  options: ChartOptions & { read: ChartReader<Chart> },
): Promise<Chart>
export async function computeChart(
  type: ChartType,
  input: object = {},
  options: ChartOptions & { read?: ChartReader<unknown> } = {},
): Promise<unknown> {
  const assertCurrent = accountGuard()
  const wantsRetry = retryQuestion()
  const { timeout, once } = options
  const sent = copyJson(input)
  const key = keyOf(type, sent)
  const mayShare = !options.noCache && keptTypes.has(type)
  const start = (): Series => ({
    result: computeWithRetries(
      () => computeApi.requestOnce(type, sent, { timeout }),
      assertCurrent,
      once ? [] : retryDelaysMs,
    ),
    cacheable: mayShare,
  })
  if (mayShare) {
    const known = recall(key)
    if (known !== undefined) return readChart(known, options)
  } else {
    forget(key)
  }
  for (;;) {
    assertCurrent()
    const series = mayShare ? joinSeries(key, start) : start()
    const endLoading = options.loading === false ? undefined : beginLoading()
    try {
      const text = JSON.stringify(await series.result)
      assertCurrent()
      const chart = readChart(text, options)
      if (series.cacheable) remember(key, text)
      return chart
    } catch (reason) {
      assertCurrent()
      const error = reason as ComputeError
      if (options.silent || isBug(error)) throw error
      if (!(await wantsRetry(error))) {
        error.handled = true
        throw error
      }
    } finally {
      endLoading?.()
    }
  }
}

/** An answer that came along with another one: who asks for it finds it at hand. */
export function keepAnswer<Type extends ChartType>(type: Type, input: ChartRequests[Type], answer: unknown) {
  remember(keyOf(type, copyJson(input)), JSON.stringify(answer))
}

function accountGuard(): () => void {
  const session = captureSession()
  const baseUrl = computeBaseUrl()
  return () => {
    if (isSessionCurrent(session) && computeBaseUrl() === baseUrl) return
    throw new ComputeError('账号已切换，请重新加载', {
      business: true,
      code: 'ACCOUNT_SESSION_CHANGED',
      statusCode: 409,
    })
  }
}

function readChart(
  text: string,
  {
    read = (answer) => answer,
    unreadable = '排盘结果不完整，请重试',
  }: ChartOptions & { read?: ChartReader<unknown> },
): unknown {
  try {
    return read(JSON.parse(text))
  } catch (error) {
    if (isBug(error)) throw error
    throw new ComputeError(unreadable, { business: true, detail: String(error) })
  }
}

// ---- Answers and attempts that calls share ----

function recall(key: string): string | undefined {
  const text = computeResultCache.get(key)
  if (text !== undefined) {
    computeResultCache.delete(key)
    computeResultCache.set(key, text)
  }
  return text
}

function remember(key: string, text: string): void {
  computeResultCache.set(key, text)
  for (const oldest of computeResultCache.keys()) {
    if (computeResultCache.size <= maxCachedResults) break
    computeResultCache.delete(oldest)
  }
}

/** Whoever waits for attempts under way still gets their outcome, but it isn't kept and nobody new joins. */
function forget(key: string): void {
  computeResultCache.delete(key)
  const series = seriesUnderWay.get(key)
  if (series) series.cacheable = false
  seriesUnderWay.delete(key)
}

function joinSeries(key: string, start: () => Series): Series {
  const running = seriesUnderWay.get(key)
  if (running) return running
  const series = start()
  seriesUnderWay.set(key, series)
  const leave = () => {
    if (seriesUnderWay.get(key) === series) seriesUnderWay.delete(key)
  }
  series.result.then(leave, leave)
  return series
}

const isRetryable = ({ business, statusCode = 0 }: ComputeError) =>
  !business || statusCode === 429 || statusCode >= 500

async function computeWithRetries(
  send: () => Promise<unknown>,
  assertCurrent: () => void,
  [delayMs, ...laterDelays]: number[],
): Promise<unknown> {
  assertCurrent()
  try {
    return await send()
  } catch (error) {
    assertCurrent()
    if (delayMs === undefined || !isRetryable(error as ComputeError)) throw error
  }
  await pause(delayMs)
  return computeWithRetries(send, assertCurrent, laterDelays)
}

// ---- One dialog for all that fail together ----

let openRetryDialog: Promise<boolean> | null = null

function confirmComputeRetry({ business, message }: ComputeError): Promise<boolean> {
  openRetryDialog ??= feedback
    .modal({
      title: business ? '排盘失败' : '网络连接失败',
      content: business ? message || '排盘服务暂时不可用，请稍后重试' : '排盘需要联网计算，请检查网络后重试',
      confirmText: '重试',
      cancelText: '取消',
    })
    .then(({ confirm }) => confirm)
    .finally(() => (openRetryDialog = null))
  return openRetryDialog
}

/** A page that has closed asks nothing more: its dialog would lie over another one. */
function retryQuestion(): (error: ComputeError) => Promise<boolean> {
  const asker = pages.top()
  return async (error) => (!asker || asker.loaded) && confirmComputeRetry(error)
}

/** For what has to be known before a chart can be asked for: it fails with the same dialog. */
export async function askWithRetry<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  const wantsRetry = retryQuestion()
  for (;;) {
    const assertCurrent = accountGuard()
    try {
      return await ask()
    } catch (reason) {
      assertCurrent()
      if (isBug(reason)) throw reason
      const error = reason as ComputeError
      if (!(await wantsRetry(error))) {
        error.handled = true
        throw error
      }
    }
  }
}

// ---- Loading skeletons ----

/** Tells whether charts are being computed for long enough to show it. */
export const computeLoadingEvent = 'pan-compute-loading'

/** Quick answers never flash a skeleton. */
const loadingDelayMs = 250

let pendingCharts = 0
let loadingTimer: ReturnType<typeof setTimeout> | undefined
let loadingShown = false

/** Nothing calls it yet. */
export const isComputeLoading = (): boolean => loadingShown

function showLoading(shown: boolean): void {
  if (loadingShown === shown) return
  loadingShown = shown
  events.emit(computeLoadingEvent, shown)
}

/** Answers how to end it. */
function beginLoading(): () => void {
  pendingCharts += 1
  if (pendingCharts === 1) loadingTimer = setTimeout(() => showLoading(true), loadingDelayMs)
  return () => {
    pendingCharts -= 1
    if (pendingCharts > 0) return
    clearTimeout(loadingTimer)
    showLoading(false)
  }
}

// ---- Warming up ----

const warmUpGapMs = 4 * 60_000
const warmUpTimeoutMs = 8000

let warmedUpAt = -Infinity

/** Wakes a server that sleeps when nobody asks, so that the first chart doesn't wait for it. */
export function warmUpComputeApi(): void {
  if (Date.now() - warmedUpAt < warmUpGapMs) return
  warmedUpAt = Date.now()
  http.request({ url: `${computeBaseUrl()}/compute/types`, timeoutMs: warmUpTimeoutMs }).catch(reportBug)
}
