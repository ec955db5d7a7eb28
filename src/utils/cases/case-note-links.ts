import { noteMaxLength } from '@contracts/records/notes'
import { isRecord } from '@contracts/read'
import { caseEntryOfKey, readCases, type CaseRecord } from './case-registry'
import { deleteReminder, getCaseReminders, getDueReminders, type CaseReminder } from './case-reminders'
import { datesShown } from '@/utils/dates/shown-time'
import { historyMaxBytes } from '@/utils/records/history-storage'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'

/**
 * Every saved case has a note with the same text, so that it is found among the notes and travels with them. A link
 * remembers which note, and what was written there last: what the user changes in the note himself is never overwritten.
 */

/** What this needs of the notes. They register themselves; without them cases are saved all the same, only unmirrored. */
export interface MirrorNotes {
  /** Null when the note is in the trash or gone. */
  getNote(id: string): { id: string; content: string } | null
  /** Also what is deleted. A note that the guest wrote may not have come to the account yet. */
  hasHadNote(id: string): boolean
  /** Answers a new note, marked as a conflict, when the stored text is no longer the expected one. Null when refused. */
  saveNote(note: { id?: string; content: string; expectedContent?: string }): { id: string } | null
  listLiveNotes(): { id: string; content: string }[]
  deleteNote(id: string): boolean
}

let notes: MirrorNotes = {
  getNote: () => null,
  hasHadNote: () => false,
  saveNote: () => null,
  listLiveNotes: () => [],
  deleteNote: () => false,
}

export function registerMirrorNotes(store: MirrorNotes): void {
  notes = store
}

export interface CaseNoteLink {
  /** "" while the phone has had no room for the note. */
  noteId: string
  lastMirrored: string
  /** The note lacks what the case says: there was no room for it, or the account doesn't have the note yet. */
  waiting?: CaseNoteContext
}

export const caseNoteLinksKey = 'case_note_links'

export const caseNoteLinkKey = (caseKey: string, caseId: unknown): string => `${caseKey}:${caseId}`

export function loadCaseNoteLinks(): Record<string, CaseNoteLink> {
  const stored = safeGet(caseNoteLinksKey)
  return isRecord(stored) ? (stored as Record<string, CaseNoteLink>) : {}
}

export const saveCaseNoteLinks = (links: Record<string, CaseNoteLink>): boolean =>
  safeSet(caseNoteLinksKey, links, { maxSize: historyMaxBytes })

// ---- The note's text ----

export interface CaseNoteReminder {
  date: string
  time?: string
  event?: string
  /** As the picker shows the moment. */
  display?: string
}

const caseNoteTruncationMarker = '…（已截断）'

const trimText = (value: unknown): string => String(value ?? '').trim()

export function formatReminderLine(reminder: CaseNoteReminder | null | undefined): string {
  if (!reminder?.date) return ''
  const { date, time, event, display } = reminder
  const moment = display || [date, time].filter(Boolean).join(' ')
  return `提醒：${datesShown(moment)}${event ? ` · ${event}` : ''}`
}

interface CaseNoteContext {
  typeName?: string
  dateStr?: string
  reminder?: CaseNoteReminder | null
}

/** Long texts lose their end: the feedback's first, then the judgement's. */
export function buildCaseNoteText(
  caseData: Partial<CaseRecord>,
  context: CaseNoteContext = {},
  maxLength = noteMaxLength,
): string {
  const typeName = trimText(context.typeName || caseData.typeName)
  const dateStr = datesShown(trimText(context.dateStr || caseData.dateStr))
  const words = { judgment: trimText(caseData.judgment), feedback: trimText(caseData.feedback) }
  const build = () =>
    [
      (typeName ? `【${typeName}】${dateStr}` : dateStr) || '【案例】',
      `事项：${trimText(caseData.matter)}`,
      words.judgment && `断语：${words.judgment}`,
      words.feedback && `反馈：${words.feedback}`,
      formatReminderLine(context.reminder),
    ]
      .filter(Boolean)
      .join('\n')
  for (const name of ['feedback', 'judgment'] as const) {
    const excess = build().length - maxLength
    if (excess <= 0) break
    const kept = words[name].length - excess - caseNoteTruncationMarker.length
    words[name] = kept > 0 ? words[name].slice(0, kept) + caseNoteTruncationMarker : ''
  }
  return build().slice(0, maxLength)
}

// ---- Links ----

export interface MirroredCase extends CaseNoteContext {
  storageKey: string
  caseData: CaseRecord
}

/**
 * Answers the case's note. Null when there is none: the user deleted it, and it stays deleted, or storage refused. What
 * the user has written below the case's words stays below them.
 */
