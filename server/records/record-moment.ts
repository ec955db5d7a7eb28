import { isRecord, type JsonRecord } from '../../contracts/read.ts'
import { assumedTimeOf } from '../../contracts/records/assumed-time.ts'
import { addMinutes, isoDate, momentAt, readMoment, twoDigits, type Moment } from '../calendar/moment.ts'
import { datePillars, pillarsBySun, type FourPillars } from '../calendar/pillars.ts'
import { readWhen } from '../methods/liuyao/cast.ts'

/**
 * For which moment a record's chart was drawn, so that it can be drawn again by hand. Each method keeps it under names of
 * its own, and only some of them as text that people read.
 */
export interface RecordMoment {
  label: '时间' | '出生时间'
  /** "2026-12-31 15:20"; empty where only the pillars were typed. */
  clock: string
  /** "丙午 庚子 癸巳 庚申"; without the last where nobody knows the hour. */
  pillars: string
}

export function momentOf(type: string, record: JsonRecord): RecordMoment | null {
  try {
    return birthOf(type, record) ?? castOf(record)
  } catch {
    // A date that doesn't exist, from an older app or a device that was tampered with: the rest is still worth printing.
    return null
  }
}

const clockPattern = /^(\d{4})-(\d{1,2})-(\d{1,2})[ T](\d{1,2}):(\d{2})$/

function clockIn(value: unknown): Moment | null {
  const [, year, month, day, hour, minute] = clockPattern.exec(typeof value === 'string' ? value : '') ?? []
  return year ? readMoment({ year, month, day, hour, minute }) : null
}

const partsIn = (from: JsonRecord): Moment | null =>
  ['year', 'month', 'day', 'hour'].every((name) => /^\d+$/.test(String(from[name])))
    ? readMoment({ ...from, minute: from.minute ?? 0, sunAhead: 0 })
    : null

/** By how many minutes the sundial that was read is ahead, see `pillarsBySun`. Older records have it with the city. */
function sunAheadIn({ sunAhead, trueSolarInfo }: JsonRecord): number {
  const ahead = Number(sunAhead) || (isRecord(trueSolarInfo) && Number(trueSolarInfo.timeDiff)) || 0
  return Math.round(ahead)
}

const wordsOf = ({ year, month, day, hour }: FourPillars): string =>
  [year, month, day, hour].filter(Boolean).join(' ')

const clockWords = (moment: Moment): string =>
  `${isoDate(moment)} ${twoDigits(moment.hour)}:${twoDigits(moment.minute)}`

function birthOf(type: string, record: JsonRecord): RecordMoment | null {
  const birth = clockIn(record.birthClock) ?? (type === 'mingpan' ? partsIn(record) : null)
  if (!birth) return null
  const label = '出生时间'
  if (assumedTimeOf(record))
    return { label, clock: isoDate(birth), pillars: wordsOf({ ...datePillars(birth), hour: '' }) }
  const standard = addMinutes(birth, -sunAheadIn(record))
  const pillars = pillarsBySun(standard, birth, record.sect === 2 ? 2 : 1)
  return { label, clock: clockWords(birth), pillars: wordsOf(pillars) }
}

function castOf(record: JsonRecord): RecordMoment | null {
  const label = '时间'
  // 六爻 keeps the whole chart, and 大六壬 the address by which it opens again.
  if (isRecord(record.rawData)) {
    const { at, pillars } = readWhen(record.rawData)
    return pillars.day ? { label, clock: at ? clockWords(at) : '', pillars: wordsOf(pillars) } : null
  }
  const given =
    typeof record.params === 'string' ? Object.fromEntries(new URLSearchParams(record.params)) : {}
  const known = { ...record, ...given }
  const cast =
    clockIn(known.castClock) ??
    partsIn(known) ??
    clockIn(`${String(record.castDate)} ${String(record.castTime)}`) ??
    stampIn(record)
  if (!cast) return null
  const standard = addMinutes(cast, -sunAheadIn(known))
  return { label, clock: clockWords(cast), pillars: wordsOf(pillarsBySun(standard, cast)) }
}

/** Casts of 梅花 and 金口诀 from before they had a clock of their own were made in Beijing, as far as anybody knows. */
const stampIn = ({ timestamp, difen, upperGua }: JsonRecord): Moment | null =>
  Number(timestamp) && (difen || upperGua) ? momentAt(Number(timestamp) + 8 * 3_600_000) : null
