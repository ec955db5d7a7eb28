import { isRecord } from '@contracts/read'
import { readStoredName, type HistoryType } from '@contracts/records/history-sync'
import { isSundial } from '@/utils/dates/cast-time'
import { hexagramOf } from '@/utils/methods/hexagram-names'
import type { HistoryRecord } from './history-storage'

/** The app's history lists: which record type each holds, and how a record is titled and summed up. */

type Rule = (record: HistoryRecord) => string

export interface HistoryRegistryEntry {
  /** Under which the list is stored. */
  key: HistoryKey
  /** By which the server groups the records. */
  type: HistoryType
  typeName: string
  /** As the server is told it. */
  storedName: string
  titleField?: string
  titleFn?: Rule
  defaultTitle?: string
  infoField?: string
  infoFn?: Rule
  /** Shown in place of the record's createTime. */
  timeFn?: Rule
}

const shown = (value: unknown): string => (value === undefined || value === null ? '' : String(value))

const dateText = (value: unknown): string => {
  const moment = new Date(value as string | number)
  return value && !Number.isNaN(moment.getTime()) ? moment.toLocaleString() : ''
}

const ziweiTitle: Rule = ({ clientName, name }) => shown(clientName || name) || '未命名'

const ziweiInfo: Rule = ({ birthTime, birthDate, hourZhi }) =>
  shown(birthTime) || [shown(birthDate), hourZhi ? `${hourZhi}时` : ''].filter(Boolean).join(' ')

/** Older casts say nothing of their ju, and their `dateStr` lacks the minute. */
const qimenInfo: Rule = ({ ju, dateStr, year, month, day, hour, minute }) =>
  [
    shown(ju),
    Number.isInteger(minute) ? `${year}-${month}-${day} ${hour}:${pad(Number(minute))}` : shown(dateStr),
  ]
    .filter(Boolean)
    .join(' · ')

/** By their ends the store knows what belongs to one account and not to whoever holds the phone. */
type ListKey = `${string}${'History' | '_history' | 'Records'}`

type Row = readonly [key: ListKey, typeName: string, title: string, info: string | Rule, timeFn?: Rule]

