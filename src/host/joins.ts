/**
 * Two tabs of the browser changed one stored value without knowing of each other. How the two become one depends on what
 * the value is, and only its owner knows that: see utils/storage/joined-keys.
 */

/**
 * `base` is what both knew, undefined when nobody can tell: then nothing counts as taken away. Each of the three is
 * undefined where there is none. `mine` is the later one.
 */
export type Join = (base: unknown, theirs: unknown, mine: unknown) => unknown

type Fields = Record<string, unknown>

let findJoin: (key: string) => Join | undefined = () => undefined

/** By the key as it is stored. Without a join the later write counts, whole. */
export const registerJoins = (find: typeof findJoin): void => void (findJoin = find)

/** Undefined stands for no text at all. What one removed while the other wrote in it stays. */
export function joinTexts(key: string, base?: string, theirs?: string, mine?: string): string | undefined {
  if (theirs === base || theirs === mine) return mine
  if (mine === base) return theirs
  if (!theirs || !mine) return theirs || mine
  const join = findJoin(key)
  if (!join) return mine
  try {
    return JSON.stringify(join(base && JSON.parse(base), JSON.parse(theirs), JSON.parse(mine)))
  } catch {
    return mine
  }
}

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const isSame = (one: unknown, other: unknown): boolean =>
  one === other || JSON.stringify(one) === JSON.stringify(other)

/** For what only one of them has changed the answer is clear; `join` is asked for the rest. */
const joinChanged: (join: Join) => Join = (join) => (base, theirs, mine) =>
  isSame(theirs, mine) || isSame(theirs, base) ? mine : isSame(mine, base) ? theirs : join(base, theirs, mine)

/** What one took away while the other changed it stays. */
export const later: Join = (_base, theirs, mine) => mine ?? theirs

// ---- Parts of which joins are made ----

/** An object, member by member. Those with a join of their own are named. */
export const members =
  (join: Join = later, own: Readonly<Record<string, Join>> = {}): Join =>
  (base, theirs, mine) => {
    if (!isFields(theirs) || !isFields(mine)) return later(base, theirs, mine)
    const known = isFields(base) ? base : {}
    const names = new Set([...Object.keys(mine), ...Object.keys(theirs)])
    const joined = [...names].map((name) => {
      const value = joinChanged(Object.hasOwn(own, name) ? own[name]! : join)
      return [name, value(known[name], theirs[name], mine[name])]
    })
    return Object.fromEntries(joined.filter(([, value]) => value !== undefined))
  }

type NameOf = (entry: unknown) => string

/** No entry goes by this name. */
const front = ''

/** A list: what either added or took away counts, and each entry stands behind the one that it followed. */
const joinLists = (join: Join, nameIn: (lists: unknown[][]) => NameOf): Join => {
  const joinEntry = joinChanged(join)
  return (...versions) => {
    const [base, theirs, mine] = versions.map((list) => (Array.isArray(list) ? (list as unknown[]) : []))
    const nameOf = nameIn([base!, theirs!, mine!])
    const byName = (list: unknown[]) => new Map(list.map((entry) => [nameOf(entry), entry]))
    const [known, there, here] = [byName(base!), byName(theirs!), byName(mine!)]
    const isUntouched = (entry: unknown, name: string) => known.has(name) && isSame(known.get(name), entry)
    const joined = new Map<string, unknown>()
    for (const [name, entry] of here)
      if (there.has(name)) joined.set(name, joinEntry(known.get(name), there.get(name), entry))
      else if (!isUntouched(entry, name)) joined.set(name, entry)
    const followers = new Map<string, unknown[]>()
    let last = front
    for (const [name, entry] of there)
      if (joined.has(name)) last = name
      else if (!here.has(name) && !isUntouched(entry, name))
        followers.set(last, [...(followers.get(last) ?? []), entry])
    const behind = (name: string) => followers.get(name) ?? []
    return [...behind(front), ...[...joined].flatMap(([name, entry]) => [entry, ...behind(name)])]
  }
}

/** Objects that go by this field; where a list has one twice or not at all, by all that they say. */
export const rows = (join: Join = later, field = 'id'): Join =>
  joinLists(join, (lists) => {
    const hasNames = lists.every((list) => {
      const names = list.map((entry) => isFields(entry) && entry[field])
      return names.every(Boolean) && new Set(names.map(String)).size === names.length
    })
    return (entry) => (hasNames ? String((entry as Fields)[field]) : JSON.stringify(entry))
  })

/** Single words or numbers, of which each stands there once. */
export const texts: Join = joinLists(later, () => (entry) => JSON.stringify(entry))
