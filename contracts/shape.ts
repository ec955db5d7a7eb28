import { isRecord, type JsonRecord } from './read.ts'

/**
 * Describes an answer once: the description is its reader, and `Of` gives its type. Made for long readings that are
 * worth showing with a gap: whatever is missing or wrong becomes empty, but for what is `needed`. Where a missing value
 * becomes anything else, a reader of its own says so, with the functions of read.ts.
 */
export type Shape<T> = (value: unknown) => T
type Member<T> = (value: unknown, name: string) => T
export type Of<S> = S extends Member<infer T> ? T : never

/** An answer as a server may write it: whatever is left out becomes empty behind the reader. */
export type Sparse<T> = T extends readonly (infer Entry)[]
  ? Sparse<Entry>[]
  : T extends object
    ? { [Name in keyof T]?: Sparse<T[Name]> | undefined }
    : T

/** Numbers count as text too: servers send ages and counts either way. */
export const words: Shape<string> = (value) =>
  typeof value === 'string' ? value : typeof value === 'number' ? String(value) : ''

export const figure: Shape<number> = (value) => {
  const read = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof read === 'number' && Number.isFinite(read) ? read : 0
}

export const yes: Shape<boolean> = (value) => value === true || value === 1

/** Anything but one of the words becomes the last of them. */
export const oneOf =
  <const Words extends string[]>(...allowed: Words): Shape<Words[number]> =>
  (value) =>
    allowed.find((word) => word === value) ?? allowed.at(-1)!

/** For what goes back to the server just as it came. */
export const asItStands: Shape<JsonRecord> = (value) => (isRecord(value) ? value : {})

/** Null when there is none: the page then leaves out what would show it. */
export const maybe =
  <T>(shape: Shape<T>): Shape<T | null> =>
  (value) =>
    value === undefined || value === null ? null : shape(value)

export const many =
  <T>(shape: Shape<T>): Shape<T[]> =>
  (value) =>
    Array.isArray(value) ? value.map(shape) : []

type Members = Record<string, Member<unknown>>

/** A member that the page can't do without, such as `needed(number)`: the readers of read.ts throw and name it. */
export const needed =
  <T>(read: (from: JsonRecord, name: string) => T): Member<T> =>
  (value, name) =>
    read({ [name]: value }, name)

export const members =
  <M extends Members>(shapes: M): Shape<{ [Name in keyof M]: Of<M[Name]> }> =>
  (value) => {
    const from = isRecord(value) ? value : {}
    return Object.fromEntries(
      Object.entries(shapes).map(([name, shape]) => [
        name,
        shape(Object.hasOwn(from, name) ? from[name] : null, name),
      ]),
    ) as { [Name in keyof M]: Of<M[Name]> }
  }

/** Only the members that the answer has, for answers that change a part of what is on the page. */
export const someMembers =
  <M extends Members>(shapes: M): Shape<{ [Name in keyof M]?: Of<M[Name]> }> =>
  (value) => {
    const from = isRecord(value) ? value : {}
    return Object.fromEntries(
      Object.entries(shapes)
        .filter(([name]) => Object.hasOwn(from, name))
        .map(([name, shape]) => [name, shape(from[name], name)]),
    ) as { [Name in keyof M]?: Of<M[Name]> }
  }

/** A record whose names are data, such as those of stars. */
export const named =
  <T>(shape: Shape<T>): Shape<Record<string, T>> =>
  (value) =>
    isRecord(value)
      ? Object.fromEntries(
          Object.entries(value)
            .filter(([name]) => name !== '__proto__')
            .map(([name, entry]) => [name, shape(entry)]),
        )
      : {}
