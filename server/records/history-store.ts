import type { Database } from 'better-sqlite3'
import {
  historyTypes,
  isPositiveIntegerId,
  toolOfCases,
  type HistoryDeletion,
  type HistoryPage,
  type HistoryUploadAnswer,
  type UploadMapping,
} from '../../contracts/records/history-sync.ts'
import { isFingerprintOf } from '../../contracts/records/fingerprint.ts'
import { isRecord, type JsonRecord } from '../../contracts/read.ts'
import { roomFor, roomLeft } from '../accounts/room.ts'
import { inPieces } from '../frame/turns.ts'
import { forgetCase } from './case-store.ts'
import { freeId, replaceId, replacedId } from './record-ids.ts'
import { keptUntil, newestFor, revisionAfter, startedAt, startsOf, type Heard } from './revisions.ts'
import {
  firstChange,
  judgeCopy,
  judgeDeletion,
  judgeReturn,
  pastOf,
  returnDeletion,
  withLostCopy,
  type Change,
  type Sender,
} from './record-versions.ts'

/** One account's casts. */

export interface HistoryRow {
  type: string
  id: number
  revision: number
  type_name: string
  title: string
  summary: string
  data: string | null
  changes: string
}

/** A page stays below this even where records carry long AI chats. */
const pageMaxCharacters = 4 * 1024 * 1024
const pageMaxRecords = 500

/** Charts have a hundred. Each one is remembered by itself. */
const mostFields = 2000
/** On all levels together, where charts have some hundred. Each change of a record looks at all of them. */
const mostMembers = 50_000

const longestFingerprint = 20

/** Whether the device has gone on from just what stands here. After a restored copy no revision tells that. */
const isFromStored = ({ id, data }: HistoryRow, { of }: Sender): boolean =>
  Boolean(data && of && isFingerprintOf(of, { ...JSON.parse(data), id }))

const knownTypes: ReadonlySet<unknown> = new Set(historyTypes)

/** The device is told that all went well, so only the log says that a method was left out of `historyTypes`. */
function tellUnknownTypes(items: unknown[]): void {
  const types = items.flatMap((item) =>
    isRecord(item) && !isDeletion(item) && !knownTypes.has(item.type) ? [item.type] : [],
  )
  if (!types.length) return
  const names = [...new Set(types.map((type) => JSON.stringify(String(type).slice(0, 40))))].slice(0, 5)
  console.warn(`Passed over ${types.length} records of unknown type: ${names.join(', ')}`)
}

