import type { DayDate, MinuteDate } from '@contracts/calendar'
import { readZeriLuckyMonths, readZeriMeta, type ZeriLuckyMonths, type ZeriMeta } from '@contracts/zeri'
import { defineComponent } from 'vue'
import { computeChart } from '@/services/charts/chart-compute'
import { reportBug } from '@/utils/app/crash-reporter'
import { isoDate, readDate } from '@/utils/dates/dates'
import { person } from './person'

const monthsText = (months: number[]) => months.map((month) => `${month}月`).join('、') || '无'

/** What days are wanted for. A marriage also asks for the spouse, and looks at the bride's lucky months. */
export const undertaking = defineComponent({
  mixins: [person],
  data: () => ({
    zeriMeta: null as ZeriMeta | null,
    zeriMetaFailed: false,
    activeCategoryIndex: 0,
    selectedEvent: '',
    /** With the date that it was asked for. */
    luckyInfo: null as (ZeriLuckyMonths & { date: string }) | null,
  }),
  computed: {
    isMarriage(): boolean {
      return this.zeriMeta?.marriageEvents.includes(this.selectedEvent) ?? false
    },
    /** Never the groom's: a woman who has only given his birthday has given none of hers. */
    brideDate(): string {
      const date = this.gender === 'female' ? this.born.date : this.spouseDate
      return this.isMarriage && date ? isoDate(date) : ''
    },
    /** Another minute of the same day may be another year. */
    brideBirth(): (DayDate & { birthClock?: MinuteDate; birthPlace?: string }) | null {
      const date = readDate(this.brideDate)
      const birthClock = this.gender === 'female' ? this.birthClock : null
      return date && { ...date, ...(birthClock && { birthClock, birthPlace: this.born.place }) }
    },
    luckyMonthTip(): string {
      if (!this.isMarriage) return ''
      const { luckyInfo } = this
      if (!luckyInfo?.zodiac || luckyInfo.date !== this.brideDate) return '填了女方生日，可看出嫁的大利月'
      const { zodiac, big, small } = luckyInfo
      return `女命属${zodiac}：大利月 ${monthsText(big)}，小利月 ${monthsText(small)}（农历）`
    },
  },
  watch: {
    brideBirth(birth: DayDate | null) {
      if (birth) void this.loadLuckyMonths(this.brideDate)
    },
  },
  methods: {
    async loadZeriMeta() {
      this.zeriMetaFailed = false
      try {
        this.zeriMeta = await computeChart('zeri', { action: 'meta' }, { read: readZeriMeta })
        if (!this.selectedEvent) this.onCategoryTap(this.activeCategoryIndex)
      } catch (error) {
        reportBug(error)
        this.zeriMetaFailed = true
      }
    },
    /** Without them the line above goes on asking for the bride's birthday, and the search works all the same. */
    async loadLuckyMonths(date: string) {
      const birth = this.brideBirth
      try {
        const months = await computeChart(
          'zeri',
          { action: 'luckyMonths', ...(birth ?? readDate(date)!) },
          { read: readZeriLuckyMonths, silent: true },
        )
        if (this.brideBirth === birth) this.luckyInfo = { ...months, date }
      } catch (error) {
        reportBug(error)
      }
    },
    onCategoryTap(index: number) {
      this.activeCategoryIndex = index
      this.selectedEvent = this.zeriMeta?.categories[index]?.items[0] ?? ''
    },
    onEventTap(event: string) {
      this.selectedEvent = this.selectedEvent === event ? '' : event
    },
  },
})
