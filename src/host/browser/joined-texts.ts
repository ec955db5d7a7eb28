import { ownChanges } from '../own-changes'

/**
 * Two tabs changed one stored JSON text without knowing of each other. What either did since the text that both knew
 * counts: entries that one added or took away, fields that one filled in. Nothing that somebody wrote is lost, so an
 * entry that one changed while the other took it away stays.
 *
 * Without a text that both knew, nothing counts as taken away. Undefined stands for no text at all.
 */
export function joinTexts(base?: string, theirs?: string, mine?: string): string | undefined {
  if (theirs === base || theirs === mine) return mine
  if (mine === base) return theirs
  if (!theirs || !mine) return theirs || mine
  try {
    return JSON.stringify(join(base && JSON.parse(base), JSON.parse(theirs), JSON.parse(mine)))
  } catch {
    return mine
  }
}

type Fields = Record<string, unknown>

const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const isSame = (one: unknown, other: unknown): boolean =>
  one === other || JSON.stringify(one) === JSON.stringify(other)

function join(base: unknown, theirs: unknown, mine: unknown): unknown {
  if (isSame(theirs, mine) || isSame(theirs, base)) return mine
  if (isSame(mine, base)) return theirs
  if (isFields(theirs) && isFields(mine)) {
    if ('version' in theirs && 'version' in mine && !isChangedByBoth(theirs, mine)) return later(theirs, mine)
    const known = isFields(base) ? base : {}
    const names = new Set([...Object.keys(mine), ...Object.keys(theirs)])
    const joined = Object.fromEntries(
      [...names].map((name) => [name, join(known[name], theirs[name], mine[name])]),
    )
    if (!isNotes(known) || !isNotes(theirs) || !isNotes(mine) || !isNotes(joined)) return joined
    return withUnseenTexts(known, theirs, mine, withBothTexts(known, theirs, mine, joined))
  }
  if (isList(theirs) && isList(mine)) return joinLists(isList(base) ? base : [], theirs, mine)
  // Up to where something was fetched: what is fetched twice does no harm.
  if (typeof theirs === 'number' && typeof mine === 'number') return Math.min(theirs, mine)
  return mine === undefined || mine === null || mine === '' ? theirs : mine
}

/**
 * Of a note whose versions the server counts, the text and its version belong together. What still waits to be sent
 * stands nowhere else; the rest comes from the server. Where both wait, one may have pinned what the other wrote on, or
 * deleted with a version of which the first hadn't heard yet.
 */
const later = (theirs: Fields, mine: Fields): Fields =>
  theirs.pending || (!mine.pending && Number(theirs.version) > Number(mine.version)) ? theirs : mine

const isChangedByBoth = (theirs: Fields, mine: Fields): boolean =>
  Boolean(theirs.pending && mine.pending) &&
  (theirs.version === mine.version || theirs.content === mine.content)

/** An account's notes, and the changes of them that wait for the server. */
interface Notes extends Fields {
  notes: Fields[]
  pending: Fields[]
}

const isNotes = (value: Fields): value is Notes =>
  [value.notes, value.pending].every((list) => Array.isArray(list) && list.every(isFields))

/** Changes that only one of them has heard of. */
function doneIn(own: Notes, other: Notes, base: Notes, actions: unknown[]): Fields[] {
  const isIn = ({ pending }: Notes, mutationId: unknown) =>
    pending.some((each) => each.mutationId === mutationId)
  return own.pending.filter(
    ({ action, mutationId }) =>
      actions.includes(action) && !isIn(base, mutationId) && !isIn(other, mutationId),
  )
}

const isOwn = ({ mutationId }: Fields) => ownChanges.has(mutationId)

/**
 * Both wrote in one note, without seeing what the other did, and the server gets one text after the other. The first
 * would be gone with the second, or when the other deleted the note for good: it becomes a note of its own, as that of
 * another phone would.
 */
function withBothTexts(base: Notes, theirs: Notes, mine: Notes, joined: Notes): Notes {
  const latest = new Map(
    doneIn(theirs, mine, base, ['save'])
      .filter((save) => !isOwn(save))
      .map((save) => [save.id, save]),
  )
  const over = new Map(
    doneIn(mine, theirs, base, ['save', 'purge'])
      .filter(isOwn)
      .map(({ id, content }) => [id, content]),
  )
  const isPurged = (noteId: unknown) => theirs.notes.some(({ id, purged }) => id === noteId && purged)
  const lost = [...latest.values()].filter(
    ({ id, content }) => over.has(id) && over.get(id) !== content && String(content).trim() && !isPurged(id),
  )
  if (!lost.length) return joined
  const copies = lost.map(({ mutationId, ...save }) => ({ save, id: String(mutationId) }))
  const notes: Fields[] = copies.map(({ save, id }) => ({
    ...theirs.notes.find((note) => note.id === save.id),
    id,
    content: save.content,
    version: 0,
    revision: 0,
    aiCount: 0,
    pending: true,
    purged: false,
  }))
  for (const note of notes) if (!note.deletedAt) note.conflict = true
  const saves = copies.map(({ save: { sent: _, ...save }, id }) => {
    return { ...save, mutationId: `${id}_copy`, id, baseVersion: 0 }
  })
  // What was thrown away after it was written stays in the trash.
  const deletions = notes.flatMap(({ id, deletedAt }) =>
    deletedAt ? [{ mutationId: `${id}_gone`, id, action: 'delete', baseVersion: 0, deletedAt }] : [],
  )
  return {
    ...joined,
    notes: [...notes, ...joined.notes],
    pending: [...joined.pending, ...saves, ...deletions],
  }
}

