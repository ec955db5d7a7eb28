import { isRecord, type JsonRecord } from '../../contracts/read.ts'
import { pillarPosition } from '../calendar/ganzhi.ts'
import { words } from './fields.ts'
import { labels } from './labels.ts'
import { isPerson, namesOfPeople } from './people.ts'

/** A chart of any method in lines that a person could read, each thing said once. */

/** These methods read a name or a number itself. */
export const namesCount = new Set('name-analysis haoma shenshu personality'.split(' '))

/** For the page's eye, or for whoever checks where a text comes from. */
const isBallast = (name: string): boolean =>
  /colou?r|style|surface|timestamp|image|emoji|fingerprint|sha256|schemaVersion/i.test(name) ||
  /^(books|seed|openedAt|disclaimer|displayRows|yaoData|castKey)$/.test(name) ||
  (/(^id|Ids?|Key|Class)$/.test(name) && name !== 'fiveElementsClass')

export interface Telling {
  withNames: boolean
  /** Stands beside the chart: some charts have it in several places. */
  asked: string
  /** What the page says to the question stands above the chart. */
  verdict?: string
  /** Members that say nothing to a question, by name or as "parent.name". */
  without?: ReadonlySet<string>
}

interface Limits {
  /** Entries of a list. */
  entries: number
  /** Characters of a text. */
  letters: number
  /** Of records within records. */
  levels: number
}

/** No chart has more levels. Whoever sends thousands would else end the call with a full stack. */
const deepest = 20

/**
 * The longest lists go first, then long texts, then what lies deepest: readings of single signs. Twelve palaces, pillars
 * or branches stay together, with the signs that stand in them.
 */
const steps: Limits[] = [
  { entries: Infinity, letters: Infinity, levels: deepest },
  { entries: 24, letters: 400, levels: deepest },
  { entries: 12, letters: 200, levels: deepest },
  { entries: 12, letters: 120, levels: 5 },
  { entries: 12, letters: 80, levels: 4 },
  { entries: 12, letters: 40, levels: 3 },
]

/** As JSON a chart is several times as long as in words. */
const mostTimes = 10

export function chartText(chart: JsonRecord, telling: Telling, longest: number): string {
  let lines: string[] = []
  for (const limits of steps) {
    const short = shortened(chart, limits, telling)
    const isHopeless = JSON.stringify(short ?? '').length > longest * mostTimes && limits !== steps.at(-1)
    if (!isRecord(short) || isHopeless) continue
    const members = Object.entries(eachOnce(short, new Set()) as JsonRecord)
    lines = newLines(members.slice(0, mostLines).flatMap(linesOf), telling.verdict ?? '')
    if (lines.join('\n').length <= longest) break
  }
  return linesText(lines, longest)
}

/** Whole lines, as many as there is room for: pages name the chart first, and last what was said about it. */
export function linesText(lines: readonly string[], longest: number): string {
  let room = longest
  return lines.filter((line) => line && (room -= line.length + 1) >= 0).join('\n')
}

const titles = /^(label|title|name|zhName|cn|positionName|stepLabel|source|pair|char|zhu)$/

const titleOf = (value: JsonRecord): string =>
  Object.entries(value).find(
    (member): member is [string, string] => titles.test(member[0]) && typeof member[1] === 'string',
  )?.[1] ?? ''

/** A figure, card or star stands in several places, each time with all that is said of it: from then on its name does. */
function eachOnce(value: unknown, told: Set<string>): unknown {
  if (Array.isArray(value)) return value.map((each) => eachOnce(each, told))
  if (!isRecord(value)) return value
  const [title, whole] = [titleOf(value), JSON.stringify(value)]
  if (title && told.has(whole)) return title
  told.add(whole)
  return Object.fromEntries(Object.entries(value).map(([name, each]) => [name, eachOnce(each, told)]))
}

/** Codes and bare numbers tell a reader nothing; the sixteen types are all that he knows in other letters. */
const isReadable = (text: string): boolean => /\p{Script=Han}|\b[EI][NS][FT][JP]\b/u.test(text)

const labelOf = (name: string): string => labels.get(name) ?? (isReadable(name) ? name : '')

const joined = (parts: readonly string[], by: string): string =>
  parts
    .filter(Boolean)
    .join(by)
    .replaceAll(/([。！？；：])[，；、]/g, '$1')

/** "丙午 庚子 己卯 壬申", as some methods keep it in four members and others in eight. */
function pillarsIn(value: JsonRecord): string {
  const pillarOf = (name: string) =>
    words(value, name) || words(value, `${name}GZ`) || words(value, `${name}Gan`) + words(value, `${name}Zhi`)
  const pillars = ['year', 'month', 'day', 'hour'].map(pillarOf)
  pillars[3] ||= words(value, 'time')
  return pillars.every((pillar) => pillarPosition(pillar) >= 0) ? pillars.join(' ') : ''
}

