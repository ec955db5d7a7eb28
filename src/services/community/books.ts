import { readBook, readBookPage, readBoughtBook, readNewBooks, type Book } from '@contracts/community/book'
import { askServer, requireAnswer } from '@/services/api/ask-server'
import { apiClient } from '@/services/api/cloud-adapter'
import { ComputeError } from '@/services/api/compute-api'

/** Undefined when they didn't come. */
export const fetchNewBooks = () => askServer('book', 'getNewBooks', readNewBooks, { limit: 10 })

export interface Shelf {
  /** "" for all. */
  category: string
  keyword: string
}

/** The server counts no books: a full page means that there may be more. */
export async function fetchBooks(
  { category, keyword }: Shelf,
  { page, pageSize }: { page: number; pageSize: number },
) {
  const list = await askServer('book', 'getBooks', readBookPage, { category, keyword, page, pageSize })
  const isFull = list?.length === pageSize
  return list && { list, total: (page - 1) * pageSize + list.length + (isFull ? 1 : 0) }
}

export async function fetchBook(bookId: string): Promise<Book> {
  if (!bookId) throw new ComputeError('缺少秘籍编号', { business: true, statusCode: 404 })
  return requireAnswer('book', 'getDetail', readBook, { bookId })
}

/** Pays from the balance, and never more than the buyer saw. Rejects with a sentence for him. */
export async function buyBook({ id, price }: Pick<Book, 'id' | 'price'>) {
  const { result } = await apiClient.callFunction({
    name: 'book',
    data: { action: 'purchase', data: { bookId: id, price } },
  })
  const { code, msg } = result
  if (code !== 0) throw new ComputeError(msg || '购买失败', { business: code > 0, statusCode: code })
  return readBoughtBook(result.data)
}
