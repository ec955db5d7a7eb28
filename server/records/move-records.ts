import type { Database } from 'better-sqlite3'
import type { RecordIdMapping } from '../../contracts/account/account.ts'
import { canonicalJson } from '../../contracts/records/canonical-json.ts'
import type { JsonRecord } from '../../contracts/read.ts'
import type { HistoryRow } from './history-store.ts'
import { freeId } from './record-ids.ts'
import { revisionAfter } from './revisions.ts'
import { firstChange, movedChanges } from './record-versions.ts'

/**
 * Hands the casts and cases of one account to another, and answers where each of them is now. Deleted casts go along:
 * a device that still has a copy would bring it back.
 */
export function moveRecords(db: Database, fromId: number, toId: number): RecordIdMapping[] {
  const history = moveHistory(db, fromId, toId)
  const cases = moveCases(db, fromId, toId, history)
  db.prepare('DELETE FROM replaced_record_ids WHERE user_id = ?').run(fromId)
  return [...history.mappings(), ...cases]
}

/** Where each id of the old account is, by record type. */
class NewIds {
  readonly #byType = new Map<string, Map<string, string>>()

  get = (type: string, oldId: unknown) => this.#byType.get(type)?.get(String(oldId))

  set(type: string, oldId: unknown, newId: unknown) {
    if (!this.#byType.has(type)) this.#byType.set(type, new Map())
    this.#byType.get(type)!.set(String(oldId), String(newId))
  }

  mappings = (): RecordIdMapping[] =>
    [...this.#byType].flatMap(([type, ids]) =>
      [...ids].map(([oldId, newId]) => ({ kind: 'history' as const, type, oldId, newId })),
    )
}

/** Says in a moved record where it comes from. */
const originOf = (fromId: number, type: string, id: number, newId: number) => ({
  _accountMergeOrigin: {
    sourceUserId: String(fromId),
    kind: 'history',
    type,
    oldId: String(id),
    variant: newId !== id,
  },
})

function moveHistory(db: Database, fromId: number, toId: number): NewIds {
  const newIds = new NewIds()
  const moving = db.prepare('SELECT type, id FROM history_records WHERE user_id = ?').all(fromId)
  for (const { type, id } of moving as HistoryRow[]) newIds.set(type, id, id)
  moveLoneHistory(db, fromId, toId)
  moveTwins(db, fromId, toId, newIds)
  // Devices may still name a record by the text that was its id.
  const replaced = db
    .prepare("SELECT * FROM replaced_record_ids WHERE user_id = ? AND kind = 'history' AND device = ''")
    .all(fromId) as { type: string; old_id: string; id: number }[]
  for (const { type, old_id: oldId, id } of replaced) newIds.set(type, oldId, newIds.get(type, id) ?? id)
  return newIds
}

/** The devices of an account without records are at 1, and ask for what came after it. */
const nextRevisionOf = (db: Database, userId: number, count: number): number =>
  revisionAfter(
    db,
    db
      .prepare('SELECT coalesce(max(revision), 1) FROM history_records WHERE user_id = ?')
      .pluck()
      .get(userId) as number,
    count + 1,
  )

/**
 * The casts whose ids are free in the other account: nearly all, and perhaps ten thousand. The database changes them by
 * itself, since nobody else is served meanwhile. What it can't read as JSON is left for `moveTwins`.
 */
function moveLoneHistory(db: Database, fromId: number, toId: number): void {
  db.function('origin_json', (type, id) =>
    JSON.stringify(originOf(fromId, type as string, id as number, id as number)._accountMergeOrigin),
  )
  db.function('origin_change_json', (type, id, revision) =>
    JSON.stringify(
      firstChange(originOf(fromId, type as string, id as number, id as number), '', revision as number),
    ),
  )
  const count = db
    .prepare('SELECT count(*) FROM history_records WHERE user_id = ?')
    .pluck()
    .get(fromId) as number
  // As `movedChanges` does it.
  const changes = `(SELECT json_group_array(json_set(value, '$.revision', @next + place)) FROM json_each(changes))`
  db.prepare(
    `UPDATE history_records SET user_id = @toId, revision = @next + place,
       data = json_set(data, '$._accountMergeOrigin', json(origin_json(type, id))),
       changes = iif(data IS NULL, ${changes},
         json_insert(${changes}, '$[#]', json(origin_change_json(type, id, @next + place))))
     FROM (SELECT type AS placed_type, id AS placed_id, row_number() OVER (ORDER BY revision) AS place
       FROM history_records WHERE user_id = @fromId)
     WHERE user_id = @fromId AND type = placed_type AND id = placed_id AND (data IS NULL OR json_valid(data)) AND NOT EXISTS (
       SELECT 1 FROM history_records AS twin
       WHERE twin.user_id = @toId AND twin.type = history_records.type AND twin.id = history_records.id)`,
  ).run({ fromId, toId, next: nextRevisionOf(db, toId, count) })
}

/** Of two equal casts one stays; a different one with the same id gets another. */
function moveTwins(db: Database, fromId: number, toId: number, newIds: NewIds): void {
  db.prepare(
    `DELETE FROM history_records WHERE user_id = @fromId AND data = (
       SELECT data FROM history_records AS twin
       WHERE twin.user_id = @toId AND twin.type = history_records.type AND twin.id = history_records.id)`,
  ).run({ fromId, toId })
  const rows = db
    .prepare('SELECT * FROM history_records WHERE user_id = ? ORDER BY revision')
    .all(fromId) as HistoryRow[]
  const find = db.prepare('SELECT data FROM history_records WHERE user_id = ? AND type = ? AND id = ?')
  const move = db.prepare(
    `UPDATE history_records SET user_id = @toId, id = @newId, revision = @revision, data = @data, changes = @changes
     WHERE user_id = @fromId AND type = @type AND id = @id`,
  )
  let revision = nextRevisionOf(db, toId, rows.length)
  for (const row of rows) {
    const { type, id } = row
    const record = row.data === null ? null : (JSON.parse(row.data) as JsonRecord)
    const twin = find.get(toId, type, id) as Pick<HistoryRow, 'data'> | undefined
    if (record && twin?.data && canonicalJson(JSON.parse(twin.data)) === canonicalJson(record)) continue
    const isTaken = (each: number) => Boolean(find.get(toId, type, each) ?? find.get(fromId, type, each))
    const newId = twin ? freeId(id, isTaken) : id
    newIds.set(type, id, newId)
    revision += 1
    const origin = originOf(fromId, type, id, newId)
    const changes = movedChanges(JSON.parse(row.changes), record ? origin : {}, revision)
    move.run({
      fromId,
      toId,
      type,
      id,
      newId,
      revision,
      data: record && JSON.stringify({ ...record, ...origin }),
      changes: JSON.stringify(changes),
    })
  }
  db.prepare('DELETE FROM history_records WHERE user_id = ?').run(fromId)
}

interface CaseRow {
  tool: string
  id: number
  recordId: string | number | null
}

function moveCases(db: Database, fromId: number, toId: number, history: NewIds): RecordIdMapping[] {
  const idsOf = (userId: number) =>
    db.prepare('SELECT id FROM cases WHERE user_id = ?').pluck().all(userId) as number[]
  const present = new Set(idsOf(toId))
  const taken = new Set([...present, ...idsOf(fromId)])
  const isRecordOfTarget = db
    .prepare('SELECT 1 FROM history_records WHERE user_id = ? AND type = ? AND id = ?')
    .pluck()

  /** A case may name a cast that was deleted, or never sent. Its id must not mean somebody else's then. */
  const recordIdOf = (tool: string, oldId: string): string => {
    const known = history.get(tool, oldId)
    if (known) return known
    const isOthers = (id: number) => isRecordOfTarget.get(toId, tool, id) !== undefined
    const newId = isOthers(Number(oldId)) ? String(freeId(oldId, isOthers)) : oldId
    history.set(tool, oldId, newId)
    return newId
  }

  const rows = db
    .prepare(
      `SELECT tool, id, iif(json_valid(base_data), base_data ->> '$.historyRecordId', NULL) AS recordId
       FROM cases WHERE user_id = ?`,
    )
    .all(fromId) as CaseRow[]
  const move = db.prepare(
    `UPDATE cases SET user_id = @toId, id = @newId,
       base_data = iif(@newRecordId IS NULL, base_data, json_set(base_data, '$.historyRecordId', @newRecordId))
     WHERE user_id = @fromId AND tool = @tool AND id = @id`,
  )
  return rows.map(({ tool, id, recordId }) => {
    const recordNow = recordId ? recordIdOf(tool, String(recordId)) : null
    const newId = present.has(id) ? freeId(id, (each) => taken.has(each)) : id
    taken.add(newId)
    // A chart may be long, so it's only written anew where something changes.
    const newRecordId = recordNow === String(recordId) ? null : recordNow
    move.run({ fromId, toId, tool, id, newId, newRecordId })
    return { kind: 'case', type: tool, oldId: String(id), newId: String(newId) }
  })
}
