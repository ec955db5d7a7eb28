import type { Database } from 'better-sqlite3'
import type { RecordIdMapping } from '../../contracts/account/account.ts'
import type { LostNote, NoteChangesPage, NoteMutation, ServerNote } from '../../contracts/records/notes.ts'
import { roomFor } from '../accounts/room.ts'
import { keptUntil, newestFor, revisionAfter, startsOf, type Heard } from '../records/revisions.ts'
import { Refusal } from '../frame/call.ts'

interface StoredNote extends ServerNote {
  /** The version since which the text stands as it is. Later ones only pinned the note. */
  textVersion: number
  /** See `judgeLost`. */
  toldRevision: number
  toldVersion: number
}

const columns = `id, version, text_version AS textVersion, revision, content, pinned, created_at AS createdAt,
  updated_at AS updatedAt, deleted_at AS deletedAt, purged, ai_count AS aiCount, told_revision AS toldRevision, told_version AS toldVersion`

type Row = Omit<StoredNote, 'pinned' | 'purged'> & { pinned: number; purged: number }

const storedNote = (row: Row): StoredNote => ({ ...row, pinned: row.pinned === 1, purged: row.purged === 1 })

function answered({ textVersion: _, toldRevision: _1, toldVersion: _2, ...note }: StoredNote): ServerNote {
  return note
}

const pageSize = 100
/** Notes from before there was a limit may have a million characters each. */
const pageBytes = 6_000_000

/** A device that was away for longer gets a copy of its own text at worst. */
const mutationLifeMs = 90 * 86_400_000

const lastRevisionOf = (db: Database, userId: number) =>
  db.prepare('SELECT coalesce(max(revision), 0) FROM notes WHERE user_id = ?').pluck().get(userId) as number

/** Somebody's notes. Nobody else's can be reached through it. */
export function notesOf(db: Database, userId: number) {
  const select = (rest: string, ...values: unknown[]) =>
    (
      db.prepare(`SELECT ${columns} FROM notes WHERE user_id = ? ${rest}`).all(userId, ...values) as Row[]
    ).map(storedNote)
  const find = (id: string): StoredNote | undefined => select('AND id = ?', id)[0]

  /** With the account's next revision, so that all devices hear of it. */
  function keep(note: StoredNote): StoredNote {
    const kept = { ...note, revision: revisionAfter(db, lastRevisionOf(db, userId)) }
    db.prepare(
      `INSERT OR REPLACE INTO notes (user_id, id, version, text_version, revision, content, pinned, created_at,
         updated_at, deleted_at, purged, ai_count, told_revision, told_version)
       VALUES (@userId, @id, @version, @textVersion, @revision, @content, @pinned, @createdAt,
         @updatedAt, @deletedAt, @purged, @aiCount, @toldRevision, @toldVersion)`,
    ).run({ ...kept, userId, pinned: Number(kept.pinned), purged: Number(kept.purged) })
    return kept
  }

  /**
   * Answers the note as it is now. A change that comes again answers with the version that it led to the first time:
   * with a later one the device would believe that its next change was made in sight of what others wrote since.
   */
  function change(mutation: NoteMutation, now: number): ServerNote {
    const current = find(mutation.id)
    const earlier = db
      .prepare('SELECT version, revision FROM note_mutations WHERE user_id = ? AND id = ? AND note_id = ?')
      .get(userId, mutation.mutationId, mutation.id) as Pick<ServerNote, 'version' | 'revision'> | undefined
    if (earlier && current) return answered({ ...current, ...earlier })
    const { action, lost } = mutation
    // Of a lost note that was deleted for good others may be about to tell.
    if (!current && action !== 'save' && !(lost && action === 'purge'))
      throw new Refusal('云端没有这条备忘', 404, 404, { isUnknown: true })
    const verdict = current && (lost ? judgeLost(mutation, lost, current) : judge(mutation, current))
    if (verdict === 'known') return answered(current!)
    if (verdict === 'outdated')
      throw new Refusal('这条备忘已在其他设备上修改', 409, 409, { current: answered(current!) })
    if (!current) roomFor(db, userId, 'notes')()
    const note = changed(current ?? emptyNote(mutation, now), mutation, now)
    const kept = keep(lost ? toldAgain(note, lost) : note)
    db.prepare('DELETE FROM note_mutations WHERE user_id = ? AND at < ?').run(userId, now - mutationLifeMs)
    db.prepare('INSERT OR REPLACE INTO note_mutations VALUES (?, ?, ?, ?, ?, ?)').run(
      userId,
      mutation.mutationId,
      kept.id,
      kept.version,
      kept.revision,
      now,
    )
    return answered(kept)
  }

  return {
    find,
    keep,
    change: (mutation: NoteMutation, now: number) => db.transaction(change)(mutation, now),

    /** What changes while a device reads gets a revision above `until`, and comes the next time. */
    changes(after: number, askedUntil: number, heard: Heard): NoteChangesPage {
      const lostAfter = askedUntil
        ? undefined
        : keptUntil(db, { ...heard, revision: Math.max(after, heard.revision) })
      if (lostAfter !== undefined)
        return {
          notes: [],
          cursor: Math.min(after, lostAfter),
          until: lostAfter,
          hasMore: false,
          starts: startsOf(db),
        }
      const until = askedUntil || newestFor(db, heard, lastRevisionOf(db, userId))
      const waiting = db
        .prepare(
          `SELECT revision, octet_length(content) AS bytes FROM notes
           WHERE user_id = ? AND revision > ? AND revision <= ? ORDER BY revision LIMIT ?`,
        )
        .all(userId, after, until, pageSize + 1) as { revision: number; bytes: number }[]
      let bytes = 0
      const rest = waiting.findIndex((note, at) => (bytes += note.bytes) > pageBytes && at > 0)
      const count = Math.min(rest < 0 ? pageSize : rest, pageSize)
      const last = waiting.length > count ? waiting[count - 1]!.revision : until
      const notes = select('AND revision > ? AND revision <= ? ORDER BY revision', after, last).map(answered)
      return {
        notes,
        cursor: Math.max(after, last),
        until,
        hasMore: waiting.length > count,
        starts: startsOf(db),
      }
    },

    /** How many there are, and their bytes together: the database knows those without reading the texts. */
    size: (id?: string) =>
      db
        .prepare(
          `SELECT count(*) AS notes, coalesce(sum(octet_length(content)), 0) AS bytes FROM notes
           WHERE user_id = ? AND id = coalesce(?, id) AND deleted_at = 0 AND purged = 0`,
        )
        .get(userId, id ?? null) as { notes: number; bytes: number },

    /** As the app lists them. */
    live: (): ServerNote[] =>
      select('AND deleted_at = 0 AND purged = 0 ORDER BY pinned DESC, updated_at DESC').map(answered),
  }
}

