import type { Database } from 'better-sqlite3'
import { Refusal } from '../frame/call.ts'
import { keepPictures } from '../frame/uploads.ts'
import { salesOf } from '../orders/rows.ts'

export interface BookRow {
  id: number
  user_id: number | null
  title: string
  author: string
  category: string
  price_cents: number
  description: string
  cover: string
  preview_images: string
  download_url: string
  download_password: string
  deleted_at: number | null
  created_at: number
}

export const bookRow = (db: Database, id: number | string): BookRow | undefined =>
  db.prepare('SELECT * FROM books WHERE id = ?').get(Number(id)) as BookRow | undefined

/** What can still be bought, by somebody who doesn't sell it himself. */
export function bookOnSale(db: Database, itemId: string, userId: number | null): BookRow {
  const book = bookRow(db, itemId)
  if (!book || book.deleted_at !== null) throw new Refusal('该秘籍已下架')
  if (book.user_id === userId) throw new Refusal('这是你自己的秘籍，无需购买')
  return book
}

/** Before an account goes: whoever paid for a book keeps its link. */
export function leaveBooks(db: Database, userId: number, now: number): void {
  for (const book of db.prepare('SELECT * FROM books WHERE user_id = ?').all(userId) as BookRow[]) {
    if (salesOf(db, 'book', book.id)) {
      db.prepare('UPDATE books SET deleted_at = coalesce(deleted_at, ?) WHERE id = ?').run(now, book.id)
      keepPictures(db, [book.cover, ...JSON.parse(book.preview_images)])
    } else db.prepare('DELETE FROM books WHERE id = ?').run(book.id)
  }
}