export function mirrorCaseToNote({ storageKey, caseData, ...context }: MirroredCase): { id: string } | null {
  if (!storageKey || !caseData || !trimText(caseData.id)) return null
  const links = loadCaseNoteLinks()
  const key = caseNoteLinkKey(storageKey, caseData.id)
  const link = links[key]
  const note = link?.noteId ? notes.getNote(link.noteId) : null
  const below = note?.content.startsWith(link!.lastMirrored)
    ? note.content.slice(link!.lastMirrored.length)
    : ''
  const text = buildCaseNoteText(caseData, context, noteMaxLength - below.length)
  const linkTo = (note: { id: string } | null, lastMirrored = text) => {
    const next = note
      ? { noteId: note.id, lastMirrored }
      : { ...(link ?? { noteId: '', lastMirrored: '' }), waiting: context }
    saveCaseNoteLinks({ ...links, [key]: next })
    return note
  }
  if (!link?.noteId) {
    const equal = findEqualNote(text, links)
    return equal ? linkTo(equal, equal.content) : linkTo(notes.saveNote({ content: text }))
  }
  if (!note) return notes.hasHadNote(link.noteId) ? null : linkTo(null)
  if (link.lastMirrored === text) return note
  return linkTo(
    notes.saveNote({ id: note.id, content: text + below, expectedContent: link.lastMirrored + below }),
  )
}

/**
 * What becomes of a note that `mirrorCaseToNote` didn't write: "later" it is written by itself; "never", where there was no
 * room even to remember it; "unwanted", where the user deleted it or it is still on its way to this account.
 */
export function unwrittenCaseNote(storageKey: string, caseId: unknown): 'later' | 'never' | 'unwanted' {
  const { waiting, noteId } = loadCaseNoteLinks()[caseNoteLinkKey(storageKey, caseId)] ?? {}
  if (noteId && !notes.getNote(noteId)) return 'unwanted'
  return waiting ? 'later' : 'never'
}

/** Writes what there was no room for, or no note yet. What still can't be written goes on waiting. */
export function mirrorWaitingCases(): void {
  for (const [key, { waiting }] of Object.entries(loadCaseNoteLinks())) {
    if (!waiting) continue
    const { storageKey, caseId } = splitLinkKey(key)
    const caseData = readCases(storageKey).find(({ id }) => String(id) === caseId)
    if (caseData) mirrorCaseToNote({ storageKey, caseData, ...waiting })
  }
}

/** A note whose link was lost, by a full store or on another device. One that belongs to another case isn't ours. */
function findEqualNote(text: string, links: Record<string, CaseNoteLink>) {
  const linked = new Set(Object.values(links).map(({ noteId }) => noteId))
  // Older notes have their dates in another spelling.
  const wanted = datesShown(text)
  return notes.listLiveNotes().find(({ id, content }) => !linked.has(id) && datesShown(content) === wanted)
}

const splitLinkKey = (key: string) => {
  const colon = key.lastIndexOf(':')
  return { storageKey: key.slice(0, Math.max(colon, 0)), caseId: key.slice(colon + 1) }
}

/** The one that the case's form shows: the newest that is still to come, else the newest. */
export function findCaseReminder(storageKey: string, caseId: unknown): CaseReminder | undefined {
  const own = getCaseReminders(caseId).filter((each) => isReminderOf(each, storageKey, caseId))
  return own.find(({ isRead }) => !isRead) ?? own[0]
}

/** Cases of different lists may have one id. Reminders without a tool's type are older. */
const isReminderOf = (reminder: CaseReminder, storageKey: string, caseId: unknown): boolean =>
  String(reminder.caseId) === String(caseId) &&
  ['', 'case', caseEntryOfKey(storageKey)?.type].includes(reminder.caseType ?? '')

/** For a case that is deleted: its note goes to the notes' trash, its reminders go for good. */
export function unlinkCaseNote(
  storageKey: string,
  caseId: unknown,
  { deleteNote = true }: { deleteNote?: boolean } = {},
): { noteId: string | null; remindersRemoved: number } {
  const { [caseNoteLinkKey(storageKey, caseId)]: link, ...others } = loadCaseNoteLinks()
  const noteId = link?.noteId ?? null
  if (link) saveCaseNoteLinks(others)
  if (noteId && deleteNote) notes.deleteNote(noteId)
  const reminders = getCaseReminders(caseId).filter((each) => isReminderOf(each, storageKey, caseId))
  return { noteId, remindersRemoved: reminders.filter(({ id }) => deleteReminder(id)).length }
}

export function findCaseByNoteId(noteId: string): { storageKey: string; caseId: string } | null {
  const found = noteId && Object.entries(loadCaseNoteLinks()).find(([, link]) => link?.noteId === noteId)
  const place = found ? splitLinkKey(found[0]) : null
  return place?.storageKey ? place : null
}

/** The notes of cases that the user wanted to be reminded of by now. */
export function listDueReminderNoteIds(): string[] {
  const due = getDueReminders()
  if (!due.length) return []
  const noteIds = Object.entries(loadCaseNoteLinks()).flatMap(([key, link]) => {
    const { storageKey, caseId } = splitLinkKey(key)
    const isDue = due.some((reminder) => isReminderOf(reminder, storageKey, caseId))
    return isDue && link?.noteId ? [link.noteId] : []
  })
  return [...new Set(noteIds)]
}

/** Due as well, but the user has deleted the case's note: nothing else among the notes would tell him. */
export function listDueRemindersWithoutNote(): CaseReminder[] {
  const due = getDueReminders()
  if (!due.length) return []
  const live = new Set(notes.listLiveNotes().map(({ id }) => id))
  const noted = Object.entries(loadCaseNoteLinks()).flatMap(([key, link]) =>
    live.has(link?.noteId) ? [splitLinkKey(key)] : [],
  )
  return due.filter(
    (reminder) => !noted.some(({ storageKey, caseId }) => isReminderOf(reminder, storageKey, caseId)),
  )
}
