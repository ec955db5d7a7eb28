import { leastWithdrawal, phoneNeeded, readEarnings, type EarningsAnswer } from '@contracts/shop/wallet'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { askServer } from '@/services/api/ask-server'
import { apiClient } from '@/services/api/cloud-adapter'
import { isUnanswered } from '@/services/api/rest-client'
import { useUserStore } from '@/stores/user'
import { maskPhone } from '@/utils/account/account-rules'
import { withdrawable } from '@/utils/shop/money'
import { lists } from './lists'

/** What is wrong with a wish to withdraw, "" for nothing. */
function withdrawalObjection(amount: number, free: number): string {
  if (!(amount >= leastWithdrawal)) return `最低提现${leastWithdrawal}元`
  return amount > free ? '可提现金额不足' : ''
}

/** What selling has brought, and how it gets to the author. */
export const withdrawal = defineComponent({
  mixins: [lists],
  data: () => ({
    stats: null as EarningsAnswer | null,
    statsFailed: false,
    withdrawAmount: '',
    showWithdraw: false,
    showBindPhone: false,
    withdrawing: false,
  }),
  computed: {
    leastWithdrawal: () => leastWithdrawal,
    withdrawable(): number {
      return this.stats ? withdrawable(this.stats) : 0
    },
    payeePhone: () => maskPhone(useUserStore().userInfo?.phone ?? ''),
  },
  methods: {
    async loadStats(): Promise<void> {
      const isWanted = this.expectAnswer('stats')
      const stats = await askServer('commission', 'getMyStats', readEarnings)
      if (!isWanted()) return
      this.statsFailed = !stats
      if (stats) this.stats = stats
    },
    /** The money is sent by hand, to somebody who can be reached. */
    onWithdraw() {
      if (useUserStore().userInfo?.phone) this.showWithdraw = true
      else this.showBindPhone = true
    },
    onPhoneBound() {
      this.showWithdraw = true
      // An account that was joined brings its own earnings.
      void this.loadStats()
      void this.loadList('works')
    },
    async confirmWithdraw(): Promise<void> {
      if (this.withdrawing) return
      const amount = parseFloat(this.withdrawAmount)
      const objection = withdrawalObjection(amount, this.withdrawable)
      if (objection) return feedback.toast(objection)
      this.withdrawing = true
      const takenBefore = this.stats!.withdrawnAmount
      const { result } = await apiClient.callFunction({
        name: 'commission',
        data: { action: 'withdraw', data: { amount } },
      })
      // Only the answer may have got lost: then the sum is taken already.
      if (isUnanswered(result.code)) await this.loadStats()
      const isMade = result.success || this.stats!.withdrawnAmount > takenBefore
      this.withdrawing = false
      if (result.code === phoneNeeded) Object.assign(this, { showWithdraw: false, showBindPhone: true })
      if (!isMade) return feedback.toast(result.msg || '提现失败')
      feedback.toast({ title: '提现申请已提交', icon: 'success' })
      Object.assign(this, { showWithdraw: false, withdrawAmount: '' })
      void this.loadStats()
      void this.loadList('withdraw')
    },
  },
})
