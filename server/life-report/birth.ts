import type { VipReportForm } from '../../contracts/life-report.ts'
import { standardTime } from '../calendar/birth-clock.ts'
import type { Moment } from '../calendar/moment.ts'

type AskedBirth = Pick<
  VipReportForm,
  'year' | 'month' | 'day' | 'hour' | 'minute' | 'hourIdx' | 'city' | 'dstNoAdjust'
>

/** Older apps tell the double hour alone. Its middle stands for it, but for 子, whose two halves they mix. */
const clockOf = ({ hour, minute, hourIdx }: AskedBirth): Pick<Moment, 'hour' | 'minute'> | null => {
  if (hour !== null) return { hour, minute: minute ?? 0 }
  return hourIdx ? { hour: (hourIdx - 1) * 2, minute: hourIdx === 1 ? 30 : 0 } : null
}

/** On standard time. Noon stands for an hour that nobody knows. */
export function birthOf(form: AskedBirth): { birth: Moment; isHourKnown: boolean; isSummerTime: boolean } {
  const { year, month, day, city, dstNoAdjust } = form
  const clock = clockOf(form)
  const shown: Moment = { year, month, day, ...(clock ?? { hour: 12, minute: 0 }) }
  const { isSummer, ...standard } = standardTime(shown, city)
  const isSummerTime = clock !== null && !dstNoAdjust && isSummer
  const birth = isSummerTime ? standard : { ...shown, sunAhead: standard.sunAhead }
  return { birth, isHourKnown: clock !== null, isSummerTime }
}
