import { events } from '@/host/events'
import { syncCaseToCloud } from '@/services/records/case-sync'
import { reportBug } from '@/utils/app/crash-reporter'
import { pendingCaseSaveKey, type CaseSaved } from '@/utils/cases/case-flow'
import {
  mirrorCaseToNote,
  mirrorWaitingCases,
  unwrittenCaseNote,
  type CaseNoteReminder,
} from '@/utils/cases/case-note-links'
import type { CaseRecord } from '@/utils/cases/case-registry'
import {
  addCaseReminder,
  changeReminder,
  deleteReminder,
  getCaseReminders,
} from '@/utils/cases/case-reminders'
import { logWithSource } from '@/utils/logger'
import { safeRemove } from '@/utils/storage/safe-storage'
import { storeCase, type CaseToStore } from './case-record'

export interface CaseToSave extends CaseToStore {
  /** The type of the case list. */
  tool: string
  requestId: string
  reminder: CaseNoteReminder | null
  /** Of the reminder that the form was opened with, "" without one. */
  reminderId: string
}

export interface SavedCase {
  record: CaseRecord
  /** False when there was no room for what the user wants. */
  isReminderKept: boolean
  /** Without room for it, it follows "later" by itself, or "never". */
  note: 'kept' | 'later' | 'never'
}

/** Stores the case and lets everybody know who has to do with it. Null when storage refused: then nothing happened. */
export function saveCase(given: CaseToSave): SavedCase | null {
  const record = storeCase(given)
  if (!record) return null
  const { storageKey, tool, baseData, session, requestId } = given
  const isReminderKept = keepReminder(record, given)
  const note = mirror(given, record)
  safeRemove(pendingCaseSaveKey, { session })
  events.emit('case-flow:saved', { storageKey, id: record.id, requestId } satisfies CaseSaved)
  void syncCaseToCloud({ record, storageKey, tool, baseData, session })
  return { record, isReminderKept, note }
}

/** False when storage refused. One that rang already rings again only at another moment. */
function keepReminder(
  { id: caseId, matter: title = '' }: CaseRecord,
  { tool: caseType, reminder, reminderId }: CaseToSave,
): boolean {
  const before = getCaseReminders(caseId).find(({ id }) => id === reminderId)
  if (!reminder) return !before || deleteReminder(before.id)
  const { date: triggerDate, time: triggerTime = '', event = '', display } = reminder
  const wanted = { triggerDate, triggerTime, event, display, title }
  if (!before) return addCaseReminder({ caseId, caseType, ...wanted }) !== false
  const isSameMoment = before.triggerDate === triggerDate && before.triggerTime === triggerTime
  return changeReminder(before.id, { ...wanted, ...(isSameMoment ? {} : { isRead: false }) })
}

function mirror({ storageKey, baseData, reminder }: CaseToSave, caseData: CaseRecord): SavedCase['note'] {
  const { typeName } = caseData
  try {
    const dateStr = String(baseData.dateStr ?? '')
    const note = mirrorCaseToNote({ storageKey, caseData, typeName, dateStr, reminder })
    const unwritten = note ? 'unwanted' : unwrittenCaseNote(storageKey, caseData.id)
    mirrorWaitingCases()
    return unwritten === 'unwanted' ? 'kept' : unwritten
  } catch (error) {
    if (!reportBug(error)) logWithSource('warn', 'pages/case-save', '[case-save] 灵感备忘镜像失败:', error)
    // Not for want of room, of which the page would speak.
    return 'kept'
  }
}
