import type { LostNote, NoteChangesPage, NoteMutation, ServerNote } from '@contracts/records/notes'
import {
  conflictText,
  makeNoteId,
  queueNoteMutation,
  type InspirationNote,
  type InspirationNotesState,
} from '@/utils/notes/notes-store'

/** How the server's notes come into the device's state. None of this waits or writes. */

const indexOfNote = ({ notes }: InspirationNotesState, id: string) =>
  notes.findIndex((note) => note.id === id)

/** A note with changes that still wait is left alone: the server decides about them first. */
export function applyServerNote(state: InspirationNotesState, note: ServerNote): void {
  if (state.pending.some(({ id }) => id === note.id)) return
  const index = indexOfNote(state, note.id)
  const local = state.notes[index]
  if (!local) {
    state.notes.push(note)
    return
  }
  delete local.pending
  if ((local.revision || 0) > note.revision) return
  state.notes[index] = { ...note, ...(local.conflict && !note.purged && { conflict: true }) }
}

/** The server took a change and answered the note. */
export function settleMutation(state: InspirationNotesState, mutationId: string, answer: ServerNote): void {
  const settled = state.pending.find((each) => each.mutationId === mutationId)
  state.pending = state.pending.filter((each) => each !== settled)
  const later = state.pending.filter(({ id }) => id === answer.id)
  // Another device has told of a newer text: nobody here has seen that.
  const isUnseen = settled?.lost && settled.action === 'save' && settled.content !== answer.content
  for (const mutation of later.filter(({ sent }) => !sent)) {
    mutation.baseVersion = isUnseen ? 0 : answer.version
    // From here on he goes on with a text that the server has.
    if (settled?.lost?.isWritten) delete mutation.lost
  }
  const local = state.notes[indexOfNote(state, answer.id)]
  if (later.length && local) Object.assign(local, { version: answer.version, revision: answer.revision })
  else applyServerNote(state, answer)
  if (state.imports[answer.id]) state.imports[answer.id]!.synced = true
}

/**
 * The note was changed elsewhere since the user saw it. The server's note stands; the text that it would overwrite
 * becomes a note of its own. Where the user had already deleted that text, it goes to the trash with it.
 */
export function resolveNoteConflict(
  state: InspirationNotesState,
  current: ServerNote,
  account: string,
): void {
  const refused = state.pending.filter(({ id }) => id === current.id)
  const local = state.notes[indexOfNote(state, current.id)]
  const isOnlyPinned = refused.every(({ action }) => action === 'pin')
  state.pending = state.pending.filter(({ id }) => id !== current.id)
  if (local) delete local.pending
  dropSpareCopy(state, current)

  const adopted: InspirationNote = { ...current }
  if (isOnlyPinned && local && !current.deletedAt && !current.purged) {
    adopted.pinned = local.pinned
    queueNoteMutation(state, adopted, 'pin', account)
  } else if (isStillDeleted(local, refused, current)) {
    adopted.deletedAt = local!.deletedAt
    queueNoteMutation(state, adopted, 'delete', account)
  }
  const written = local && writtenNote(local, refused)
  // By the id of its change: another tab may be keeping the same text.
  if (written && isLost(written, current)) keepCopy(state, written, account, lastSave(refused)!.mutationId)
  // One tab wrote on a text that the other hadn't seen: what stands here is no longer the last that waits.
  const shown = refused.findLast(({ action, content }) => action === 'save' && content === local?.content)
  if (shown && local!.content !== written?.content && isLost(local!, current))
    keepCopy(state, local!, account, shown.mutationId)
  const index = indexOfNote(state, current.id)
  if (index < 0) state.notes.push(adopted)
  else state.notes[index] = adopted
}

/** Another tab had its text kept beside this one, and has sent it in the meantime. */
function dropSpareCopy(state: InspirationNotesState, current: ServerNote): void {
  const spare = state.notes.find(
    ({ id, version, conflict, content }) =>
      id !== current.id && !version && conflict && content === current.content,
  )
  if (!spare) return
  state.notes = state.notes.filter((note) => note !== spare)
  state.pending = state.pending.filter(({ id }) => id !== spare.id)
}

function lastSave(changes: NoteMutation[]): NoteMutation | undefined {
  const purgedAt = changes.map(({ action }) => action).lastIndexOf('purge')
  return changes.slice(purgedAt + 1).findLast(({ action }) => action === 'save')
}

