import { caseNoteLinkKey, loadCaseNoteLinks } from './case-note-links'
import type { CaseRecord } from './case-registry'
import { getCaseReminders } from './case-reminders'

/** Tells the cases of a list that somebody has something to do with, by his words, a chat, a note or a reminder. */
export function usedIn(key: string): (each: CaseRecord) => boolean {
  const links = loadCaseNoteLinks()
  return ({ id, matter, judgment, feedback, aiChatHistory, hasAiAnalysis }) =>
    [matter, judgment, feedback].some((words) => String(words ?? '').trim()) ||
    Boolean(hasAiAnalysis) ||
    (Array.isArray(aiChatHistory) && aiChatHistory.length > 0) ||
    Object.hasOwn(links, caseNoteLinkKey(key, id)) ||
    getCaseReminders(id).length > 0
}

/** For lists that take in every cast: the newest ones stay, and of the older ones all that are used. */
export function keepNewestCases(key: string, cases: readonly CaseRecord[], count: number): CaseRecord[] {
  if (cases.length <= count) return [...cases]
  const isUsed = usedIn(key)
  return cases.filter((each, at) => at < count || isUsed(each))
}
