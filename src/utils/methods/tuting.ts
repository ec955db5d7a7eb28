import type { MinuteDate } from '@contracts/calendar'
import type { TutingRequest } from '@contracts/tuting'
import { addMinutes, readClock, readDate } from '@/utils/dates/dates'

export const tutingHistoryKey = 'tuting_secret_history'

/** As the form, the records and the page's address name it. */
export interface TutingQuestion {
  surname: string
  /** "1990-01-01" and "12:00" */
  birthDate: string
  birthTime: string
  queryDate: string
  /** "1" where the clock of that summer was an hour ahead and has been put back. */
  dst?: string
  /** See `CastTime`. */
  sunAhead?: number
}

/** The clock of a summer birth, as it was told. Null where nothing was put back. */
export function summerClockOf({
  birthDate,
  birthTime,
  dst,
}: Pick<TutingQuestion, 'birthDate' | 'birthTime' | 'dst'>): MinuteDate | null {
  const [date, time] = [readDate(birthDate), readClock(birthTime)]
  return date && time && dst === '1' ? addMinutes({ ...date, ...time }, 60) : null
}

/** The year is asked about at noon, whatever the time. */
export const tutingRequestOf = ({
  surname,
  birthDate,
  birthTime,
  queryDate,
  sunAhead,
}: TutingQuestion): TutingRequest => ({
  birthDate: `${birthDate}T${birthTime || '12:00'}:00`,
  queryDate: `${queryDate}T12:00:00`,
  surname,
  ...(sunAhead && { sunAhead }),
})
