import type { Paging } from '../call-fields.ts'
import { asRecord, flag, list, number, text, texts } from '../read.ts'
import { readAuthor, type AuthorAnswer } from './post.ts'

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

/** A book in a list. */
export interface BookItem {
  id: number
  title: string
  /** Yuan. */
  price: number
}

export interface Book extends BookItem {
  /** Who wrote it, "" when nobody is named. */
  author: string
  categoryName: string
  description: string
  sales: number
  coverUrl: string
  previewImages: string[]
  /** "" for whoever hasn't paid, like the password. */
  downloadUrl: string
  downloadPassword: string
  /** Also for its uploader and for administrators. */
  isPurchased: boolean
  isAdmin: boolean
  uploader: AuthorAnswer
}

/** One's own book, as the server writes it. */
export interface OwnBookAnswer extends BookItem {
  status: 'approved'
  sales_count: number
  /** Yuan that came in so far, after the platform's share. */
  earnings: number
  created_at: string
}

/** Other servers may also have "pending" and "rejected" books. */
export type OwnBook = Omit<OwnBookAnswer, 'status'> & { status: string }

export const readOwnBooks = (answer: unknown): OwnBook[] =>
  list(asRecord(answer), 'list').map((value) => {
    const raw = asRecord(value, 'book')
    return {
      ...readBookItem(raw),
      status: text(raw, 'status', ''),
      sales_count: number(raw, 'sales_count', 0),
      earnings: number(raw, 'earnings', 0),
      created_at: text(raw, 'created_at', ''),
    }
  })

/** A book that the viewer has paid for, with what he paid. */
export interface PurchasedBook extends BookItem {
  /** When he paid. */
  created_at: string
}

export const readPurchasedBooks = (answer: unknown): PurchasedBook[] =>
  list(asRecord(answer), 'list').map((value) => ({
    ...readBookItem(value),
    created_at: text(asRecord(value, 'book'), 'created_at', ''),
  }))

/** The answer to a purchase. */
export interface BoughtBook {
  downloadUrl: string
  downloadPassword: string
}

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

function readBookItem(value: unknown): BookItem {
  const raw = asRecord(value, 'book')
  return { id: number(raw, 'id'), title: text(raw, 'title', ''), price: number(raw, 'price', 0) }
}

/** One page of the shelf, as {list}. */
export const readBookPage = (answer: unknown): BookItem[] => list(asRecord(answer), 'list').map(readBookItem)

/** The newest books come as a bare list. */
export const readNewBooks = (answer: unknown): BookItem[] =>
  Array.isArray(answer) ? answer.map(readBookItem) : []

export function readBook(answer: unknown): Book {
  const raw = asRecord(answer)
  return {
    ...readBookItem(raw),
    author: text(raw, 'author', ''),
    categoryName: text(raw, 'categoryName', ''),
    description: text(raw, 'description', ''),
    sales: number(raw, 'sales', 0),
    coverUrl: text(raw, 'coverUrl', ''),
    previewImages: texts(raw, 'previewImages', []),
    ...readBoughtBook(raw),
    isPurchased: flag(raw, 'isPurchased', false),
    isAdmin: flag(raw, 'isAdmin', false),
    uploader: readAuthor(raw.uploader),
  }
}

export function readBoughtBook(answer: unknown): BoughtBook {
  const raw = asRecord(answer)
  return { downloadUrl: text(raw, 'downloadUrl', ''), downloadPassword: text(raw, 'downloadPassword', '') }
}
