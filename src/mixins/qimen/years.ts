import type { QimenYearOption } from '@contracts/qimen/input'
import { defineComponent } from 'vue'
import { failureText } from '@/services/charts/failure-text'
import { requestQimenInputMeta } from '@/services/methods/qimen-input'

/** The years that a form offers, with their pillars. */
export const qimenYears = defineComponent({
  data: () => ({
    /** 1900 to 2100; empty until the server has answered. */
    qimenYearOptions: [] as QimenYearOption[],
    qimenMetaLoading: false,
    qimenMetaError: '',
  }),
  methods: {
    async loadQimenInputMeta(): Promise<void> {
      if (this.qimenYearOptions.length || this.qimenMetaLoading) return
      this.qimenMetaLoading = true
      this.qimenMetaError = ''
      try {
        this.qimenYearOptions = (await requestQimenInputMeta(new Date().getFullYear())).yearOptions
      } catch (error) {
        this.qimenMetaError = failureText(error, '年份资料加载失败，请重试')
      }
      this.qimenMetaLoading = false
    },
  },
})
