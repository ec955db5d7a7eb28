import type { NoteAiRequest } from '@contracts/records/note-ai'
import { noteMaxLength, type NoteAction, type NoteMutation, type ServerNote } from '@contracts/records/notes'
import { isRecord, rowsIn } from '@contracts/read'
import { events } from '@/host/events'
import { ownChanges } from '@/host/own-changes'
import { registerMirrorNotes } from '@/utils/cases/case-note-links'
import { redirectToLogin } from '@/utils/account/login-gate'
import { randomText } from '@/utils/random-text'
import { currentAccountId, safeGet, safeRemove, safeSet } from '@/utils/storage/safe-storage'

/**
 * The inspiration notes of the account that is signed in, or of the guest. They live on this device. A signed-in
 * account's changes also wait in a queue, from which services/notes/notes-sync takes them to the server.
 *
 * Each operation reads the state, changes it and writes it back in one go. Whoever waits for anything reads it anew.
 */

export { noteMaxLength } from '@contracts/records/notes'
export type { NoteMutation } from '@contracts/records/notes'
export { formatNoteTime, noteTitleParts } from './note-text'

/** Pages treat it as read-only. */
export interface InspirationNote extends ServerNote {
  /** A text that would have been overwritten, kept as a note of its own until the user confirms or deletes it. */
  conflict?: boolean
  /** A change waits for the server. */
  pending?: boolean
}

export interface InspirationNotesState {
  /** In no order for users, see `listLiveNotes`. */
  notes: InspirationNote[]
  /** First in, first sent. */
  pending: NoteMutation[]
  /** Up to where this device knows the account's changes. */
  cursor: number
  /** The server's last starts by then, as it told them. */
  starts?: string
  /** Notes taken over from the guest: under the new id the one it had there. */
  imports: Record<string, { originalId: string; synced: boolean }>
  /** What the user should know of the last synchronisation, "" when all is well. */
  error: string
  /** Questions to the AI that perhaps have no answer yet, by note id. See services/notes/notes-ai. */
  aiOutbox?: Record<string, NoteAiRequest>
}

const guest = 'guest'

/** The account that took over the guest's notes. */
export const notesOwnerKey = 'notes_legacy_owner'

/** Notes of a version of the app that had no accounts. Read, never written. */
const oldNotesKey = 'inspiration_notes'

/** Characters of an account's JSON text. Each case has its note: whoever writes ten a day has room for years. */
const stateMaxSize = 16 * 1024 * 1024

/** How long a deleted note can be restored. */
export const noteTrashMs = 30 * 86_400_000

const storageFullText = '本机存储不足，未丢弃草稿，请先导出或释放空间'
export const conflictText = '已保留冲突副本，请核对后保留所需内容'

export const currentNotesAccount = currentAccountId

export const makeNoteId = (): string => `note_${Date.now().toString(36)}_${randomText(16)}`

const newNote = (): InspirationNote => ({
  id: makeNoteId(),
  version: 0,
  revision: 0,
  content: '',
  pinned: false,
  createdAt: Date.now(),
  updatedAt: Date.now(),
  deletedAt: 0,
  purged: false,
  aiCount: 0,
})

// ---- The stored state ----

export const notesStateKey = (account: string): string => `inspiration_notes_v2_${account}`

export function loadNotesState(account = currentNotesAccount()): InspirationNotesState {
  const stored = safeGet(notesStateKey(account))
  const state = { notes: [], pending: [], cursor: 0, imports: {}, error: '' }
  if (!isRecord(stored)) return { ...state, notes: account === guest ? unclaimedOldNotes() : [] }
  return { ...state, ...stored, notes: rowsIn(stored.notes), pending: rowsIn(stored.pending) }
}

function unclaimedOldNotes(): InspirationNote[] {
  return safeGet(notesOwnerKey) ? [] : listOldNotes()
}

export function listOldNotes(): InspirationNote[] {
  return rowsIn(safeGet(oldNotesKey)).map((note) => ({ ...newNote(), ...note }))
}

/** False when storage refused it; then the old state stands. */
export function saveNotesState(
  state: InspirationNotesState,
  account = currentNotesAccount(),
  notify = true,
): boolean {
  const isSaved = safeSet(notesStateKey(account), state, { maxSize: stateMaxSize })
  if (isSaved && notify) events.emit('notes-changed', { account })
  return isSaved
}

