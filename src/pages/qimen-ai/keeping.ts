import type { JsonRecord } from '@contracts/read'
import { matchSavedCaseAndChat } from '@/utils/cases/case-matching'
import { readCases, writeCases, type CaseRecord } from '@/utils/cases/case-registry'
import { joinChats, speakerOf, type ChatLine } from '@/utils/readings/chat-lines'
import {
  findHistoryRecords,
  freeId,
  getHistoryRecords,
  historyMaxBytes,
  updateHistoryRecord,
  type HistoryRecord,
} from '@/utils/records/history-storage'
import { safeGet, safeSet, type SessionToken } from '@/utils/storage/safe-storage'
import { formatDate } from '@/utils/util'
import type { QimenAiChart } from './chart'

/** Where the talk about a Qimen chart goes: into a case, the chart's record, and the chats that the Qimen pages read. */

const caseKey = 'qimenCaseList'
const chatsKey = 'qimenAiChatMap'

export interface QimenTalk {
  chart: QimenAiChart
  chat: ChatLine[]
  matter: string
  storageKey: string
  /** "" without a record. */
  recordId: string
  savedCaseId: number | string | null
  /** Names the chat of a chart without a record. */
  draftId: string
  session: SessionToken
}

const isId = (id: unknown) => (each: { id?: unknown }) => String(each.id) === String(id)

export const findRecord = (storageKey: string, id: string): HistoryRecord | undefined =>
  id ? findHistoryRecords(storageKey, isId(id))[0] : undefined

/** What was said before, and the case that holds it. */
export function findTalk(storageKey: string, recordId: string) {
  const record = findRecord(storageKey, recordId)
  const chats = safeGet<Record<string, JsonRecord>>(chatsKey, {})
  const found = matchSavedCaseAndChat(record, getHistoryRecords(storageKey), readCases(caseKey), chats)
  const chat = [record?.aiChatHistory, found.savedChat?.history].find(
    (each): each is ChatLine[] => Array.isArray(each) && each.length > 0,
  )
  return { record, chat, savedCase: found.savedCase }
}

export function lastAnswer(chat: readonly ChatLine[]) {
  const answer = chat.findLast((line) => speakerOf(line) === 'ai')
  const question = chat.findLast((line) => speakerOf(line) === 'user' && line.content)
  return {
    aiResult: answer?.content ?? '',
    aiModel: answer?.model ?? '',
    aiQuestion: question?.content ?? '',
  }
}

/** Answers the case's id; null when there was no room. */
export function keepTalk(talk: QimenTalk): number | string | null {
  const savedCaseId = keepCase(talk)
  const { chat, matter, storageKey, recordId, draftId, session } = talk
  const record = findRecord(storageKey, recordId)
  const origin = record?._accountMergeOrigin as { sourceUserId?: string } | undefined
  const chats = safeGet<Record<string, JsonRecord>>(chatsKey, {})
  const entry = {
    history: chat,
    ...(origin && { _accountMergeOrigin: { sourceUserId: origin.sourceUserId } }),
    savedCaseId: savedCaseId ?? talk.savedCaseId,
    matter,
    updateTime: Date.now(),
  }
  const key = record ? `record:${record.id}` : draftId
  safeSet(chatsKey, { ...chats, [key]: entry }, { maxSize: historyMaxBytes, session })
  if (record)
    updateHistoryRecord(
      storageKey,
      isId(record.id),
      {
        aiChatHistory: joinChats(record.aiChatHistory, chat),
        hasAiAnalysis: true,
        ...(savedCaseId !== null && { hasCase: true }),
        // What the user called it stays.
        ...(!String(record.matter ?? '').trim() && storageKey === 'qimenHistory' && { matter }),
      },
      { requireUnique: true },
    )
  return savedCaseId
}

function keepCase({ chart, chat, matter, storageKey, recordId, savedCaseId, session }: QimenTalk) {
  const cases = readCases(caseKey)
  const { record, savedCase } = findTalk(storageKey, recordId)
  const known = (savedCaseId !== null && cases.find(isId(savedCaseId))) || savedCase
  const previous = known ? cases.find(isId(known.id)) : undefined
  const { aiResult: aiAnalysis, aiModel, aiQuestion } = lastAnswer(chat)
  const { chartInfo, palaces, dateStr, year, month, day, hour, minute, gender, panMode } = chart
  const words = {
    ...previous,
    id: previous?.id ?? freeId(cases),
    ...(record && { historyRecordId: record.id }),
    type: 'qimen_case',
    typeName: '奇门案例',
    matter: previous?.matter || matter,
    judgment: previous?.judgment ?? '',
    feedback: previous?.feedback ?? '',
    dateStr,
    year,
    month,
    day,
    hour,
    minute,
    gender,
    panMode,
    aiQuestion,
    aiAnalysis,
    aiModel,
    hasAiAnalysis: true,
    createTime: formatDate(Date.now(), 'YYYY-MM-DD HH:mm'),
  } as CaseRecord
  const plate = { chartInfo, palaces: palaces.map(({ interpretation: _, ...palace }) => palace) }
  const write = (record: CaseRecord) =>
    writeCases(
      caseKey,
      previous ? cases.map((each) => (each === previous ? record : each)) : [record, ...cases],
      session,
    )
  // The plate can be cast again, what was said can't.
  return write({ ...words, ...plate }) || write(words) ? words.id : null
}
