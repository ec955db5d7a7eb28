import { defineComponent } from 'vue'
import { onePurchase } from '@/mixins/one-purchase'
import { paymentService, type PayType } from '@/services/shop/payment'
import { article } from './article'

/** Buys the post. The server alone decides whether it is open then. */
export const purchase = defineComponent({
  mixins: [article, onePurchase],
  methods: {
    onBuyPost() {
      this.openPaySheet('请先登录')
    },
    doPurchase(payType: PayType) {
      const { id, title, price: shownPrice } = this.detail!.post
      void this.purchase(() => paymentService.buyPost({ id, title }, { payType, shownPrice }), '购买成功')
    },
    /** What follows is only a question of waiting for the text. */
    onPaid() {
      this.detail!.hasPurchased = true
    },
    hasBought(): boolean {
      return this.detail?.hasPurchased ?? false
    },
    reloadAfterPurchase(): Promise<void> {
      return this.loadPostDetail()
    },
  },
})
