import { defineComponent } from 'vue'
import { lateAnswers } from '@/mixins/late-answers'
import { failureText } from '@/services/charts/failure-text'
import type { Order } from '@/services/shop/order-view'
import { fetchOrder } from '@/services/shop/orders'

/** One order with all that the server knows of it. */
export const orderDetail = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    detailOrderId: '',
    orderDetail: null as Order | null,
    detailLoading: false,
    detailError: '',
  }),
  methods: {
    /** What the list knows stands there at once. */
    async loadOrderDetail(id: string, known: Order | null = null) {
      if (!id) return
      if (id !== this.detailOrderId) this.orderDetail = known
      const isWanted = this.expectAnswer('detail')
      Object.assign(this, { detailOrderId: id, detailLoading: true, detailError: '' })
      try {
        const order = await fetchOrder(id)
        if (isWanted()) this.orderDetail = order
      } catch (error) {
        if (isWanted()) this.detailError = failureText(error)
      }
      if (isWanted()) this.detailLoading = false
    },
  },
})