export function historyOf(db: Database, userId: number) {
  // An empty account is at 1: a device that knows this much knows everything, and 0 would say that it knows nothing.
  const newestRevision = db
    .prepare('SELECT coalesce(max(revision), 1) FROM history_records WHERE user_id = ?')
    .pluck()
  const findRow = db.prepare('SELECT * FROM history_records WHERE user_id = ? AND type = ? AND id = ?')
  const writeRow = db.prepare(
    `INSERT OR REPLACE INTO history_records (user_id, type, id, revision, type_name, title, summary, data, changes)
     VALUES (@userId, @type, @id, @revision, @type_name, @title, @summary, @data, @changes)`,
  )
  const countLive = db
    .prepare('SELECT count(*) FROM history_records WHERE user_id = ? AND revision > ? AND data IS NOT NULL')
    .pluck()

  const find = (type: string, id: number) => findRow.get(userId, type, id) as HistoryRow | undefined
  const write = (row: HistoryRow) => void writeRow.run({ ...row, userId })
  const nextRevision = () => revisionAfter(db, newestRevision.get(userId) as number)
  const scopeOf = (type: string) => ({ userId, kind: 'history' as const, type })

  function newIdFor(type: string, oldId: string | number, device: string): number {
    const known = replacedId(db, scopeOf(type), oldId, device)
    if (known !== undefined) return known
    // The server lost who had cast a record: it may be this one, which has got its number before.
    const isMakerLost = ({ changes }: HistoryRow) =>
      (JSON.parse(changes) as Change[]).slice(0, 1).some(({ was, of }) => was || of)
    const id = freeId(oldId, (each) => {
      const row = find(type, each)
      return row !== undefined && (device !== '' || !isMakerLost(row))
    })
    replaceId(db, scopeOf(type), oldId, id, device)
    return id
  }

  /** Answers where the record is now. Nothing for what can never be kept: refused, it would be sent again for ever. */
  function keep(item: JsonRecord, sender: Sender, takeRoom: () => void): UploadMapping | undefined {
    if (!knownTypes.has(item.type) || !isRecord(item.data) || !isId(item.id)) return undefined
    if (Object.keys(item.data).length > mostFields || hasMoreMembers(item.data, mostMembers)) return undefined
    const type = item.type as string
    const head = {
      type,
      type_name: textOf(item.typeName),
      title: textOf(item.title),
      summary: textOf(item.summary),
    }
    const content: JsonRecord = { ...item.data }
    delete content.id
    const { device } = sender
    const lost = lostIn(item, sender)

    const put = (id: number): 'kept' | 'deleted' | 'other' => {
      const revision = nextRevision()
      const row = find(type, id)
      const stored = row?.data ? (JSON.parse(row.data) as JsonRecord) : null
      const past = row
        ? withLostCopy(JSON.parse(row.changes), { ...(item.data as JsonRecord), id }, device)
        : []
      if (!row) takeRoom()
      if (lost) {
        const verdict = judgeReturn(stored, past, content, lost, { revision, was: lost.was })
        if (verdict.is === 'deleted' || verdict.is === 'other') return verdict.is
        const present = verdict.is === 'changed' ? verdict.record : stored!
        const changes = pastOf(verdict.changes, present, content, device)
        // Also when nothing changes: the device has to hear up to which revision it knows the record now.
        write({ ...head, id, revision, data: JSON.stringify(present), changes })
        return 'kept'
      }
      if (!row) {
        const { keptUntil: until, agreed: was } = sender
        // Somebody else may have cast it, and will send what he has of it.
        const lostChanges: Change[] = until === undefined ? [] : [{ revision, device: '', fields: {}, was }]
        const base = until !== undefined && { from: was, of: sender.of }
        const first = { ...firstChange(content, device, revision), ...base }
        const changes = JSON.stringify([...lostChanges, first])
        write({ ...head, id, revision, data: JSON.stringify(content), changes })
        return 'kept'
      }
      const isUpToDate = sender.keptUntil !== undefined && isFromStored(row, sender)
      const verdict = judgeCopy(stored, past, content, isUpToDate ? { device, revision } : sender, revision)
      if (verdict.is === 'deleted' || verdict.is === 'other') return verdict.is
      const present = verdict.is === 'changed' ? verdict.record : content
      const changes = pastOf([...past, ...verdict.changes], present, content, device)
      if (verdict.is === 'changed') write({ ...head, id, revision, data: JSON.stringify(present), changes })
      else if (verdict.changes.length) write({ ...row, changes })
      return 'kept'
    }

    let id = isPositiveIntegerId(item.id) ? Number(item.id) : newIdFor(type, item.id, '')
    let outcome = put(id)
    if (outcome === 'other') {
      id = newIdFor(type, item.id, device)
      outcome = put(id)
    }
    return {
      kind: 'history',
      type,
      oldId: String(item.id),
      newId: String(id),
      ...(outcome === 'deleted' && { deleted: true }),
    }
  }

  function erase(row: HistoryRow, device: string): void {
    const revision = nextRevision()
    const changes: Change[] = [...(JSON.parse(row.changes) as Change[]), { revision, device, fields: null }]
    write({ ...row, revision, title: '', summary: '', data: null, changes: JSON.stringify(changes) })
  }

  function removeItem(item: HistoryDeletion & JsonRecord, sender: Sender, takeRoom: () => boolean): void {
    const { type } = item
    const tool = toolOfCases(type)
    if (tool) return forgetCase(db, userId, tool, item.id)
    if (!knownTypes.has(type)) return
    // By a text id the device calls a cast whose new one it never heard, and which the server may have lost together with that.
    const known = isPositiveIntegerId(item.id)
      ? item.id
      : (replacedId(db, scopeOf(type), item.id, sender.device) ?? replacedId(db, scopeOf(type), item.id))
    // A program could delete without end what never was.
    if ((known === undefined || isUnknown(type, known, sender)) && !takeRoom()) return
    const id = known ?? newIdFor(type, item.id, '')
    if (sender.keptUntil !== undefined || isUnknown(type, id, sender)) removeLost({ ...item, id }, sender)
    else remove(String(id), type, sender)
  }

  const isUnknown = (type: string, id: string | number, { device }: Sender): boolean =>
    !find(type, Number(id)) && replacedId(db, scopeOf(type), id, device) === undefined

  /**
   * Also where the record is unknown: the server may have been put back from a copy, and other devices be about to tell of
   * it.
   */
  function removeLost(item: HistoryDeletion & JsonRecord, sender: Sender): void {
    const [type, id] = [item.type, Number(item.id)]
    const lost = lostIn(item, sender)
    const row = find(type, id)
    if (row && !row.data) return
    const past = row ? (JSON.parse(row.changes) as Change[]) : []
    const revision = nextRevision()
    const of = row ? undefined : sender.of
    const isThatCopy = row !== undefined && isFromStored(row, sender)
    const isMeant = () => !row || isThatCopy || judgeDeletion(past, sender) === 'deleted'
    const changes =
      lost && !isThatCopy
        ? returnDeletion(past, lost, { revision, was: lost.was, of })
        : isMeant() && [...past, { revision, device: sender.device, fields: null, of }]
    const head = { type, id, type_name: row?.type_name ?? '', title: '', summary: '' }
    if (changes) write({ ...head, revision, data: null, changes: JSON.stringify(changes) })
  }

  /**
   * Where the records with these ids are, in their order; unknown ones are left out. Without a type an id can stand for
   * several records. Exports name thousands of ids, so one query looks for them all.
   */
  function findLive(oldIds: readonly string[], type?: string): Pick<HistoryRow, 'type' | 'id'>[] {
    const numbers = oldIds.filter(isPositiveIntegerId)
    const texts = oldIds.filter((id) => !isPositiveIntegerId(id))
    const place = new Map(oldIds.map((id, index) => [id, index]))
    const found = db
      .prepare(
        `SELECT type, id, CAST(id AS TEXT) AS oldId FROM history_records
           WHERE user_id = @userId AND data IS NOT NULL AND id IN (SELECT value FROM json_each(@numbers))
         UNION ALL
         SELECT type, id, old_id FROM replaced_record_ids JOIN history_records USING (user_id, type, id)
           WHERE user_id = @userId AND kind = 'history' AND device = '' AND data IS NOT NULL
             AND old_id IN (SELECT value FROM json_each(@texts))`,
      )
      .all({ userId, numbers: `[${numbers.join()}]`, texts: JSON.stringify(texts) }) as (HistoryRow & {
      oldId: string
    })[]
    return found
      .filter((row) => !type || row.type === type)
      .sort((one, other) => place.get(one.oldId)! - place.get(other.oldId)!)
  }

  const remove = db.transaction((oldId: string, type: string | undefined, sender: Sender): void => {
    const judged = (id: string) =>
      findLive([id], type).map((found) => {
        const row = find(found.type, found.id)!
        return { row, outcome: judgeDeletion(JSON.parse(row.changes), sender) }
      })
    const found = judged(oldId)
    if (type && sender.device && found.every(({ outcome }) => outcome === 'other')) {
      // What the device calls so may have got another id, and the answer got lost.
      const renamed = replacedId(db, scopeOf(type), oldId, sender.device)
      if (renamed) found.push(...judged(String(renamed)))
    }
    const meant = found.filter(({ outcome }) => outcome === 'deleted')
    // Without a type the id may stand for records of several tools, and only one of them is meant.
    if (meant.length === 1) erase(meant[0]!.row, sender.device)
  })

  return {
    /** What was kept before a failure is recognised when the device sends the batch again. */
    async upload(
      items: unknown[],
      { device, heard }: { device: string; heard: Heard },
      pause: () => Promise<void>,
    ): Promise<HistoryUploadAnswer> {
      const lostAfter = keptUntil(db, heard)
      const senderOf = (item: JsonRecord): Sender => {
        const [revision, agreed] = [numberIn(item.revision), numberIn(item.agreed)]
        // What the device once knew of the record, the server may have lost.
        if (agreed === undefined) return { device, revision: lostAfter === undefined ? revision : undefined }
        // Put back twice, the server has more than the device knows from the first time.
        const isLostNow = lostAfter !== undefined && agreed > lostAfter
        const until = isLostNow ? lostAfter : (numberIn(item.keptUntil) ?? lostAfter)
        const of = textOf(item.of).slice(0, longestFingerprint) || undefined
        const sender = { device, of, isUnsure: item.isUnsure === true }
        if (until !== undefined && agreed > until) {
          const start = startedAt(db, numberIn(item.start))
          return { ...sender, revision, keptUntil: until, agreed, start }
        }
        // What came since has lower revisions where the clock is behind, and the device hasn't heard of it.
        return { ...sender, revision: revision && Math.min(revision, lostAfter ?? revision) }
      }
      const kept: UploadMapping[] = []
      const takeRoom = roomFor(db, userId, 'casts')
      const takeRoomOfDeleted = roomLeft(db, userId, 'casts')
      const keepNext = (item: unknown) => {
        if (!isRecord(item)) return
        if (isDeletion(item)) return removeItem(item, senderOf(item), takeRoomOfDeleted)
        const mapping = keep(item, senderOf(item), takeRoom)
        if (mapping) kept.push(mapping)
      }
      await inPieces(items, pause, keepNext, (piece) => db.transaction(piece)())
      tellUnknownTypes(items)
      const own = newestRevision.get(userId) as number
      const newest = lostAfter === undefined ? newestFor(db, heard, own) : own
      return {
        synced: kept.length,
        failed: 0,
        total: items.length,
        recordMappings: kept.filter(({ oldId, newId, deleted }) => oldId !== newId || deleted),
        revision: lostAfter ?? newest,
        newest,
        starts: startsOf(db),
      }
    },

    /**
     * A `HistoryPage` as JSON, from the oldest change to the newest, so that what changes meanwhile stands on a later
     * one. Records go out as they are stored: to read and write millions of characters anew would keep others waiting.
     */
    pageJson(after: number, { since, limit, heard }: { since: number; limit: number; heard: Heard }): string {
      const newest = newestRevision.get(userId) as number
      const lostAfter = keptUntil(db, { ...heard, revision: Math.max(since, heard.revision) })
      if (lostAfter !== undefined) return JSON.stringify(emptyPage(lostAfter, startsOf(db)))
      const records: Record<string, string[]> = {}
      const page: Omit<HistoryPage, 'records'> = {
        revisions: {},
        deleted: {},
        total: countLive.get(userId, since) as number,
        hasMore: false,
        nextCursor: String(after),
        revision: newestFor(db, heard, newest),
        starts: startsOf(db),
      }
      // To a device that starts anew, old deletions mean nothing.
      const rows = db
        .prepare(
          `SELECT type, id, revision, data FROM history_records WHERE user_id = ? AND revision > ?
             ${since ? '' : 'AND data IS NOT NULL'} ORDER BY revision`,
        )
        .iterate(userId, after) as IterableIterator<HistoryRow>
      let [count, size] = [0, 0]
      for (const { type, id, revision, data } of rows) {
        size += data?.length ?? 0
        if (count >= Math.min(limit, pageMaxRecords) || (count && size > pageMaxCharacters)) {
          page.hasMore = true
          break
        }
        count += 1
        page.nextCursor = String(revision)
        if (data === null) (page.deleted[type] ??= []).push(String(id))
        else {
          ;(records[type] ??= []).push(data === '{}' ? `{"id":${id}}` : `{"id":${id},${data.slice(1)}`)
          ;(page.revisions[type] ??= []).push(revision)
        }
      }
      const lists = Object.entries(records).map(
        ([type, texts]) => `${JSON.stringify(type)}:[${texts.join()}]`,
      )
      return `{"records":{${lists.join()}},${JSON.stringify(page).slice(1)}`
    },

    remove,

    async clear(type: string | undefined, device: string, pause: () => Promise<void>): Promise<void> {
      const rows = db
        .prepare(
          `SELECT type, id, revision FROM history_records
           WHERE user_id = ? AND data IS NOT NULL AND type = coalesce(?, type)`,
        )
        .all(userId, type ?? null) as HistoryRow[]
      const eraseNext = ({ type: ofType, id, revision }: HistoryRow) => {
        const row = find(ofType, id)
        // What somebody wrote since he will want to keep.
        if (row?.revision === revision) erase(row, device)
      }
      await inPieces(rows, pause, eraseNext, (piece) => db.transaction(piece)())
    },

    findLive,
    find,
    count: () => countLive.get(userId, 0) as number,
  }
}

/** By its revision a device hears that the server has lost something: it has heard of a later one. */
const emptyPage = (revision: number, starts: string): HistoryPage => ({
  records: {},
  revisions: {},
  deleted: {},
  total: 0,
  hasMore: false,
  nextCursor: '',
  revision,
  starts,
})

const isDeletion = (item: unknown): item is HistoryDeletion & JsonRecord =>
  isRecord(item) && item.data === null && typeof item.type === 'string' && isId(item.id)

const isId = (value: unknown): value is string | number =>
  (typeof value === 'string' && value !== '') || typeof value === 'number'

function hasMoreMembers(value: unknown, most: number): boolean {
  const open = [value]
  for (let count = 0; open.length;) {
    const members = Object.values(open.pop() as object)
    count += members.length
    if (count > most) return true
    for (const member of members) if (typeof member === 'object' && member) open.push(member)
  }
  return false
}
/** What the device tells the server that it had just so, and lost. */
const lostIn = ({ agreed, isAgain }: JsonRecord, { keptUntil: until, ...sender }: Sender) =>
  isAgain && until !== undefined ? { ...sender, keptUntil: until, was: agreed as number } : undefined

const numberIn = (value: unknown) => (typeof value === 'number' ? value : undefined)

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')
