import type { Body } from 'astronomy-engine'
import type { AstrologyPointKey } from '../../../../contracts/astrology.ts'
import { momentAt, solarText, type ClockMoment } from '../../../calendar/moment.ts'
import { longitudeAt, speedAt } from '../positions.ts'
import { angleTo } from '../zodiac.ts'
import type { ReadableChart } from './standing.ts'

/** How long a planet stays at a place in the sky. */

const minuteMs = 60_000
const dayMs = 1440 * minuteMs

/** Days between two looks: short enough that no planet comes and goes unseen. */
const stepDays: Partial<Record<AstrologyPointKey, number>> = {
  Sun: 1,
  Moon: 0.1,
  Mercury: 0.5,
  Venus: 1,
  Mars: 2,
}
const slowStepDays = 4

export interface Stay {
  /** When it is closest to exact, as long as that lies ahead. */
  exact?: Date
  end: Date
  /** When it comes back within a year after the end. */
  again?: Date
}

export type StayOf = (key: AstrologyPointKey, longitude: number, reach: number) => Stay

/** For a moment at which a planet is within reach of a longitude. Looks at each day of the sky only once. */
export function staysFrom(from: Date): StayOf {
  const seen = new Map<string, number>()
  return (key, longitude, reach) =>
    stayIn(longitude, reach, from, (stepDays[key] ?? slowStepDays) * dayMs, (ms) => {
      const name = `${key}${ms}`
      const known = seen.get(name) ?? longitudeAt(key as Body, new Date(ms))
      seen.set(name, known)
      return known
    })
}

/** Between two moments the one from which on something is so. */
function sinceWhen(from: number, to: number, isSo: (ms: number) => boolean): Date {
  while (to - from > 5 * minuteMs) {
    const middle = (from + to) / 2
    if (isSo(middle)) to = middle
    else from = middle
  }
  return new Date(to)
}

function stayIn(
  longitude: number,
  reach: number,
  from: Date,
  step: number,
  longitudeOn: (ms: number) => number,
): Stay {
  const distanceAt = (ms: number) => angleTo(longitude, longitudeOn(ms))
  const isWithin = (distance: number) => Math.abs(distance) <= reach
  let at = from.getTime()
  let distance = distanceAt(at)
  let exact: Date | undefined
  let end: Date | undefined
  // Nothing stays for longer than Saturn takes for its whole round.
  const last = at + 11_000 * dayMs
  while (at < last) {
    const next = distanceAt(at + step)
    const between = (isSo: (distance: number) => boolean) =>
      sinceWhen(at, at + step, (ms) => isSo(distanceAt(ms)))
    if (!end) {
      if (!exact && distance * next <= 0) exact = between((each) => each * next >= 0)
      if (!isWithin(next)) end = between((each) => !isWithin(each))
    } else if (isWithin(next)) return { exact, end, again: between(isWithin) }
    else if (at > end.getTime() + 365 * dayMs || Math.abs(next) > reach + 15) break
    at += step
    distance = next
  }
  return { exact, end: end ?? new Date(last) }
}

function aheadMs({ offset }: Pick<ReadableChart, 'offset'>): number {
  const [hours, minutes] = offset.slice(1).split(':').map(Number) as [number, number]
  return (offset.startsWith('-') ? -1 : 1) * (hours * 60 + minutes) * minuteMs
}

/** On the clock of a chart's place. */
export const clockAt = (chart: Pick<ReadableChart, 'offset'>, date: Date): ClockMoment =>
  momentAt(date.getTime() + aheadMs(chart))

/** "2027年3月上旬" where the chart is. */
export function dateText(chart: Pick<ReadableChart, 'offset'>, date: Date): string {
  const { year, month, day } = clockAt(chart, date)
  return `${year}年${month}月${['上旬', '中旬', '下旬'][Math.min(2, Math.floor((day - 1) / 10))]}`
}

/** The day, for what moves on within weeks. */
export const dayText = (chart: Pick<ReadableChart, 'offset'>, date: Date): string =>
  solarText(clockAt(chart, date))

/** The moment of a chart's sky, which its answer has as "2026-06-14 19:54". */
export const instantOf = ({ utc }: { utc: string }): Date => new Date(`${utc.replace(' ', 'T')}Z`)

/** The moment that a chart was asked for. The sky of a progressed one is another. */
export const askedInstantOf = (chart: ReadableChart): Date =>
  new Date(Date.parse(`${chart.moment.date}T${chart.moment.time}Z`) - aheadMs(chart))

/** When a planet that goes backwards turns round. */
export function turnAfter(key: AstrologyPointKey, from: Date): Date {
  const step = (key === 'Mercury' ? 1 : slowStepDays) * dayMs
  const isForward = (ms: number) => speedAt(key as Body, new Date(ms)) > 0
  let ms = from.getTime()
  while (!isForward(ms + step)) ms += step
  return sinceWhen(ms, ms + step, isForward)
}
