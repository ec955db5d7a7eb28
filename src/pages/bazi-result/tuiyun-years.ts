import { defineComponent } from 'vue'
import type { BaziTuiyunPage } from '@contracts/bazi/assist'
import { feedback } from '@/host/feedback'
import { privateState } from '@/mixins/private-state'
import { birth } from './birth'
import { castOf, request } from './request'

const yearsOnPage = 5

const shownOf = privateState(() => ({ start: null as number | null }))

/** The first year of the page before or after the shown one. Nothing was to be told before the birth. */
function pageStart(shown: number | null, step: -1 | 1, thisYear: number, birthYear: number): number {
  if (step > 0) return shown === null ? thisYear + 1 : shown + yearsOnPage
  return Math.max(birthYear, shown === null ? thisYear - yearsOnPage + 1 : shown - yearsOnPage)
}

/** 推运占 for five years at a time. */
export const tuiyunYears = defineComponent({
  mixins: [birth, request],
  data: () => ({
    showTuiyunYears: false,
    tuiyunYearsList: [] as BaziTuiyunPage['tuiyunYearsList'],
    tuiyunYearsTitle: '',
    /** The open row, -1 for none. */
    tuiyunDetailIndex: -1,
  }),
  watch: {
    // Another hour is another birth.
    timestamp: 'onHideTuiyunYears',
  },
  methods: {
    onTuiyunPrevFiveYears(): void {
      this.turnTuiyunPage(-1)
    },
    onTuiyunNextFiveYears(): void {
      this.turnTuiyunPage(1)
    },
    turnTuiyunPage(step: -1 | 1): void {
      const { birthYear, birthLunarMonth, birthLunarDay, currentYear } = this
      if (!birthYear || !birthLunarMonth || !birthLunarDay) return feedback.toast('缺少出生信息')
      void this.loadTuiyunYears(pageStart(shownOf(this).start, step, currentYear, birthYear))
    },
    async loadTuiyunYears(startYear: number): Promise<void> {
      const { request } = castOf(this)
      if (!request) return
      await this.askBazi('tuiyun', {
        request: { ...request, action: 'tuiyun' as const, startYear },
        show: ({ tuiyunYearsList, tuiyunYearsTitle }) => {
          shownOf(this).start = startYear
          Object.assign(this, { tuiyunYearsList, tuiyunYearsTitle })
          this.showTuiyunYears = true
          this.tuiyunDetailIndex = -1
        },
        again: () => this.loadTuiyunYears(startYear),
        failure: '推运加载失败，请重试',
      })
    },
    onHideTuiyunYears(): void {
      this.dropAnswers('tuiyun')
      shownOf(this).start = null
      this.showTuiyunYears = false
      this.tuiyunDetailIndex = -1
    },
    onToggleTuiyunDetail(index: number): void {
      this.tuiyunDetailIndex = this.tuiyunDetailIndex === index ? -1 : index
    },
  },
})
