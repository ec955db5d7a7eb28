import type { ZiweiCenter, ZiweiChartView, ZiweiInputEcho, ZiweiPalace } from '@contracts/ziwei/chart'
import { savePayloadByKey } from '@/utils/charts/result-params'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import { getHistoryRecords, type HistoryRecord } from '@/utils/records/history-storage'
import { listAccountScopedKeys, safeRemove, safeSet } from '@/utils/storage/safe-storage'

/**
 * Charts on their way from one Ziwei page to the next, whose address has room for a key only. A chart has some 60 KB:
 * the newest few stay, so that a page can be loaded anew.
 */

export const ziweiHistoryKey = 'ziwei_history'

export interface ZiweiChartPayload {
  clientName: string
  sex: '男' | '女'
  birthDate: string
  hourZhi: string
  algorithm?: string
  iztro: ZiweiChartView
}

/** A birth that was cast. */
interface ZiweiHistoryRecord extends HistoryRecord {
  clientName: string
  sex: string
  /** The day that the chart counts. */
  birthDate: string
  hourZhi: string
  hourIndex: number | null
  /** As it was entered. */
  birthTime: string
  strategyKey: string
  /** From which the chart is cast again, on any device. */
  originalInput: ZiweiChartView['input']['originalInput']
}

/** By what two casts of one person are the same chart. Twins are told apart by their names. */
export const equalZiweiFields = ['birthDate', 'hourIndex', 'sex', 'strategyKey']

export function ziweiRecordOf(payload: ZiweiChartPayload, birthTime: string): ZiweiHistoryRecord {
  const { clientName, sex, birthDate, hourZhi, iztro } = payload
  const { fiveElementsClass, soulPalace, bodyPalace } = iztro.center
  return {
    id: Date.now(),
    type: 'ziwei',
    clientName,
    sex,
    birthDate,
    hourZhi,
    hourIndex: iztro.input.hourIndex,
    birthTime,
    strategyKey: JSON.stringify(iztro.config),
    createTime: formatDateTimeMinute(),
    fiveElementsClass,
    soulPalace,
    bodyPalace,
    originalInput: iztro.input.originalInput,
  }
}

/** What the destiny book is made from. */
export interface ZiweiBookHandoff {
  clientName: string
  sex: string
  birthDate: string
  hourZhi: string
  center: ZiweiCenter | null
  palaces: ZiweiPalace[]
  horoscope: ZiweiChartView['horoscope']
  input: ZiweiInputEcho
  config: ZiweiChartView['config']
  calculationProfile: ZiweiChartView['calculationProfile']
}

const payloadMaxSize = 1500 * 1024
const keptHandoffs = 3

const newestFirst = (one: string, other: string) =>
  Number(/\d+$/.exec(other)?.[0]) - Number(/\d+$/.exec(one)?.[0])

interface PruneOptions {
  keepUnsaved?: number
  /** Keys of charts that are open. */
  protect?: readonly string[]
}

/** Makes room. What a record names stays. */
export function pruneZiweiPayloads({ keepUnsaved = 5, protect = [] }: PruneOptions = {}): void {
  try {
    const named = getHistoryRecords(ziweiHistoryKey).flatMap(({ id, resultKey }) => [
      String(resultKey),
      `ziwei_result_${id}`,
    ])
    const isFree = (key: string) => !protect.includes(key) && !named.includes(key)
    const keys = listAccountScopedKeys().sort(newestFirst)
    const payloads = keys.filter((key) => /^(v3_)?ziwei_result_\d+$/.test(key) && isFree(key))
    const handoffs = keys.filter((key) => /^ziwei_result_mingshu_\d+$/.test(key) && isFree(key))
    for (const key of [...payloads.slice(keepUnsaved), ...handoffs.slice(keptHandoffs)]) safeRemove(key)
    safeRemove('pp_cache_ziwei_view_v1')
  } catch {
    // Room that can't be made is missed by the write that follows, which says so.
  }
}

/**
 * For the result page, which finds it by the id of the chart's record. A full store is no failure: the chart can be read
 * until the app ends, and be cast again from its record.
 */
export function keepCastChart(payload: ZiweiChartPayload, recordId: number | string): void {
  const key = `v3_ziwei_result_${recordId}`
  pruneZiweiPayloads({ keepUnsaved: 4 })
  if (!savePayloadByKey(key, payload, { maxSize: payloadMaxSize, silent: true })) {
    pruneZiweiPayloads({ keepUnsaved: 0 })
    safeSet(key, payload, { maxSize: payloadMaxSize })
  }
}

export function keepBookHandoff(handoff: ZiweiBookHandoff): string {
  const key = `ziwei_result_mingshu_${Date.now()}`
  savePayloadByKey(key, handoff, { maxSize: 1024 * 1024 })
  return key
}