/** In the order in which lists are shown and uploaded. */
const lists = {
  qimen: ['qimenHistory', '阴盘奇门', 'matter', qimenInfo],
  qimenChuantong: ['qimenChuantongHistory', '传统奇门', 'matter', qimenInfo],
  taigong: ['taigongQimenHistory', '太公奇门', 'matter', 'dateStr'],
  feigong: ['feigongXiaoqimenHistory', '小奇门', 'matter', 'dateStr'],
  bazi: ['baziHistory', '四柱八字', 'name', 'birthTime'],
  jinkue: ['jinkueHistory', '金口诀', 'matter', ({ difen }) => `地分：${shown(difen)}`],
  meihua: ['meihuaHistory', '梅花易数', 'matter', ({ guaName }) => hexagramOf(shown(guaName))],
  divination: ['divination_history', 'vu', '', 'text', ({ time }) => dateText(time)],
  liuyao: [
    'liuyao_history',
    '六爻',
    'occupy',
    ({ benGuaName, bianGuaName }) => `${shown(benGuaName)}→${shown(bianGuaName)}`,
  ],
  ziwei: ['ziwei_history', '紫微斗数', 'clientName', ziweiInfo],
  liuren: ['liurenRecords', '大六壬', 'matter', 'sanChuan'],
  wuxing: ['wuxingHistory', '五行择日', 'matter', 'dateStr'],
  yapai: ['yapai_history', '牙牌', 'matter', 'time'],
  quming: ['qumingHistory', '取名', 'surname', 'createTime'],
  personality: ['personalityHistory', '性格测试', 'name', 'createTime'],
  sukuyo: ['sukuyoHistory', '宿曜占星', 'name', 'createTime'],
  'sukuyo-match': ['sukuyoMatchHistory', '宿曜合盘', 'name', 'createTime'],
  mbti: ['mbtiHistory', 'MBTI人格', 'name', 'createTime'],
  'mbti-match': ['mbtiMatchHistory', 'MBTI配对', 'name', 'createTime'],
  tieban: ['tieban_history', '铁板神数', 'subject', 'birthTime'],
  dadingshu: ['dadingshu_history', '大定数', 'subject', 'birthTime'],
  yicuojin: ['yicuojinHistory', '一撮金', 'matter', 'createTime'],
  tarot: ['tarotHistory', '塔罗牌', 'question', 'createTime'],
  minggong: ['minggongHistory', '命宫占', 'result', 'dateStr'],
  xiaoliuren: ['xiaoliurenHistory', '小六壬', 'gongwei', 'dateStr'],
  tiangang: ['tiangangHistory', '天罡占', 'result', 'dateStr'],
  xunwu: ['xunwuHistory', '寻物诀', 'object', 'dateStr'],
  shenshu: ['shenshuHistory', '生肖神数', 'matter', 'dateStr'],
  mingfa: ['mingfaQimenHistory', '鸣法奇门', 'matter', 'dateStr'],
  maoshan: ['maoshanQimenHistory', '茅山奇门', 'matter', 'dateStr'],
  geomancy: [
    'geomancy_history',
    '西方地占',
    'matter',
    ({ title, verdictLabel }) => `${shown(title)} ${shown(verdictLabel)}`.trim(),
  ],
  tuting: ['tuting_secret_history', '土亭秘诀', 'matter', 'title'],
  haoma: ['haoma_history', '号码易占', 'phoneNo', 'mainFields', ({ time }) => shown(time)],
  lenormand: ['lenormand_history', '雷诺曼', 'question', 'spreadName'],
  lingqijing: ['lingqijing_history', '灵棋经', 'matter', 'title'],
  yuzhishu: ['yuzhishu_history', '预知术', 'matter', 'title'],
  mingpan: ['mingpanHistory', '奇门命盘', 'name', 'dateStr'],
  shenmiao: ['shenmiaoHistory', '神妙占', 'inputText', ({ number }) => (number ? `签号 ${number}` : '')],
} as const satisfies Record<HistoryType, Row>

export type HistoryKey = (typeof lists)[HistoryType][0]

/** Where the title isn't simply one field. A record of "divination_history" is titled by its method. */
const titleRules: Partial<Record<HistoryType, Rule>> = {
  divination: ({ type }) => readStoredName(shown(type)) || '未命名',
  ziwei: ziweiTitle,
}

export const historyRegistry = (Object.entries(lists) as [HistoryType, (typeof lists)[HistoryType]][]).map(
  ([type, [key, typeName, titleField, info, timeFn]]): HistoryRegistryEntry => ({
    key,
    type,
    typeName: readStoredName(typeName),
    storedName: typeName,
    ...(titleField ? { titleField, defaultTitle: '未命名' } : {}),
    ...(titleRules[type] ? { titleFn: titleRules[type] } : {}),
    ...(typeof info === 'string' ? { infoField: info } : { infoFn: info }),
    ...(timeFn ? { timeFn } : {}),
  }),
)

const byKey = new Map<string, HistoryRegistryEntry>(historyRegistry.map((entry) => [entry.key, entry]))
const byType = new Map<string, HistoryRegistryEntry>(historyRegistry.map((entry) => [entry.type, entry]))

export const historyEntryOfKey = (key: string): HistoryRegistryEntry | undefined => byKey.get(key)
export const historyEntryOfType = (type: string): HistoryRegistryEntry | undefined => byType.get(type)

/** Nothing uses it yet. */
export const recordTypeNames: Readonly<Record<string, string>> = Object.fromEntries(
  historyRegistry.map(({ type, typeName }) => [type, typeName]),
)

