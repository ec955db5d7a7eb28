import { defineComponent } from 'vue'
import type { DateTimePick } from '@/utils/dates/date-time-pick'
import { assumedTimeText } from '@/utils/people/birth'

/** For forms that keep a birth: as long as nobody has said its time, the form owns up to the one that it shows. */
export const assumedTime = defineComponent({
  data: () => ({ isTimeAssumed: false }),
  methods: {
    assumeTime(isTimeAssumed: boolean): void {
      this.isTimeAssumed = isTimeAssumed
    },
    /** Over a birth whose time is known one may type another date: the time stays known. */
    noteTimeOf({ isDateAlone }: DateTimePick, isFirstBirth: boolean): void {
      this.assumeTime(isDateAlone && (this.isTimeAssumed || isFirstBirth))
    },
    assumedTimeHint(clock: string): string {
      return this.isTimeAssumed ? assumedTimeText(clock) : ''
    },
  },
})
