import { isRecord, type JsonRecord } from '@contracts/read'
import { canonicalJson } from '@/utils/json'

/** What two copies of a record have in common, and how ids change when the server or a joined account renumbers them. */

export { isRecord as isPlainObject }

/** On a record taken over from an account that was joined to this one. */
export interface AccountMergeOrigin {
  sourceUserId: string
  kind: 'history' | 'case'
  type: string
  /** The id that it had there. */
  oldId: string
  /** It got a new id here. */
  variant: boolean
}

export interface RecordIdMapping {
  kind: 'history' | 'case' | 'note'
  /** Absent on notes. */
  type?: string
  oldId: string | number
  newId: string | number
  /** The server no longer has the record. */
  deleted?: boolean
  /** The server keeps what it has under the new id, whatever was sent. */
  unchanged?: boolean
}

/** One renumbering that was written, as "history-records-remapped" tells it to open pages. */
export interface RecordRemap extends RecordIdMapping {
  type: string
  /** The list's key. */
  storageKey: string
  previousRecord: JsonRecord
  /** Absent when the record is gone. */
  record?: JsonRecord
  /** The page's record has no counterpart any more. */
  detached: boolean
}

/** What the user made of a record: everything but its id and where it came from. */
export function recordContent(record: JsonRecord): JsonRecord {
  const content = { ...record }
  delete content.id
  delete content._accountMergeOrigin
  if (Array.isArray(record.aiChatHistory) && record.aiChatHistory.length) content.hasAiAnalysis = true
  return content
}

export const canonicalEquals = (one: unknown, other: unknown): boolean =>
  canonicalJson(one) === canonicalJson(other)

export const hasEqualContent = (one: JsonRecord, other: JsonRecord): boolean =>
  canonicalEquals(recordContent(one), recordContent(other))

/**
 * For two that may be one cast under two ids, each worked on since. Two phones may have cast in one moment, and then they
 * have their times in common and no words.
 */
export const isSameCast = (one: JsonRecord, other: JsonRecord): boolean =>
  Object.entries(one).some(([name, value]) => typeof value === 'string' && value && value === other[name])

export const failureResult = <Reason extends string>(reason: Reason): { success: false; reason: Reason } => ({
  success: false,
  reason,
})
