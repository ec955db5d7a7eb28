import { rowsIn, type JsonRecord } from '@contracts/read'
import type { HistoryType } from '@contracts/records/history-sync'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { historyMaxBytes } from '@/utils/records/list-size'
import { sortRecordsNewestFirst } from '@/utils/records/record-time'
import { safeGet, safeSet, type SessionToken } from '@/utils/storage/safe-storage'

/**
 * A case is a cast that the user keeps with his own words. Each tool keeps its cases in a list of its own. Cases and
 * casts of a tool belong together only where their lists have the same type; four Qimen schools differ.
 */

export interface CaseRegistryEntry {
  key: CaseKey
  type: CaseType
  typeName: string
}

/** Without its chat. */
export interface KeptCast {
  type: HistoryType
  record: HistoryRecord
}

/** The chart's parameters stand beside these fields. Older cases may lack any of them. */
export interface CaseRecord {
  /** The time of the first save in ms, until the server gives another. Some old ones are texts. */
  id: number | string
  typeName?: string
  matter?: string
  judgment?: string
  feedback?: string
  /** Local time of the first save, "2024/3/5 9:7". */
  createTime?: string
  /** The cast that the case belongs to, in the history list of the same type. */
  historyRecordId?: number | string
  dateStr?: string
  /** That cast as it was when it left its list. */
  cast?: KeptCast
  /** What draws the chart of a method that has no list of casts. */
  request?: JsonRecord
  [field: string]: unknown
}

/** Which list a case came from. Never stored. */
export interface ListedCase extends CaseRecord {
  _caseKey: string
  caseType: string
  caseTypeName: string
}

/** By these forms the store knows what belongs to one account and not to whoever holds the phone. */
type ListKey = `${string}${'CaseList' | '_cases'}` | `divinationCaseList_${string}`

/** In the order in which they are listed. */
const lists = {
  liuyaoCaseList: ['liuyao', '六爻'],
  qimenCaseList: ['qimen', '阴盘奇门'],
  baziCaseList: ['bazi', '四柱八字'],
  jinkueCaseList: ['jinkue', '金口诀'],
  meihuaCaseList: ['meihua', '梅花易数'],
  ziweiCaseList: ['ziwei', '紫微斗数'],
  liurenCaseList: ['liuren', '大六壬'],
  qimenChuantongCaseList: ['qimen-chuantong', '传统奇门'],
  taigongQimenCaseList: ['taigong-qimen', '太公奇门'],
  feigongXiaoqimenCaseList: ['feigong-xiaoqimen', '小奇门'],
  qimenShanxiangCaseList: ['qimen-shanxiang', '山向奇门'],
  tieban_cases: ['tieban', '铁板神数'],
  sanshiCaseList: ['sanshi', '三式合一'],
  tutingCaseList: ['tuting', '土亭秘诀'],
  tarotCaseList: ['tarot', '塔罗牌'],
  yapaiCaseList: ['yapai', '牙牌灵数'],
  lingqijingCaseList: ['lingqijing', '灵棋经'],
  yuzhishuCaseList: ['yuzhishu', '预知术'],
  yicuojinCaseList: ['yicuojin', '一撮金'],
  shenshuCaseList: ['shenshu', '生肖神数'],
  wuxingCaseList: ['wuxing', '五星起课'],
  haomaCaseList: ['haoma', '号码易占'],
  qiazhiCaseList: ['qiazhi', '掐指速占'],
  chuxingCaseList: ['chuxing', '出行占'],
  divinationCaseList_shenmiao: ['shenmiao', '神妙占'],
  divinationCaseList_yudong: ['yudong', '玉洞金书'],
  divinationCaseList_qiaolian: ['qiaolian', '诸葛神推'],
  divinationCaseList_xuanguan: ['xuanguan', '玄关秘锁'],
  divinationCaseList_xiaoliuren: ['xiaoliuren', '小六壬'],
  divinationCaseList_tuiyun: ['tuiyun', '推运占'],
} as const satisfies Record<ListKey, readonly [type: string, typeName: string]>

export type CaseKey = keyof typeof lists
export type CaseType = (typeof lists)[CaseKey][0]

export const caseRegistry = (Object.keys(lists) as CaseKey[]).map((key): CaseRegistryEntry => {
  const [type, typeName] = lists[key]
  return { key, type, typeName }
})

const byKey = new Map<string, CaseRegistryEntry>(caseRegistry.map((entry) => [entry.key, entry]))

export const caseEntryOfKey = (key: string): CaseRegistryEntry | undefined => byKey.get(key)

/** The cases of one type, or of all, newest first. */
export function listCases(type?: string): ListedCase[] {
  const entries = !type || type === 'all' ? caseRegistry : caseRegistry.filter((entry) => entry.type === type)
  const cases = entries.flatMap(({ key, type, typeName }) =>
    readCases(key).map((each) => ({ ...each, _caseKey: key, caseType: type, caseTypeName: typeName })),
  )
  return sortRecordsNewestFirst(cases)
}

/** As stored, newest first. */
export const readCases = (key: string): CaseRecord[] => rowsIn(safeGet(key))

/** False when storage refused, or when somebody else is signed in by now. */
export const writeCases = (key: string, cases: readonly CaseRecord[], session?: SessionToken): boolean =>
  safeSet(key, cases, { maxSize: historyMaxBytes, session })

/** A cast that has left its list, from the case that it lives on in. */
export const findKeptCast = (type: string, id: unknown): HistoryRecord | undefined =>
  caseRegistry
    .flatMap(({ key }) => readCases(key))
    .find(({ cast }) => cast?.type === type && String(cast.record.id) === String(id))?.cast?.record
