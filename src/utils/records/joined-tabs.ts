import { joinedField } from '@contracts/records/joined-field'
import { rowsIn, type JsonRecord } from '@contracts/read'
import { isSame, rows, type Join } from '@/host/joins'
import { isSameCast } from './record-content'

/** How the lists of casts and cases that two tabs wrote become one: field by field, as the server joins two phones. */
const joinRecord: Join = (base, theirs, mine) => {
  const [known, there, here] = [base ?? {}, theirs, mine] as [JsonRecord, JsonRecord, JsonRecord]
  const names = new Set([...Object.keys(here), ...Object.keys(there)])
  const joined = [...names].map((name) => {
    const [before, one, other] = [known[name], there[name], here[name]]
    if (isSame(one, other) || isSame(one, before)) return [name, other]
    return [name, isSame(other, before) ? one : joinedField(name, one, other)]
  })
  return Object.fromEntries(joined.filter(([, value]) => value !== undefined))
}

const joinRows = rows(joinRecord)

export const joinRecords: Join = (...lists) => joinRows(...withNewIds(lists.map((list) => rowsIn(list))))

/**
 * The server may give a cast another id, of which one tab hears first. What the other writes in it meanwhile belongs to
 * the same cast, and not to a second one.
 */
function withNewIds(versions: JsonRecord[][]): [JsonRecord[], JsonRecord[], JsonRecord[]] {
  const [base, theirs, mine] = versions as [JsonRecord[], JsonRecord[], JsonRecord[]]
  const idsOf = (list: JsonRecord[]) => new Set(list.map(({ id }) => id))
  const known = idsOf(base)
  const newIds = new Map<unknown, unknown>()
  for (const list of [theirs, mine]) {
    const present = idsOf(list)
    const gone = base.filter(({ id }) => id && !present.has(id))
    const added = gone.length ? list.filter(({ id }) => !known.has(id)) : []
    for (const { id, ...content } of gone) {
      const renamed =
        added.find(({ id: _, ...each }) => isSame(each, content)) ??
        // Somebody has worked on it since. Of a text id the server keeps the time.
        added.find((each) => each.id === parseInt(String(id), 10) && isSameCast(each, content))
      if (renamed) newIds.set(id, renamed.id)
    }
  }
  // Or no disk had room for it: one cast it, and the other got it from the server. That replaces text ids, and numbers that
  // another phone's cast has.
  const unheard = (list: JsonRecord[]) => list.filter(({ id }) => !known.has(id))
  for (const [one, other] of [[theirs, mine] as const, [mine, theirs] as const]) {
    const [present, taken] = [idsOf(one), idsOf(other)]
    const own = unheard(one).filter(({ id }) => isNaN(Number(id)) || taken.has(id))
    const numbers = own.length
      ? unheard(other).filter(({ id }) => !isNaN(Number(id)) && !present.has(id))
      : []
    const byContent = new Map(numbers.map(({ id, ...content }) => [JSON.stringify(content), id]))
    for (const { id, ...content } of byContent.size ? own : []) {
      const number = byContent.get(JSON.stringify(content))
      if (number) newIds.set(id, number)
    }
  }
  if (!newIds.size) return [base, theirs, mine]
  const renamed = (list: JsonRecord[]) => {
    const present = idsOf(list)
    return list.map((record) => {
      const id = newIds.get(record.id)
      return id && !present.has(id) ? { ...record, id } : record
    })
  }
  return [renamed(base), renamed(theirs), renamed(mine)]
}
