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
}

const sources = await loadModules<Source>(new URL('./sources/', import.meta.url))

/** The chart of a reading such as "jieyou-7", where its kind keeps one. */
export function chartOfReading(db: Database, userId: number, recordId: string): JsonRecord | null {
  const [kind, id] = recordId.split('-')
  const chartOf = sources.find(([name]) => name === kind)?.[1].chartOf
  return chartOf ? chartOf(db, userId, Number(id)) : null
}

/** All readings of a person as one table. */
export const allReadings = `(${sources.map(([, { select }]) => select).join(' UNION ALL ')})`
