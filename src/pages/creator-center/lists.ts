import { readIncome, readWithdrawals, type Earning, type Withdrawal } from '@contracts/shop/wallet'
import { defineComponent } from 'vue'
import type { MoneyState } from '@/components/account/money-row.vue'
import { lateAnswers } from '@/mixins/late-answers'
import { askServer } from '@/services/api/ask-server'
import { momentShown } from '@/utils/dates/shown-time'
import { byDate, readBookWorks, readPostWorks, type CreatorWork } from './works'

export type CreatorTab = 'works' | 'income' | 'withdraw'

const firstPage = { page: 1, pageSize: 50 }

const incomeStates: Record<string, MoneyState> = {
  pending: { text: '待结算', kind: 'warning' },
  settled: { text: '已结算', kind: 'success' },
  withdrawn: { text: '已提现', kind: 'plain' },
  refunded: { text: '已退款', kind: 'plain', isUndone: true },
}

const withdrawalStates: Record<string, MoneyState> = {
  pending: { text: '处理中', kind: 'warning' },
  approved: { text: '已通过', kind: 'accent' },
  paid: { text: '已到账', kind: 'success' },
  rejected: { text: '已退回', kind: 'danger', isUndone: true },
  failed: { text: '已退回', kind: 'danger', isUndone: true },
}

const stateIn = (states: Record<string, MoneyState>, status: string): MoneyState =>
  states[status] ?? { text: status, kind: 'plain' }

const timeText = (time: string) => (Date.parse(time) ? momentShown(time) : '')

/** A share or a withdrawal, as its row shows it. */
interface MoneyLine {
  id: number
  title: string
  time: string
  amount: number
  state: MoneyState
}

const incomeLine = ({ id, description, created_at: at, amount, status }: Earning): MoneyLine => ({
  id,
  title: description || '佣金收入',
  time: timeText(at),
  amount,
  state: stateIn(incomeStates, status),
})

const withdrawalLine = ({
  id,
  withdraw_to: target,
  created_at: at,
  amount,
  status,
  reason,
}: Withdrawal): MoneyLine => ({
  id,
  title: `提现到${target || '微信'}`,
  time: [timeText(at), reason].filter(Boolean).join(' · '),
  amount: -amount,
  state: stateIn(withdrawalStates, status),
})

const linesOf =
  <Row>(read: (answer: unknown) => Row[], lineOf: (row: Row) => MoneyLine) =>
  (answer: unknown) =>
    read(answer).map(lineOf)

/** The three lists of the page. Each is null until it has come, and stays when a later call fails. */
export const lists = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    works: null as CreatorWork[] | null,
    incomeList: null as MoneyLine[] | null,
    withdrawList: null as MoneyLine[] | null,
    /** Whose newest call failed. */
    failedLists: [] as CreatorTab[],
  }),
  methods: {
    async loadList(tab: CreatorTab): Promise<void> {
      const isWanted = this.expectAnswer(tab)
      const load = { works: this.loadWorks, income: this.loadIncome, withdraw: this.loadWithdrawals }[tab]
      const isWhole = await load(isWanted)
      if (!isWanted()) return
      this.failedLists = this.failedLists.filter((each) => each !== tab)
      if (!isWhole) this.failedLists.push(tab)
    },
    async loadWorks(isWanted: () => boolean): Promise<boolean> {
      const [posts, books] = await Promise.all([
        askServer('community', 'getMyPosts', readPostWorks, firstPage),
        askServer('book', 'getMyBooks', readBookWorks, firstPage),
      ])
      // Of the half that didn't come, what stood stays.
      const stood = (kind: CreatorWork['kind']) => (this.works ?? []).filter((work) => work.kind === kind)
      if (isWanted() && (posts || books))
        this.works = byDate([...(posts ?? stood('case')), ...(books ?? stood('book'))])
      return Boolean(posts && books)
    },
    async loadIncome(isWanted: () => boolean): Promise<boolean> {
      const income = await askServer(
        'commission',
        'getMyCommissions',
        linesOf(readIncome, incomeLine),
        firstPage,
      )
      if (isWanted() && income) this.incomeList = income
      return Boolean(income)
    },
    async loadWithdrawals(isWanted: () => boolean): Promise<boolean> {
      const withdrawals = await askServer(
        'commission',
        'getWithdrawRecords',
        linesOf(readWithdrawals, withdrawalLine),
        firstPage,
      )
      if (isWanted() && withdrawals) this.withdrawList = withdrawals
      return Boolean(withdrawals)
    },
  },
})
