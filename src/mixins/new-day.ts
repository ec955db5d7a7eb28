import { defineComponent } from 'vue'
import { currentDateParts, isoDate } from '@/utils/dates/dates'
import { autoTimeRefreshMixin } from './auto-time-refresh'

const currentDay = () => isoDate(currentDateParts())

/**
 * For a page that says something of today: it may stay open overnight, or be come back to after days. The page brings its
 * new day in `onNewDay`, which is told the one before.
 */
export const newDay = defineComponent({
  mixins: [autoTimeRefreshMixin],
  data: () => ({ today: currentDay() }),
  methods: {
    autoTimeRefresh(): void {
      const before = this.today
      this.today = currentDay()
      if (this.today !== before) this.onNewDay(before)
    },
    onNewDay(_before: string): void {},
  },
})
