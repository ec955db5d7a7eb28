import { loadCaseNoteLinks, mirrorWaitingCases, saveCaseNoteLinks } from '@/utils/cases/case-note-links'
import {
  loadNotesState,
  notesOwnerKey,
  notesStateKey,
  saveNotesState,
  writeNotesStateOrThrow,
  type InspirationNote,
  type InspirationNotesState,
} from '@/utils/notes/notes-store'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { joinedAccounts, type JoinedAccountRecords } from '@/services/records/joined-accounts'
import { isLost, keepCopy, queueWhole } from './notes-merge'

/**
 * When two accounts were joined, the server moved the old one's notes, and they come with the next changes. What this
 * device had not sent yet stands in the old account's queue, where nobody would look again: it moves over too. So does what
 * the server had lost by then, put back from a copy.
 */
export function takeOverJoinedNotes(account: string): void {
  for (const source of joinedAccounts()) {
    if (source.sourceUserId === account || !safeGet(notesStateKey(source.sourceUserId))) continue
    const theirs = loadNotesState(source.sourceUserId)
    const own = loadNotesState(account)
    const lost = lostNotes(own, theirs, source)
    const isOwner = safeGet(notesOwnerKey) === source.sourceUserId
    if (!theirs.pending.length && !lost.length && !isOwner) continue
    moveInto(own, theirs, source, account)
    for (const note of lost) {
      const moved = { ...note, version: 0, revision: 0 }
      own.notes.push(moved)
      queueWhole(own, moved, account)
    }
    writeNotesStateOrThrow(own, account)
    if (isOwner) safeSet(notesOwnerKey, account)
    const notes = theirs.notes.filter((note) => !lost.includes(note))
    saveNotesState({ ...theirs, notes, pending: [] }, source.sourceUserId, false)
  }
}

/** The server names all that it moved, and its copies are here already. */
function lostNotes(
  own: InspirationNotesState,
  { notes, pending }: InspirationNotesState,
  { mappings }: JoinedAccountRecords,
): InspirationNote[] {
  const known = new Set([
    ...mappings.filter(({ kind }) => kind === 'note').map(({ oldId }) => oldId),
    ...[...own.notes, ...pending.map(({ id }) => ({ id }))].map(({ id }) => id),
  ])
  return notes.filter(({ id, purged }) => !purged && !known.has(id))
}

function moveInto(
  own: InspirationNotesState,
  theirs: InspirationNotesState,
  { mappings }: JoinedAccountRecords,
  account: string,
): void {
  const newIds = new Map(
    mappings.filter(({ kind }) => kind === 'note').map(({ oldId, newId }) => [oldId, newId]),
  )
  const idOf = (id: string) => newIds.get(id) ?? id
  for (const [id, origin] of Object.entries(theirs.imports)) own.imports[idOf(id)] ??= origin

  // The app may have ended after they were moved, but before the old account forgot them.
  const known = new Set(own.pending.map(({ mutationId }) => mutationId))
  const pending = theirs.pending.filter(({ mutationId }) => !known.has(mutationId))
  const waiting = new Set(pending.map(({ id }) => id))
  for (const note of theirs.notes.filter(({ id }) => waiting.has(id))) {
    // Each account counts its own revisions: the old one's would hide what other devices write from now on.
    const moved = { ...note, id: idOf(note.id), revision: 0 }
    if (own.pending.some(({ id }) => id === moved.id)) {
      const present = own.notes.find(({ id }) => id === moved.id)
      if (!present || isLost(moved, present)) keepCopy(own, moved, account)
      waiting.delete(note.id)
      continue
    }
    own.notes = [...own.notes.filter(({ id }) => id !== moved.id), moved]
    // The server's copy came before this one, and has to come once more.
    own.cursor = 0
  }
  for (const mutation of pending)
    if (waiting.has(mutation.id)) own.pending.push({ ...mutation, id: idOf(mutation.id) })
}

/**
 * Cases that were taken over from the guest still name their notes by the ids from there. Cases and notes may come in
 * either order, so every synchronisation looks after them.
 */
export function followImportedNotes({ imports }: InspirationNotesState): void {
  const newIds = new Map(Object.entries(imports).map(([id, { originalId }]) => [originalId, id]))
  if (!newIds.size) return
  const links = Object.entries(loadCaseNoteLinks())
  if (!links.some(([, { noteId }]) => newIds.has(noteId))) return
  saveCaseNoteLinks(
    Object.fromEntries(
      links.map(([key, link]) => [key, { ...link, noteId: newIds.get(link.noteId) ?? link.noteId }]),
    ),
  )
  // A case may have been edited before its note came.
  mirrorWaitingCases()
}
