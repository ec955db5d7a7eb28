import type { Paging } from '../call-fields.ts'
import { asRecord, list, number } from '../read.ts'
import { figure, many, members, needed, words, yes, type Of } from '../shape.ts'
import { readAuthor } from './post.ts'

/** Shelves of books, in the order of the buttons. */
export const bookCategories = {
  yinpan: '阴盘',
  traditional: '传统术数',
  fate: '命理',
  fengshui: '风水',
  liuyao: '六爻',
  meihua: '梅花',
  comic: '漫画',
  other: '其他',
} as const

const item = {
  id: needed(number),
  title: words,
  /** Yuan. */
  price: figure,
}
const readBookItem = members(item)

/** A book in a list. */
export type BookItem = Of<typeof readBookItem>

const download = {
  /** "" for whoever hasn't paid, like the password. */
  downloadUrl: words,
  downloadPassword: words,
}
const readDownload = members(download)

/** The answer to a purchase. */
export type BoughtBook = Of<typeof readDownload>

export const readBoughtBook = (answer: unknown): BoughtBook => readDownload(asRecord(answer))

export const readBook = members({
  ...item,
  ...download,
  /** Who wrote it, "" when nobody is named. */
  author: words,
  categoryName: words,
  description: words,
  sales: figure,
  coverUrl: words,
  previewImages: many(words),
  /** Also for its uploader and for administrators. */
  isPurchased: yes,
  isAdmin: yes,
  uploader: readAuthor,
})

export type Book = Of<typeof readBook>

const ownBook = members({
  ...item,
  /** "approved"; other servers may also have "pending" and "rejected" books. */
  status: words,
  sales_count: figure,
  /** Yuan that came in so far, after the platform's share. */
  earnings: figure,
  created_at: words,
})

export type OwnBook = Of<typeof ownBook>

/** As our own server writes it. */
export type OwnBookAnswer = OwnBook & { status: 'approved' }

export const readOwnBooks = (answer: unknown): OwnBook[] => list(asRecord(answer), 'list').map(ownBook)

const purchasedBook = members({
  ...item,
  /** When he paid. */
  created_at: words,
})

/** A book that the viewer has paid for, with what he paid. */
export type PurchasedBook = Of<typeof purchasedBook>

export const readPurchasedBooks = (answer: unknown): PurchasedBook[] =>
  list(asRecord(answer), 'list').map(purchasedBook)

interface OfBook {
  bookId: number | string
}

export interface BookCalls {
  getNewBooks: { limit: number }
  /** `category` and `keyword` are "" for all. */
  getBooks: Paging & { category: string; keyword: string }
  getMyBooks: Paging
  getMyPurchasedBooks: object
  getDetail: OfBook
  /** `price` is what the buyer saw, in yuan. */
  purchase: OfBook & { price: number }
}

/** One page of the shelf, as {list}. */
export const readBookPage = (answer: unknown): BookItem[] => list(asRecord(answer), 'list').map(readBookItem)

/** The newest books come as a bare list. */
export const readNewBooks = (answer: unknown): BookItem[] =>
  Array.isArray(answer) ? answer.map(readBookItem) : []
