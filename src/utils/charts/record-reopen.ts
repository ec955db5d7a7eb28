import type { CastTime } from '@contracts/calendar'
import { isRecord, type JsonRecord } from '@contracts/read'
import { assumedTimeOf } from '@contracts/records/assumed-time'
import type { HistoryType } from '@contracts/records/history-sync'
import type { SanshiRequest } from '@contracts/sanshi'
import { tiebanOverrides } from '@contracts/tieban'
import { feedback } from '@/host/feedback'
import { decodeQuery, pages, type PageQuery } from '@/host/pages'
import { isGiven } from '@/utils/cases/chart-identity'
import { aheadIn, castStampQuery, castTimeQuery } from '@/utils/dates/cast-time'
import { historyEntryOfType } from '@/utils/records/history-registry'
import { findKnownCast } from '@/utils/cases/chart-of-case'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { storeResultParams } from '@/utils/charts/result-params'
import { isValidYuzhishuCast, yuzhishuResultUrl } from '@/utils/methods/yuzhishu'

/**
 * A saved cast holds what was entered, not the chart: to show it again, its result page opens with that and asks the
 * server anew. A record that lacks something its method needs can't be reopened; half a chart would be a wrong one.
 */

const isNumeric = (value: unknown): boolean => isGiven(value) && Number.isFinite(Number(value))

/** 0, the first moment of 1970, is a moment for a birth; elsewhere it means that there was none. */
const isMoment = (value: unknown, { orZero = false } = {}): boolean =>
  isGiven(value) &&
  Number.isSafeInteger(Number(value)) &&
  Math.abs(Number(value)) <= 8.64e15 &&
  (orZero || Number(value) !== 0)

const hasAll = (record: JsonRecord, ...names: string[]): boolean =>
  names.every((name) => isGiven(record[name]))

const pick = (record: JsonRecord, names: string): JsonRecord =>
  Object.fromEntries(
    names
      .split(/\s+/)
      .filter((name) => record[name] !== undefined && record[name] !== null)
      .map((name) => [name, record[name]]),
  )

/** The route stands without "pages/". Lists and objects are written as JSON; fields without a value are left out. */
export function pageUrlWithQuery(route: string, fields: JsonRecord): string {
  const query = Object.entries(fields)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => {
      const text = typeof value === 'object' ? JSON.stringify(value) : String(value)
      return `${encodeURIComponent(name)}=${encodeURIComponent(text)}`
    })
  return `/pages/${route}?${query.join('&')}`
}

const doubled = (folder: string) => `${folder}/${folder}`

// ---- Pages that find their parameters in storage ----

const storedParams = `year month day hour minute matter gender consultMode panMode birthYearGanzhi fromGroup customJu qiJu snapshotKey schoolType panType jiGong
  anGan feiGongMode timeType name birthTime level method shiDizhi dayGanZhi birthYear age sect longitude latitude place
  timeOffset sunAhead zoneAhead trueSolarInfo`

const tiebanParams = `queryTime subject timeOption cityName cityLongitude zoneAhead dstNoAdjust dstAdjusted hourNote assumedTime familyFacts
  ${tiebanOverrides.join(' ')}`

interface StoredParamsRule {
  folder: string
  storeKey: string
  /** What the method adds, or sets whatever the record says. */
  adjust?: (params: JsonRecord) => JsonRecord
}

const maoshanParams = ({ jiGong = 'kun', anGan = 'zhishi', timeType = 'local' }: JsonRecord): JsonRecord => ({
  schoolType: 'maoshan',
  panType: 'zhuanpan',
  qiJu: 'custom',
  customJu: '',
  jiGong,
  anGan,
  timeType,
})

const mingfaParams: JsonRecord = {
  schoolType: 'mingfa',
  panType: 'feipan',
  jiGong: 'kun',
  qiJu: 'mingfa',
  anGan: 'zhishi',
  timeType: 'local',
}

const qimen = { folder: 'qimen-result', storeKey: 'qimen_result_params' }
const traditionalQimen = { folder: 'qimen-chuantong-result', storeKey: 'qimen_chuantong_result_params' }

export const reopenStoredParamTypes = {
  qimen,
  mingpan: { ...qimen, adjust: () => ({ panMode: '命盘' }) },
  qimenChuantong: traditionalQimen,
  mingfa: { ...traditionalQimen, adjust: () => mingfaParams },
  maoshan: { ...traditionalQimen, adjust: maoshanParams },
  feigong: { folder: 'feigong-xiaoqimen-result', storeKey: 'feigong_xiaoqimen_result_params' },
  tieban: { folder: 'tieban-result', storeKey: 'tieban_result_params' },
} satisfies Partial<Record<HistoryType, StoredParamsRule>>

