import type { Database } from 'better-sqlite3'

/**
 * Rows written by the names of their members. One that has no column fails at the first try; in a statement that names
 * its columns itself it would be left out, and what somebody typed would be gone.
 */

/** Answers its id. */
export function insertRow(db: Database, table: string, row: object): number {
  const names = Object.keys(row)
  const values = names.map((name) => `@${name}`)
  return Number(db.prepare(`INSERT INTO ${table} (${names}) VALUES (${values})`).run(row).lastInsertRowid)
}

/** Answers whether a row was changed. */
export function changeRow(db: Database, table: string, id: number, changes: object): boolean {
  const values = Object.keys(changes).map((name) => `${name} = @${name}`)
  if (!values.length) return false
  return db.prepare(`UPDATE ${table} SET ${values} WHERE id = @id`).run({ ...changes, id }).changes > 0
}
