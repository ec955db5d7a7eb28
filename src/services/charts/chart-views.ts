import { shallowReactive } from 'vue'
import { calendarRevision } from '@contracts/calendar'
import type { ChartRequests, ChartType } from '@contracts/chart-requests'
import { UnreadableField, asRecord, isRecord, list, type JsonRecord } from '@contracts/read'
import { currentDateParts, isoDate } from '@/utils/dates/dates'
import { currentClock, type Clock } from '@/utils/dates/device-clock'
import { copyJson } from '@/utils/json'
import { captureSession, safeGet, safeSet } from '@/utils/storage/safe-storage'
import { computeBaseUrl } from '@/services/api/api-base'
import { computeChart, type ChartReader } from './chart-compute'
import { ComputeError } from '@/services/api/compute-api'
import { isBug } from '@/utils/app/crash-reporter'

/**
 * Whole result views that the server builds. They are always asked for anew; when the server can't be reached, an answer of
 * this week to the same question stands in, and `keptDays` tells the page of which day it is.
 */

interface ViewRequest<View> {
  /** Compute type. */
  type: ChartType
  params: object
  /** By what a kept answer is found, where the parameters name the present day or the device's time zone too. */
  question?: object
  /** Where answers of this kind are kept. */
  key: string
  /** Turns an answer into the view, or throws. */
  read: ChartReader<View>
  /** What the user is told when an answer can't be read. */
  message?: string
  /** Whether this kept answer may stand in. */
  allowOffline?: (view: View) => boolean
  clock?: Clock
  /** How many answers are kept. */
  limit?: number
  /** Characters for all of them. */
  maxSize?: number
}

interface KeptView {
  signature: string
  result: unknown
  savedAt: number
}

const offlineMs = 7 * 24 * 60 * 60_000
const defaultMaxSize = 2 * 1024 * 1024

/** By compute type: the day, such as "2027-01-02", of an earlier answer that stands in on the page. */
export const keptDays = shallowReactive<Partial<Record<ChartType, string>>>({})

/** The latest request for each view: an older one that arrives late must not overwrite its answer. */
const writers = new Map<string, symbol>()

/** Rejects with a `ComputeError`, whose message the page shows itself. A kept answer looks like a new one. */
export async function fetchViewWithFallback<View>(request: ViewRequest<View>): Promise<View> {
  const { type, key, read, message = '盘面数据不完整，请重试', clock = currentClock() } = request
  const params = copyJson(request.params)
  const session = captureSession()
  const question = copyJson(request.question ?? request.params)
  const signature = JSON.stringify([calendarRevision, computeBaseUrl(), type, question])
  const writerKey = JSON.stringify([session, key, signature])
  const writer = Symbol(type)
  writers.set(writerKey, writer)
  try {
    const answer = await computeChart(type, { ...params, clock }, { noCache: true, silent: true })
    const view = readView(answer, read, message)
    delete keptDays[type]
    if (writers.get(writerKey) === writer) {
      const others = keptViews(key).filter((kept) => kept.signature !== signature)
      const views = [{ signature, result: answer, savedAt: Date.now() }, ...others]
      safeSet(key, views.slice(0, request.limit ?? 4), {
        session,
        maxSize: request.maxSize ?? defaultMaxSize,
      })
    }
    return view
  } catch (error) {
    const standIn =
      (error as ComputeError).business || isBug(error) ? undefined : findStandIn(request, signature)
    if (standIn === undefined) throw error
    return standIn
  } finally {
    if (writers.get(writerKey) === writer) writers.delete(writerKey)
  }
}

function readView<View>(answer: unknown, read: ChartReader<View>, message: string): View {
  try {
    return read(asRecord(answer))
  } catch (error) {
    if (isBug(error)) throw error
    throw new ComputeError(message, { business: true, detail: String(error) })
  }
}

function keptViews(key: string): KeptView[] {
  const stored = safeGet<unknown>(key)
  return (Array.isArray(stored) ? stored : []).filter(
    (kept): kept is KeptView =>
      isRecord(kept) && typeof kept.signature === 'string' && typeof kept.savedAt === 'number',
  )
}

function findStandIn<View>(
  { type, key, read, allowOffline = () => true }: ViewRequest<View>,
  signature: string,
): View | undefined {
  const kept = keptViews(key).find((view) => view.signature === signature)
  const age = Date.now() - (kept?.savedAt ?? -Infinity)
  if (!kept || age < 0 || age >= offlineMs) return undefined
  try {
    const view = read(kept.result)
    if (!allowOffline(view)) return undefined
    const day = isoDate(currentDateParts(new Date(kept.savedAt)))
    if (day !== isoDate(currentDateParts())) keptDays[type] = day
    return view
  } catch {
    return undefined
  }
}

/** A chart view is known by its pillars or its palaces; the Ziwei life book has palaces and chapters. */
function readChartView(type: ChartType, answer: unknown): JsonRecord {
  const view = asRecord(answer)
  if (type === 'ziwei-mingshu-view') {
    list(view, 'palaces')
    list(view, 'chapters')
  } else if (!isRecord(view.sizhu) && !Array.isArray(view.palaces)) {
    throw new UnreadableField('palaces')
  }
  return view
}

export const fetchChartView = <Type extends ChartType>(
  type: Type,
  params: ChartRequests[Type],
): Promise<JsonRecord> =>
  fetchViewWithFallback({
    type,
    params,
    key: `pp_cache_result_view_${type}${type === 'ziwei-mingshu-view' ? '_v2' : ''}`,
    read: (answer) => readChartView(type, answer),
  })
