import type { CourseSession, SessionStatus } from '@contracts/community/course-session'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { onePurchase } from '@/mixins/one-purchase'
import { oneThing } from '@/mixins/one-thing'
import { failureText } from '@/services/charts/failure-text'
import { fetchSession } from '@/services/community/courses'
import { requestRefund } from '@/services/shop/orders'
import { paymentService, type PayType } from '@/services/shop/payment'
import { hasLoginToken } from '@/utils/account/login-gate'

const enrollWords: Record<SessionStatus, string> = {
  enrolling: '立即报名',
  full: '已满员',
  started: '已开课',
  finished: '已结课',
  cancelled: '已取消',
}

const leaving = {
  paid: {
    question: {
      title: '申请退款',
      content: '确认申请退款？报名费将原路退回，退款后将失去本班期学员资格。',
      confirmText: '确认退款',
    },
    done: '退款申请已提交',
  },
  free: {
    question: { title: '取消报名', content: '名额会让给别人', confirmText: '取消报名', cancelText: '再想想' },
    done: '已取消报名',
  },
}

/** The class, and how somebody gets into it and out again. */
export const enrolment = defineComponent({
  mixins: [oneThing(fetchSession), onePurchase],
  data: () => ({ isRefunding: false }),
  computed: {
    session(): CourseSession | null {
      return this.thing
    },
    canEnroll(): boolean {
      return this.session?.status === 'enrolling'
    },
    enrollBtnText(): string {
      return enrollWords[this.session?.status ?? 'finished']
    },
  },
  methods: {
    onEnroll() {
      // Nobody chooses how to pay nothing.
      if (this.session!.price || !hasLoginToken()) this.openPaySheet('登录后即可报名')
      else void this.doEnroll('wechat')
    },
    async doEnroll(payType: PayType) {
      const session = this.session!
      const options = { payType, shownPrice: session.price }
      await this.purchase(() => paymentService.buySession(session, options), '报名成功')
    },
    onPaid() {
      if (this.session) this.session.enrolled = true
    },
    hasBought(): boolean {
      return this.session?.enrolled ?? false
    },
    reloadAfterPurchase(): Promise<void> {
      return this.loadThing()
    },
    async applyRefund() {
      const orderId = this.session?.orderId
      if (!orderId || this.isRefunding) return
      const { question, done } = this.session!.price ? leaving.paid : leaving.free
      const { confirm } = await feedback.modal(question)
      if (!confirm) return
      this.isRefunding = true
      await requestRefund(String(orderId), '班期报名3日内自助退款').then(
        () => feedback.toast({ title: done, icon: 'success' }),
        (error) => feedback.toast(failureText(error, '退款申请失败')),
      )
      await this.loadThing()
      this.isRefunding = false
    },
  },
})
