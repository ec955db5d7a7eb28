import { isPositiveIntegerId } from '@contracts/records/history-sync'
import { isRecord, type JsonRecord } from '@contracts/read'
import { events } from '@/host/events'
import { feedback } from '@/host/feedback'
import { pages, type OpenPage } from '@/host/pages'
import { findSavedCase, historyListsOfCases, historyRefFromPageOptions, withOwnRecord } from './case-matching'
import { isGiven, isOtherChart } from './chart-identity'
import { type CaseKey, type CaseType, readCases, type CaseRecord } from './case-registry'
import { randomText } from '@/utils/random-text'
import type { RecordIdMapping } from '@/utils/records/record-content'
import {
  captureSession,
  fullPhoneText,
  isSessionCurrent,
  safeGet,
  safeSet,
} from '@/utils/storage/safe-storage'

/** The way from a chart to its case and back: a result page hands over the chart, the case-save page the case's id. */

export * from './case-matching'
export { buildDateKey } from './chart-identity'

export interface CaseDraft {
  matter?: string
  judgment?: string
  feedback?: string
}

export interface CaseSaveRequest {
  /** The type of the case list. */
  tool: CaseType
  typeName: string
  /** The case list's key. */
  storageKey: CaseKey
  /** The case to edit; without one the chart's own is looked for. */
  savedCaseId?: number | string | null
  /** What the form starts with. */
  caseDraft?: CaseDraft
  /** The chart's parameters. */
  baseData: JsonRecord
}

/** As it is stored for the case-save page. */
export interface PendingCaseSave extends CaseSaveRequest {
  requestId: string
}

/** The payload of "case-flow:saved". */
export interface CaseSaved {
  storageKey: string
  id: number | string
  /** Of the request that was saved. */
  requestId?: string
  /** Instead of it when the server gave a saved case another id. */
  previousId?: number | string
}

export const pendingCaseSaveKey = 'pendingCaseSave'
export const recordMappingsKey = 'record_source_mappings_v2'

const requestMaxSize = 500 * 1024

/** Only the newest request can still be saved: its page lies on top. */
let awaited: { requestId: string; onSaved: (id: number | string) => void } | null = null

events.on('case-flow:saved', ({ id, requestId }: CaseSaved) => {
  if (requestId && requestId === awaited?.requestId) awaited.onSaved(id)
})

/**
 * Opens the case-save page for a chart. `onSaved` hears the case's id, each time that page saves; hand it over as
 * `savedCaseId` with the next request.
 */
export function startCaseSave(request: CaseSaveRequest, onSaved?: (id: number | string) => void): void {
  const session = captureSession()
  const pending: PendingCaseSave = {
    ...withSavedCase({ ...request, baseData: withHistoryRecord(request) }),
    requestId: randomText(12),
  }
  if (!safeSet(pendingCaseSaveKey, pending, { session, maxSize: requestMaxSize })) {
    if (isSessionCurrent(session)) feedback.toast({ title: fullPhoneText, durationMs: 3000 })
    return
  }
  awaited = {
    requestId: pending.requestId,
    onSaved: (id) => void (isSessionCurrent(session) && onSaved?.(id)),
  }
  pages.open('/pages/case-save/case-save')
}

/** The page told its reader whom to ask in place of its reading: so does the case. */
export const withHelp = (draft: CaseDraft | undefined, page: OpenPage | undefined): CaseDraft | undefined =>
  page?.help ? { ...draft, judgment: page.help } : draft

function withHistoryRecord({ storageKey, baseData }: CaseSaveRequest): JsonRecord {
  const top = pages.top()
  const pageData = top?.vm?.$data as JsonRecord | undefined
  const referenceIn = ({ key }: { key: string }) => historyRefFromPageOptions(top, pageData, key) ?? []
  const reference =
    !isGiven(baseData.historyRecordId) && historyListsOfCases(storageKey).flatMap(referenceIn)[0]
  return withOwnRecord(storageKey, reference ? { ...baseData, historyRecordId: reference.id } : baseData)
}

function withSavedCase(request: CaseSaveRequest): CaseSaveRequest {
  const { tool, storageKey, baseData } = request
  const savedCaseId = resolveMergedCaseId(storageKey, tool, request.savedCaseId)
  const kept = !isGiven(savedCaseId)
    ? undefined
    : readCases(storageKey).find(({ id }) => String(id) === String(savedCaseId))
  const isStale = kept !== undefined && isOtherChart(storageKey, kept, baseData)
  // A chart that was opened from a record has that record's case, whatever the page saved before.
  const isWanted = String(savedCaseId) === String(baseData.id) || !isGiven(baseData.historyRecordId)
  // Its words win over the page's, which may not know them: saving again must not empty them.
  const found = kept && !isStale && isWanted ? kept : findSavedCase(storageKey, baseData)
  const draft = isStale ? withoutWordsOf(kept, request.caseDraft) : request.caseDraft
  return {
    ...request,
    savedCaseId: found?.id ?? null,
    caseDraft: {
      matter: found?.matter || draft?.matter || '',
      judgment: found?.judgment || draft?.judgment || '',
      feedback: found?.feedback || draft?.feedback || '',
    },
  }
}

/** What was judged of one chart says nothing of the next. */
const withoutWordsOf = (other: CaseRecord, draft: CaseDraft = {}): CaseDraft => ({
  matter: draft.matter,
  judgment: draft.judgment === other.judgment ? '' : draft.judgment,
  feedback: draft.feedback === other.feedback ? '' : draft.feedback,
})

/**
 * Cases get new ids when accounts are joined and when the server renumbers them, while pages still hold the old one.
 * Answers the id that the list holds now, or the given one when there is no single answer.
 */
export function resolveMergedCaseId<Id>(caseKey: string, type: string, id: Id): Id | number {
  const ids = new Set(readCases(caseKey).map((each) => String(each.id)))
  const mappings = safeGet(recordMappingsKey)
  if (id === undefined || id === null || ids.has(String(id)) || !isRecord(mappings)) return id
  const newIds = Object.values(mappings)
    .flatMap((source) => (Array.isArray(source) ? (source as RecordIdMapping[]) : []))
    .filter((each) => each?.kind === 'case' && each.type === type && String(each.oldId) === String(id))
    .map(({ newId }) => String(newId))
    .filter((newId) => isPositiveIntegerId(newId) && ids.has(newId))
  const [only, ...others] = new Set(newIds)
  return only && !others.length ? Number(only) : id
}
