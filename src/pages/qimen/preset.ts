import type { CastTime, MinuteDate } from '@contracts/calendar'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { aheadIn } from '@/utils/dates/cast-time'
import { daysInMonth } from '@/utils/dates/dates'
import { juNames } from '@/utils/methods/qimen-cast'
import { lastYear } from '@contracts/calendar'

/** With what another page opens the form. */
export interface QimenPreset {
  matter: string
  /** Null: the clock's. */
  moment: CastTime | null
  customJu: string
}

export function readPreset(query: PageQuery): QimenPreset {
  const ju = decodeQuery(query.presetJu)
  return {
    matter: decodeQuery(query.matter),
    moment: readMoment(query),
    customJu: Object.values(juNames).flat().includes(ju) ? ju : '',
  }
}

function readMoment(query: PageQuery): CastTime | null {
  const part = (name: keyof MinuteDate, first: number, last: number) => {
    const read = Number.parseInt(query[name] ?? '', 10)
    return read >= first && read <= last ? read : NaN
  }
  const [year, month, hour, minute] = [
    part('year', 1900, lastYear),
    part('month', 1, 12),
    part('hour', 0, 23),
    part('minute', 0, 59),
  ]
  // Somebody may step on by a month from the 31st.
  const day = Math.min(part('day', 1, 31), daysInMonth(year, month))
  const moment = { year, month, day, hour, minute, ...aheadIn(query) }
  return Object.values(moment).some(Number.isNaN) ? null : moment
}
