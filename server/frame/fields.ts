import { readWhole } from '../calendar/moment.ts'
import { badField } from './call.ts'

/**
 * Members of a body that changes a stored record: undefined leaves the value as it is, null clears it. Anything
 * unreadable is refused by its name for users.
 */

/** Fields that a page doesn't send can't be asked for. */
type NameIn<Body> = keyof Body & string

const isEmpty = (value: unknown) => value === null || value === ''

export function wholeIn<Body extends object>(
  body: Body,
  name: NameIn<Body>,
  label: string,
  min: number,
  max: number,
) {
  const value: unknown = body[name]
  return value === undefined ? undefined : isEmpty(value) ? null : readWhole(value, label, min, max)
}

export function numberIn<Body extends object>(
  body: Body,
  name: NameIn<Body>,
  label: string,
  min: number,
  max: number,
) {
  const value: unknown = body[name]
  if (value === undefined) return undefined
  if (isEmpty(value)) return null
  const read = typeof value === 'string' ? Number(value) : value
  if (typeof read !== 'number' || !(read >= min && read <= max))
    throw badField(label, `须为${min}至${max}的数`)
  return read
}

/** Without blanks around it; null when nothing is left. */
export function textIn<Body extends object>(
  body: Body,
  name: NameIn<Body>,
  label: string,
  maxLength: number,
) {
  const value: unknown = body[name]
  if (value === undefined) return undefined
  if (isEmpty(value)) return null
  if (typeof value !== 'string' && typeof value !== 'number') throw badField(label)
  const read = String(value).trim()
  if ([...read].length > maxLength) throw badField(label, `不能超过${maxLength}个字`)
  return read || null
}

/** Text that has to be there. */
export function filledIn<Body extends object>(
  body: Body,
  name: NameIn<Body>,
  label: string,
  maxLength: number,
): string {
  const value = textIn(body, name, label, maxLength)
  if (!value) throw badField(label, '不能为空')
  return value
}

/** A copy without the members that are undefined, so that it can be laid over a stored record. */
export const changesIn = <T extends object>(
  changes: T,
): { [Name in keyof T]?: Exclude<T[Name], undefined> } =>
  Object.fromEntries(Object.entries(changes).filter(([, value]) => value !== undefined)) as never
