import {
  readZeriCalendar,
  readZeriResults,
  type ZeriCalendarDay,
  type ZeriDayResult,
  type ZeriSearchParams,
} from '@contracts/zeri'
import { defineComponent } from 'vue'
import { askFor } from '@/components/form/ask-for'
import { feedback } from '@/host/feedback'
import { computeChart } from '@/services/charts/chart-compute'
import { pageFailureText } from '@/services/charts/failure-text'
import { addDays, addMonths, currentDateParts, type Month } from '@/utils/dates/dates'
import { hourSent } from './birth-hour'
import { undertaking } from './undertaking'
import { genderNumber } from '@/utils/people/genders'

/** A quick answer shows no mask at all. */
const maskDelayMs = 250
/** The server takes no more at once. */
const mostMonths = 12
/** A year may have two hundred lucky days, and the best come first. */
const cardsAtOnce = 20

const monthText = ({ year, month }: Month) => `${year}-${String(month).padStart(2, '0')}`

export const readMonth = (text: string): Month => {
  const [year = 0, month = 0] = text.split('-').map(Number)
  return { year, month }
}

const monthName = (text: string) => {
  const { year, month } = readMonth(text)
  return `${year}年${month}月`
}

/** Asks for the lucky days of some months, and shows them in a calendar and one by one. */
export const finding = defineComponent({
  mixins: [undertaking],
  data() {
    const now = currentDateParts()
    return {
      startMonth: monthText(now),
      endMonth: monthText(addMonths(now, 2)),
      searching: false,
      searchDone: false,
      results: [] as ZeriDayResult[],
      /** What the results are for; the form may say something else by now. */
      resultsTitle: '',
      resultsHavePerson: false,
      resultsEvent: '',
      aiInput: null as ZeriSearchParams | null,
      /** In ms. */
      searchedAt: 0,
      expandedIndex: -1,
      shownCards: cardsAtOnce,
      showCalendar: false,
      calYear: now.year,
      calMonth: now.month,
      calendarDays: [] as ZeriCalendarDay[],
    }
  },
  computed: {
    /** The form still says what was searched for. */
    isSearched(): boolean {
      return JSON.stringify(this.searchParams()) === JSON.stringify(this.aiInput)
    },
  },
  methods: {
    /** The usual end stays, unless it lies before that month or too far behind it to be searched at once. */
    searchFrom(month: Month) {
      this.onStartMonthChange(month)
      const isNear = this.startMonth <= this.endMonth && !this.isTooLong()
      if (!isNear) this.onEndMonthChange(addMonths(month, 2))
    },
    isTooLong(): boolean {
      return this.endMonth > monthText(addMonths(readMonth(this.startMonth), mostMonths - 1))
    },
    onStartMonthChange(month: Month) {
      this.startMonth = monthText(month)
    },
    onEndMonthChange(month: Month) {
      this.endMonth = monthText(month)
    },
    searchParams(): ZeriSearchParams {
      const [start, end] = [readMonth(this.startMonth), readMonth(this.endMonth)]
      const gender = genderNumber(this.gender)
      const { date, clock, place: birthPlace } = this.born
      // The day pillar of somebody born after 23:00 is that of the next day.
      const birth = date && (clock?.hour === 23 ? addDays(date, 1) : date)
      const spouse = this.isMarriage ? this.spouseDate : null
      return {
        eventName: this.selectedEvent,
        startYear: start.year,
        startMonth: start.month,
        endYear: end.year,
        endMonth: end.month,
        gender,
        ...(birth && { person: { ...birth, hour: hourSent(clock), gender } }),
        ...(this.birthClock && { birthClock: this.birthClock, birthPlace }),
        ...(spouse && { spouse }),
      }
    },
    async doSearch() {
      if (this.searching) return
      // The first choice comes along with the list, and the form shows why there is none.
      if (!this.selectedEvent && !this.zeriMeta) {
        this.searching = true
        await this.loadZeriMeta()
        this.searching = false
        if (!this.zeriMeta) return
      }
      if (!this.selectedEvent) return askFor(this, '择日事项', '请先选择择日事项')
      // Texts such as "2024-03" sort like their months.
      if (this.startMonth > this.endMonth) return feedback.toast('结束月不能早于起始月')
      if (this.isTooLong()) return feedback.toast(`一次最多查询${mostMonths}个月`)
      // What was found before stays under its own title until there is an answer.
      Object.assign(this, { searching: true, expandedIndex: -1 })
      const params = this.searchParams()
      const months = [...new Set([this.startMonth, this.endMonth])].map(monthName).join('至')
      const mask = setTimeout(
        () => feedback.showLoading({ title: '正在为您精选吉日...', mask: true }),
        maskDelayMs,
      )
      try {
        this.results = await computeChart('zeri', { action: 'search', params }, { read: readZeriResults })
        Object.assign(this, {
          searchDone: true,
          resultsTitle: `${params.eventName}吉日 · ${months}`,
          resultsHavePerson: params.person !== undefined,
          resultsEvent: params.eventName,
          aiInput: params,
          searchedAt: Date.now(),
          shownCards: cardsAtOnce,
          showCalendar: true,
          calYear: params.startYear,
          calMonth: params.startMonth,
        })
        void this.loadCalendar()
      } catch (error) {
        feedback.toast(pageFailureText(error, '搜索出错，请重试'))
      } finally {
        clearTimeout(mask)
        feedback.hideLoading()
        this.searching = false
      }
    },
    async loadCalendar() {
      const { calYear: year, calMonth: month } = this
      const lucky = this.results.map(({ dateStr, rating }) => ({ dateStr, rating }))
      try {
        const days = await computeChart(
          'zeri',
          { action: 'calendar', year, month, lucky },
          { read: readZeriCalendar },
        )
        if (year === this.calYear && month === this.calMonth) this.calendarDays = days
      } catch (error) {
        // Rather none than another month's.
        if (year === this.calYear && month === this.calMonth) this.calendarDays = []
        feedback.toast(pageFailureText(error, '日历加载失败'))
      }
    },
    onCalStep(by: number) {
      const { year, month } = addMonths({ year: this.calYear, month: this.calMonth }, by)
      this.calYear = year
      this.calMonth = month
      void this.loadCalendar()
    },
    toggleDetail(index: number) {
      this.expandedIndex = this.expandedIndex === index ? -1 : index
    },
    /** Opens the day's card; false when there is none. */
    expandDay(dateStr: string): boolean {
      const index = this.results.findIndex((result) => result.dateStr === dateStr)
      if (index < 0) return false
      this.expandedIndex = index
      this.shownCards = Math.max(this.shownCards, index + 1)
      return true
    },
    showAllCards() {
      this.shownCards = this.results.length
    },
  },
})
