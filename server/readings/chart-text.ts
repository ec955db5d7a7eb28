import { isRecord, type JsonRecord } from '../../contracts/read.ts'
import { isPerson, namesOfPeople } from './people.ts'

/** A chart of any method, member by member, as short as it can be said. */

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
}

interface Limits {
  /** Entries of a list. */
  entries: number
  /** Characters of a text. */
  letters: number
  /** Of records within records. */
  levels: number
}

/**
 * The longest lists go first, then long texts, then what lies deepest: readings of single signs. Twelve palaces, pillars
 * or branches stay together, with the signs that stand in them.
 */
const steps: Limits[] = [
  { entries: Infinity, letters: Infinity, levels: Infinity },
  { entries: 24, letters: 400, levels: Infinity },
  { entries: 12, letters: 200, levels: Infinity },
  { entries: 12, letters: 120, levels: 5 },
  { entries: 12, letters: 80, levels: 4 },
  { entries: 12, letters: 40, levels: 3 },
]

/** Quotation marks are a fifth of a chart, and say nothing to a reader. */
const plain = (value: unknown): string => JSON.stringify(value).replaceAll('"', '')

export function chartText(chart: JsonRecord, telling: Telling, longest: number): string {
  let short: JsonRecord = {}
  for (const limits of steps) {
    short = (shortened(chart, limits, telling) ?? {}) as JsonRecord
    const text = plain(short)
    if (text.length <= longest) return text
  }
  // Pages name the chart first, and last what was said about it.
  let room = longest
  const kept = Object.entries(short).filter(([name, value]) => {
    const size = plain(value).length + name.length + 2
    const fits = size <= room
    if (fits) room -= size
    return fits
  })
  return plain(Object.fromEntries(kept))
}

/** Undefined when nothing is left that says anything. */
function shortened(value: unknown, limits: Limits, telling: Telling): unknown {
  if (typeof value === 'string') return value.slice(0, limits.letters) || undefined
  if (Array.isArray(value)) {
    const list = value.slice(0, limits.entries).map((each) => shortened(each, limits, telling) ?? '')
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
    .map(([name, each]) => [name, shortened(each, deeper, telling)] as const)
    .filter(([, each]) => each !== undefined)
  return members.length ? Object.fromEntries(members) : undefined
}
