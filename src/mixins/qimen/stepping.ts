import type { CastTime } from '@contracts/calendar'
import { defineComponent } from 'vue'
import { castTimeOf } from '@/utils/dates/cast-time'
import { addDays, addShichen } from '@/utils/dates/dates'
import { privateState } from '../private-state'

/** A moment under the names that it has on a page. */
export const momentFields = ({ year, month, day, hour, minute, sunAhead, zoneAhead = 0 }: CastTime) => ({
  currentYear: year,
  currentMonth: month,
  currentDay: day,
  currentHour: hour,
  currentMinute: minute,
  sunAhead,
  zoneAhead,
})

const askedOf = privateState(() => ({ moment: null as CastTime | null }))

/**
 * The moment on a Qimen page, which steps by a day or a double hour. `showMoment` asks for the chart of another moment;
 * once that stands on the page it calls `setMoment`, so that a step that fails leaves everything as it was. Quick steps
 * count from the moment that was asked for last.
 */
export const qimenStepping = <Page>(showMoment: (page: Page, moment: CastTime) => Promise<unknown>) =>
  defineComponent({
    data: () => momentFields(castTimeOf([0, 0, 0, 0, 0])),
    computed: {
      moment(): CastTime {
        const { currentYear: year, currentMonth: month, currentDay: day } = this
        const { currentHour: hour, currentMinute: minute, sunAhead, zoneAhead } = this
        return { year, month, day, hour, minute, sunAhead, zoneAhead }
      },
    },
    methods: {
      setMoment(moment: CastTime): void {
        Object.assign(this, momentFields(moment))
      },
      async stepTo(stepFrom: (moment: CastTime) => CastTime): Promise<void> {
        const asked = askedOf(this)
        const moment = (asked.moment = stepFrom(asked.moment ?? this.moment))
        await showMoment(this as Page, moment)
        if (asked.moment === moment) asked.moment = null
      },
      onPrevDay(): void {
        void this.stepTo((moment) => ({ ...moment, ...addDays(moment, -1) }))
      },
      onNextDay(): void {
        void this.stepTo((moment) => ({ ...moment, ...addDays(moment, 1) }))
      },
      /** So many double hours on, or back. */
      stepJu(count: number): void {
        void this.stepTo((moment) => addShichen(moment, count))
      },
      onPrevJu(): void {
        this.stepJu(-1)
      },
      onNextJu(): void {
        this.stepJu(1)
      },
    },
  })
