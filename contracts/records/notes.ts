import { asRecord, flag, integer, listOf, text } from '../read.ts'

/** Inspiration notes as the account keeps them, and how devices tell it of changes. */

/** Characters of a note, as JavaScript counts them. */
export const noteMaxLength = 20 * 1024

export interface ServerNote {
  /** Made by the device that wrote the note. */
  id: string
  /** Counts the changes that devices made to this note. 0 until the server has it. */
  version: number
  /** From the account's one counter: the higher, the later the note changed in any way. */
  revision: number
  /** "" once purged. */
  content: string
  pinned: boolean
  /** Times in ms. */
  createdAt: number
  /** Of the text: pinning isn't a change of it. */
  updatedAt: number
  /** 0 while the note is live. */
  deletedAt: number
  /** Deleted for good. The empty note stays, so that other devices hear of it. */
  purged: boolean
  /** Answers that the AI gave about it. */
  aiCount: number
}

export function readServerNote(answer: unknown): ServerNote {
  const raw = asRecord(answer, 'note')
  return {
    id: text(raw, 'id'),
    version: integer(raw, 'version'),
    revision: integer(raw, 'revision', 0),
    content: text(raw, 'content'),
    pinned: flag(raw, 'pinned', false),
    createdAt: integer(raw, 'createdAt', 0),
    updatedAt: integer(raw, 'updatedAt', 0),
    deletedAt: integer(raw, 'deletedAt', 0),
    purged: flag(raw, 'purged', false),
    aiCount: integer(raw, 'aiCount', 0),
  }
}

export const noteActions = ['save', 'pin', 'delete', 'restore', 'purge'] as const
export type NoteAction = (typeof noteActions)[number]

/** One change of a note. POST /notes/mutations takes it and answers the note as it is then. */
export interface NoteMutation {
  /** The same id is the same change, however often it arrives. */
  mutationId: string
  /** The note's. */
  id: string
  action: NoteAction
  /** The version that the user saw when he made the change. */
  baseVersion: number
  /** The whole text, for "save". */
  content?: string
  /** For "save" and "pin". */
  pinned?: boolean
  /** The note's own times: a change may wait for days until there is a network. */
  createdAt?: number
  updatedAt?: number
  deletedAt?: number
  /** Set before the first attempt: from then on the server may know it. */
  sent?: boolean
  /** It tells again of what the server may have lost. */
  lost?: LostNote
}

/** What a device knows of a note after the server was put back from a copy. */
export interface LostNote {
  /** The note's before that. */
  revision: number
  /** Up to where the server had everything. */
  keptUntil: number
  /** Somebody has written on the note since, and no server has heard of it. */
  isWritten: boolean
}

/** GET /notes/changes: what changed after a cursor. */
export interface NoteChangesPage {
  notes: ServerNote[]
  /** For the next question. */
  cursor: number
  /**
   * Up to where this run of pages goes. Hand it back with the next page. Lower than what the device has heard of before,
   * when the server was put back from a copy: that is how far it still knows everything.
   */
  until: number
  hasMore: boolean
  /** See `HistoryPage`. */
  starts: string
}

export function readNoteChangesPage(answer: unknown): NoteChangesPage {
  const raw = asRecord(answer)
  return {
    notes: listOf(raw, 'notes', readServerNote),
    cursor: integer(raw, 'cursor'),
    until: integer(raw, 'until', 0),
    hasMore: flag(raw, 'hasMore'),
    starts: text(raw, 'starts', ''),
  }
}
