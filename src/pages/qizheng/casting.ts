import { readQizhengChart, type QizhengChart, type QizhengChartRequest } from '@contracts/qizheng'
import { defineComponent } from 'vue'
import { showFault } from '@/components/form/ask-for'
import { forEachAccount } from '@/mixins/for-one-account'
import { lateAnswers } from '@/mixins/late-answers'
import { computeChart } from '@/services/charts/chart-compute'
import { failureText } from '@/services/charts/failure-text'
import { genderSign } from '@/utils/people/genders'
import { getLastInput, saveLastInput, type QizhengInput } from './last-input'

/** The form and the chart that was cast from it. A chart never outlives a change of the form. */
export const casting = defineComponent({
  mixins: [lateAnswers, forEachAccount],
  data: () => ({
    ...getLastInput(),
    loading: false,
    error: '',
    chart: null as QizhengChart | null,
  }),
  computed: {
    /** Another one after each change. */
    input(): QizhengInput {
      const { date, time, place, gender, ketuMode } = this
      return { date, time, place, gender, ketuMode }
    },
    /** Null until the form is complete. */
    request(): QizhengChartRequest | null {
      const { place, ...rest } = this.input
      return rest.date && place ? { ...rest, ...place, gender: genderSign(rest.gender) } : null
    },
    dateError(): string {
      return this.date ? '' : this.error
    },
    placeError(): string {
      return this.date && !this.place ? this.error : ''
    },
  },
  watch: {
    input() {
      this.clearChart()
    },
  },
  methods: {
    onOtherAccount(): void {
      // The birth that stands here is somebody else's client.
      this.clearChart()
      Object.assign(this, getLastInput())
    },
    clearChart(): void {
      this.dropAnswers()
      this.loading = false
      this.error = ''
      this.chart = null
    },
    async submit(): Promise<void> {
      const { request } = this
      if (!request) {
        this.error = this.date ? '请先选择出生地点' : '请先选择出生日期与时辰'
        return showFault(this)
      }
      this.error = ''
      this.loading = true
      saveLastInput({ ...this.input, timeHint: this.timeHint })
      const isWanted = this.expectAnswer('chart')
      try {
        const chart = await computeChart('qizheng', request, { read: readQizhengChart })
        if (isWanted()) this.chart = chart
      } catch (error) {
        if (!isWanted()) return
        this.chart = null
        this.error = failureText(error, '排盘失败，请稍后重试')
      }
      if (isWanted()) this.loading = false
    },
  },
})
