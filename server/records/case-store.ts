import type { Database } from 'better-sqlite3'
import type { CaseSyncMapping, CaseSyncRequest } from '../../contracts/records/case-sync.ts'
import { isPositiveIntegerId } from '../../contracts/records/history-sync.ts'
import { roomFor } from '../accounts/room.ts'
import { badField } from '../frame/call.ts'
import { freeId, replaceId, replacedId } from './record-ids.ts'

/** The user was told that it can't be taken back: then nothing may be left of it. */
export function forgetCase(db: Database, userId: number, tool: string, localId: number | string): void {
  const scope = { userId, kind: 'case' as const, type: tool }
  const id = isPositiveIntegerId(localId) ? Number(localId) : replacedId(db, scope, localId)
  db.prepare('DELETE FROM cases WHERE user_id = ? AND tool = ? AND id = ?').run(userId, tool, id ?? null)
}

/** Forty times what devices let anybody write. Older cases may be longer than that. */
const mostLetters = 20_000

/** Devices send a case after every save; the last one counts. */
export function keepCase(db: Database, userId: number, sent: CaseSyncRequest, now: number): CaseSyncMapping {
  const { localId, tool, typeName, matter, judgment, feedback, dateStr, baseData } = sent
  for (const [label, written] of Object.entries({ 事项: matter, 断语: judgment, 反馈: feedback }))
    if (written.length > mostLetters) throw badField(label, `超过${mostLetters}个字`)
  const scope = { userId, kind: 'case' as const, type: tool }
  // All tools share the ids: reminders of some older cases name them by the id alone.
  const isTaken = (id: number) =>
    db.prepare('SELECT 1 FROM cases WHERE user_id = ? AND id = ?').get(userId, id) !== undefined
  const id = isPositiveIntegerId(localId)
    ? Number(localId)
    : (replacedId(db, scope, localId) ?? freeId(localId, isTaken))
  if (!isTaken(id)) roomFor(db, userId, 'cases')()
  if (String(id) !== String(localId)) replaceId(db, scope, localId, id)
  db.prepare('INSERT OR REPLACE INTO cases VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)').run(
    userId,
    tool,
    id,
    typeName,
    matter,
    judgment,
    feedback,
    dateStr,
    JSON.stringify(baseData),
    now,
  )
  return { localId: String(id), previousLocalId: String(localId), deleted: false }
}
