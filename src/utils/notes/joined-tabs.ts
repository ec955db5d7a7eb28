import { isFields, later, members, rows, type Join } from '@/host/joins'
import { ownChanges } from '@/host/own-changes'

/** How the notes that two tabs wrote become one. The server hears the changes of both, one after the other. */

type Fields = Record<string, unknown>

/** Of two times or versions the earlier: what is fetched or sent twice does no harm. */
const earlier: Join = (base, theirs, mine) =>
  typeof theirs === 'number' && typeof mine === 'number'
    ? Math.min(theirs, mine)
    : joinWords(base, theirs, mine)

/** Nobody's words are wiped out. */
const joinWords: Join = (_base, theirs, mine) =>
  mine === undefined || mine === null || mine === '' ? theirs : mine

const joinFields = members(earlier)

const joinNote: Join = (base, theirs, mine) =>
  isFields(theirs) && isFields(mine) && !isChangedByBoth(theirs, mine)
    ? laterNote(theirs, mine)
    : joinFields(base, theirs, mine)

const joinState = members(later, {
  notes: rows(joinNote),
  pending: rows(joinFields, 'mutationId'),
  cursor: earlier,
  imports: members(joinFields),
  aiOutbox: members(),
})

export const joinNotes: Join = (base, theirs, mine) => {
  const known = isFields(base) && isNotes(base) ? base : { notes: [], pending: [] }
  const joined = joinState(base, theirs, mine) as Fields
  if (!isFields(theirs) || !isFields(mine) || ![theirs, mine, joined].every(isNotes)) return joined
  const [there, here] = [theirs as Notes, mine as Notes]
  const whole = withUnseenTexts(known, there, here, withBothTexts(known, there, here, joined as Notes))
  return withSeenVersions(known, there, here, whole)
}

/**
 * Of a note whose versions the server counts, the text and its version belong together. What still waits to be sent
 * stands nowhere else; the rest comes from the server. Where both wait, one may have pinned what the other wrote on, or
 * deleted with a version of which the first hadn't heard yet.
 */
const laterNote = (theirs: Fields, mine: Fields): Fields =>
  theirs.pending || (!mine.pending && Number(theirs.version) > Number(mine.version)) ? theirs : mine

const isChangedByBoth = (theirs: Fields, mine: Fields): boolean =>
  Boolean(theirs.pending && mine.pending) &&
  (theirs.version === mine.version || theirs.content === mine.content)

/** An account's notes, and the changes of them that wait for the server. */
interface Notes extends Fields {
  notes: Fields[]
  pending: Fields[]
}

const isNotes = (value: Fields): value is Notes =>
  [value.notes, value.pending].every((list) => Array.isArray(list) && list.every(isFields))

/** Changes that only one of them has heard of. */
function doneIn(own: Notes, other: Notes, base: Notes, actions: unknown[]): Fields[] {
  const isIn = ({ pending }: Notes, mutationId: unknown) =>
    pending.some((each) => each.mutationId === mutationId)
  return own.pending.filter(
    ({ action, mutationId }) =>
      actions.includes(action) && !isIn(base, mutationId) && !isIn(other, mutationId),
  )
}

const isOwn = ({ mutationId }: Fields) => ownChanges.has(mutationId)

/**
 * Both wrote in one note, without seeing what the other did, and the server gets one text after the other. The first
 * would be gone with the second, or when the other deleted the note for good: it becomes a note of its own, as that of
 * another phone would.
 */
function withBothTexts(base: Notes, theirs: Notes, mine: Notes, joined: Notes): Notes {
  const latest = new Map(
    doneIn(theirs, mine, base, ['save'])
      .filter((save) => !isOwn(save))
      .map((save) => [save.id, save]),
  )
  const over = new Map(
    doneIn(mine, theirs, base, ['save', 'purge'])
      .filter(isOwn)
      .map(({ id, content }) => [id, content]),
  )
  const isPurged = (noteId: unknown) => theirs.notes.some(({ id, purged }) => id === noteId && purged)
  const lost = [...latest.values()].filter(
    ({ id, content }) => over.has(id) && over.get(id) !== content && String(content).trim() && !isPurged(id),
  )
  if (!lost.length) return joined
  const copies = lost.map(({ mutationId, ...save }) => ({ save, id: String(mutationId) }))
  const notes: Fields[] = copies.map(({ save, id }) => ({
    ...theirs.notes.find((note) => note.id === save.id),
    id,
    content: save.content,
    version: 0,
    revision: 0,
    aiCount: 0,
    pending: true,
    purged: false,
  }))
  for (const note of notes) if (!note.deletedAt) note.conflict = true
  const saves = copies.map(({ save: { sent: _, ...save }, id }) => {
    return { ...save, mutationId: `${id}_copy`, id, baseVersion: 0 }
  })
  // What was thrown away after it was written stays in the trash.
  const deletions = notes.flatMap(({ id, deletedAt }) =>
    deletedAt ? [{ mutationId: `${id}_gone`, id, action: 'delete', baseVersion: 0, deletedAt }] : [],
  )
  return {
    ...joined,
    notes: [...notes, ...joined.notes],
    pending: [...joined.pending, ...saves, ...deletions],
  }
}