/**
 * A pin in between disturbs nobody. But a pin from a device that hasn't seen the newest text is outdated too: its
 * answer's version would let that device overwrite the text.
 */
const judge = ({ baseVersion }: NoteMutation, current: StoredNote): Verdict =>
  current.purged || baseVersion < current.textVersion ? 'outdated' : 'new'

/** Whether a change is made, refused, or already in what is here. */
type Verdict = 'new' | 'outdated' | 'known'

/**
 * The server was put back from a copy, and each device tells of its notes again, one with a newer text than the other.
 * The newest stands, whoever comes first. What was written since on another text than this one isn't replaced.
 */
function judgeLost(
  { action, content, updatedAt }: NoteMutation,
  { revision, keptUntil: until, isWritten }: LostNote,
  current: StoredNote,
): Verdict {
  if (current.revision <= until) return 'new'
  // By its time a text is known again that somebody deleted for good, or has merely pinned.
  const isSameText = updatedAt === current.updatedAt
  if (isSameText && current.purged && !isWritten) return 'known'
  if (isSameText && action === 'purge') return 'new'
  const isAsTold = current.textVersion === current.toldVersion
  if (isAsTold && revision >= current.toldRevision) return 'new'
  if (revision <= current.toldRevision && !isWritten) return 'known'
  return action === 'save' && content !== current.content ? 'outdated' : 'known'
}

const toldAgain = (note: StoredNote, { revision, isWritten }: LostNote): StoredNote => ({
  ...note,
  toldRevision: Math.max(note.toldRevision, revision),
  toldVersion: isWritten ? 0 : note.textVersion,
})

/** Devices with a wrong clock must not write into the future. */
const timeOf = (told: number | undefined, now: number) => (told && told > 0 ? Math.min(told, now) : now)

const emptyNote = ({ id, createdAt }: NoteMutation, now: number): StoredNote => ({
  id,
  version: 0,
  textVersion: 0,
  toldRevision: 0,
  toldVersion: 0,
  revision: 0,
  content: '',
  pinned: false,
  createdAt: timeOf(createdAt, now),
  updatedAt: 0,
  deletedAt: 0,
  purged: false,
  aiCount: 0,
})

function changed(note: StoredNote, mutation: NoteMutation, now: number): StoredNote {
  const { action, baseVersion, content = '', pinned = note.pinned } = mutation
  // A base above the server's version comes from before the server lost something.
  const version = Math.max(note.version, baseVersion) + 1
  if (action === 'pin') return { ...note, version, pinned }
  const next = { ...note, version, textVersion: version }
  if (action === 'restore') return { ...next, deletedAt: 0 }
  if (action === 'purge') return { ...next, content: '', purged: true, aiCount: 0 }
  if (action === 'delete')
    return { ...next, deletedAt: Math.max(timeOf(mutation.deletedAt, now), note.updatedAt) }
  return {
    ...next,
    content,
    pinned: baseVersion < note.version ? note.pinned : pinned,
    updatedAt: content === note.content && note.version ? note.updatedAt : timeOf(mutation.updatedAt, now),
  }
}

/** Every moved note gets a new revision: the other account's devices have read past its old one. */
export function moveNotes(db: Database, fromId: number, toId: number): RecordIdMapping[] {
  // A device that sends such a change again is answered with its revision, and would pass over all lower ones. All at
  // once, and while the other account has only its own notes: no index leads from a note to its changes.
  db.prepare(
    `UPDATE OR REPLACE note_mutations SET user_id = @toId, revision = 0, note_id = iif(
       EXISTS (SELECT 1 FROM notes WHERE user_id = @toId AND id = note_id), note_id || '_' || @suffix, note_id)
     WHERE user_id = @fromId`,
  ).run({ fromId, toId, suffix: String(fromId) })
  const ids = db.prepare('SELECT id FROM notes WHERE user_id = ? ORDER BY revision').pluck().all(fromId)
  const isTaken = db.prepare('SELECT 1 FROM notes WHERE user_id = ? AND id = ?').pluck()
  const move = db.prepare('UPDATE notes SET user_id = ?, id = ?, revision = ? WHERE user_id = ? AND id = ?')
  let revision = revisionAfter(db, lastRevisionOf(db, toId), ids.length)
  return (ids as string[]).map((oldId) => {
    // Ids are random: only a copied device can have made the same one twice.
    let newId = oldId
    while (isTaken.get(toId, newId)) newId += `_${fromId}`
    move.run(toId, newId, revision, fromId, oldId)
    revision += 1
    return { kind: 'note', type: '', oldId, newId }
  })
}
