import { isRecord } from '@contracts/read'
import { readLatestAiRecord, type AiRecordSummary, type LatestAiRecord } from '@contracts/ai-record'
import { apiClient } from '@/services/api/cloud-adapter'
import { standIn } from '@/utils/app/crash-reporter'
import { pause } from '@/utils/pause'
import {
  captureSession,
  isSessionCurrent,
  safeGet,
  safeRemove,
  safeSet,
  type SessionToken,
} from '@/utils/storage/safe-storage'

/**
 * Readings that the server may still be writing. A phone that was put away, or an app that was closed, finds its answer
 * by them. A task belongs to one chart of one account: whoever opens another chart meanwhile must not get its answer.
 */

export interface AiInflightTask {
  /** In ms, and different for each reading. */
  startedAt: number
  question: string
  /** The same for all tries of one question. */
  requestId: string
}

/** What a page keeps of the reading that it waits for. */
export interface AiTaskHandle extends SessionToken {
  startedAt: number
}

/** By chart type and chart. */
type TaskMap = Record<string, AiInflightTask>

export const aiTasksStorageKey = 'aiInflightTasks'
const longestReadingMs = 10 * 60_000
const pollMs = 5000
const maxSize = 32 * 1024

let lastStartedAt = 0

/** What a full store refused. It lives for this account and this run. */
let unwritten: { tasks: TaskMap; session: SessionToken } | null = null

const keyOf = (panType: string, chartKey: string) => `${panType}|${chartKey}`

function readTasks(): TaskMap {
  if (unwritten && isSessionCurrent(unwritten.session)) return unwritten.tasks
  const stored = safeGet(aiTasksStorageKey)
  return isRecord(stored) ? (stored as unknown as TaskMap) : {}
}

const isYoung = (task: unknown): task is AiInflightTask =>
  isRecord(task) && Date.now() - Number(task.startedAt || 0) < longestReadingMs

function writeTasks(all: TaskMap): void {
  const tasks = Object.fromEntries(Object.entries(all).filter(([, task]) => isYoung(task)))
  const isWritten = Object.keys(tasks).length
    ? safeSet(aiTasksStorageKey, tasks, { maxSize, silent: true })
    : safeRemove(aiTasksStorageKey)
  unwritten = isWritten ? null : { tasks, session: captureSession() }
}

/** Answers when the reading began. An earlier task of the same chart is given up. */
export function registerAiInflightTask(
  panType: string,
  { chartKey, question = '', requestId = '' }: { chartKey: string; question?: string; requestId?: string },
): number {
  if (!panType) return 0
  // A clock that is set back must not give two readings one start.
  lastStartedAt = Math.max(Date.now(), lastStartedAt + 1)
  const task = { startedAt: lastStartedAt, question, requestId }
  writeTasks({ ...readTasks(), [keyOf(panType, chartKey)]: task })
  return lastStartedAt
}

export function getAiInflightTask(panType: string, chartKey: string): AiInflightTask | null {
  const key = keyOf(panType, chartKey)
  const tasks = readTasks()
  const task = Object.hasOwn(tasks, key) ? tasks[key] : undefined
  if (isYoung(task)) return task
  if (task) writeTasks(tasks)
  return null
}

/** The chart's key may have changed since: its record got another number. The start stays. */
const isOf =
  (panType: string, { startedAt }: AiTaskHandle) =>
  ([key, task]: [string, AiInflightTask]) =>
    key.startsWith(`${panType}|`) && task?.startedAt === startedAt

/** Whether the page may still use the reading's answer. */
export const isAiInflightTaskCurrent = (panType: string, handle: AiTaskHandle): boolean =>
  isSessionCurrent(handle) && Object.entries(readTasks()).some(isOf(panType, handle))

/** False when the task belongs to another account, or a newer question has taken its place. */
export function finishAiInflightTask(panType: string, handle: AiTaskHandle): boolean {
  if (!isAiInflightTaskCurrent(panType, handle)) return false
  const isDone = isOf(panType, handle)
  writeTasks(Object.fromEntries(Object.entries(readTasks()).filter((entry) => !isDone(entry))))
  return true
}

/** Null when the server couldn't be asked. */
export async function fetchLatestAiRecord(
  panType: string,
  startedAt: number,
): Promise<LatestAiRecord | null> {
  const query = `pan_type=${encodeURIComponent(panType)}&since=${startedAt}`
  const { result } = await apiClient.callServerAPI(`/ai/records/latest?${query}`, {}, 'GET')
  return result.code === 0 ? readLatestAiRecord(result.data) : null
}

/**
 * Waits for the reading that began then. Null when the server knows nothing of it or can't be reached that often, when ten
 * minutes have passed, or when nobody wants it any more. Giving up loses nothing: the question can be sent again, and is
 * answered by what was written meanwhile.
 */
export async function pollLatestAiRecord(
  panType: string,
  startedAt: number,
  { shouldStop = () => false, mostFailures = 6 }: { shouldStop?: () => boolean; mostFailures?: number } = {},
): Promise<AiRecordSummary | null> {
  const session = captureSession()
  let failures = 0
  while (Date.now() < startedAt + longestReadingMs) {
    if (shouldStop() || !isSessionCurrent(session)) return null
    const latest = await fetchLatestAiRecord(panType, startedAt).catch(standIn(null))
    if (!isSessionCurrent(session)) return null
    if (latest && !latest.running) return latest.record
    failures = latest ? 0 : failures + 1
    if (failures >= mostFailures) return null
    await pause(pollMs)
  }
  return null
}

/** For a record that the server has numbered anew. Undefined when no task is about it. */
export function movedAiTasks(stored: unknown, oldChartKey: string, newChartKey: string): TaskMap | undefined {
  if (!isRecord(stored)) return undefined
  const isMoved = (key: string) => key.endsWith(`|${oldChartKey}`)
  if (!Object.keys(stored).some(isMoved)) return undefined
  const moved = (key: string) =>
    isMoved(key) ? key.slice(0, key.length - oldChartKey.length) + newChartKey : key
  return Object.fromEntries(
    Object.entries(stored as unknown as TaskMap).map(([key, task]) => [moved(key), task]),
  )
}

/** Whether the server still writes about a chart of this type, whichever it is. */
export const hasAiInflightTask = (panType: string): boolean =>
  Object.entries(readTasks()).some(([key, task]) => key.startsWith(`${panType}|`) && isYoung(task))

/** The key of a chart that has a record. */
export const recordChartKey = (storageKey: string, id: unknown): string => `${storageKey}:${String(id)}`
