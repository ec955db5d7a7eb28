import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { purchaseFailureText, type PaymentResult } from '@/services/shop/payment'
import { hasLoginToken, redirectToLogin } from '@/utils/account/login-gate'

/** For a page that sells one thing by the sheet `PayMethodSheet`. One purchase at a time, and guests log in first. */
export const onePurchase = defineComponent({
  data: () => ({ showPaySheet: false, isBuying: false }),
  methods: {
    openPaySheet(reasonToLogin: string): void {
      if (this.isBuying) return
      const page = pages.of(this)
      if (hasLoginToken()) this.showPaySheet = true
      else redirectToLogin(reasonToLogin, page && `/${page.route}?id=${page.options.id}`)
    },
    /** The page's own: it is paid, whatever the next answer of the server says. */
    onPaid(): void {},
    /** The page's own: what it has read last says that the thing is bought. */
    hasBought(): boolean {
      return false
    },
    /** The page's own. Also after a failure, since the money may have arrived all the same. */
    async reloadAfterPurchase(): Promise<void> {},
    async purchase(buy: () => Promise<PaymentResult>, success: string): Promise<void> {
      this.showPaySheet = false
      if (this.isBuying) return
      this.isBuying = true
      const thank = () => feedback.toast({ title: success, icon: 'success' })
      let failure = ''
      try {
        const { pending } = await buy()
        if (!pending) {
          this.onPaid()
          thank()
        }
      } catch (error) {
        failure = purchaseFailureText(error)
      }
      await this.reloadAfterPurchase()
      // Only the answer may have got lost: whoever has bought hears of no failure.
      if (failure && this.hasBought()) thank()
      else if (failure) feedback.toast(failure)
      this.isBuying = false
    },
  },
})