/** For changes that aren't the user's own: they start no synchronisation, but open pages show them. */
export function writeNotesStateOrThrow(state: InspirationNotesState, account: string): void {
  if (!saveNotesState(state, account, false)) throw new Error(storageFullText)
  events.emit('notes-sync-state')
}

/** For an account that is deleted and taken off the device: with the guest's notes that it took over. */
export function eraseNotes(account: string): void {
  if (safeGet(notesOwnerKey) === account) {
    const taken = new Set(Object.values(loadNotesState(account).imports).map(({ originalId }) => originalId))
    const others = (notes: InspirationNote[]) => notes.filter(({ id }) => !taken.has(id))
    const ofGuest = loadNotesState(guest)
    saveNotesState({ ...ofGuest, notes: others(ofGuest.notes) }, guest, false)
    safeSet(oldNotesKey, others(listOldNotes()), { maxSize: stateMaxSize })
    safeRemove(notesOwnerKey)
  }
  for (const key of ['inspiration_notes_v2', 'inspiration_notes_drafts', 'notes_import_prompt'])
    safeRemove(`${key}_${account}`)
}

// ---- Reading ----

const isLive = ({ deletedAt, purged }: InspirationNote) => !deletedAt && !purged
const isTrashed = ({ deletedAt, purged }: InspirationNote) => Boolean(deletedAt) && !purged

/** What the guest's notes became in an account is that account's, and no longer the guest's. */
function listVisibleNotes(account: string, { notes }: InspirationNotesState): InspirationNote[] {
  const owner = account === guest && safeGet<string>(notesOwnerKey)
  if (!owner) return notes
  const taken = new Set(Object.values(loadNotesState(owner).imports).map(({ originalId }) => originalId))
  return notes.filter(({ id }) => !taken.has(id))
}

const listNotes = (accept: (note: InspirationNote) => boolean): InspirationNote[] =>
  listVisibleNotes(currentNotesAccount(), loadNotesState()).filter(accept)

/** Pinned ones first, then by the last change of the text. */
export const listLiveNotes = (): InspirationNote[] =>
  listNotes(isLive).sort(
    (a, b) => Number(b.pinned) - Number(a.pinned) || (b.updatedAt || 0) - (a.updatedAt || 0),
  )

/** The last deleted first. After 30 days a note stays here, but can't be restored any more. */
export const listTrashedNotes = (): InspirationNote[] =>
  listNotes(isTrashed).sort((a, b) => b.deletedAt - a.deletedAt)

/** Null when the note is in the trash or gone. */
export const getNote = (id: string): InspirationNote | null =>
  listNotes((note) => note.id === id && isLive(note))[0] ?? null

export const hasHadNote = (id: string): boolean => listNotes((note) => note.id === id).length > 0

/** The note in which somebody goes on who last saw this text: perhaps a conflict copy by now. */
export const getOpenNote = (id: string, content: string): InspirationNote | null =>
  findOpenNote(
    listNotes(() => true),
    id,
    content,
  ) ?? null

/** Some text still waits to be compared with the one that took its place. */
export const hasOpenConflict = ({ notes }: Pick<InspirationNotesState, 'notes'>): boolean =>
  notes.some((note) => note.conflict && isLive(note))

// ---- Changing ----

/** Replaces a waiting change of the same kind: the server needs to hear only the last of them. */
export function queueNoteMutation(
  state: InspirationNotesState,
  note: InspirationNote,
  action: NoteAction,
  account: string,
): void {
  if (account === guest) return
  const last = state.pending.at(-1)
  const isRepeated = last?.id === note.id && last.action === action && !last.sent
  if (isRepeated && (action === 'save' || action === 'pin')) state.pending.pop()
  const mutation = mutationOf(note, action)
  if (isRepeated && last.lost) mutation.lost = { ...last.lost, isWritten: true }
  ownChanges.add(mutation.mutationId)
  state.pending.push(mutation)
  note.pending = true
}

function mutationOf(note: InspirationNote, action: NoteAction): NoteMutation {
  const { id, version, content, pinned, createdAt, updatedAt, deletedAt } = note
  return {
    mutationId: makeNoteId(),
    id,
    action,
    baseVersion: version || 0,
    ...(action === 'save' && { content, pinned, createdAt, updatedAt }),
    ...(action === 'pin' && { pinned }),
    ...(action === 'delete' && { deletedAt }),
  }
}

