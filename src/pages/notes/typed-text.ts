import { joinedAccounts } from '@/services/records/joined-accounts'
import {
  currentNotesAccount,
  getNote,
  listLiveNotes,
  saveNote,
  type NoteInput,
} from '@/utils/notes/notes-store'
import { safeGet, safeRemove, safeSet } from '@/utils/storage/safe-storage'

/**
 * What is typed goes into its note once typing pauses, since all notes are written together. A phone may end the app
 * before that, or the note may refuse the text: so each letter is also kept here, until its note has it.
 */

type Drafts = Record<string, NoteInput>

const draftsKey = (account: string) => `inspiration_notes_drafts_${account}`

const maxSize = 1024 * 1024

const readDrafts = (account = currentNotesAccount()): Drafts => safeGet<Drafts>(draftsKey(account), {})

/** For the account that the note belongs to: its login may have ended while somebody goes on typing. */
export function keepTyped(input: NoteInput): void {
  const { id = '', account = currentNotesAccount() } = input
  safeSet(draftsKey(account), { ...readDrafts(account), [id]: input }, { maxSize, silent: true })
}

export function forgetTyped(id: string, account = currentNotesAccount()): void {
  const { [id]: typed, ...others } = readDrafts(account)
  if (!typed) return
  if (Object.keys(others).length) safeSet(draftsKey(account), others, { maxSize, silent: true })
  else safeRemove(draftsKey(account))
}

/** Also when the note was deleted meanwhile, on another device or with its case: then the text becomes a new one. */
export function saveTyped({ id, content, pinned, account, expectedContent }: NoteInput) {
  const saved = saveNote({ id, content, pinned, account, expectedContent })
  return saved || !id || getNote(id) ? saved : saveNote({ content, pinned, account })
}

const isOther = (typed: NoteInput) => (note: NoteInput) => note.content !== typed.content

/**
 * Puts into the notes what an ended app left behind, also for an account that was joined to this one since. What they
 * still refuse waits for its editor. Answers the id that a new note got, "" when none was being written.
 */
export function recoverTyped(): string {
  const account = currentNotesAccount()
  let begun = ''
  for (const owner of [account, ...joinedAccounts().map(({ sourceUserId }) => sourceUserId)])
    for (const [id, typed] of Object.entries(readDrafts(owner))) {
      // The app may have ended after the text was written into a note of its own, but before this was cleared away.
      const isNeeded =
        getNote(id)?.content === typed.expectedContent ||
        (typed.content?.trim() && listLiveNotes().every(isOther(typed)))
      const saved = isNeeded && saveTyped(owner === account ? typed : { ...typed, account })
      if (!isNeeded || saved) forgetTyped(id, owner)
      if (!id && saved) begun = saved.id
    }
  return begun
}

/** What its note refused. */
export const getTyped = (id: string): NoteInput | undefined => readDrafts()[id]
