import type { JieyouRecord } from '@contracts/jieyou'
import { defineComponent } from 'vue'
import { lateAnswers } from '@/mixins/late-answers'
import { failureText } from '@/services/charts/failure-text'
import { hasLoginToken } from '@/utils/account/login-gate'
import { fetchJieyouRecords, recordsPageSize } from '@/services/readings/jieyou'

const emptyList = () => ({
  records: [] as JieyouRecord[],
  /** The next one to ask for. */
  page: 1,
  noMore: false,
  recordsError: '',
  /** A guest has none. */
  isGuest: false,
})

/** Earlier questions, the newest first. */
export const records = defineComponent({
  mixins: [lateAnswers],
  data: () => ({ ...emptyList(), loading: false }),
  methods: {
    forgetRecords(): void {
      this.dropAnswers('records')
      Object.assign(this, emptyList(), { loading: false })
    },
    /** From the first page on; what is shown stays until the answer is there. */
    loadRecords(): Promise<void> {
      return this.askForRecords(1)
    },
    loadMore(): void {
      if (!this.loading && !this.noMore) void this.askForRecords(this.page)
    },
    async askForRecords(page: number): Promise<void> {
      this.isGuest = !hasLoginToken()
      if (this.isGuest) return
      const isWanted = this.expectAnswer('records')
      this.loading = true
      this.recordsError = ''
      try {
        const { list } = await fetchJieyouRecords(page)
        if (!isWanted()) return
        // A question asked meanwhile moves the others on, so that one may come twice.
        const known = page === 1 ? [] : this.records
        const ids = new Set(known.map(({ id }) => id))
        this.records = [...known, ...list.filter(({ id }) => !ids.has(id))]
        this.noMore = list.length < recordsPageSize
        this.page = page + 1
      } catch (error) {
        if (isWanted()) this.recordsError = failureText(error, '加载失败')
      } finally {
        if (isWanted()) this.loading = false
      }
    },
  },
})
