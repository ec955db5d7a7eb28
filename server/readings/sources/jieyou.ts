import type { Database } from 'better-sqlite3'
import type { JsonRecord } from '../../../contracts/read.ts'
import { jieyouRecordsOf } from '../../jieyou/records.ts'

/** The charts stay with their record: the list of readings has no use for them. */
export const select = `SELECT 'jieyou-' || id AS id, 'jieyou' AS pan_type, question, '' AS told, NULL AS pan_data, response, created_at
  FROM jieyou_records WHERE user_id = @userId AND status = 'success'`

export function chartOf(db: Database, userId: number, id: number): JsonRecord {
  const { gender, verdict, charts } = jieyouRecordsOf(db, userId, undefined).toldQuestion(id)
  return { typeName: '解忧合参', gender, verdict, charts }
}

export const forget = (db: Database, userId: number, id: number): boolean =>
  jieyouRecordsOf(db, userId, undefined).forget(id)