type StoredParamsType = keyof typeof reopenStoredParamTypes

function urlWithStoredParams(type: StoredParamsType, record: HistoryRecord): string | null {
  const isTraditionalLife = type === 'mingpan' && isGiven(record.panType)
  const { folder, storeKey, adjust }: StoredParamsRule = isTraditionalLife
    ? { ...traditionalQimen, adjust: () => ({ fromGroup: true }) }
    : reopenStoredParamTypes[type]
  const isTieban = type === 'tieban'
  const isComplete = isTieban
    ? isGiven(record.birthTime)
    : ['year', 'month', 'day', 'hour'].every((name) => isNumeric(record[name]))
  if (!isComplete) return null
  const picked = pick(record, isTieban ? `${storedParams} ${tiebanParams}` : storedParams)
  // A result page without a minute takes the one of the device's clock, and shows another chart.
  const params = isTieban || isGiven(picked.minute) ? picked : { ...picked, minute: 0 }
  const paramsKey = storeResultParams(storeKey, { ...params, ...adjust?.(params) })
  return pageUrlWithQuery(doubled(folder), { paramsKey })
}

// ---- Pages that take them in the address ----

interface QueryRule {
  fields: string
  isComplete: (record: JsonRecord) => boolean
  adjust?: (record: JsonRecord) => JsonRecord
}

const hasCards = ({ cards }: JsonRecord) => Array.isArray(cards) && cards.length > 0

const upperTrigram = ({ upperGua, shangGua }: JsonRecord) => upperGua ?? shangGua
const lowerTrigram = ({ lowerGua, xiaGua }: JsonRecord) => lowerGua ?? xiaGua

/** See `CastTime`. */
const withSun = (record: JsonRecord) => {
  const { sunAhead, zoneAhead } = aheadIn(record)
  return { sunAhead: sunAhead || undefined, zoneAhead: zoneAhead || undefined }
}

/** The pages are named after the types, but for one. */
export const reopenQueryTypes = {
  bazi: {
    fields: 'timestamp gender sect name birthTime birthClock',
    isComplete: ({ timestamp }) => isMoment(timestamp, { orZero: true }),
    adjust: ({ dstAdjusted, unknownHour, hourNote, assumedTime, ...record }) => ({
      dst: dstAdjusted ? 1 : 0,
      unknownHour: [true, 1, '1'].includes(unknownHour as string) ? 1 : 0,
      assumedTime: assumedTimeOf({ hourNote, assumedTime }),
      ...withSun(record),
    }),
  },
  jinkue: {
    fields: 'timestamp castClock difen matter difenMode huanjiangMode guirenMode guishenType gender',
    isComplete: (record) => isMoment(record.timestamp) && hasAll(record, 'difen'),
    adjust: withSun,
  },
  meihua: {
    fields: 'timestamp castClock matter upperGua lowerGua dongYao methodName',
    isComplete: (record) =>
      isMoment(record.timestamp) &&
      isGiven(upperTrigram(record)) &&
      isGiven(lowerTrigram(record)) &&
      isGiven(record.dongYao),
    adjust: (record) => ({
      upperGua: upperTrigram(record),
      lowerGua: lowerTrigram(record),
      ...withSun(record),
    }),
  },
  dadingshu: {
    fields: 'birthTime gender subject',
    isComplete: (record) => hasAll(record, 'birthTime'),
  },
  yicuojin: {
    fields: 'inner outer moving matter mode createTime',
    isComplete: (record) => hasAll(record, 'inner', 'outer', 'moving'),
  },
  taigong: {
    fields: 'year month day hour minute matter gender level',
    isComplete: (record) => hasAll(record, 'year', 'month', 'day', 'hour'),
  },
  tuting: {
    fields: 'matter surname birthDate birthTime queryDate dst sunAhead',
    isComplete: (record) => hasAll(record, 'birthDate', 'queryDate'),
  },
  lingqijing: {
    fields: 'matter method castDate castTime sunAhead zoneAhead seed upper middle lower',
    isComplete: (record) =>
      record.method === 'manual' ? hasAll(record, 'upper', 'middle', 'lower') : hasAll(record, 'seed'),
  },
  tarot: { fields: 'spreadId spreadName question cards', isComplete: hasCards },
  lenormand: { fields: 'spreadId spreadName question cards', isComplete: hasCards },
} satisfies Partial<Record<HistoryType, QueryRule>>

type QueryType = keyof typeof reopenQueryTypes

function urlWithQueryFields(type: QueryType, record: HistoryRecord): string | null {
  const { fields, isComplete, adjust }: QueryRule = reopenQueryTypes[type]
  if (!isComplete(record)) return null
  const folder = type === 'taigong' ? 'taigong-qimen-result' : `${type}-result`
  return pageUrlWithQuery(doubled(folder), { ...pick(record, fields), ...adjust?.(record) })
}

