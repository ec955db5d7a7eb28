import { events } from '@/host/events'
import { syncCaseToCloud } from '@/services/records/case-sync'
import { pendingCaseSaveKey, type CaseSaved } from '@/utils/cases/case-flow'
import {
  isCaseNoteWaiting,
  mirrorCaseToNote,
  mirrorWaitingCases,
  type CaseNoteReminder,
} from '@/utils/cases/case-note-links'
import type { CaseRecord } from '@/utils/cases/case-registry'
import { addCaseReminder, getCaseReminders } from '@/utils/cases/case-reminders'
import { logWithSource } from '@/utils/logger'
import { safeRemove } from '@/utils/storage/safe-storage'
import { storeCase, type CaseToStore } from './case-record'

export interface CaseToSave extends CaseToStore {
  /** The type of the case list. */
  tool: string
  requestId: string
  reminder: CaseNoteReminder | null
}

export interface SavedCase {
  record: CaseRecord
  isReminderKept: boolean
  /** False: there was no room for it, and it follows when there is. */
  isNoteKept: boolean
}

/** Stores the case and lets everybody know who has to do with it. Null when storage refused: then nothing happened. */
export function saveCase(given: CaseToSave): SavedCase | null {
  const record = storeCase(given)
  if (!record) return null
  const { storageKey, tool, baseData, session, requestId, reminder } = given
  const isReminderKept = !reminder || keepReminder(record, tool, reminder)
  mirror(given, record)
  safeRemove(pendingCaseSaveKey, { session })
  events.emit('case-flow:saved', { storageKey, id: record.id, requestId } satisfies CaseSaved)
  void syncCaseToCloud({ record, storageKey, tool, baseData, session })
  return { record, isReminderKept, isNoteKept: !isCaseNoteWaiting(storageKey, record.id) }
}

/** False when storage refused. The same reminder a second time would only ring twice. */
function keepReminder(
  { id, matter = '' }: CaseRecord,
  caseType: string,
  reminder: CaseNoteReminder,
): boolean {
  const { date: triggerDate, time: triggerTime = '', event = '' } = reminder
  const isSet = getCaseReminders(id).some(
    (each) =>
      !each.isRead &&
      each.triggerDate === triggerDate &&
      each.triggerTime === triggerTime &&
      each.event === event,
  )
  const input = { caseId: id, caseType, triggerDate, triggerTime, event, title: matter }
  return isSet || addCaseReminder(input) !== false
}

function mirror({ storageKey, baseData, reminder }: CaseToSave, caseData: CaseRecord): void {
  const { typeName } = caseData
  try {
    mirrorCaseToNote({ storageKey, caseData, typeName, dateStr: String(baseData.dateStr ?? ''), reminder })
    mirrorWaitingCases()
  } catch (error) {
    logWithSource('warn', 'pages/case-save', '[case-save] 灵感备忘镜像失败:', error)
  }
}