/** Answers the note, or null when storage refused the change. */
function commitNoteChange(
  state: InspirationNotesState,
  note: InspirationNote,
  action: NoteAction,
): InspirationNote | null {
  const account = currentNotesAccount()
  queueNoteMutation(state, note, action, account)
  return saveNotesState(state, account) ? note : null
}

export interface NoteInput {
  /** Without one a note is created. */
  id?: string
  content?: string
  pinned?: boolean
  /** Whose note it is, for callers that may have waited. Nothing is written when somebody else is signed in. */
  account?: string
  /** The text that the caller saw last. */
  expectedContent?: string
}

/**
 * Answers the stored note, or null when nothing was saved: a new note without text, a text that is too long, a note
 * that is in the trash or gone, or a full store.
 *
 * When the stored text is no longer the expected one, it stays, and the new text goes into a note of its own that is
 * marked as a conflict. Go on with the note that is answered.
 */
export function saveNote(input: NoteInput): InspirationNote | null {
  const account = currentNotesAccount()
  const { id, pinned, expectedContent } = input
  const content = String(input.content ?? '')
  if (input.account !== undefined && input.account !== account) return null
  if (content.length > noteMaxLength || (!id && !content.trim())) return null

  const state = loadNotesState(account)
  const create = (conflict: boolean) => {
    const note = { ...newNote(), content, pinned: Boolean(pinned), ...(conflict && { conflict }) }
    state.notes.unshift(note)
    return commitNoteChange(state, note, 'save')
  }
  if (!id) return create(false)
  const note = findOpenNote(listVisibleNotes(account, state), id, expectedContent)
  if (!note) return null
  if (expectedContent !== undefined && ![expectedContent, content].includes(note.content)) return create(true)
  if (note.content === content && note.pinned === (pinned ?? note.pinned)) return note
  if (note.content !== content) note.updatedAt = Date.now()
  Object.assign(note, { content, pinned: pinned ?? note.pinned })
  return commitNoteChange(state, note, 'save')
}

/**
 * A synchronisation may have moved the text that somebody is still writing on into a conflict copy. He goes on there;
 * else each pause in his typing would leave one more copy.
 */
function findOpenNote(notes: InspirationNote[], id: string, expectedContent?: string) {
  const live = notes.filter(isLive)
  const note = live.find((each) => each.id === id)
  if (!expectedContent?.trim() || note?.content === expectedContent) return note
  return live.find(({ conflict, content }) => conflict && content === expectedContent) ?? note
}

function changeNote(
  id: string,
  action: NoteAction,
  canChange: (note: InspirationNote) => boolean,
  change: (note: InspirationNote) => Partial<InspirationNote>,
): boolean {
  const state = loadNotesState()
  const note = listVisibleNotes(currentNotesAccount(), state).find((each) => each.id === id)
  if (!note || !canChange(note)) return false
  return commitNoteChange(state, Object.assign(note, change(note)), action) !== null
}

/** Into the trash. */
export const deleteNote = (id: string): boolean =>
  changeNote(id, 'delete', isLive, () => ({ deletedAt: Date.now() }))

export const restoreNote = (id: string): boolean =>
  changeNote(
    id,
    'restore',
    (note) => isTrashed(note) && Date.now() - note.deletedAt < noteTrashMs,
    () => ({ deletedAt: 0 }),
  )

/** For good. */
export const purgeNote = (id: string): boolean =>
  changeNote(id, 'purge', isTrashed, () => ({ purged: true, content: '' }))

export const toggleNotePinned = (id: string): boolean =>
  changeNote(id, 'pin', isLive, ({ pinned }) => ({ pinned: !pinned }))

/** The user keeps the conflict copy. Throws a sentence for him when storage refuses. */
export function clearNoteConflict(id: string): void {
  const account = currentNotesAccount()
  const state = loadNotesState(account)
  for (const note of state.notes) if (note.id === id) delete note.conflict
  if (!hasOpenConflict(state)) state.error = ''
  writeNotesStateOrThrow(state, account)
}

/** Notes are free for everybody; the cloud, the AI and the export aren't. Leads a guest to the login. */
export function requireNotesLogin(): boolean {
  if (currentNotesAccount() !== guest) return true
  redirectToLogin('登录后可云同步、AI 拓展与导出')
  return false
}

registerMirrorNotes({ getNote, hasHadNote, saveNote, listLiveNotes, deleteNote })
