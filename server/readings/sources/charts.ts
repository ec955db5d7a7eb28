import type { Database } from 'better-sqlite3'

export const select = `SELECT CAST(id AS TEXT) AS id, pan_type, question, '' AS told, pan_data, response, created_at
  FROM ai_readings WHERE user_id = @userId AND status = 'success'`

export const forget = (db: Database, userId: number, id: number): boolean =>
  db.prepare('DELETE FROM ai_readings WHERE user_id = ? AND id = ?').run(userId, id).changes > 0
