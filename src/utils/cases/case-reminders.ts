import { rowsIn } from '@contracts/read'
import { randomText } from '@/utils/random-text'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { formatDate } from '@/utils/util'

/** Days on which the user wants to look at a case again. */

export interface CaseReminder {
  id: string
  caseId: number | string | null
  /** The type of the case's list, "case" or "". */
  caseType: string
  /** "2024-03-05" */
  triggerDate: string
  /** "09:00", or "" for the whole day. */
  triggerTime: string
  event: string
  /** The moment as the picker showed it. */
  display?: string
  /** The case's matter. */
  title: string
  isRead: boolean
  createdAt: string
}

export const caseRemindersKey = 'case_reminders'

const maxReminders = 200

/** Room for some thousands that still wait. */
const maxSize = 1024 * 1024

const readReminders = (): CaseReminder[] => rowsIn(safeGet(caseRemindersKey))

const writeReminders = (reminders: CaseReminder[]): boolean =>
  safeSet(caseRemindersKey, reminders, { maxSize })

type ReminderInput = Pick<CaseReminder, 'triggerDate' | 'title'> &
  Partial<Pick<CaseReminder, 'caseId' | 'caseType' | 'triggerTime' | 'event' | 'display'>>

/** Answers false without a date or title, or when storage refuses. */
export function addCaseReminder(input: ReminderInput): CaseReminder | false {
  const { caseId = null, caseType = '', triggerDate, triggerTime = '', event = '', title, display } = input
  if (!triggerDate || !title) return false
  const reminder: CaseReminder = {
    id: `${Date.now()}_${randomText(6)}`,
    caseId,
    caseType,
    triggerDate,
    triggerTime,
    event,
    title,
    ...(display ? { display } : {}),
    isRead: false,
    createdAt: new Date().toISOString(),
  }
  return writeReminders(withinLimit([reminder, ...readReminders()])) && reminder
}

/** Of those that the user has seen the oldest go. The others wait for their day, however many they are. */
function withinLimit(reminders: CaseReminder[]): CaseReminder[] {
  const room = Math.max(0, maxReminders - reminders.filter(({ isRead }) => !isRead).length)
  let seen = 0
  return reminders.filter(({ isRead }) => !isRead || (seen += 1) <= room)
}

/** Unread, and their moment has come. */
export function getDueReminders(): CaseReminder[] {
  const now = new Date()
  const today = formatDate(now, 'YYYY-MM-DD')
  const time = formatDate(now, 'HH:mm')
  return readReminders().filter(
    ({ isRead, triggerDate, triggerTime }) =>
      !isRead && (triggerDate < today || (triggerDate === today && (triggerTime || '') <= time)),
  )
}

export const countDueReminders = (): number => getDueReminders().length

export function markRemindersRead(ids: readonly string[]): boolean {
  if (!ids?.length) return false
  return writeReminders(
    readReminders().map((each) => (ids.includes(each.id) ? { ...each, isRead: true } : each)),
  )
}

export const changeReminder = (id: string, changes: Partial<CaseReminder>): boolean =>
  writeReminders(readReminders().map((each) => (each.id === id ? { ...each, ...changes } : each)))

export const deleteReminder = (id: string): boolean =>
  writeReminders(readReminders().filter((each) => each.id !== id))

/** Of every type: ids of different lists can be equal, so look at `caseType` too. */
export const getCaseReminders = (caseId: unknown): CaseReminder[] =>
  readReminders().filter((each) => String(each.caseId ?? '') === String(caseId ?? ''))
