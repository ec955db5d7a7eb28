import { datesShown } from '@/utils/dates/shown-time'
import { isRecord, type JsonRecord } from '@contracts/read'
import { isGiven } from '@/utils/cases/chart-identity'
import { canonicalJson } from '@/utils/json'
import type { AiChartType } from '@/utils/readings/ai-chat-types'

/** What the chat says about a chart, and by what it is known again. All of it follows from what the chart's page hands over. */

interface Labels {
  /** Paths within the chart, the first that says something. */
  title?: string[]
  before?: string
  after?: string
  /** Joined by an arrow when both are there. */
  turnsInto?: string
  /** When the chart has no title. */
  otherwise?: string
  info: string[]
  /** In which the chart's record is equal to it. */
  match: string[]
}

const moment = ['year', 'month', 'day', 'hour', 'minute']
const castAt = ['castDate', 'castTime']

/** Of charts that name what they tell as most do, and of types that only older versions know. */
const usual: Labels = {
  title: ['title'],
  info: ['dateStr', 'matter'],
  match: ['matter', 'dateStr', 'question', 'phoneNo', 'method'],
}

const table: Record<AiChartType, Labels> = {
  bazi: { title: ['name'], otherwise: '八字排盘', info: ['birthTime'], match: ['timestamp'] },
  'bazi-mingli': { title: ['name'], info: ['birthTime'], match: ['timestamp'] },
  liuyao: {
    title: ['benGua.guaName', 'benGuaName'],
    turnsInto: 'bianGua.guaName',
    otherwise: '六爻排盘',
    info: ['occupy'],
    match: ['timestamp'],
  },
  meihua: { title: ['benGuaName'], turnsInto: 'bianGuaName', info: ['occupy'], match: ['timestamp'] },
  jinkue: { title: ['matter'], info: ['dateStr'], match: ['timestamp'] },
  ziwei: { title: ['clientName', 'name'], info: ['birthDate'], match: ['birthDate', 'hourZhi', 'sex'] },
  'ziwei-mingshu': {
    title: ['clientName', 'name'],
    info: ['birthDate'],
    match: ['birthDate', 'hourZhi', 'sex'],
  },
  liuren: { title: ['matter', 'typeName'], info: ['dateStr'], match: moment },
  qimen: { title: ['matter'], info: ['dateStr'], match: moment },
  'qimen-chuantong': { title: ['matter'], otherwise: '奇门遁甲', info: ['dateStr'], match: moment },
  tieban: { info: ['birthTime'], match: ['birthTime', 'method'] },
  tarot: { title: ['spreadName'], after: '牌阵', info: ['question'], match: ['spreadId', 'question'] },
  lingqijing: {
    title: ['gua.name'],
    before: '灵棋经·',
    info: ['matter'],
    match: ['matter', 'seed', ...castAt],
  },
  taigong: { info: ['matter'], match: ['dateStr', 'matter'] },
  geomancy: { info: ['matter'], match: ['matter', ...castAt] },
  yapai: { title: ['hexagram.name'], before: '牙牌·', info: ['question'], match: ['codes'] },
  yicuojin: { title: ['hexName'], before: '一撮金·', info: ['matter'], match: ['inner', 'outer', 'moving'] },
  tuting: {
    title: ['entry.title'],
    before: '土亭·',
    info: ['matter'],
    match: ['matter', 'birthDate', 'birthTime', 'queryDate'],
  },
  'feigong-xiaoqimen': {
    title: ['qinglongGua'],
    before: '小奇门·',
    info: ['matter', 'dateStr'],
    match: moment,
  },
  suzhan: { title: ['star.name'], after: '宿值日', info: ['matter'], match: ['queryDate', 'matter'] },
  harmonic: { info: ['date'], match: ['date', 'time'] },
  tongshefa: {
    title: ['yunGua.name'],
    before: '统摄法·运卦',
    info: ['inputYear'],
    match: ['inputYear'],
  },
  canping: { title: ['poem.title'], before: '参评数·', info: ['fourPillars.yearGZ'], match: ['poemNumber'] },
  'heluo-lisu': {
    title: ['gua.name'],
    before: '河洛理数·',
    info: ['yao.name'],
    match: ['totalNumber', 'guaName'],
  },
  qiazhi: { title: ['matter', 'method'], info: ['currentDisplay', 'dateStr'], match: ['dateStr'] },
  qizheng: usual,
  astrology: usual,
  yuzhishu: usual,
  sanshi: usual,
  shenshu: usual,
  lenormand: usual,
  'qimen-shanxiang': usual,
  'bazi-match': usual,
  quming: usual,
  personality: usual,
  mbti: usual,
  'mbti-match': usual,
  sukuyo: usual,
  'sukuyo-match': usual,
  'name-analysis': usual,
  zeri: usual,
  haoma: usual,
  tiangang: usual,
  chuxing: usual,
  xunwu: usual,
  wuxing: usual,
  wuyun: usual,
  divination: usual,
  dadingshu: usual,
}

const valueAt = (chart: JsonRecord, path: string): unknown =>
  path.split('.').reduce<unknown>((value, name) => (isRecord(value) ? value[name] : undefined), chart)

const firstText = (chart: JsonRecord, paths: string[] = []): string =>
  String(paths.map((path) => valueAt(chart, path)).find((value) => isGiven(value)) ?? '')

/** Whatever was entered and doesn't change while the page is open. */
const entered = (
  'name clientName gender sex birthTime birthDate hourZhi timestamp dateStr solarDate date time year month day hour ' +
  'minute benGuaName bianGuaName benGua.guaName bianGua.guaName question codes heluoNumbers gua.name degree input persons ' +
  'mbtiType queryDate castDate castTime seed openedAt'
).split(' ')

export interface ChartLabels {
  title: string
  info: string
  /** Fields that tell the chart's record from others; none when there is no such record. */
  match: JsonRecord
  /** Of a chart without a record: equal on the next visit, and for no other chart. */
  key: string
}

export function labelsOf(panType: string, typeName: string, chart: JsonRecord): ChartLabels {
  const {
    title,
    before = '',
    after = '',
    turnsInto,
    otherwise,
    info,
    match,
  } = (Object.hasOwn(table, panType) ? table[panType as AiChartType] : undefined) ?? usual
  const name = firstText(chart, title)
  const changed = turnsInto ? firstText(chart, [turnsInto]) : ''
  const given = (paths: string[]) =>
    Object.fromEntries(
      paths.map((path) => [path, valueAt(chart, path)]).filter(([, value]) => isGiven(value)),
    ) as JsonRecord
  return {
    title: name
      ? before + name + after + (changed && changed !== name ? ` → ${changed}` : '')
      : otherwise || typeName,
    info: datesShown(firstText(chart, info)),
    match: given(match),
    key: `entered:${canonicalJson(given(entered))}`,
  }
}

/** Whether a record is the one that a match key means. Some records keep their values in the address of their page. */
export function matchHistoryItem(record: JsonRecord | null | undefined, key: JsonRecord | null): boolean {
  const fields = Object.entries(key ?? {}).filter(([, value]) => value !== undefined && value !== null)
  if (!record || !fields.length) return false
  const params = typeof record.params === 'string' ? new URLSearchParams(record.params) : undefined
  return fields.every(([name, wanted]) => {
    const value = record[name] ?? params?.get(name)
    if (name === 'minute') return Number(value ?? 0) === Number(wanted)
    return value !== undefined && value !== null && String(value) === String(wanted)
  })
}
