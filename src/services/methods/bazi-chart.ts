import {
  readBaziAnswer,
  type BaziChartRequest,
  type BaziLaterReadings,
  type BaziResultFor,
} from '@contracts/bazi/chart'
import { readBaziReport, type BaziReportRequest } from '@contracts/bazi/lunduan'
import { isRecord, type JsonRecord } from '@contracts/read'
import { ComputeError } from '@/services/api/compute-api'
import { computeChart } from '@/services/charts/chart-compute'
import { isBug } from '@/utils/app/crash-reporter'
import { birthClockOf, clockAt } from '@/utils/dates/birth-clock'
import { deviceTimeZone } from '@/utils/dates/device-clock'
import { canonicalJson, copyJson } from '@/utils/json'
import {
  captureSession,
  isSessionCurrent,
  safeGet,
  safeSet,
  type SessionToken,
} from '@/utils/storage/safe-storage'
import { genderNumber, type Gender } from '@/utils/people/genders'

/**
 * Asks the server for BaZi charts, and keeps the last four answers on the device: without a network the same question
 * is answered from there for a week.
 */

interface BaziChartSnapshot {
  key: string
  params: BaziChartRequest
  value: JsonRecord
  /** Milliseconds. */
  savedAt: number
}

const snapshotsKey = 'pp_cache_bazi_result_server_v2'
const maxSnapshots = 4
const maxSnapshotsSize = 1800 * 1024
const maxAgeMs = 7 * 24 * 60 * 60_000
/** So long a chart that is on the device waits for its renewal. */
const renewalTimeoutMs = 4000

/** `birthClock` is the corrected clock time as text; without it the device's clock at the timestamp counts. */
export function buildBaziChartRequest(
  timestamp: number,
  gender: Gender,
  sect: number,
  unknownHour: boolean,
  now = Date.now(),
  birthClock = '',
  sunAhead = 0,
): BaziChartRequest {
  return {
    birth: birthClockOf(timestamp, birthClock),
    ...(sunAhead ? { sunAhead } : {}),
    now: clockAt(now),
    timeZone: deviceTimeZone(),
    gender: genderNumber(gender),
    sect,
    unknownHour,
  }
}

// ---- Which answer belongs to which question ----

/** The server and, without naming it, the login. */
export const baziResultScope = (): string =>
  JSON.stringify([safeGet('apiBaseUrl', ''), hashText(safeGet('access_token', ''))])

/** FNV-1a of 32 bits, over UTF-16 units. */
function hashText(text: string): number {
  let hash = 2_166_136_261
  for (let place = 0; place < text.length; place += 1)
    hash = Math.imul(hash ^ text.charCodeAt(place), 16_777_619) >>> 0
  return hash
}

/** The same birth has the same key at any moment, and wherever somebody travels. */
const snapshotKeyOf = (scope: string, request: BaziChartRequest) =>
  `${scope}|${canonicalJson({ ...request, now: 'now', timeZone: undefined })}`

/** The access token in the key changes every two hours, and the charts of each account lie apart as it is. */
const withoutToken = (key: string) => key.replace(/,\d+\]\|/, ']|')
const isOfKey = (key: string) => (entry: BaziChartSnapshot) => withoutToken(entry.key) === withoutToken(key)

interface Ticket {
  key: string
  session: SessionToken
}

/** Of calls with the same key that overlap, only the one started last is kept. */
const latestCalls = new Map<string, Ticket>()

/** By the caller's own request object, for what he learns about the same birth later. */
const ticketOfRequest = new WeakMap<BaziChartRequest, Ticket>()

// ---- The charts on the device ----

function readBaziSnapshots(): BaziChartSnapshot[] {
  const stored = safeGet<unknown>(snapshotsKey)
  return (Array.isArray(stored) ? stored : []).filter(
    (entry): entry is BaziChartSnapshot =>
      isRecord(entry) && typeof entry.key === 'string' && isRecord(entry.value),
  )
}

const writeSnapshots = (snapshots: BaziChartSnapshot[], session: SessionToken) =>
  safeSet(snapshotsKey, snapshots, { maxSize: maxSnapshotsSize, session })

