/**
 * Readers for JSON that came from outside: an answer, a stored record, a request. They turn unknown values into
 * true types, or throw an error that names the field.
 */

export type JsonRecord = Record<string, unknown>

export class UnreadableField extends Error {
  constructor(readonly field: string) {
    super(`字段“${field}”无法识别`)
    this.name = 'UnreadableField'
  }
}

export const isRecord = (value: unknown): value is JsonRecord =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The rows of a stored list. One `null` among them mustn't cost whoever reads the list all the others. */
export const rowsIn = <Row = JsonRecord>(value: unknown): Row[] =>
  Array.isArray(value) ? (value.filter(isRecord) as Row[]) : []

export function asRecord(value: unknown, name = 'data'): JsonRecord {
  if (!isRecord(value)) throw new UnreadableField(name)
  return value
}

/** What a table has under a name from outside. A plain `table[name]` also finds "constructor" and its like. */
export const entryOf = <T>(table: Readonly<Record<string, T>>, name: string): T | undefined =>
  Object.hasOwn(table, name) ? table[name] : undefined

/**
 * A fallback makes the field optional; without one its absence is an error. Fields that a typed body doesn't have can't be
 * asked for.
 */
function field<T>(read: (value: unknown) => T | undefined) {
  return <Raw extends object>(from: Raw, name: keyof Raw & string, ...fallback: [T?]): T => {
    const value = Object.hasOwn(from, name) ? read(from[name]) : undefined
    if (value !== undefined) return value
    if (fallback.length) return fallback[0] as T
    throw new UnreadableField(name)
  }
}

/** Numbers count as text too: servers send ids either way. */
export const text = field((value) =>
  typeof value === 'string' ? value : typeof value === 'number' ? String(value) : undefined,
)

export const number = field((value) => {
  const read = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof read === 'number' && Number.isFinite(read) ? read : undefined
})

export const integer = field((value) => {
  const read = typeof value === 'string' && value.trim() ? Number(value) : value
  return Number.isSafeInteger(read) ? (read as number) : undefined
})

export const flag = field((value) =>
  typeof value === 'boolean' ? value : value === 1 ? true : value === 0 ? false : undefined,
)

export const record = field((value) => (isRecord(value) ? value : undefined))

export const list = field((value) => (Array.isArray(value) ? (value as unknown[]) : undefined))

export const texts = field((value) =>
  Array.isArray(value) && value.every((entry) => typeof entry === 'string') ? (value as string[]) : undefined,
)

/** Reads each element of a list; an absent list is empty. */
export function listOf<T, Raw extends object>(
  from: Raw,
  name: keyof Raw & string,
  read: (value: unknown) => T,
): T[] {
  return list(from, name, []).map(read)
}
