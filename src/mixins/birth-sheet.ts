import { defineComponent } from 'vue'
import type { DateTimePick } from '@/utils/dates/date-time-pick'
import type { ClockTime } from '@/utils/people/birth'

/** The sheet of a form that keeps a birth. An hour that nobody told isn't kept either: every later chart would believe it. */
export const birthSheet = defineComponent({
  data: () => ({
    showBirthSheet: false,
    /** Whoever takes 时辰不详 back is asked for the hour, which stays unknown until he tells it. */
    isHourAsked: false,
    /** The last one told, for whoever takes 时辰不详 back. */
    lastClock: null as ClockTime | null,
  }),
  methods: {
    openBirthSheet(isHourAsked = false): void {
      Object.assign(this, { isHourAsked, showBirthSheet: true })
    },
    /** A date that is typed alone leaves the hour as it was, known or not. */
    clockPicked(
      { hour, minute, isDateAlone }: DateTimePick,
      before: ClockTime | null,
      isTimeShown: boolean,
    ): ClockTime | null {
      this.showBirthSheet = false
      return isTimeShown && !isDateAlone ? { hour, minute } : before
    },
    /** What is known of the hour once 时辰不详 has been switched. */
    clockSwitched(isUnknown: boolean, before: ClockTime | null): ClockTime | null {
      if (isUnknown) {
        this.lastClock = before
        return null
      }
      if (!this.lastClock) this.openBirthSheet(true)
      return this.lastClock
    },
  },
})
