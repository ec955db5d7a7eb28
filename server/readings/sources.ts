import type { Database } from 'better-sqlite3'
import type { JsonRecord } from '../../contracts/read.ts'
import { loadModules } from '../frame/modules.ts'

/**
 * A file of the folder sources: where readings of one kind are kept. `select` finds those of the person @userId that a
 * language model has finished, with the columns id (as the app knows it), pan_type, question, told (what else
 * somebody wrote for it), pan_data (JSON or null), response and created_at (ms).
 */
interface Source {
  select: string
  /** For readings whose chart stands elsewhere: so more can be asked about it. */
  chartOf?: (db: Database, userId: number, id: number) => JsonRecord
  /** Deletes one with its question and its chart, also while it has no answer. False when there is none. */
  forget: (db: Database, userId: number, id: number) => boolean
}

const sources = await loadModules<Source>(new URL('./sources/', import.meta.url))

/** "12" is a question about a chart; others name their file, as "jieyou-7" does. */
function sourceOf(recordId: string): { source?: Source; id: number } {
  const [id, kind = 'charts'] = recordId.split('-').reverse()
  return { source: sources.find(([name]) => name === kind)?.[1], id: Number(id) }
}

/** The chart of a reading, where its kind keeps one elsewhere. */
export function chartOfReading(db: Database, userId: number, recordId: string): JsonRecord | null {
  const { source, id } = sourceOf(recordId)
  return source?.chartOf?.(db, userId, id) ?? null
}

export function forgetReading(db: Database, userId: number, recordId: string): boolean {
  const { source, id } = sourceOf(recordId)
  return source?.forget(db, userId, id) ?? false
}

/** All readings of a person as one table. */
export const allReadings = `(${sources.map(([, { select }]) => select).join(' UNION ALL ')})`
