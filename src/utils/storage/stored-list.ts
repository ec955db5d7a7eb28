import { rowsIn, type JsonRecord } from '@contracts/read'
import { safeGet, safeSet, type SessionToken } from './safe-storage'

/** Thousands of rows, and still little of what the device holds. */
const maxSize = 2 * 1024 * 1024

/**
 * A list that nobody but this device has, and of it only the signed-in account. Every change begins with what is stored
 * by now. False means that nothing was changed: then nobody may be told of a success.
 */
export function storedList<Row extends { id: string }>(
  key: string,
  read: (stored: JsonRecord, index: number) => Row,
) {
  const get = (): Row[] => rowsIn(safeGet(key)).map(read)
  const save = (rows: Row[], session?: SessionToken): boolean => safeSet(key, rows, { session, maxSize })
  return {
    get,
    /** Puts it first. */
    add: (row: Row, session?: SessionToken): boolean => save([row, ...get()], session),
    /** Null takes the row out. */
    change(id: string, change: (row: Row) => Row | null): boolean {
      const rows = get()
      if (!rows.some((row) => row.id === id)) return false
      return save(rows.flatMap((row) => (row.id === id ? (change(row) ?? []) : row)))
    },
  }
}
