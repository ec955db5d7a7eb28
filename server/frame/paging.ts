import { integer } from '../../contracts/read.ts'

export interface Rows {
  limit: number
  offset: number
}

/** Which rows a list request asks for, with `page` from 1. */
export function pageIn(query: Record<string, string>, usual = 20): Rows {
  const limit = Math.min(100, Math.max(1, integer(query, 'pageSize', usual)))
  return { limit, offset: (Math.max(1, integer(query, 'page', 1)) - 1) * limit }
}
