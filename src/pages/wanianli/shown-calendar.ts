import type { CalendarDayInfo, DayDate, MonthCell } from '@contracts/calendar'
import { defineComponent, markRaw } from 'vue'
import { calendarRequestMixin } from '@/mixins/calendar-request'
import { newDay } from '@/mixins/new-day'
import { requestCalendarAction } from '@/services/dates/calendar'
import { reportBug } from '@/utils/app/crash-reporter'
import { addDays, addMonths, currentDateParts, isoDate, readDate, type Month } from '@/utils/dates/dates'
import { firstAlmanacYear, lastYear } from '@contracts/calendar'

/** Null beyond the years of the calendar. */
export function monthAfter(month: Month, by: number): Month | null {
  const next = addMonths(month, by)
  return next.year < firstAlmanacYear || next.year > lastYear ? null : next
}

const monthKey = ({ year, month }: Month, showReligious: boolean) => `${year}-${month}-${showReligious}`

/** Which month and day the page shows, and what the server says of them. */
export const shownCalendar = defineComponent({
  mixins: [calendarRequestMixin, newDay],
  data() {
    const today = currentDateParts()
    return {
      currentYear: today.year,
      currentMonth: today.month,
      selectedDate: isoDate(today),
      /** Adds the lesser festivals to the grid and the day. */
      showReligious: false,
      calendarMonths: {} as Record<string, MonthCell[]>,
      selectedInfo: null as CalendarDayInfo | null,
      /** Whose almanac it is: while another day's comes, the old one stays with its own date. */
      infoDate: '',
      /** Whose hours a journey is read from: for today that is the next day's from 23:00 on. */
      travelInfo: null as CalendarDayInfo | null,
    }
  },
  computed: {
    /** The shown month between its neighbours. */
    months(): (Month & { cells: MonthCell[] })[] {
      const shown = { year: this.currentYear, month: this.currentMonth }
      return [-1, 0, 1].flatMap((by) => {
        const month = monthAfter(shown, by)
        return month ? [{ ...month, cells: this.cellsOf(month) }] : []
      })
    },
  },
  methods: {
    /** Without the lesser festivals rather than none, until the others come. */
    cellsOf(month: Month): MonthCell[] {
      const { calendarMonths, showReligious } = this
      return (
        calendarMonths[monthKey(month, showReligious)] ??
        calendarMonths[monthKey(month, !showReligious)] ??
        []
      )
    },
    /**
     * A newer call takes over, so that only the last wish is shown. What is to happen when month and day are there also
     * happens after a retry.
     */
    loadShown(whenThere: () => void): void {
      const { currentYear: year, currentMonth: month, selectedDate, showReligious } = this
      void this.calendarTask('shown', async (wait) => {
        const showMonth = async () => {
          const cells = await wait(requestMonth({ year, month }, showReligious))
          this.calendarMonths[monthKey({ year, month }, showReligious)] = markRaw(cells)
        }
        const showDay = async () => {
          const date = readDate(selectedDate)!
          const travelDate =
            currentDateParts().hour === 23 && selectedDate === this.today ? addDays(date, 1) : date
          const [info, travelInfo] = await wait(
            Promise.all([requestDay(date, showReligious), requestDay(travelDate, showReligious)]),
          )
          Object.assign(this, { selectedInfo: info, travelInfo })
          this.infoDate = selectedDate
        }
        await Promise.all([showMonth(), showDay()])
        whenThere()
        void this.keepNeighboursReady({ year, month }, showReligious)
      })
    },
    /** Asks ahead for what one step shows, so that the step is instant. Whatever fails is asked for again then. */
    async keepNeighboursReady(shown: Month, showReligious: boolean): Promise<void> {
      for (const by of [1, -1]) {
        const month = monthAfter(shown, by)
        if (!month) continue
        const first = { ...month, day: 1 }
        await Promise.all([
          requestMonth(month, showReligious).then((cells) => {
            this.calendarMonths[monthKey(month, showReligious)] = markRaw(cells)
          }),
          requestDay(first, showReligious),
          requestCalendarAction('quji', first, { contentVersion: 'quji-v1' }),
        ]).catch(reportBug)
      }
    },
  },
})

const requestMonth = (month: Month, showReligious: boolean) =>
  requestCalendarAction('month', { ...month, day: 1 }, { showReligious, clock: currentDateParts() })

const requestDay = (date: DayDate, showReligious: boolean) =>
  requestCalendarAction('day', date, { showReligious })