/** The note as the user last wrote it. One tab may have deleted it for good while he was writing in another. */
function writtenNote(local: InspirationNote, refused: NoteMutation[]): InspirationNote | undefined {
  const save = lastSave(refused)
  if (!save) return undefined
  const content = save.content ?? local.content
  // Who deleted it had another text before his eyes.
  const isUnseen = local.purged || content !== local.content
  const deletedAt = local.purged ? deletedSince(save, refused) : 0
  return { ...local, content, ...(isUnseen && { purged: false, deletedAt }) }
}

/** When he threw away what he had just written, 0 when he didn't or took it back. */
const deletedSince = (save: NoteMutation, changes: NoteMutation[]): number =>
  changes.slice(changes.indexOf(save)).findLast(({ action }) => action === 'delete' || action === 'restore')
    ?.deletedAt ?? 0

/**
 * Another tab sent the text while it was deleted here: the server has just what the user threw away. Of a note that he
 * deleted for good the text is gone, but the deletion tells which version he saw.
 */
const isStillDeleted = (
  local: InspirationNote | undefined,
  refused: NoteMutation[],
  current: ServerNote,
): boolean =>
  Boolean(local?.deletedAt) &&
  !current.deletedAt &&
  !current.purged &&
  (local!.purged
    ? refused.some((mutation) => mutation.action === 'delete' && hasSeen(mutation, current))
    : local!.content === current.content)

/** A note that was new in this browser may have been sent by another tab: then the time of its text tells. */
const hasSeen = ({ baseVersion, deletedAt = 0 }: NoteMutation, { version, updatedAt }: ServerNote): boolean =>
  baseVersion >= version || (!baseVersion && version === 1 && deletedAt >= updatedAt)

export const isLost = (local: InspirationNote, current: ServerNote) =>
  !local.purged && local.content.trim() !== '' && local.content !== current.content

export function keepCopy(
  state: InspirationNotesState,
  local: InspirationNote,
  account: string,
  id = makeNoteId(),
): void {
  if (state.notes.some((note) => note.id === id)) return
  const copy: InspirationNote = { ...local, id, version: 0, revision: 0, aiCount: 0 }
  state.notes.push(copy)
  if (copy.deletedAt) {
    queueNoteMutation(state, copy, 'save', account)
    queueNoteMutation(state, copy, 'delete', account)
    return
  }
  copy.conflict = true
  copy.updatedAt = Date.now()
  queueNoteMutation(state, copy, 'save', account)
  state.error = conflictText
}

/** The server has never heard of the note, or lost it: it gets it whole. */
export function resendNote(state: InspirationNotesState, id: string, account: string): void {
  const local = state.notes[indexOfNote(state, id)]
  takeWaiting(state, id, local)
  if (!local) return
  if (local.purged) {
    state.notes = state.notes.filter((note) => note !== local)
    return
  }
  local.version = 0
  queueWhole(state, local, account)
}

/** Takes a note's changes out of the queue. What one tab still wrote while another deleted the note for good lives on. */
function takeWaiting(state: InspirationNotesState, id: string, note?: InspirationNote): NoteMutation[] {
  const waiting = state.pending.filter((mutation) => mutation.id === id)
  state.pending = state.pending.filter((mutation) => mutation.id !== id)
  delete note?.pending
  if (note?.purged) Object.assign(note, writtenNote(note, waiting))
  return waiting
}

export function queueWhole(state: InspirationNotesState, note: InspirationNote, account: string): void {
  queueNoteMutation(state, note, 'save', account)
  if (note.deletedAt) queueNoteMutation(state, note, 'delete', account)
}

/**
 * The server was put back from a copy, and knows everything only up to that revision. It gets each later note as it is
 * here. Where other devices were faster, it compares the two.
 */
export function resendSince(
  state: InspirationNotesState,
  { until: revision, starts }: Pick<NoteChangesPage, 'until' | 'starts'>,
  account: string,
): void {
  // With the starts a second copy is noticed, too, that comes before the next page.
  Object.assign(state, { cursor: Math.min(state.cursor, revision), starts })
  for (const note of state.notes) {
    if (!(note.revision > revision)) continue
    const waiting = takeWaiting(state, note.id, note)
    const isWritten = waiting.some(({ action }) => action !== 'pin')
    const lost: LostNote = { revision: note.revision, keptUntil: revision, isWritten }
    note.revision = 0
    if (note.purged) queueNoteMutation(state, note, 'purge', account)
    else queueWhole(state, note, account)
    for (const mutation of state.pending)
      // By its time the server knows a text again that was deleted.
      if (mutation.id === note.id) Object.assign(mutation, { lost, updatedAt: note.updatedAt })
    // Another device may tell of the note first, and then only this says that it was pinned here since.
    if (waiting.some(({ action }) => action === 'pin') && !note.purged)
      queueNoteMutation(state, note, 'pin', account)
  }
}
