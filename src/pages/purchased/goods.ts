import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { freshLists, noRowsYet } from '@/mixins/fresh-lists'
import { orderActions } from '@/mixins/order-actions'
import type { Order } from '@/services/shop/order-view'
import { fetchOrders } from '@/services/shop/orders'
import { standIn } from '@/utils/app/crash-reporter'

/** Goods that were sent say so, whatever else their order is called. */
const statusNames: Record<string, string> = { paid: '待发货', shipped: '已发货' }

export const goodsStatus = ({ status, statusText, logistics }: Order): string =>
  status === 'paid' && logistics ? '已发货' : (statusNames[status] ?? statusText)

/** The goods among what was bought. */
export const goods = defineComponent({
  mixins: [freshLists, orderActions],
  data: () => ({ products: noRowsYet<Order>(), hasMoreOrders: false }),
  methods: {
    loadProducts(): Promise<void> {
      const answer = fetchOrders('', 1).then(({ orders, hasMore }) => {
        this.hasMoreOrders = hasMore
        return orders
      }, standIn(undefined))
      return this.renewList('products', this.products, answer)
    },
    onOrderChanged() {
      void this.loadProducts()
    },
    onLogistics(order: Order) {
      if (order.logistics) void this.viewLogistics(order)
      else feedback.toast('暂无物流信息')
    },
  },
})