function freshSnapshot(key: string): BaziChartSnapshot | undefined {
  const found = readBaziSnapshots().find(isOfKey(key))
  // A clock that was set back makes entries of the future.
  const age = Date.now() - Number(found?.savedAt)
  return age >= 0 && age < maxAgeMs ? found : undefined
}

// ---- Questions ----

function readAnswer<Request extends BaziChartRequest>(request: Request, answer: unknown) {
  try {
    return readBaziAnswer(request, answer) as BaziResultFor<Request>
  } catch (error) {
    if (isBug(error)) throw error
    throw new ComputeError('八字结果不完整，请重试', { business: true, detail: String(error) })
  }
}

/**
 * Gives the chart, or rejects with a `ComputeError` whose message is written for the user. An answer from the device
 * says so in `offlineSnapshot`. The request object is what `patchBaziSnapshot` later finds the chart by: hand over the
 * object itself, not one that a page's state has wrapped.
 */
export async function fetchBaziChart<Request extends BaziChartRequest>(
  request: Request,
): Promise<BaziResultFor<Request>> {
  const sent = copyJson(request)
  const scope = baziResultScope()
  const ticket = { key: snapshotKeyOf(scope, sent), session: captureSession() }
  ticketOfRequest.set(request, ticket)
  latestCalls.set(ticket.key, ticket)
  const isLatest = () => latestCalls.get(ticket.key) === ticket
  const patience = freshSnapshot(ticket.key) ? { once: true, timeout: renewalTimeoutMs } : {}
  try {
    // It refuses answers for an account or a server that is no longer the current one.
    const answer = await computeChart(
      'bazi-result',
      { ...sent, _scope: scope },
      { silent: true, noCache: true, ...patience },
    )
    const value = readAnswer(sent, answer)
    // Five tapped decades would push out the charts themselves.
    if (isLatest() && !Object.keys(sent.selection ?? {}).length) keepSnapshot(ticket, sent, value)
    return { ...value, offlineSnapshot: false }
  } catch (error) {
    if ((error as ComputeError).business || isBug(error)) throw error
    const kept = freshSnapshot(ticket.key)
    if (!kept) throw error
    return {
      ...readAnswer(sent, kept.value),
      ...laterReadingsIn(kept.value),
      offlineSnapshot: true,
      snapshotTime: kept.savedAt,
    }
  } finally {
    if (isLatest()) latestCalls.delete(ticket.key)
  }
}

function keepSnapshot({ key, session }: Ticket, params: BaziChartRequest, value: object): void {
  const isSame = isOfKey(key)
  const others = readBaziSnapshots().filter((entry) => !isSame(entry))
  const entry = { key, params, value: value as JsonRecord, savedAt: Date.now() }
  writeSnapshots([entry, ...others].slice(0, maxSnapshots), session)
}

/** Reports stay behind: they are made anew from what is on the page. */
const laterReadingsIn = (value: JsonRecord): Partial<BaziLaterReadings> =>
  Object.fromEntries(
    ['shenshuResult', 'lunduanResult', 'lunduanDuanyuData']
      .filter((name) => isRecord(value[name]))
      .map((name) => [name, value[name]]),
  )

export type BaziSnapshotPatch = Partial<
  BaziLaterReadings & { lunduanReportKey: string; lunduanReportText: string }
>

/** Keeps what was learnt later with the chart of the same request object, as long as that is on the device. */
export function patchBaziSnapshot(request: BaziChartRequest, patch: BaziSnapshotPatch): void {
  const ticket = ticketOfRequest.get(request)
  if (!ticket || !isSessionCurrent(ticket.session)) return
  const snapshots = readBaziSnapshots()
  const found = snapshots.find(isOfKey(ticket.key))
  if (!found) return
  found.value = { ...found.value, ...patch }
  writeSnapshots(snapshots, ticket.session)
}

/** The report's text. */
export async function requestBaziReport(payload: BaziReportRequest): Promise<{ report: string }> {
  const answer = await computeChart(
    'bazi-report',
    { ...payload, _scope: baziResultScope(), generatedAt: new Date().toLocaleString('zh-CN') },
    { silent: true, noCache: true },
  )
  try {
    return readBaziReport(answer)
  } catch (error) {
    if (isBug(error)) throw error
    throw new ComputeError('报告加载失败，请重试', { business: true })
  }
}
