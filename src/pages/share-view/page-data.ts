import { isRecord, type JsonRecord } from '@contracts/read'
import { genderWord } from '@contracts/records/gender'
import { datesShown } from '@/utils/dates/shown-time'

/** Reads charts out of what result pages held, in all the spellings that they have had. */

/** Text and numbers; "" for anything that people can't read. */
export const wordOf = (value: unknown): string =>
  typeof value === 'string' ? value.trim() : Number.isFinite(value) ? String(value) : ''

/** The first of these fields that says something. */
export const wordIn = (data: unknown, ...names: string[]): string =>
  isRecord(data) ? (names.map((name) => wordOf(data[name])).find(Boolean) ?? '') : ''

/** The first of these fields that holds a list. */
export const listIn = (data: JsonRecord, ...names: string[]): unknown[] =>
  names
    .map((name) => data[name])
    .find((value): value is unknown[] => Array.isArray(value) && value.length > 0) ?? []

export const recordIn = (data: JsonRecord, name: string): JsonRecord =>
  isRecord(data[name]) ? data[name] : {}

export interface Pillar {
  gan: string
  zhi: string
}

const pillarNames = [
  ['year', 'nian'],
  ['month', 'yue'],
  ['day', 'ri'],
  ['hour', 'shi', 'time'],
]

/** The four pillars from the first of the sources that has them, or none. */
export function pillarsIn(...sources: unknown[]): Pillar[] {
  for (const given of sources) {
    const source = typeof given === 'string' ? given.split(/\s+/) : given
    const pillars = Array.isArray(source)
      ? source.slice(0, 4).map(asPillar)
      : isRecord(source)
        ? pillarNames.map((names) => pillarNamed(source, names))
        : []
    if (pillars.some(({ gan }) => gan)) return pillars
  }
  return []
}

function pillarNamed(source: JsonRecord, names: string[]): Pillar {
  for (const name of names) {
    const whole = asPillar(source[name] ?? source[`${name}GanZhi`] ?? source[`${name}GZ`])
    if (whole.gan) return whole
    const gan = wordIn(source, `${name}Gan`)
    if (gan) return { gan, zhi: wordIn(source, `${name}Zhi`) }
  }
  return { gan: '', zhi: '' }
}

const asPillar = (value: unknown): Pillar =>
  isRecord(value)
    ? { gan: wordIn(value, 'gan', 'tg'), zhi: wordIn(value, 'zhi', 'dz') }
    : { gan: wordOf(value).slice(0, 1), zhi: wordOf(value).slice(1, 2) }

export interface Fact {
  label: string
  text: string
}

export function factText(label: string, value: unknown): string {
  if (label === '性别') return genderWord(value)
  return /时间|公历/.test(label) ? datesShown(wordOf(value)) : wordOf(value)
}

/** Pages often keep one thing in several spellings. */
export const isFirstOfLabel = ({ label }: Fact, index: number, facts: Fact[]): boolean =>
  facts.findIndex((other) => other.label === label) === index

/** What these fields say, under the names that people know them by. */
export const factsIn = (data: JsonRecord, labels: Record<string, string>): Fact[] =>
  Object.entries(labels)
    .map(([name, label]) => ({ label, text: factText(label, data[name]) }))
    .filter(({ text }) => text)
    .filter(isFirstOfLabel)
