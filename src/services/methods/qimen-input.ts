import {
  qimenInputVersion,
  readQimenInputMeta,
  readQimenInputProjection,
  type QimenInputMeta,
  type QimenInputProjection,
  type QimenInputRequest,
} from '@contracts/qimen/input'
import { isRecord } from '@contracts/read'
import { computeBaseUrl } from '@/services/api/api-base'
import { ComputeError, computeApi } from '@/services/api/compute-api'
import { isBug } from '@/utils/app/crash-reporter'
import { copyJson } from '@/utils/json'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'

/**
 * What the casting pages of Qimen show while somebody fills them in. The answers are the same for everybody and never
 * change, so they are kept over a restart; equal requests under way share one call.
 */

const timeoutMs = 10_000
const maxAnswers = 48
/** Characters of all kept answers. The stored copy has a few more, below its own cap. */
const maxCacheSize = 180 * 1024
const storedKey = 'qimen-input-results-v1'
const storedMaxSize = 200 * 1024

type QimenInputAnswer<Request extends QimenInputRequest> = Request extends { action: 'meta' }
  ? QimenInputMeta
  : QimenInputProjection

/** The answer as its request needs it. Throws a sentence for the user when it doesn't fit. */
export function validateQimenInputReply<Request extends QimenInputRequest>(
  request: Request,
  answer: unknown,
): QimenInputAnswer<Request> {
  try {
    const read =
      request.action === 'meta' ? readQimenInputMeta(answer) : readQimenInputProjection(answer, request)
    return read as QimenInputAnswer<Request>
  } catch (error) {
    if (isBug(error)) throw error
    throw new ComputeError('奇门输入资料不完整，请重试', { detail: String(error) })
  }
}

/** By server and question, the oldest first. Null until somebody asks. */
let answers: Map<string, unknown> | null = null

const underWay = new Map<string, Promise<unknown>>()

function storedAnswers(): Map<string, unknown> {
  const stored = safeGet<unknown>(storedKey)
  const isOurs = isRecord(stored) && stored.version === qimenInputVersion && Array.isArray(stored.entries)
  const entries = isOurs ? (stored.entries as unknown[]) : []
  return new Map(entries.filter((entry): entry is [string, unknown] => Array.isArray(entry)))
}

/** Rejects with a `ComputeError`. The answer is the caller's own. */
export async function requestQimenInput<Request extends QimenInputRequest>(
  request: Request,
): Promise<QimenInputAnswer<Request>> {
  answers ??= storedAnswers()
  const key = JSON.stringify([computeBaseUrl(), request])
  if (answers.has(key))
    try {
      return validateQimenInputReply(request, copyJson(answers.get(key)))
    } catch {
      // An older version of the app wrote it.
      answers.delete(key)
    }
  if (!underWay.has(key)) {
    const asked = ask(request, key).finally(() => underWay.delete(key))
    underWay.set(key, asked)
  }
  return validateQimenInputReply(request, copyJson(await underWay.get(key)))
}

async function ask(request: QimenInputRequest, key: string): Promise<unknown> {
  const body = { ...request, version: qimenInputVersion }
  const answer = await computeApi.request('qimen-input', body, { timeout: timeoutMs })
  validateQimenInputReply(request, answer)
  keepAnswer(key, answer)
  return answer
}

function keepAnswer(key: string, answer: unknown): void {
  const kept = (answers ??= storedAnswers())
  kept.set(key, answer)
  for (const oldest of kept.keys()) {
    if (kept.size <= maxAnswers && JSON.stringify([...kept]).length <= maxCacheSize) break
    kept.delete(oldest)
  }
  const stored = { version: qimenInputVersion, entries: [...kept] }
  safeSet(storedKey, stored, { maxSize: storedMaxSize, silent: true })
}

export const requestQimenInputMeta = (currentYear: number): Promise<QimenInputMeta> =>
  requestQimenInput({ action: 'meta', currentYear })

export const requestQimenInputProjection = (degree: number, year: number): Promise<QimenInputProjection> =>
  requestQimenInput({ action: 'project', degree, year })
