import type { LiuyaoResultPayload } from '@contracts/liuyao'
import { isRecord, type JsonRecord } from '@contracts/read'
import { readPayloadByKey, savePayloadByKey } from '@/utils/charts/result-params'
import { randomText } from '@/utils/random-text'
import { listAccountScopedKeys, safeGet, safeRemove, safeSet } from '@/utils/storage/safe-storage'

/**
 * Hands a 六爻 cast from the casting page to its result page, whose address has room for a key only. The page can be
 * loaded anew from there, also while the device has no connection.
 */

const keyStart = 'liuyao_result_'
const lastKey = 'liuyao_last_result_payload'
const maxPayloads = 20

/** The newest cast, with the board that it brought along. After a restart the server is asked for that. */
export let newestCast: { payload: LiuyaoResultPayload; board: unknown } | null = null

/** Answers the key, which also names the cast from then on. */
export function persistResultPayload(payload: LiuyaoResultPayload, board?: unknown): string {
  const castKey = `${keyStart}${Date.now()}_${randomText(6)}`
  keep({ ...payload, castKey })
  newestCast = { payload, board }
  pruneResultPayloadStorage()
  return castKey
}

function keep(payload: JsonRecord & { castKey: string }): void {
  // What storage refuses can still be read until the app ends.
  savePayloadByKey(payload.castKey, payload)
  safeSet(lastKey, payload)
}

/** The time in the keys has a fixed width, so that they sort by age. */
function pruneResultPayloadStorage(): void {
  const keys = listAccountScopedKeys().filter((key) => key.startsWith(keyStart))
  for (const key of keys.sort().slice(0, -maxPayloads)) safeRemove(key)
}

export function readLastPayload(): JsonRecord | null {
  const payload = safeGet(lastKey)
  return isRecord(payload) ? payload : null
}

export const readResultPayload = (key: string): JsonRecord | null =>
  key === 'last' ? readLastPayload() : readPayloadByKey(key)

/** The cast stands in the history now. Loaded anew it isn't put there again, least of all when it was deleted. */
export function markRecorded(payload: JsonRecord): void {
  const { castKey } = payload
  if (typeof castKey === 'string') keep({ ...payload, castKey, isRecorded: true })
}

export const isRecorded = (payload: JsonRecord): boolean => payload.isRecorded === true