/** In one line: "船：背景，机会在外地，工作：出差". */
function inWords(value: unknown): string {
  if (typeof value === 'string') return value.trim()
  if (typeof value === 'number') return String(Math.round(value * 100) / 100)
  if (Array.isArray(value)) {
    const entries = value.map(inWords)
    return joined(entries, entries.some((each) => each.length > 8) ? '；' : '、')
  }
  if (!isRecord(value)) return ''
  const [title, pillars] = [titleOf(value), pillarsIn(value)]
  if (pillars) return pillars
  const said = joined(
    Object.entries(value).map(([name, each]) => (title && each === title ? '' : named(name, each))),
    '，',
  )
  return title && said ? `${title}：${said}` : title || said
}

function named(name: string, value: unknown): string {
  const label = labelOf(name)
  if (value === true) return label
  // Each of four pillars has its own; what is empty goes by the day's.
  const text = inWords((label === '空亡' && words(value, 'day')) || value)
  // "子：green" is for the page's eye.
  if (/^[a-z]+$/.test(text)) return ''
  if (text && label) return `${label}：${text}`
  return isReadable(text) ? text : ''
}

/** What is longer is laid out, entry by entry, unless it is a row of single signs. */
const isForOneLine = (value: object, line: string): boolean =>
  line.length <= 90 ||
  Object.values(value).every((each) => typeof each !== 'object' && String(each).length <= 12)

/** Fewer characters say nothing without a label. */
const shortestText = 3

function linesOf([name, value]: [name: string, value: unknown]): string[] {
  const [line, label] = [named(name, value), labelOf(name)]
  if (typeof value !== 'object' || value === null) return label || line.length >= shortestText ? [line] : []
  if (isForOneLine(value, line)) return [line]
  const lines = Array.isArray(value)
    ? value.flatMap(entryLines).filter(isReadable)
    : Object.entries(value).flatMap(linesOf)
  return label && lines.length > 0 ? [`${label}：`, ...lines] : lines
}

const longestEntry = 300

/** A card is one line. Of a palace with all its readings the signs are one, and each reading is another. */
function entryLines(entry: unknown): string[] {
  const line = inWords(entry)
  if (!isRecord(entry) || line.length <= longestEntry) return [line]
  const isSign = ([, value]: [string, unknown]) => typeof value !== 'object' && inWords(value).length < 40
  const members = Object.entries(entry)
  return [
    inWords(Object.fromEntries(members.filter(isSign))),
    ...members.filter((member) => !isSign(member)).flatMap(linesOf),
  ]
}

const squeezed = (text: string): string => text.replaceAll(/\s|[。；：]/g, '')

/** Fewer characters name a sign, which may stand in the verdict and still has its place in the chart. */
const shortestSentence = 8
const mostLines = 1000

/** Without what stands in the verdict or in an earlier line. */
function newLines(lines: readonly string[], verdict: string): string[] {
  const above = squeezed(verdict)
  let before = ''
  return lines.slice(0, mostLines).filter((line) => {
    const text = squeezed(line.replace(/^[^：]{1,6}：/, ''))
    const isTold = before.includes(line) || (text.length >= shortestSentence && above.includes(text))
    if (!isTold) before += `${line}\n`
    return !isTold
  })
}

/** Undefined when nothing is left that says anything. */
function shortened(value: unknown, limits: Limits, telling: Telling, parent = ''): unknown {
  if (typeof value === 'string') return value.slice(0, limits.letters) || undefined
  if (Array.isArray(value)) {
    const list = value.slice(0, limits.entries).map((each) => shortened(each, limits, telling, parent) ?? '')
    return list.some((each) => each !== '') ? list : undefined
  }
  if (!isRecord(value)) return value === null || value === false ? undefined : value
  if (!limits.levels) return undefined
  const deeper = { ...limits, levels: limits.levels - 1 }
  const isSecret = (name: string) => !telling.withNames && namesOfPeople.has(name) && isPerson(value)
  const isAsked = (name: string, each: unknown) =>
    (name === 'matter' || name === 'question') && each === telling.asked
  const members = Object.entries(value)
    .filter(([name, each]) => !isBallast(name) && !isSecret(name) && !isAsked(name, each))
    .filter(([name]) => !telling.without?.has(name) && !telling.without?.has(`${parent}.${name}`))
    .map(([name, each]) => [name, shortened(each, deeper, telling, name)] as const)
    .filter(([, each]) => each !== undefined)
  return members.length ? Object.fromEntries(members) : undefined
}