/** One wrote on in a note while the other threw its former text away: as beside another phone, the new text stays. */
function withUnseenTexts(base: Notes, theirs: Notes, mine: Notes, joined: Notes): Notes {
  const unseen = new Map<unknown, Fields>()
  const blind = new Set<unknown>()
  /** By the text that was thrown away. */
  const thrown = new Map<unknown, Fields>()
  const compare = (writer: Notes, other: Notes) => {
    const isWriters = (change: Fields) => isOwn(change) === (writer === mine)
    const noteIn = ({ notes }: Notes, noteId: unknown) => notes.find(({ id }) => id === noteId)
    const written = new Set(
      doneIn(writer, other, base, ['save'])
        .filter(isWriters)
        .map(({ id }) => id),
    )
    // Whoever wrote in it as well has the other's text in a note of its own by now.
    for (const { id } of doneIn(other, writer, base, ['save'])) written.delete(id)
    for (const deletion of doneIn(other, writer, base, ['delete'])) {
      const [text, gone] = [noteIn(writer, deletion.id), noteIn(other, deletion.id)]
      if (isWriters(deletion) || deletion.sent || !written.has(deletion.id) || !text || !gone) continue
      if (text.deletedAt || gone.purged || !gone.deletedAt || text.content === gone.content) continue
      unseen.set(deletion.id, text)
      blind.add(deletion.mutationId)
      thrown.set(gone.content, deletion)
    }
  }
  compare(theirs, mine)
  compare(mine, theirs)
  if (!blind.size) return joined
  // The text may have been kept as a copy, by somebody who hadn't heard of its deletion yet.
  const copies = joined.notes.filter(
    ({ id, conflict, deletedAt, content }) =>
      conflict && !deletedAt && !unseen.has(id) && thrown.has(content),
  )
  const deletions = copies.map(({ id, version, content }) => ({
    ...thrown.get(content)!,
    id,
    baseVersion: version,
  }))
  return {
    ...joined,
    notes: joined.notes.map((note) => {
      if (copies.includes(note))
        return { ...note, conflict: undefined, deletedAt: thrown.get(note.content)!.deletedAt, pending: true }
      const { content, updatedAt } = unseen.get(note.id) ?? {}
      return unseen.has(note.id) ? { ...note, content, updatedAt, deletedAt: 0 } : note
    }),
    pending: [...joined.pending.filter(({ mutationId }) => !blind.has(mutationId)), ...deletions],
  }
}

/**
 * One changed a note while the other sent the text that both knew. The server counts it as a version of which the change
 * hasn't heard, though whoever made it had just that text before his eyes. Of a note in the trash nobody can tell: he may have
 * written on it before he heard that it was there.
 */
function withSeenVersions(base: Notes, theirs: Notes, mine: Notes, joined: Notes): Notes {
  const seen = new Map<unknown, Fields>()
  for (const { notes, pending } of [theirs, mine])
    for (const note of notes) {
      const known = base.notes.find(({ id }) => id === note.id)
      const isSent = known?.pending && !note.pending && !pending.some(({ id }) => id === note.id)
      if (isSent && known.content === note.content && !known.deletedAt && !note.deletedAt)
        seen.set(note.id, note)
    }
  const isOlder = ({ id, sent, baseVersion }: Fields) =>
    !sent && Number(baseVersion) < Number(seen.get(id)?.version)
  if (!joined.pending.some(isOlder)) return joined
  return {
    ...joined,
    pending: joined.pending.map((change) =>
      isOlder(change) ? { ...change, baseVersion: seen.get(change.id)!.version } : change,
    ),
  }
}