/** One wrote on in a note while the other threw its former text away: as beside another phone, the new text stays. */
function withUnseenTexts(base: Notes, theirs: Notes, mine: Notes, joined: Notes): Notes {
  const unseen = new Map<unknown, Fields>()
  const blind = new Set<unknown>()
  const compare = (writer: Notes, other: Notes) => {
    const isWriters = (change: Fields) => isOwn(change) === (writer === mine)
    const noteIn = ({ notes }: Notes, noteId: unknown) => notes.find(({ id }) => id === noteId)
    const written = new Set(
      doneIn(writer, other, base, ['save'])
        .filter(isWriters)
        .map(({ id }) => id),
    )
    // Whoever wrote in it as well has the other's text in a note of its own by now.
    for (const { id } of doneIn(other, writer, base, ['save'])) written.delete(id)
    for (const deletion of doneIn(other, writer, base, ['delete'])) {
      const [text, gone] = [noteIn(writer, deletion.id), noteIn(other, deletion.id)]
      if (isWriters(deletion) || deletion.sent || !written.has(deletion.id) || !text || !gone) continue
      if (text.deletedAt || gone.purged || !gone.deletedAt || text.content === gone.content) continue
      unseen.set(deletion.id, text)
      blind.add(deletion.mutationId)
    }
  }
  compare(theirs, mine)
  compare(mine, theirs)
  if (!blind.size) return joined
  return {
    ...joined,
    notes: joined.notes.map((note) => {
      const { content, updatedAt } = unseen.get(note.id) ?? {}
      return unseen.has(note.id) ? { ...note, content, updatedAt, deletedAt: 0 } : note
    }),
    pending: joined.pending.filter(({ mutationId }) => !blind.has(mutationId)),
  }
}

/** Not the pairs and rows whose places have a meaning. */
const isList = (value: unknown): value is unknown[] =>
  Array.isArray(value) && (value.every(isFields) || value.every((entry) => typeof entry === 'string'))

type Versions = [base: unknown[], theirs: unknown[], mine: unknown[]]

function joinLists(...lists: Versions): unknown[] {
  const nameOf = namesIn(lists)
  const byName = (list: unknown[]) => new Map(list.map((entry) => [nameOf(entry), entry]))
  const [base, theirs, mine] = withNewIds(...lists)
  const [known, there, here] = [byName(base), byName(theirs), byName(mine)]
  const isUntouched = (entry: unknown, name: string) => known.has(name) && isSame(known.get(name), entry)
  const joined = new Map<string, unknown>()
  for (const [name, entry] of here)
    if (there.has(name)) joined.set(name, join(known.get(name), there.get(name), entry))
    else if (!isUntouched(entry, name)) joined.set(name, entry)
  // Each of theirs goes behind the one that it follows there.
  const followers = new Map<string, unknown[]>()
  let last = front
  for (const [name, entry] of there)
    if (joined.has(name)) last = name
    else if (!here.has(name) && !isUntouched(entry, name))
      followers.set(last, [...(followers.get(last) ?? []), entry])
  const behind = (name: string) => followers.get(name) ?? []
  return [...behind(front), ...[...joined].flatMap(([name, entry]) => [entry, ...behind(name)])]
}

/**
 * The server may give a cast another id, of which one tab hears first. What the other writes in it meanwhile belongs to
 * the same cast, and not to a second one.
 */
function withNewIds(...[base, theirs, mine]: Versions): Versions {
  const idsOf = (list: unknown[]) => new Set(list.map((entry) => isFields(entry) && entry.id))
  const known = idsOf(base)
  const newIds = new Map<unknown, unknown>()
  for (const list of [theirs, mine]) {
    const present = idsOf(list)
    const gone = base.filter((entry) => isFields(entry) && entry.id && !present.has(entry.id)) as Fields[]
    const added = gone.length
      ? (list.filter((entry) => isFields(entry) && !known.has(entry.id)) as Fields[])
      : []
    for (const { id, ...content } of gone) {
      const renamed = added.find(({ id: _, ...each }) => isSame(each, content))
      if (renamed) newIds.set(id, renamed.id)
    }
  }
  // Or no disk had room for it: one cast it, and the other got it from the server, whose ids are numbers.
  const unheard = (list: unknown[], isNumber: boolean) =>
    list.filter(
      (entry) => isFields(entry) && !known.has(entry.id) && isNaN(Number(entry.id)) !== isNumber,
    ) as Fields[]
  for (const [one, other] of [[theirs, mine] as const, [mine, theirs] as const]) {
    const own = unheard(one, false)
    const numbers = own.length ? unheard(other, true) : []
    const byContent = new Map(numbers.map(({ id, ...content }) => [JSON.stringify(content), id]))
    for (const { id, ...content } of byContent.size ? own : []) {
      const number = byContent.get(JSON.stringify(content))
      if (number) newIds.set(id, number)
    }
  }
  if (!newIds.size) return [base, theirs, mine]
  const renamed = (list: unknown[]) => {
    const present = idsOf(list)
    return list.map((entry) => {
      const newId = isFields(entry) && newIds.get(entry.id)
      return newId && !present.has(newId) ? { ...(entry as Fields), id: newId } : entry
    })
  }
  return [renamed(base), renamed(theirs), renamed(mine)]
}

/** No entry goes by this name. */
const front = ''

/** By which an entry is found in the other lists: its id, where no list has it twice, else all that it says. */
function namesIn(lists: unknown[][]): (entry: unknown) => string {
  const field = ['mutationId', 'id'].find((name) =>
    lists.every((list) => {
      const ids = list.map((entry) => isFields(entry) && entry[name])
      return ids.every(Boolean) && new Set(ids.map(String)).size === ids.length
    }),
  )
  return (entry) => (field ? String((entry as Fields)[field]) : JSON.stringify(entry))
}
