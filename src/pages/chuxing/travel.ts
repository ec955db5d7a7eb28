import type { ChuxingShichenEntry, DayDate, MinuteDate } from '@contracts/calendar'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { decodeQuery } from '@/host/pages'
import { chartCase, type CaseOfChart } from '@/mixins/chart-case'
import { autoTimeRefreshMixin } from '@/mixins/auto-time-refresh'
import { beginCalendarRequest, calendarRequestMixin } from '@/mixins/calendar-request'
import { requestCalendarAction } from '@/services/dates/calendar'
import { clockText, currentDateParts, isoDate } from '@/utils/dates/dates'
import { datesShown } from '@/utils/dates/shown-time'

const emptyEntry = (): ChuxingShichenEntry => ({
  zhi: '',
  timeRange: '',
  isJi: false,
  isCurrent: false,
  totalNumber: 0,
  duanyu: '',
})

/** "2026年1月3日" */
function readDay(text: string): DayDate | null {
  const [year, month, day] = (text.match(/\d+/g) ?? []).map(Number)
  return year && month && day ? { year, month, day } : null
}

const luckWord = ({ isJi }: ChuxingShichenEntry) => (isJi ? '宜' : '忌')

/** The double hours of a day as they suit a journey. They follow the clock until somebody chooses a day or an hour. */
export const travel = defineComponent({
  mixins: [autoTimeRefreshMixin, calendarRequestMixin, chartCase],
  data: () => ({
    selectedDate: '',
    lunarDate: '',
    weekDay: '',
    /** Year 0: nothing is there yet. */
    paipanY: 0,
    paipanMo: 1,
    paipanD: 1,
    paipanH: 0,
    paipanMi: 0,
    ganzhiDay: '',
    baseNumber: 0,
    /** The chosen double hour. */
    currentShichen: '',
    currentShichenValue: 0,
    shichenList: [] as ChuxingShichenEntry[],
    currentResult: emptyEntry(),
    datePickerVisible: false,
    /** From the page's address. */
    openedAt: '',
  }),
  computed: {
    dtDateStr(): string {
      const { paipanY: year, paipanMo: month, paipanD: day } = this
      return year ? isoDate({ year, month, day }) : ''
    },
    dateDisplay(): string {
      const { dtDateStr, paipanH: hour, paipanMi: minute, weekDay } = this
      return dtDateStr && datesShown(`${dtDateStr} ${clockText({ hour, minute })} ${weekDay}`)
    },
    /** What is judged: a day and one of its double hours. */
    dateStr(): string {
      return `${this.selectedDate} ${this.currentShichen}时`
    },
  },
  watch: {
    // A case is of one double hour.
    dateStr() {
      this.savedCaseId = null
    },
  },
  onLoad({ timestamp = '', day = '', hour = '' }) {
    this.openedAt = timestamp
    const date = readDay(decodeQuery(day))
    if (!date) return
    // A case is looked at again.
    this.pauseAutoTimeRefresh()
    void this.calculateChuxing({ ...date, hour: 0, minute: 0 }, decodeQuery(hour))
  },
  methods: {
    autoTimeRefresh(): void {
      if (!this.datePickerVisible) void this.initWithCurrentTime()
    },
    initWithCurrentTime(): Promise<unknown> {
      const now = new Date()
      return this.calculateChuxing({ ...currentDateParts(now), minute: now.getMinutes() })
    },
    /** What is on the screen stays until the answer is there. With a branch its double hour is shown. */
    calculateChuxing(date: MinuteDate, chosen = ''): Promise<unknown> {
      return this.calendarTask(
        'calculateChuxing',
        async (wait) => {
          const answer = await wait(requestCalendarAction('travel', date))
          Object.assign(this, answer, { paipanMi: date.minute })
          const entry = answer.shichenList.find(({ zhi }) => zhi === chosen)
          if (entry) this.showEntry(entry)
        },
        { silent: this.paipanY > 0 },
      )
    },
    showEntry(entry: ChuxingShichenEntry): void {
      this.currentShichen = entry.zhi
      this.currentResult = entry
    },
    showDetail(index: number): void {
      const entry = this.shichenList[index]
      if (!entry) return
      this.pauseAutoTimeRefresh()
      // A refresh under way would take the choice back.
      beginCalendarRequest(this, 'calculateChuxing')
      this.showEntry(entry)
    },
    showDatePicker(): void {
      this.datePickerVisible = !this.datePickerVisible
    },
    hideDatePicker(): void {
      this.datePickerVisible = false
    },
    async onCalendarSelect(date: DayDate): Promise<void> {
      this.pauseAutoTimeRefresh()
      const { paipanH, paipanMi: minute, currentShichen } = this
      // At 23:00 the next day's hours begin, and somebody asks late in the evening about the day that he chose.
      const hour = paipanH === 23 ? 0 : paipanH
      await this.calculateChuxing({ ...date, hour, minute }, currentShichen)
      this.hideDatePicker()
    },
    goToToday(): void {
      this.hideDatePicker()
      this.resumeAutoTimeRefresh()
    },
    caseOfChart(): CaseOfChart {
      const { dateStr, lunarDate, ganzhiDay, baseNumber, currentShichen: shichen, currentResult } = this
      const { openedAt } = this
      const { totalNumber, isJi, duanyu } = currentResult
      return {
        storageKey: 'chuxingCaseList',
        caseDraft: {
          matter: `${shichen}时出行`,
          judgment: `${luckWord(currentResult)}出行（总数${totalNumber}）：${duanyu}`,
          feedback: '',
        },
        baseData: {
          type: 'chuxing_case',
          dateStr,
          openedAt,
          lunarDate,
          ganzhiDay,
          baseNumber,
          shichen,
          totalNumber,
          isJi,
        },
      }
    },
    /** Named by its visit, day and hour: what was said of one must not appear under another. */
    getAiPanData(): JsonRecord {
      const { dateStr, lunarDate, ganzhiDay, baseNumber, currentResult, shichenList, openedAt } = this
      return { dateStr, openedAt, lunarDate, ganzhiDay, baseNumber, currentResult, shichenList }
    },
  },
})