/** Give it the record as it is stored: lists that show several types overwrite the field by which some are titled. */
export const recordTitle = (
  { titleFn, titleField, defaultTitle, typeName }: HistoryRegistryEntry,
  record: HistoryRecord,
  fallback = defaultTitle ?? typeName,
): string => (titleFn ? titleFn(record) : shown(record[titleField!])) || fallback

export const recordInfo = ({ infoFn, infoField }: HistoryRegistryEntry, record: HistoryRecord): string =>
  infoFn ? infoFn(record) : shown(record[infoField!])

const pad = (part: number) => String(part).padStart(2, '0')
const moments =
  /(\d{4})[-/年](\d{1,2})[-/月](\d{1,2})日?(?:[ T]*(\d{1,2})(?:[:时]|点)(?:(\d{1,2})(?::\d{2}|分)?)?)?/g

/**
 * What a list says below a cast: each moment in one spelling, and nothing where it would only repeat when the cast was
 * made, which stands beside it. The tools keep their moments in several spellings.
 */
export const lineOf = (info: string, madeAt: number | undefined): string =>
  info
    .split(' · ')
    .map((part) => partOfLine(part, madeAt))
    .filter(Boolean)
    .join(' · ')

/** What was cast, without its moment: the hexagram's name, the ju. */
export const castName = (entry: HistoryRegistryEntry, record: HistoryRecord): string =>
  recordInfo(entry, record)
    .split(' · ')
    .filter((part) => !/\d{4}[-/年]|\d{13}/.test(part))
    .join(' · ')

function partOfLine(info: string, madeAt: number | undefined): string {
  const made = new Date(madeAt ?? NaN)
  const parts = [made.getFullYear(), made.getMonth() + 1, made.getDate(), made.getHours(), made.getMinutes()]
  let isRepeated = false
  const line = info.replace(moments, (whole: string, ...found: (string | undefined)[]) => {
    const given = found.slice(0, 5).flatMap((part) => (part === undefined ? [] : Number(part)))
    isRepeated = whole === info.trim() && given.every((part, at) => part === parts[at])
    const [year, month, day, hour, minute = 0] = given
    return `${year}年${month}月${day}日${hour === undefined ? '' : ` ${pad(hour)}:${pad(minute)}`}`
  })
  return isRepeated ? '' : line
}

const plateNames: Record<string, string> = {
  命盘: '命盘',
  刻盘: '刻盘',
  yinpan: '阴盘',
  zhuanpan: '转盘',
  feipan: '飞盘',
}

/** What was cast, where a method has several kinds: a life and an hour, two plates, a child's name and a company's. */
export const castKind = ({ panMode, panType, schoolType, categoryLabel, params }: HistoryRecord): string =>
  // 大六壬 keeps its rules as they stand in the address. The schools have a list each, which names them.
  plateNames[shown(panMode) || (/panMode=(\w+)/.exec(shown(params))?.[1] ?? '')] ||
  (schoolType ? '' : plateNames[shown(panType)]) ||
  shown(categoryLabel)

/** The kind, and by which rules a birth was cast: without them two charts of one moment look equal in a list. */
export function recordMarks(record: HistoryRecord): string[] {
  const kind = castKind(record)
  const { sunAhead, zoneAhead, trueSolarInfo, isStandardTime, sect, originalInput, hourNote } = record
  const { trueSolarTime, dayDivide, algorithm } = isRecord(originalInput) ? originalInput : {}
  return [
    ...(kind ? [kind] : []),
    ...(hourNote ? ['时辰暂定'] : []),
    ...(isSundial({ sunAhead, zoneAhead }) || trueSolarInfo || trueSolarTime ? ['真太阳时'] : []),
    ...(isStandardTime ? ['标准时间'] : []),
    ...(Number(sect) === 2 || dayDivide === 'current' ? ['早晚子时'] : []),
    ...(algorithm === 'zhongzhou' ? ['中州'] : []),
  ]
}
