import { aiMark } from '../../contracts/ai-mark.ts'
import { datesShown } from '../../contracts/dates-shown.ts'
import { historyTypes, readStoredName } from '../../contracts/records/history-sync.ts'
import { isRecord, type JsonRecord } from '../../contracts/read.ts'
import { genderWord } from '../../contracts/records/gender.ts'
import { careFor } from '../questions/care.ts'
import type { HistoryRow } from './history-store.ts'
import { momentOf, type RecordMoment } from './record-moment.ts'

/** Text that is HTML already. All else is what somebody typed, and gets escaped. */
class Html {
  constructor(readonly text: string) {}
}

function html(parts: TemplateStringsArray, ...values: (string | number | Html | Html[])[]): Html {
  const texts = values.map((value) =>
    [value]
      .flat()
      .map((each) => (each instanceof Html ? each.text : escaped(String(each))))
      .join(''),
  )
  return new Html(String.raw({ raw: parts }, ...texts))
}

/** Sign after sign, which for long texts takes a fifth of the time of looking for all at once. */
const escaped = (text: string): string =>
  text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
    .replaceAll("'", '&#39;')

/** What was entered, in the order in which it is told. The chart itself is in no record. */
const labels: Record<string, string> = {
  name: '姓名',
  clientName: '姓名',
  customerName: '姓名',
  gender: '性别',
  birthTime: '出生时间',
  birthTimeStr: '出生时间',
  birthDate: '出生日期',
  hourNote: '说明',
  hourZhi: '时辰',
  place: '地点',
  cityName: '城市',
  matter: '事项',
  occupy: '占事',
  question: '所问',
  subject: '对象',
  surname: '姓氏',
  object: '失物',
  inputText: '所占文字',
  phoneNo: '号码',
  dateStr: '起课时间',
  castDate: '起课日期',
  castTime: '起课时刻',
  queryDate: '占测日期',
  methodName: '起卦方式',
  panMode: '盘式',
  difen: '地分',
  guaName: '卦名',
  benGuaName: '本卦',
  bianGuaName: '变卦',
  gongwei: '宫位',
  spreadName: '牌阵',
  result: '结果',
  verdictLabel: '结论',
}

/** Where somebody typed what he asked. */
const questions = ['matter', 'occupy', 'question', 'inputText']

/** Of these one line is made, where the whole moment is known. */
const castTimes = new Set(['dateStr', 'castDate', 'castTime'])

/** What a chart said, and nobody in need should read. */
const sayings = new Set(['result', 'verdictLabel'])

function helpFor(data: JsonRecord): string {
  for (const name of questions) {
    const typed = data[name]
    const care = typeof typed === 'string' && careFor(typed)
    if (care) return care.said
  }
  return ''
}

function inputsOf(data: JsonRecord, moment: RecordMoment | null, isInNeed: boolean): Html[] {
  const told = new Set<string>()
  const lines = Object.entries(labels).flatMap(([name, label]) => {
    if (isInNeed && sayings.has(name)) return []
    if (moment?.clock && castTimes.has(name)) return []
    const value = name === 'gender' ? genderWord(data.gender) : data[name]
    if (typeof value !== 'string' || !value.trim()) return []
    told.add(label)
    return [`${label}：${/时|日期/.test(label) ? datesShown(value) : value}`]
  })
  // A birth stands there as it was told, perhaps by the lunar calendar.
  if (moment?.clock && !told.has(moment.label)) lines.push(`${moment.label}：${moment.clock}`)
  if (moment) lines.push(`四柱：${moment.pillars}`)
  return [...new Set(lines)].map((line) => html`<li>${line}</li>`)
}

function chatOf({ aiChatHistory }: JsonRecord, isInNeed: boolean): Html[] {
  if (!Array.isArray(aiChatHistory)) return []
  // Whoever asked for help later in the chat reads it there, and nothing that the AI said after it.
  let isSilent = isInNeed
  let isAnswered = false
  const lines = aiChatHistory.filter(isRecord).flatMap((line) => {
    const role = line.role ?? line.type
    const text = typeof line.content === 'string' ? withoutMarks(line.content) : ''
    if (!text || role === 'system' || line.isError) return []
    if (role !== 'user') {
      if (isSilent) return []
      isAnswered = true
      return [html`<p class="answer">AI 解读：${text}</p>`]
    }
    const care = careFor(text)
    isSilent ||= care !== null
    return [
      html`<p class="asked">问：${text}</p>`,
      ...(care ? [html`<p class="answer">${care.said}</p>`] : []),
    ]
  })
  return isAnswered ? [...lines, html`<p class="time">${aiMark}</p>`] : lines
}

