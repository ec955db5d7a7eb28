import { isRecord, type JsonRecord } from '@contracts/read'
import type { OpenPage } from '@/host/pages'
import { isGiven } from '@/utils/cases/chart-identity'
import { canonicalJson } from '@/utils/json'
import { recordChartKey } from '@/services/readings/ai-tasks'

/** What the Qimen page below has on its screen. */
export interface QimenAiChart {
  chartInfo: JsonRecord
  palaces: JsonRecord[]
  /** What the board says to the question. */
  answer: JsonRecord | null
  dateStr: string
  year: number
  month: number
  day: number
  hour: number
  minute: number
  gender: string
  panMode: string
  /** Of a chart that is a birth. */
  dayun: JsonRecord | null
  /** What is open beside the board. */
  hecanPanes: JsonRecord | null
  /** See `ownRecord`. */
  assumedTime: string
}

interface ResultPage {
  assumedTime?: string
  getAiPanData?: () => JsonRecord
  buildAiDayunPayload?: () => JsonRecord | null
}

/** A copy, since the page below may change. Null without a plate. */
export function readChart(page: OpenPage | undefined): QimenAiChart | null {
  const vm = page?.vm as unknown as ResultPage | null | undefined
  const told = vm?.getAiPanData?.()
  if (!told || !isRecord(told.chartInfo) || !Array.isArray(told.palaces) || !told.palaces.length) return null
  const chart = JSON.parse(JSON.stringify({ ...told, dayun: vm?.buildAiDayunPayload?.() ?? null }))
  const { chartInfo, palaces, dateStr, year, month, day, hour, minute, gender, dayun, hecanPanes } = chart
  const answer = chart.answer ?? null
  const panMode = chart.panMode || '时盘'
  return {
    chartInfo,
    answer,
    palaces,
    dateStr,
    year,
    month,
    day,
    hour,
    minute,
    gender,
    panMode,
    dayun,
    hecanPanes,
    assumedTime: vm?.assumedTime ?? '',
  }
}

/** A chart without a record is known by its moment and plate. */
export function chartKeyOf(chart: QimenAiChart | null, storageKey: string, recordId: string): string {
  if (isGiven(recordId) && !recordId.startsWith('detached:')) return recordChartKey(storageKey, recordId)
  if (!chart) return ''
  const { year, month, day, hour, minute, panMode, chartInfo } = chart
  return `entered:${canonicalJson([year, month, day, hour, minute, panMode, chartInfo.juNum, chartInfo.yinYangDun])}`
}
