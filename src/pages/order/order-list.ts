import { defineComponent } from 'vue'
import { lateAnswers } from '@/mixins/late-answers'
import { failureText } from '@/services/charts/failure-text'
import type { Order } from '@/services/shop/order-view'
import { fetchOrders } from '@/services/shop/orders'

/** The orders below one tab, page by page. */
export const orderList = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    /** A status; "" for all. */
    currentTab: '',
    orderList: [] as Order[],
    /** How many pages of it are shown. */
    orderPage: 0,
    orderHasMore: false,
    orderLoading: false,
    orderError: '',
    /** The last request was for one page more. */
    isAppending: false,
    /** What the other tabs showed last, for the way back to them. */
    leftTabs: {} as Record<string, { orderList: Order[]; orderPage: number; orderHasMore: boolean }>,
  }),
  methods: {
    switchOrderTab(status: string) {
      const { orderList, orderPage, orderHasMore } = this
      this.leftTabs[this.currentTab] = { orderList, orderPage, orderHasMore }
      const left = this.leftTabs[status] ?? { orderList: [], orderPage: 0, orderHasMore: false }
      Object.assign(this, { currentTab: status, ...left })
      void this.loadOrders()
    },
    /** All pages that are shown, so that a list that was scrolled far keeps its length. */
    loadOrders(): Promise<void> {
      return this.readPages(1, Math.max(1, this.orderPage))
    },
    async loadMoreOrders(): Promise<void> {
      if (!this.orderLoading && this.orderHasMore)
        await this.readPages(this.orderPage + 1, this.orderPage + 1)
    },
    async readPages(first: number, last: number) {
      const isWanted = this.expectAnswer('orders')
      Object.assign(this, { orderLoading: true, orderError: '', isAppending: first > 1 })
      try {
        const numbers = Array.from({ length: last - first + 1 }, (_, index) => first + index)
        const answers = await Promise.all(numbers.map((page) => fetchOrders(this.currentTab, page)))
        if (!isWanted()) return
        const held = first > 1 ? this.orderList : []
        const all = [...held, ...answers.flatMap(({ orders }) => orders)]
        // A new order moves the others on: one that comes twice keeps its first place and has its newest words.
        this.orderList = [...new Map(all.map((order) => [order.id, order])).values()]
        this.orderPage = last
        this.orderHasMore = answers.at(-1)!.hasMore
      } catch (error) {
        if (isWanted()) this.orderError = failureText(error)
      }
      if (isWanted()) this.orderLoading = false
    },
  },
})