// ---- All others ----

/** When a quick reading was cast. Old records have only the date as it was shown. */
export function recordMomentMs(record: JsonRecord): number | undefined {
  const stored = [record.ts, record.timestamp].find(isNumeric)
  if (stored !== undefined) return Number(stored)
  const [year = 0, month = 0, day = 0, hour, minute = 0] = (
    String(record.dateStr ?? '').match(/\d+/g) ?? []
  ).map(Number)
  if (year < 1900 || hour === undefined) return undefined
  const moment = new Date(year, month - 1, day, hour, minute)
  const readsBack = moment.getMonth() === month - 1 && moment.getDate() === day && moment.getHours() === hour
  return readsBack ? moment.getTime() : undefined
}

const divinationMethods = {
  神妙占: 'shenmiao',
  巧连神数: 'qiaolian',
  玉洞金书: 'yudong',
  玄关秘锁: 'xuanguan',
  推运占: 'tuiyun',
}

/** Which of the methods on one page a record is of. */
export function divinationSubMethod({ resultType, recordType }: JsonRecord): string {
  const text = String(resultType || recordType || '')
  const known = Object.entries(divinationMethods).find(([name]) => text.startsWith(name))
  return known?.[1] ?? (text || 'shenmiao')
}

function quickReadingUrl(type: string, record: HistoryRecord): string | null {
  const ts = recordMomentMs(record)
  if (ts === undefined) return null
  return pageUrlWithQuery('qiazhi/qiazhi', { tab: type, ts, ...withSun(record), historyView: 1 })
}

/** 掐指速占 for the moment of another chart. */
export function palmUrl(moment: CastTime): string {
  const { timestamp: ts, zoneAhead } = castStampQuery(moment)
  return pageUrlWithQuery('qiazhi/qiazhi', { ts, sunAhead: moment.sunAhead, zoneAhead })
}

/** 三式合一 for the moment and the question of another chart. Kept for its page, so call it on the tap. */
export function sanshiUrl(moment: CastTime, question: string): string {
  const params: SanshiRequest & Pick<CastTime, 'zoneAhead'> = {
    ...castTimeQuery(moment),
    question: question.trim(),
  }
  const paramsKey = storeResultParams('sanshi_params', params)
  return pageUrlWithQuery('sanshi-result/sanshi-result', { paramsKey })
}

/** Reads its record from the list by the id. */
const urlById =
  (route: string, idName: string, more?: (record: HistoryRecord) => JsonRecord) =>
  (record: HistoryRecord): string | null =>
    isGiven(record.id) ? pageUrlWithQuery(route, { [idName]: record.id, ...more?.(record) }) : null

function personalityUrl(record: HistoryRecord): string {
  const { id, testType, mbtiType, scores, emoji, brief, traits, recordTypeName, typeName } = record
  if (testType && testType !== 'mbti')
    return pageUrlWithQuery('personality/personality', { recentId: id, recentKey: 'personalityHistory' })
  const data = { mbtiType, scores, emoji, brief, traits, typeName: recordTypeName || typeName }
  return pageUrlWithQuery('personality-result/personality-result', { data })
}

function yapaiUrl({ codes, levels, kaishus, question, matter, time }: HistoryRecord): string | null {
  if (!Array.isArray(codes)) return null
  const numbered = (letter: string, values: unknown) =>
    Object.fromEntries(
      (Array.isArray(values) ? values : []).slice(0, 3).map((value, index) => [letter + (index + 1), value]),
    )
  return pageUrlWithQuery('yapai-result/yapai-result', {
    ...numbered('c', codes),
    ...numbered('l', levels),
    ...numbered('k', kaishus),
    q: question || matter,
    time,
  })
}

/** The newest charts wait on the device under a key. All others are cast again from the birth. */
function ziweiUrl(record: HistoryRecord): string | null {
  const { id, resultKey, originalInput } = record
  const data = isRecord(originalInput)
    ? { ...pick(record, 'clientName sex birthDate hourZhi'), input: originalInput }
    : undefined
  const key = resultKey || (isGiven(id) ? `${data ? 'v3_' : ''}ziwei_result_${id}` : undefined)
  return key || data ? pageUrlWithQuery('ziwei-result/ziwei-result', { key, data }) : null
}

/** Every type that stands in neither of the two lists above has a way of its own here. */
const otherTypes: Record<
  Exclude<HistoryType, StoredParamsType | QueryType>,
  (record: HistoryRecord) => string | null
