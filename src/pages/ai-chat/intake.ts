import { hasChart } from '@contracts/ai-record'
import { isRecord, type JsonRecord } from '@contracts/read'
import type { OpenPage } from '@/host/pages'
import { recordChartKey } from '@/services/readings/ai-tasks'
import { reportBug } from '@/utils/app/crash-reporter'
import { findUniqueMatch, historyRefFromPageOptions } from '@/utils/cases/case-matching'
import { isOtherChart } from '@/utils/cases/chart-identity'
import { logWithSource } from '@/utils/logger'
import type { ChatLine } from '@/utils/readings/chat-lines'
import { aiChatTypeTable, methodNameOf } from '@/utils/readings/ai-chat-types'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { findUnlinkedChat } from './chat-store'
import { labelsOf, matchHistoryItem } from './chart-labels'

/** What the page below the chat has on its screen. */
export interface ChartIntake {
  /** Goes to the model with each question. */
  panData: JsonRecord
  panTitle: string
  panInfo: string
  /** The list of the chart's record; "" when such charts have none. */
  historyKey: string
  /** The chart's record, by its id when that is known. */
  matchKey: JsonRecord
  /** Of a chart without a record. */
  enteredKey: string
  aiChatHistory: ChatLine[]
}

interface ChartPage {
  /** Whose talk it is, where two clients may have one and the same chart. It never leaves the phone. */
  talkOf?: string
  /** See `ownRecord`. */
  assumedTime?: string
  getAiPanData?: (panType: string) => JsonRecord | null | undefined
  $data: JsonRecord
}

/** Pages that keep their record name its list. Quick methods have one for each of their tabs or kinds. */
function historyKeyOf(panType: string, state: JsonRecord): string {
  if (state.historyStorageKey) return String(state.historyStorageKey)
  const tab = String(state.activeTab ?? '')
  if (panType === 'qiazhi' && ['minggong', 'xiaoliuren', 'tiangang', 'xunwu'].includes(tab))
    return `${tab}History`
  if (panType === 'divination' && state.type) return `divinationCaseList_${String(state.type)}`
  return aiChatTypeTable[panType]?.historyKey ?? ''
}

/** Only what the page hands over: its data hold other people too. */
function panDataOf(page: ChartPage, panType: string): JsonRecord {
  try {
    return page.getAiPanData?.(panType) ?? {}
  } catch (error) {
    if (!reportBug(error)) logWithSource('error', 'pages/ai-chat', '[ai-chat] getAiPanData 调用失败', error)
    return {}
  }
}

/** Null when no page with a chart lies below: after a reload, or while the chart still loads. */
export function takeChart(page: OpenPage | undefined, panType: string): ChartIntake | null {
  const vm = page?.vm as unknown as ChartPage | null | undefined
  if (!page || !vm) return null
  const told = panDataOf(vm, panType)
  const typeName = methodNameOf(panType, told)
  // A copy: the chart's page may change while the answer is written.
  const { assumedTime } = vm
  const panData = JSON.parse(
    JSON.stringify({ ...told, ...(assumedTime && { assumedTime }), typeName, type: panType }),
  ) as JsonRecord
  if (!hasChart(panData)) return null
  const { title, info, match, ...labels } = labelsOf(panType, typeName, panData)
  const key = labels.key + (vm.talkOf ?? '')
  const historyKey = historyKeyOf(panType, vm.$data)
  const records = historyKey ? getHistoryRecords(historyKey) : []
  // A page that keeps its record knows it best. Others may have stepped on to another chart than that of their address.
  const knowsRecord = 'historyRecordId' in vm.$data
  const reference = historyRefFromPageOptions(knowsRecord ? null : page, vm.$data, historyKey)
  const named = reference && records.find(({ id }) => String(id) === reference.id)
  const isStale = named && !knowsRecord && isOtherChart(historyKey, named, match)
  const isNamed = reference !== null && !isStale
  const matchKey: JsonRecord = isNamed ? { id: reference.id } : match
  const record = findUniqueMatch(records, (each) => matchHistoryItem(each, matchKey))
  const chats = [vm.$data.aiChatHistory, record?.aiChatHistory, findUnlinkedChat(panType, key)]
  return {
    panData,
    panTitle: title,
    panInfo: info,
    historyKey,
    matchKey: record && !isNamed && record.id !== undefined ? { id: String(record.id) } : matchKey,
    enteredKey: key,
    aiChatHistory: firstChat(chats),
  }
}

function firstChat(chats: readonly unknown[]): ChatLine[] {
  const chat = chats.find((each): each is ChatLine[] => Array.isArray(each) && each.length > 0) ?? []
  return chat.filter(isRecord).map((line) => ({ ...line }))
}

/** The chart as it was before a reload, with all that was said since. */
export function withNewestChat(chart: ChartIntake, panType: string): ChartIntake {
  const { historyKey, matchKey, enteredKey } = chart
  const records = historyKey ? getHistoryRecords(historyKey) : []
  const record = findUniqueMatch(records, (each) => matchHistoryItem(each, matchKey))
  const chats = [record?.aiChatHistory, findUnlinkedChat(panType, enteredKey), chart.aiChatHistory]
  return { ...chart, aiChatHistory: firstChat(chats) }
}

/** By which a reading finds back to its chart. */
export const chartKeyOf = ({
  historyKey,
  matchKey,
  enteredKey,
}: Pick<ChartIntake, 'historyKey' | 'matchKey' | 'enteredKey'>): string =>
  historyKey && matchKey.id ? recordChartKey(historyKey, matchKey.id) : enteredKey
