import type { ClockTime } from '@/utils/people/birth'

/** The search is sent an even hour, which lies in the double hour of the birth: 23:00 to 0:59 is 子. Noon when nobody knows it. */
export const hourSent = (clock: ClockTime | null): number => {
  if (!clock) return 12
  return clock.hour === 23 ? 0 : Math.ceil(clock.hour / 2) * 2
}
