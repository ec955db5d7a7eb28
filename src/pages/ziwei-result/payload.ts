import { isRecord, type JsonRecord } from '@contracts/read'
import {
  isWholeZiweiView,
  readZiweiView,
  type ZiweiChartView,
  type ZiweiRecastInput,
} from '@contracts/ziwei/chart'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { fetchZiweiView } from '@/services/methods/ziwei'
import { standIn } from '@/utils/app/crash-reporter'
import { readPayloadByKey } from '@/utils/charts/result-params'
import { currentDateParts, isoDate } from '@/utils/dates/dates'
import { readRecord } from '@/utils/json'
import { logWithSource } from '@/utils/logger'
import { genderBit, genderSign } from '@/utils/people/genders'
import { safeGet } from '@/utils/storage/safe-storage'

/** A chart with the name and the sex by which its page was opened. */
export interface FoundChart {
  clientName: string
  sex: string
  view: ZiweiChartView
}

/** Of the payload that the address names or carries. Null when there is none, or none that a chart can come from. */
export async function findChart({ key, data }: PageQuery): Promise<FoundChart | null> {
  const payload = readKept(decodeQuery(key)) ?? readRecord(decodeQuery(data))
  if (!payload) return null
  const view = await viewOf(payload)
  if (!view) return null
  const { clientName } = payload
  return {
    clientName: typeof clientName === 'string' ? clientName : view.input.clientName,
    sex: genderSign(payload.sex ?? view.input.gender),
    view,
  }
}

function readKept(key: string): JsonRecord | null {
  if (!key) return null
  // Charts that were saved by older versions have the same key without its mark.
  const kept = readPayloadByKey(key) ?? safeGet<unknown>(key.replace(/^v\d+_/, ''))
  return isRecord(kept) ? kept : null
}

/** Kept whole, completed by the server, or cast again from the birth. */
async function viewOf(payload: JsonRecord): Promise<ZiweiChartView | null> {
  const kept = isRecord(payload.iztro) ? payload.iztro : payload
  if (isRecord(kept.center) && Array.isArray(kept.palaces)) {
    if (isWholeZiweiView(kept)) return ofToday(readZiweiView(kept), payload)
    const { birthDate, sex } = payload
    const input = { birthDate: String(birthDate ?? ''), sex: genderSign(sex) }
    return fetchZiweiView({ mode: 'saved', payload: kept, input })
  }
  if (payload.birthDate) return fetchZiweiView({ input: birthOf(payload) })
  logWithSource('warn', 'pages/ziwei-result', '[ziwei-result] 无法解析 payload:', payload)
  return null
}

/** What runs over a chart is read for the day of its cast. Without a network that day has to do. */
async function ofToday(view: ZiweiChartView, { clientName, sex }: JsonRecord): Promise<ZiweiChartView> {
  const { originalInput, horoscopeDate, ...person } = view.input
  if (!originalInput || horoscopeDate === isoDate(currentDateParts())) return view
  const birth = {
    clientName: clientName ?? person.clientName,
    sex: sex ?? person.gender,
    input: originalInput,
  }
  return fetchZiweiView({ input: birthOf(birth) }).catch(standIn(view))
}

function birthOf({ input, birthDate, hourZhi = '', algorithm = 'default', ...person }: JsonRecord) {
  const known = isRecord(input) ? input : { birthDate, hourZhi, configOptions: { algorithm } }
  const entered = isRecord(known.originalInput) ? known.originalInput : known
  // A birth goes back to the server as it came from there.
  return { ...entered, clientName: person.clientName ?? '', sex: genderBit(person.sex) } as ZiweiRecastInput
}