const withoutMarks = (markdown: string): string =>
  markdown
    .replace(/^#{1,6}\s+/gm, '')
    .replaceAll('**', '')
    .trim()

/** Most tools keep the time as it is read, others as an instant. */
function savedAt({ createTime, time }: JsonRecord): string {
  const saved = createTime ?? time
  if (typeof saved === 'string' && !/T.*Z$/.test(saved)) return saved
  const moment = new Date(saved as string | number)
  if (!saved || Number.isNaN(moment.getTime())) return ''
  // Swedish dates are written like those of the other records: 2027-01-01 18:44.
  return moment.toLocaleString('sv', { timeZone: 'Asia/Shanghai', dateStyle: 'short', timeStyle: 'short' })
}

function article({ type, title, summary, data }: HistoryRow, withTalk: boolean): Html {
  const record = JSON.parse(data!) as JsonRecord
  const moment = momentOf(type, record)
  const saved = savedAt(record)
  // Most are kept as soon as they are cast. Where both are known, each says what it is.
  const time = saved && moment?.clock ? `保存于 ${saved}` : saved
  // The oracles share one list. A cast is named by its oracle, and a question stands under "dizhi".
  const oracle = type === 'divination' && typeof record.type === 'string' ? readStoredName(record.type) : ''
  if (oracle.endsWith('问话')) record.question = record.dizhi
  // Its two trigrams. The summary has the hexagram's name.
  if (type === 'meihua') delete record.guaName
  const help = helpFor(record)
  return html`<article>
    <h3>${title || oracle || '未命名'}</h3>
    <p class="time">${[help || summary === saved ? '' : summary, time].filter(Boolean).join(' · ')}</p>
    <ul>
      ${inputsOf(record, moment, help !== '')}
    </ul>
    ${help ? [html`<p class="answer">${help}</p>`] : []} ${withTalk ? chatOf(record, help !== '') : []}
  </article>`
}

const style = `
  body { max-width: 720px; margin: 0 auto; padding: 24px 16px 48px; color: #2a2520; background: #fff;
    font: 15px/1.7 'Songti SC', 'Noto Serif CJK SC', SimSun, serif; }
  h1 { font-size: 24px; } h2 { margin-top: 32px; border-bottom: 1px solid #b08d4c; font-size: 19px; }
  article { break-inside: avoid-page; border-bottom: 1px solid #eee6d8; padding: 12px 0; }
  h3 { margin: 0; font-size: 17px; } .time { margin: 0; color: #6f665b; font-size: 13px; }
  ul { margin: 8px 0; padding: 0; list-style: none; } .asked { font-weight: bold; }
  .asked, .answer { margin: 8px 0; white-space: pre-wrap; overflow-wrap: anywhere; }`

type Place = Pick<HistoryRow, 'type' | 'id'>

/** A page that can be read, printed and kept without the app, in pieces: the records of years are long. */
export function* recordsReport(
  places: readonly Place[],
  read: (place: Place) => HistoryRow | undefined,
  { madeAt, withTalk }: { madeAt: string; withTalk: boolean },
): Generator<string> {
  yield html`<!doctype html>
    <html lang="zh-CN">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>排盘记录</title>
        <style>
          ${new Html(style)}
        </style>
      </head>
      <body>
        <h1>排盘记录</h1>
        <p class="time">共 ${places.length} 条 · 导出于 ${madeAt}</p>
     `.text
  for (const type of historyTypes) {
    const own = places.filter((place) => place.type === type)
    if (!own[0]) continue
    yield html`<h2>${readStoredName(read(own[0])?.type_name || type)}（${own.length} 条）</h2>`.text
    for (const place of own) {
      const row = read(place)
      // Deleted on another phone while this was being written.
      if (row?.data) yield article(row, withTalk).text
    }
  }
  yield '</body></html>'
}
