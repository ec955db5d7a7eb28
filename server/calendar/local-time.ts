/** Between the clock of a place and the one moment for all. The zones' history comes with Node. */

const formats = new Map<string, Intl.DateTimeFormat>()

/** Throws a RangeError for a zone that doesn't exist. */
function formatOf(zone: string): Intl.DateTimeFormat {
  const name = zone.toLowerCase()
  const known = formats.get(name)
  if (known) return known
  const format = new Intl.DateTimeFormat('en-US', {
    timeZone: zone,
    hourCycle: 'h23',
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
  })
  formats.set(name, format)
  return format
}

export function isZone(zone: string): boolean {
  try {
    return Boolean(zone && formatOf(zone))
  } catch {
    return false
  }
}

/** What the clock shows, in ms counted as if it were UTC. */
function clockMsAt(zone: string, instant: Date): number {
  const parts = formatOf(zone).formatToParts(instant)
  const part = (type: string) => Number(parts.find((each) => each.type === type)!.value)
  return Date.UTC(part('year'), part('month') - 1, part('day'), part('hour'), part('minute'), part('second'))
}

/** How far the clock of a zone is ahead of UTC, in ms. Before there were zones it has odd seconds. */
export const offsetAt = (zone: string, instant: Date): number =>
  clockMsAt(zone, instant) - Math.floor(instant.getTime() / 1000) * 1000

const dayMs = 86_400_000

/**
 * The moments at which a clock showed a date ("1990-06-15") and a time ("12:00"), the earlier one first: two where it
 * was set back over that time. A time that the clock sprang over counts as if it hadn't yet.
 */
export function instantsOf(zone: string, date: string, time: string): Date[] {
  const shown = Date.parse(`${date}T${time}Z`)
  const [before, after] = [-dayMs, dayMs].map((ms) => offsetAt(zone, new Date(shown + ms))) as [
    number,
    number,
  ]
  const found = [...new Set([before, after])]
    .map((offset) => new Date(shown - offset))
    .filter((instant) => clockMsAt(zone, instant) === shown)
    .sort((one, other) => one.getTime() - other.getTime())
  return found.length ? found : [new Date(shown - before)]
}

/** "+08:00"; seconds only where there are some. */
export function offsetText(zone: string, instant: Date): string {
  const offset = offsetAt(zone, instant)
  const text = new Date(Math.abs(offset)).toISOString().slice(11, 19)
  return (offset < 0 ? '-' : '+') + text.replace(/:00$/, '')
}

/** "2026-06-15 03:54" on the clock of the zone, cut to the minute. */
export const clockText = (zone: string, instant: Date): string =>
  new Date(clockMsAt(zone, instant)).toISOString().slice(0, 16).replace('T', ' ')
