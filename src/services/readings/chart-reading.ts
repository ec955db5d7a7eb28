import { readAiAnalysis, type AiAnalysisRequest } from '@contracts/ai-record'
import { isRecord, type JsonRecord } from '@contracts/read'
import { apiClient } from '@/services/api/cloud-adapter'
import { isUnanswered, type ApiResult } from '@/services/api/rest-client'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import {
  finishAiInflightTask,
  getAiInflightTask,
  isAiInflightTaskCurrent,
  pollLatestAiRecord,
  registerAiInflightTask,
  type AiInflightTask,
  type AiTaskHandle,
} from './ai-tasks'

/**
 * One question about one chart, from the tap to the answer. A reading takes minutes, and phones cut the connections of an
 * app that sleeps: the server goes on writing, and its records are asked for the answer then.
 */

export interface ChartReading extends AiTaskHandle, AiInflightTask {
  panType: string
}

export type ReadingOutcome =
  | { status: 'answered'; text: string; model: string; recordId: string | null; at: number }
  /** The server says why not. `isFinal`: asking again won't help. */
  | { status: 'refused'; message: string; isFinal?: boolean }
  /** The server tried, and nothing came of it. */
  | { status: 'failed' }
  /** The question never arrived, or ten minutes have passed. */
  | { status: 'missing' }

/** What this run has sent, by the reading's start, until a page has taken the answer: it may be opened again for it. */
const requests = new Map<number, Promise<ApiResult>>()

export interface ChartQuestion {
  chartKey: string
  /** With the question. */
  panData: JsonRecord
  /** A new one for each question, and the same when it is asked again: the model then writes once. */
  requestId: string
  /** Ids of the answers that the chat holds. */
  earlier?: string[]
}

export function startReading(panType: string, question: ChartQuestion): ChartReading {
  const { chartKey, panData, requestId, earlier = [] } = question
  const words = String(panData.question ?? '')
  const startedAt = registerAiInflightTask(panType, { chartKey, question: words, requestId })
  const data: AiAnalysisRequest = { panType, panData, requestId, startedAt, earlier }
  const request = apiClient.callFunction({ name: 'qimen-ai', data: { action: 'analyze', ...data } })
  requests.set(startedAt, request)
  return { ...captureSession(), panType, startedAt, question: words, requestId }
}

/** The reading of this chart that somebody began before and that has no answer yet. */
export function findReading(panType: string, chartKey: string): ChartReading | null {
  const task = getAiInflightTask(panType, chartKey)
  return task && { ...captureSession(), panType, ...task }
}

const suddenMs = 5000

/**
 * Null when nobody may use the answer any more: the page is gone, another account has come, or a newer question on the
 * chart. A page that is gone leaves the reading to be found again.
 */
export async function awaitReading(
  reading: ChartReading,
  isGone: () => boolean,
): Promise<ReadingOutcome | null> {
  const { panType } = reading
  const outcome = await outcomeOf(reading, isGone)
  // Refused to somebody whose login had run out. Once he is back, the server knows better.
  if (!isSessionCurrent(reading)) requests.delete(reading.startedAt)
  if (isGone() || !isAiInflightTaskCurrent(panType, reading)) return null
  finishAiInflightTask(panType, reading)
  requests.delete(reading.startedAt)
  return outcome
}

async function outcomeOf(
  { panType, startedAt }: ChartReading,
  shouldStop: () => boolean,
): Promise<ReadingOutcome> {
  const answer = await requests.get(startedAt)
  if (answer?.result.code === 0) {
    const { analysis, model, id } = readAiAnalysis(answer.result.data)
    return { status: 'answered', text: analysis, model, recordId: id, at: Date.now() }
  }
  if (answer && !isUnanswered(answer.result.code)) {
    const { msg, data } = answer.result
    return { status: 'refused', message: msg, isFinal: isRecord(data) && data.isFinal === true }
  }
  // Without a network from the start there is nothing to wait for.
  const isSudden = !!answer && Date.now() - startedAt < suddenMs
  const record = await pollLatestAiRecord(panType, startedAt, {
    shouldStop,
    ...(isSudden && { mostFailures: 1 }),
  })
  if (!record) return isSudden ? { status: 'refused', message: answer.result.msg } : { status: 'missing' }
  if (record.status !== 'success' || !record.answer) return { status: 'failed' }
  const at = Date.parse(record.createdAt) || Date.now()
  return { status: 'answered', text: record.answer, model: record.model, recordId: record.id || null, at }
}
