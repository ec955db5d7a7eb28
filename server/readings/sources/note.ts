import type { Database } from 'better-sqlite3'
import { aiTasksOf } from '../../notes/ai-tasks.ts'

/** Outlines that no model had a part in are no readings. */
export const select = `SELECT 'note-' || id AS id, 'notes' AS pan_type, question, snapshot AS told, NULL AS pan_data, response, created_at
  FROM note_ai_tasks WHERE user_id = @userId AND status = 'succeeded' AND made_by = 'model'`

export const forget = (db: Database, userId: number, id: number): boolean => aiTasksOf(db, userId).forget(id)
