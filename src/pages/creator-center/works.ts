import { readOwnBooks, type OwnBook } from '@contracts/community/book'
import { readPosts, shownStatus, type Post } from '@contracts/community/post'
import type { MoneyState } from '@/components/account/money-row.vue'
import { amountText } from '@/utils/shop/money'

/** A post or a book, as its author sees it. */
export interface CreatorWork {
  kind: 'case' | 'book'
  id: string
  title: string
  createdAt: string
  state: MoneyState
  /** How many people looked or bought. */
  figures: string
  /** Yuan, added up from what each buyer paid. Posts list theirs among the income. */
  earnings?: number
}

const states: Record<string, MoneyState> = {
  published: { text: '已发布', kind: 'success' },
  approved: { text: '已上架', kind: 'success' },
  rejected: { text: '已驳回', kind: 'danger' },
}
const stateOf = (status: string): MoneyState => states[status] ?? { text: '待审核', kind: 'warning' }

const workOfPost = (post: Post): CreatorWork => ({
  kind: 'case',
  id: String(post.id),
  title: post.title,
  createdAt: post.createTime,
  state: stateOf(shownStatus(post)),
  figures: `浏览 ${post.viewCount} · 赞 ${post.likeCount}`,
})

const workOfBook = ({
  id,
  title,
  created_at,
  status,
  sales_count,
  price,
  earnings,
}: OwnBook): CreatorWork => ({
  kind: 'book',
  id: String(id),
  title,
  createdAt: created_at,
  state: stateOf(status),
  figures: `销量 ${sales_count} · ¥${amountText(price)}`,
  earnings,
})

export const readPostWorks = (answer: unknown): CreatorWork[] => readPosts(answer).map(workOfPost)
export const readBookWorks = (answer: unknown): CreatorWork[] => readOwnBooks(answer).map(workOfBook)

/** The newest first; without a date last. */
export const byDate = (works: CreatorWork[]): CreatorWork[] =>
  [...works].sort((one, other) => (Date.parse(other.createdAt) || 0) - (Date.parse(one.createdAt) || 0))