> = {
  yuzhishu: (record) => (isValidYuzhishuCast(record) ? yuzhishuResultUrl(record) : null),
  minggong: (record) => quickReadingUrl('minggong', record),
  xiaoliuren: (record) => quickReadingUrl('xiaoliuren', record),
  tiangang: (record) => quickReadingUrl('tiangang', record),
  xunwu: (record) => quickReadingUrl('xunwu', record),
  liuyao: urlById('liuyao-result/liuyao-result', 'historyId'),
  ziwei: ziweiUrl,
  liuren: ({ params }) =>
    params && typeof params === 'string' ? `/pages/liuren-result/liuren-result?${params}` : null,
  quming(record) {
    if (!isMoment(record.timestamp, { orZero: true })) return null
    return pageUrlWithQuery('quming-result/quming-result', {
      ...pick(
        record,
        'timestamp birthClock gender surname category industry brandTone originalName stageNameStyle',
      ),
      ...withSun(record),
      name: record.customerName,
      birthTime: record.birthTimeStr,
    })
  },
  mbti: ({ id, mbtiType }) =>
    mbtiType ? pageUrlWithQuery('mbti-result/mbti-result', { recordId: id }) : null,
  'mbti-match': urlById('mbti-match/mbti-match', 'recordId'),
  sukuyo: urlById('sukuyo-result/sukuyo-result', 'recordId'),
  'sukuyo-match': urlById('sukuyo-match-result/sukuyo-match-result', 'recordId'),
  personality: personalityUrl,
  wuxing: ({ methodType, ts, matter, numberFirst, numberSecond, timeMinute }) =>
    isMoment(ts, { orZero: true })
      ? pageUrlWithQuery('wuxing/wuxing', {
          method: methodType,
          ts,
          matter,
          n1: numberFirst,
          n2: numberSecond,
          time: timeMinute,
        })
      : null,
  yapai: yapaiUrl,
  geomancy: (record) =>
    pageUrlWithQuery('geomancy-result/geomancy-result', {
      ...pick(record, 'matter topicKey method castDate castTime sunAhead zoneAhead seed'),
      motherKeys: Array.isArray(record.motherKeys) ? record.motherKeys.join(',') : record.motherKeys,
    }),
  divination: urlById('divination/divination', 'recentId', (record) => ({
    recentKey: 'divination_history',
    type: divinationSubMethod(record),
  })),
  shenmiao: urlById('yicuojin/yicuojin', 'recentId', () => ({
    recentKey: 'shenmiaoHistory',
    tab: 'shenmiao',
  })),
  haoma: urlById('haoma/haoma', 'recentId', () => ({ recentKey: 'haoma_history' })),
  shenshu: urlById('shenshu/shenshu', 'recentId', () => ({ recentKey: 'shenshuHistory' })),
}

// ---- Reopening ----

const isIn = <Table extends object>(table: Table, name: PropertyKey): name is keyof Table =>
  Object.hasOwn(table, name)

/** Without the reference to the record. */
export function buildRecordResultUrl(record: unknown): string | null {
  if (!isRecord(record)) return null
  const type = String(record.type ?? '')
  if (isIn(reopenStoredParamTypes, type)) return urlWithStoredParams(type, record)
  if (isIn(reopenQueryTypes, type)) return urlWithQueryFields(type, record)
  return isIn(otherTypes, type) ? otherTypes[type](record) : null
}

/**
 * The address of a saved cast's result page, null when the record lacks what its method needs. The record's `type` must
 * be that of its list: see `asSavedRecord`. The page learns which record it shows, and links cases and AI readings to it.
 */
export function buildRecordReopenUrl(record: unknown): string | null {
  const url = buildRecordResultUrl(record)
  if (!url || !isRecord(record) || !isGiven(record.id)) return url
  const entry = historyEntryOfType(String(record.type))
  if (!entry) return url
  const reference = `historyRecordId=${encodeURIComponent(String(record.id))}&historyStorageKey=${entry.key}`
  return url + (url.includes('?') ? '&' : '?') + reference
}

/** True when it opens. Else it says so, unless the page has more to tell of a record without a chart. */
export function openSavedRecord(
  record: unknown,
  onIncomplete: () => void = () => feedback.toast('该记录的排盘参数不完整'),
): boolean {
  const url = buildRecordReopenUrl(record)
  if (!url) {
    onIncomplete()
    return false
  }
  pages.open(url, { fail: () => feedback.toast('暂时无法打开，请稍后再试') })
  return true
}

/** The record that a casting page was opened for, when it stands in one of the page's own lists. */
export function findRecentRecord(query: PageQuery, allowedKeys: readonly string[]): HistoryRecord | null {
  const id = decodeQuery(query.recentId)
  const key = decodeQuery(query.recentKey)
  if (!id || !allowedKeys.includes(key)) return null
  return findKnownCast(key, id) ?? null
}
