import { readMemberInfo } from '@contracts/account/account'
import {
  readBalanceRefunds,
  readWalletEntries,
  type BalanceRefund,
  type WalletEntryAnswer,
} from '@contracts/shop/wallet'
import { defineComponent } from 'vue'
import type { MoneyState } from '@/components/account/money-row.vue'
import { pagedRows } from '@/mixins/paged-rows'
import { askServer } from '@/services/api/ask-server'
import { amountText } from '@/utils/shop/money'

export type RecordTab = 'all' | 'income' | 'expense'

export const recordTabs: { value: RecordTab; label: string }[] = [
  { value: 'all', label: '全部' },
  { value: 'income', label: '收入' },
  { value: 'expense', label: '支出' },
]

const refundStates: Record<string, MoneyState> = {
  approved: { text: '已通过', kind: 'accent' },
  paid: { text: '已完成', kind: 'success' },
  rejected: { text: '已拒绝', kind: 'danger', isUndone: true },
  failed: { text: '打款失败', kind: 'danger', isUndone: true },
}

export const refundState = (status: string): MoneyState =>
  refundStates[status] ?? { text: '审核中', kind: 'warning' }

export const movementState = ({ amount }: WalletEntryAnswer): MoneyState => ({
  text: amount < 0 ? '已支付' : '已入账',
  kind: 'success',
})

export const movementsOf = (tab: RecordTab, rows: WalletEntryAnswer[]): WalletEntryAnswer[] =>
  tab === 'all' ? rows : rows.filter(({ amount }) => amount < 0 === (tab === 'expense'))

/** The balance with all that moved it. */
export const movements = defineComponent({
  mixins: [pagedRows((paging) => askServer('wallet', 'getRecords', readWalletEntries, paging))],
  data: () => ({
    /** Yuan, null until it is known. */
    balance: null as number | null,
    /** Yuan of it that can't be spent. */
    refunding: 0,
    balanceFailed: false,
    withdrawRecords: [] as BalanceRefund[],
    recordTab: 'all' as RecordTab,
  }),
  computed: {
    balanceStr(): string {
      return this.balance === null ? '--' : amountText(this.balance)
    },
    filteredRecords(): WalletEntryAnswer[] {
      return movementsOf(this.recordTab, this.rows ?? [])
    },
    /** Why the chosen tab is empty. */
    emptyText(): string {
      const word = { all: '收支', income: '收入', expense: '支出' }[this.recordTab]
      return this.hasMoreRows ? `已显示的 ${this.rows?.length} 条里没有${word}` : `暂无${word}记录`
    },
  },
  methods: {
    async loadWallet(): Promise<void> {
      await Promise.all([this.loadBalance(), this.loadRows(), this.loadRefunds()])
    },
    async loadBalance(): Promise<void> {
      const isWanted = this.expectAnswer('balance')
      const member = await askServer('member', 'getMemberInfo', readMemberInfo)
      if (!isWanted()) return
      this.balanceFailed = !member
      if (member) Object.assign(this, { balance: member.balance, refunding: member.refunding })
    },
    async loadRefunds(): Promise<void> {
      const isWanted = this.expectAnswer('refunds')
      const refunds = await askServer('wallet', 'getWithdrawRecords', readBalanceRefunds)
      if (isWanted() && refunds) this.withdrawRecords = refunds
    },
  },
})
