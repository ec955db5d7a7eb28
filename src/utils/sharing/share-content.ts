import type { JsonRecord } from '@contracts/read'
import type { ChartToShare } from '@contracts/records/shared-chart'
import { datesShown } from '@/utils/dates/shown-time'
import { snapshotTypeOf } from './snapshot-types'

/** What a share says of the chart on a page, so that it can be shown without the page's picture. */

/** Characters of JSON. */
const mostInField = 30_000
const mostInAll = 200_000

/** Fields by which pages know the chart's moment and its matter; the first one that is filled counts. */
const momentFields = [
  'datetimeStr',
  'dateTimeStr',
  'solarStr',
  'dateStr',
  'timeStr',
  'datetime',
  'birthTime',
  'solarDate',
  'dateDisplay',
  // Of pages that tell their chart in words.
  '时间',
]
const matterFields = ['remark', 'question', 'zhanshi', 'matter', 'occupy']

const firstOf = (data: JsonRecord, names: string[]): string =>
  names
    .map((name) => data[name])
    .find((value): value is string => typeof value === 'string' && value !== '') ?? ''

/** Null for a page that shows no chart. */
export function describeChart(data: JsonRecord): ChartToShare | null {
  const [type, pageName] = snapshotTypeOf() ?? []
  if (!type) return null
  // One page may serve several methods.
  const typeName = firstOf(data, ['typeName']) || pageName!
  const datetimeStr = firstOf(data, momentFields)
  const name = typeName.endsWith('排盘') ? typeName : `${typeName}排盘`
  return {
    type,
    typeName,
    title: datetimeStr ? `${name} - ${datesShown(datetimeStr)}` : name,
    datetimeStr,
    chartData: shareableData(data),
    remark: firstOf(data, matterFields),
  }
}

/** A copy of what says something, within its size. */
export function shareableData(data: JsonRecord): JsonRecord {
  const copy: JsonRecord = {}
  let size = 0
  for (const [name, value] of Object.entries(data)) {
    const json = JSON.stringify(value)
    if (!json || ['null', '{}', '[]', '""'].includes(json) || json.length > mostInField) continue
    size += json.length
    if (size > mostInAll) break
    copy[name] = JSON.parse(json)
  }
  return copy
}
