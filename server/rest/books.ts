import type { Database } from 'better-sqlite3'
import {
  bookCategories,
  type Book,
  type BookCalls,
  type BookItem,
  type BoughtBook,
  type OwnBookAnswer,
  type PurchasedBook,
} from '../../contracts/community/book.ts'
import { centsOf, yuanOf } from '../../contracts/shop/money.ts'
import { personOf } from '../accounts/users.ts'
import { beijingTimeText } from '../calendar/moment.ts'
import { bookRow, leaveBooks, type BookRow } from '../community/books.ts'
import { answers } from '../frame/answers.ts'
import { Refusal, badField, type Call } from '../frame/call.ts'
import { wholeIn } from '../frame/fields.ts'
import { pageIn } from '../frame/paging.ts'
import { buyFromBalance } from '../orders/balance.ts'
import { earnedWith } from '../orders/earnings.ts'
import { boughtItems, hasBought, purchasesOf, salesOf } from '../orders/rows.ts'

const item = ({ id, title, price_cents: cents }: BookRow): BookItem => ({ id, title, price: yuanOf(cents) })

function listNew({ db, query }: Call): BookItem[] {
  const limit = wholeIn(query, 'limit', '数量', 1, 100) ?? 10
  const rows = db.prepare('SELECT * FROM books WHERE deleted_at IS NULL ORDER BY id DESC LIMIT ?').all(limit)
  return (rows as BookRow[]).map(item)
}

/** Buyers find their books here again, also those that aren't sold any more. */
function listShelf({ db, viewer, query }: Call): { list: BookItem[] } {
  const { category = '', keyword = '' } = query
  const bought = viewer ? [...boughtItems(db, viewer.id, 'book')].map(Number) : []
  const rows = db
    .prepare(
      `SELECT * FROM books WHERE (deleted_at IS NULL OR id IN (SELECT value FROM json_each(@bought)))
       AND (@category = '' OR category = @category)
       AND instr(lower(title || ' ' || author || ' ' || description), lower(@keyword)) > 0
       ORDER BY id DESC LIMIT @limit OFFSET @offset`,
    )
    .all({ category, keyword: keyword.trim(), bought: JSON.stringify(bought), ...pageIn(query, 12) })
  return { list: (rows as BookRow[]).map(item) }
}

function listOwn({ db, user, query }: Call): { list: OwnBookAnswer[] } {
  const rows = db
    .prepare(
      `SELECT * FROM books WHERE user_id = @userId AND deleted_at IS NULL
       ORDER BY id DESC LIMIT @limit OFFSET @offset`,
    )
    .all({ userId: user().id, ...pageIn(query) })
  return {
    list: (rows as BookRow[]).map((book) => ({
      ...item(book),
      status: 'approved',
      sales_count: salesOf(db, 'book', book.id),
      earnings: yuanOf(earnedWith(db, 'book', book.id)),
      created_at: beijingTimeText(book.created_at),
    })),
  }
}

/** Newest first, at what was paid for each. */
const purchasedBooks = (db: Database, userId: number): PurchasedBook[] =>
  purchasesOf(db, userId, 'book').flatMap(({ item_id: id, cents, paid_at: at }) => {
    const book = bookRow(db, id)
    return book ? [{ ...item(book), price: yuanOf(cents), created_at: beijingTimeText(at) }] : []
  })

/** A book, and whether the viewer may have its link. Its buyers keep one that was taken off the shelf. */
function namedBook({ db, viewer, params }: Call<'bookId'>): { book: BookRow; isOpen: boolean } {
  const book = bookRow(db, params.bookId)
  const isBought = viewer !== null && book !== undefined && hasBought(db, viewer.id, 'book', book.id)
  if (!book || (book.deleted_at !== null && !isBought)) throw new Refusal('秘籍不存在或已下架', 404)
  const isOwn = viewer !== null && book.user_id === viewer.id
  return { book, isOpen: isBought || isOwn || Boolean(viewer?.isAdmin) }
}

const linkOf = (book: BookRow): BoughtBook => ({
  downloadUrl: book.download_url,
  downloadPassword: book.download_password,
})

function show(call: Call<'bookId'>): Book {
  const { db, viewer } = call
  const { book, isOpen } = namedBook(call)
  return {
    ...item(book),
    author: book.author,
    categoryName: bookCategories[book.category as 'other'] ?? bookCategories.other,
    description: book.description,
    sales: salesOf(db, 'book', book.id),
    coverUrl: book.cover,
    previewImages: JSON.parse(book.preview_images),
    ...(isOpen ? linkOf(book) : { downloadUrl: '', downloadPassword: '' }),
    isPurchased: isOpen,
    isAdmin: viewer?.isAdmin ?? false,
    uploader: personOf(db, book.user_id),
  }
}

/** The buyer sends the price that he saw: nobody may raise it under his eyes. */
function purchase(call: Call<'bookId', BookCalls['purchase']>): BoughtBook {
  call.user()
  const { book } = namedBook(call)
  const shown = centsOf(call.body.price)
  if (shown === undefined) throw badField('价格')
  buyFromBalance(call, 'book', String(book.id), shown)
  return linkOf(book)
}

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  db.prepare('UPDATE books SET user_id = ? WHERE user_id = ?').run(toUserId, fromUserId)
}

export const onAccountErase = (db: Database, userId: number): void => leaveBooks(db, userId, Date.now())

export const countForAccount = (db: Database, userId: number) => ({
  purchased: purchasedBooks(db, userId).length,
})

export const routes = answers<BookCalls>('book', {
  getNewBooks: listNew,
  getBooks: listShelf,
  getMyBooks: listOwn,
  getMyPurchasedBooks: ({ db, user }) => ({ list: purchasedBooks(db, user().id) }),
  getDetail: show,
  purchase,
})
