import { defineComponent } from 'vue'
import { clipboard } from '@/host/clipboard'
import { feedback } from '@/host/feedback'
import { failureText } from '@/services/charts/failure-text'
import type { Order } from '@/services/shop/order-view'
import { cancelOrder, confirmReceipt, fetchTracking, requestRefund } from '@/services/shop/orders'
import { paymentService, purchaseFailureText, type PayType } from '@/services/shop/payment'
import { standIn } from '@/utils/app/crash-reporter'
import { lateAnswers } from './late-answers'

async function whileLoading<T>(title: string, work: Promise<T>): Promise<T> {
  feedback.showLoading({ title, mask: true })
  try {
    return await work
  } finally {
    feedback.hideLoading()
  }
}

/**
 * What a buyer can do with an order. One thing at a time, so that nobody pays an order that he is cancelling. The page
 * says by `onOrderChanged()` how it reads its orders again: also after a failure, which often means that the order isn't
 * any more what the page shows.
 */
export const orderActions = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    /** The order that something is being done with. */
    busyOrderId: '',
    /** By order. Who couldn't send his words finds them in the field again. */
    refundReasons: {} as Record<string, string>,
    /** The one whose buyer is choosing how to pay. */
    repayOrderId: '',
    /** What that one costs, in yuan. */
    repayAmount: '',
  }),
  methods: {
    /** The page's own. */
    onOrderChanged(): void {},
    /** `run` answers what to say of its success, null when the user thought better of it. */
    async changeOrder(id: string, run: () => Promise<string | null>): Promise<void> {
      if (!id || this.busyOrderId) return
      const isWanted = this.expectAnswer('order action')
      this.busyOrderId = id
      const told = await run().then(
        (title) => title && { title, icon: 'success' as const },
        (error) => ({ title: failureText(error) }),
      )
      if (!isWanted()) return
      this.busyOrderId = ''
      if (told) feedback.toast(told)
      if (told !== null) this.onOrderChanged()
    },
    cancelOrder({ id }: Order): Promise<void> {
      return this.changeOrder(id, async () => {
        const { confirm } = await feedback.modal({
          title: '取消订单',
          content: '确认取消这笔待支付订单？',
          confirmText: '取消订单',
          cancelText: '暂不取消',
        })
        if (!confirm) return null
        await whileLoading('处理中...', cancelOrder(id))
        return '订单已取消'
      })
    },
    confirmReceive({ id }: Order): Promise<void> {
      return this.changeOrder(id, async () => {
        const { confirm } = await feedback.modal({
          title: '确认收货',
          content: '确认已收到该订单的商品并完成订单？',
        })
        if (!confirm) return null
        await whileLoading('处理中...', confirmReceipt(id))
        return '确认收货成功'
      })
    },
    applyRefund({ id }: Order): Promise<void> {
      return this.changeOrder(id, async () => {
        const { confirm, content = '' } = await feedback.modal({
          title: '申请退款',
          editable: true,
          placeholderText: '请说明退款原因',
          text: this.refundReasons[id],
        })
        if (!confirm) return null
        const reason = content.trim()
        if (!reason) throw new Error('请输入退款原因')
        this.refundReasons[id] = reason
        await whileLoading('提交中...', requestRefund(id, reason))
        return '退款申请已提交'
      })
    },
    goToPay({ id, finalPrice }: Order): void {
      if (!this.busyOrderId) Object.assign(this, { repayOrderId: id, repayAmount: finalPrice })
    },
    onRepayConfirm(payType: PayType): Promise<void> {
      const id = this.repayOrderId
      this.repayOrderId = ''
      return this.changeOrder(id, async () => {
        try {
          await paymentService.payExistingOrder(id, { payType })
        } catch (error) {
          const failure = purchaseFailureText(error)
          if (failure) throw new Error(failure, { cause: error })
        }
        // The payment service has said how it ended.
        return ''
      })
    },
    async viewLogistics({ id, logistics }: Order): Promise<void> {
      const isWanted = this.expectAnswer('tracking')
      const { company, number } = logistics ?? { company: '', number: '' }
      const known = { title: '物流信息', content: `${company}：${number}` }
      const told = await whileLoading('查询中...', fetchTracking(id)).catch(standIn(known))
      if (isWanted()) await feedback.modal({ ...told, showCancel: false, confirmText: '知道了' })
    },
    async copyLogistics({ logistics }: Order): Promise<void> {
      const { company, number } = logistics ?? { company: '', number: '' }
      const content = `${company}：${number}`
      const isCopied = await clipboard.write(content)
      await feedback.modal({
        title: isCopied ? '物流信息已复制' : '物流信息',
        content,
        showCancel: false,
        confirmText: '知道了',
      })
    },
  },
})
