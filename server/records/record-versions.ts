import { createHash } from 'node:crypto'
import { canonicalJson } from '../../contracts/records/canonical-json.ts'
import { isFingerprintOf } from '../../contracts/records/fingerprint.ts'
import { joinedField } from '../../contracts/records/joined-field.ts'
import type { JsonRecord } from '../../contracts/read.ts'

/**
 * What becomes of a record when a device sends its copy. Phones are offline for days, and answers get lost on the way:
 * the copy may be newer than the stored one, older, or changed in other places. So the server remembers who changed
 * which field to what, as short hashes, and asks of each field that differs: does the device tell something new, or has
 * it merely not heard of a later change? Only the first counts. The same question saves a deleted record from coming
 * back with an old copy, and lets it live again when somebody has worked on it since.
 */

/** Hashes by field, "" for a field that is no longer there. */
type Fields = Record<string, string>

export interface Change {
  revision: number
  /** Who sent it; "" for what the server made of two versions. */
  device: string
  /** Null: the record was deleted. */
  fields: Fields | null
  /** Nothing of what it held before was left. */
  isWhole?: true
  /** It is older than the revision says: the server was put back from a copy, and was told of it again. */
  was?: number
  /** With `was`: see `Sender`. */
  start?: number
  /**
   * It goes on from the record as it was at that revision, which the server has lost: some of what it says may be just as
   * old.
   */
  from?: number
  /** All that is known of what was deleted or changed, where the server had lost that: see `HistorySyncItem`. */
  of?: string
}

export interface Sender {
  /** "" when it doesn't say. */
  device: string
  /** Up to which revision it knows the record: 0 when it never had it from here, undefined when it can't tell. */
  revision?: number
  /**
   * The server had the record later than that, and lost it when it was put back from a copy: so this is no other one
   * with the same id, and the device's revision comes from before.
   */
  keptUntil?: number
  /** The record's revision, then, that the device has gone on from. */
  agreed?: number
  /** When the last start was of which the device knew before the server was put back. */
  start?: number
  /** See `HistorySyncItem`. */
  of?: string
  isUnsure?: boolean
}

export type Verdict =
  /** Another record that happens to have the same id. */
  | { is: 'other' }
  /** An old copy of a deleted record. */
  | { is: 'deleted' }
  /** Nothing new, but perhaps something to remember of the device. */
  | { is: 'current'; changes: Change[] }
  | { is: 'changed'; record: JsonRecord; changes: Change[] }

const chatField = 'aiChatHistory'

const hashOf = (value: unknown): string =>
  createHash('sha1').update(canonicalJson(value)).digest('base64url').slice(0, 12)

const hashesOf = (record: JsonRecord): Fields =>
  Object.fromEntries(
    Object.entries(record).flatMap(([name, value]) => (value === undefined ? [] : [[name, hashOf(value)]])),
  )

export const firstChange = (record: JsonRecord, device: string, revision: number): Change => ({
  revision,
  device,
  fields: hashesOf(record),
})

/** The past of a record that moves to an account with revisions of its own, and gets a field on the way. */
export const movedChanges = (changes: readonly Change[], added: JsonRecord, revision: number): Change[] => [
  ...changes.map((change) => ({ ...change, revision })),
  ...(Object.keys(added).length ? [firstChange(added, '', revision)] : []),
]

/** Characters of JSON. No honest record has such a past, and each copy that comes is judged by the whole of it. */
const longestPast = 1_000_000

/**
 * What is remembered of a record, as JSON. A past that is too long begins anew with the copy just sent, and with what the
 * record holds otherwise: its device hasn't heard of that. Joining older changes instead would let a phone that was away
 * overwrite newer lines.
 */
export function pastOf(
  changes: readonly Change[],
  record: JsonRecord,
  sent: JsonRecord,
  device: string,
): string {
  const past = JSON.stringify(changes)
  if (past.length <= longestPast) return past
  const { revision } = changes.at(-1)!
  const first = firstChange(sent, device, revision)
  const fields = hashesOf(record)
  const otherwise = Object.keys({ ...fields, ...first.fields }).flatMap((name) =>
    fields[name] === first.fields![name] ? [] : [[name, fields[name] ?? '']],
  )
  const rest: Change = { revision, device: '', fields: Object.fromEntries(otherwise) }
  return JSON.stringify(otherwise.length ? [first, rest] : [first])
}

interface State {
  fields: Fields
  isDeleted: boolean
}

/** What a record was after some of its changes. Undefined without any. */
function replay(changes: readonly Change[]): State | undefined {
  if (!changes.length) return undefined
  let fields: Fields = {}
  for (const change of changes) fields = { ...(!change.isWhole && fields), ...change.fields }
  return { fields, isDeleted: changes.at(-1)!.fields === null }
}

/** Puts a lost change where it belongs: others may have told of later ones already, or worked on the record since. */
function insertLost(changes: readonly Change[], lost: Change & { was: number }, keptUntil: number): Change[] {
  const later = changes.findIndex(({ revision, was }) => (was ? was > lost.was : revision > keptUntil))
  return changes.toSpliced(later < 0 ? changes.length : later, 0, lost)
}

/**
 * The server was put back from a copy, and a device tells what stood here at a certain revision since. So the past is
 * complete again, whichever device comes first.
 */
export function judgeReturn(
  stored: JsonRecord | null,
  changes: readonly Change[],
  sent: JsonRecord,
  sender: Sender & { keptUntil: number },
  { revision, was }: { revision: number; was: number },
): Verdict {
  const hashes = hashesOf(sent)
  if (changes.length && !isSameCast(changes, hashes)) return { is: 'other' }
  const { device, keptUntil, start } = sender
  // What was fetched is all that there was. What was sent has changed a few fields, and others may have changed the rest.
  const isWhole = (sender.revision ?? 0) >= was
  const base = isWhole ? undefined : knownTo(changes, { ...sender, device: '' })?.fields
  const names = Object.keys({ ...base, ...hashes })
  const told = names.filter((name) => (hashes[name] ?? '') !== (base?.[name] ?? ''))
  const fields = Object.fromEntries(told.map((name) => [name, hashes[name] ?? '']))
  const lost = { revision, was, start, device, fields, ...(isWhole && { isWhole }) }
  const past = insertLost(changes, lost, keptUntil)
  const outcome = replay(past)!
  if (outcome.isDeleted) return { is: 'deleted' }
  // Whoever went on with the conversation here may not have seen what was said before.
  const isLatest = outcome.fields[chatField] === hashes[chatField]
  const [earlier, later] = isLatest
    ? [stored?.[chatField], sent[chatField]]
    : [sent[chatField], stored?.[chatField]]
  const chat = Array.isArray(earlier) && Array.isArray(later) ? joinedField(chatField, earlier, later) : later
  if (chat && hashOf(chat) !== outcome.fields[chatField])
    past.push({ revision, device: '', fields: { [chatField]: hashOf(chat) } })
  // Of two words the later ones count, but who sent those may have had the older ones before his eyes.
  const isDoubtful = (name: string) => {
    const isOf = ({ fields: each }: Change) => each?.[name] !== undefined
    const last = past.findLast(isOf)!
    const other = last === lost ? changes.findLast(isOf) : lost
    // Put back twice, and with its clock ahead before, the server gave lower revisions to what came later.
    if (last.was && other?.was && other.start! > last.start!) return true
    // Whoever sent it first may never have heard that it was here before, as others have told since.
    const { from = last === changes.find(({ was: told }) => !told) ? 0 : Infinity } = last
    return last !== lost && from < was
  }
  const isTwofold = (name: string) =>
    wordFields.has(name) && stored?.[name] !== undefined && sent[name] !== undefined
  const both = Object.fromEntries(
    told
      .filter((name) => isTwofold(name) && stored![name] !== sent[name] && isDoubtful(name))
      .map((name) => [name, bothWords(name, sent[name], stored![name])]),
  )
  if (Object.keys(both).length) past.push({ revision, device: '', fields: hashesOf(both) })
  const present = replay(past)!
  if (stored && isSameState(present, replay(changes)!)) return { is: 'current', changes: past }
  const storedHashes = hashesOf(stored ?? {})
  const entries = Object.entries(present.fields).flatMap(([name, hash]) => {
    const joined = name === chatField ? chat : both[name]
    const value = joined ?? (storedHashes[name] === hash ? stored![name] : sent[name])
    return hash && value !== undefined ? [[name, value]] : []
  })
  return { is: 'changed', record: Object.fromEntries(entries), changes: past }
}

/** The same of a deletion. Null when somebody has worked on the record later. */
export function returnDeletion(
  changes: readonly Change[],
  { device, keptUntil }: Sender & { keptUntil: number },
  told: Pick<Change, 'revision' | 'of'> & { was: number },
): Change[] | null {
  const past = insertLost(changes, { ...told, device, fields: null }, keptUntil)
  return past.at(-1)!.fields === null ? past : null
}

/** What the device itself sent it knows, even if it never heard the answer. */
function knownTo(
  changes: readonly Change[],
  { device, revision = 0, keptUntil, agreed = 0 }: Sender,
): State | undefined {
  const hasHeard = (change: Change): boolean =>
    keptUntil === undefined
      ? change.revision <= revision
      : change.was
        ? change.was <= Math.max(revision, agreed)
        : change.revision <= Math.min(revision, keptUntil)
  return replay(changes.filter((change) => hasHeard(change) || (device !== '' && change.device === device)))
}

/**
 * A device deletes what it knows: neither another record that happens to have the same id, nor what others have made of
 * the record since, which is kept. Its user has never seen that, and there is no trash to take it back from.
 */
export function judgeDeletion(changes: readonly Change[], sender: Sender): 'deleted' | 'kept' | 'other' {
  const known = knownTo(changes, sender)
  const { keptUntil: until, device } = sender
  // Since the server was put back somebody else has cast it.
  const isNew = until !== undefined && changes.every(({ revision, was }) => !was && revision > until)
  if (!known && until !== undefined) return isNew && changes.length ? 'other' : 'deleted'
  // The server lost who had cast it: that is whoever deletes it without having fetched it.
  const isMakerLost = changes.every(({ was }) => was)
  if (!known) return !device || sender.revision === undefined || isMakerLost ? 'deleted' : 'other'
  if (known.isDeleted) return 'other'
  return sender.revision === undefined || isSameState(known, replay(changes)!) ? 'deleted' : 'kept'
}

const isSameState = ({ fields: one }: State, { fields: other }: State): boolean =>
  Object.keys({ ...one, ...other }).every((name) => (one[name] ?? '') === (other[name] ?? ''))

/**
 * What a copy goes on from that is just what the record once was. Its device no longer knows that it came from here: a
 * full phone kept the record and not that. Another record would differ somewhere.
 */
function formerState(changes: readonly Change[], copy: Fields): State | undefined {
  const fields: Fields = {}
  for (const change of changes) {
    Object.assign(fields, change.fields)
    const state = { fields, isDeleted: false }
    if (change.fields && isSameState(state, { fields: copy, isDeleted: false })) return state
  }
  return undefined
}

/**
 * The server lost who had cast it, and that device never heard that its cast was here. It can't have changed what is the
 * same; of the rest nobody knows who was the last.
 */
function lostState(changes: readonly Change[], copy: Fields): State | undefined {
  if (!changes[0]?.was || !isSameCast(changes, copy)) return undefined
  const { fields, isDeleted } = replay(changes)!
  return {
    fields: Object.fromEntries(Object.entries(fields).filter(([name, hash]) => copy[name] === hash)),
    isDeleted,
  }
}

/**
 * Somebody deleted or changed what the server had lost, and now another device sends what may be just that: its own words,
 * of which it never heard that the server had them. Then the past is complete again.
 */
export function withLostCopy(changes: Change[], copy: JsonRecord & { id: number }, device: string): Change[] {
  const later = changes.findIndex(({ of }) => of && isFingerprintOf(of, copy))
  if (later < 0) return changes
  const content: JsonRecord = { ...copy }
  delete content.id
  return changes.toSpliced(later, 0, firstChange(content, device, changes[later]!.revision))
}

/** Two casts of one moment have the same id, and differ in most of what both say. */
function isSameCast(changes: readonly Change[], copy: Fields): boolean {
  const versionsOf = (name: string) => changes.flatMap(({ fields }) => fields?.[name] ?? [])
  const common = Object.keys(copy).filter((name) => versionsOf(name).length)
  const equal = common.filter((name) => versionsOf(name).includes(copy[name]!))
  return !common.length || equal.length >= common.length / 2
}

/**
 * Whether a copy from an account that was joined can be this record. The server notes where it comes from when it moves
 * one, except for a twin that was the same in both accounts.
 */
const comesFromJoining = (changes: readonly Change[], { _accountMergeOrigin: _, ...copy }: Fields): boolean =>
  changes.some(({ fields }) => fields?._accountMergeOrigin) || formerState(changes, copy) !== undefined

/** Pages that cast a chart anew don't carry these along. */
const lastingFields = new Set([chatField, 'hasAiAnalysis'])

/** What people write about a cast. All else tells of one chart, and two values in one would tell of none. */
const wordFields = new Set(['matter', 'occupy', 'question', 'feedback'])

/**
 * The server lost the version from which the device went on. So nobody can tell any more whose words are the old ones, and
 * both stay, one below the other.
 */
function bothWords(name: string, stored: unknown, sent: unknown): unknown {
  if (!wordFields.has(name) || typeof stored !== 'string' || typeof sent !== 'string')
    return joinedField(name, stored, sent)
  if (stored.includes(sent)) return stored
  return sent.includes(stored) ? sent : `${stored}\n${sent}`
}

/** `stored` is null for a deleted record. A change gets the given revision. */
export function judgeCopy(
  stored: JsonRecord | null,
  changes: readonly Change[],
  sent: JsonRecord,
  sender: Sender,
  revision: number,
): Verdict {
  const hashes = hashesOf(sent)
  if (sender.isUnsure && !isSameCast(changes, hashes)) return { is: 'other' }
  const present = replay(changes)!.fields
  const heard = knownTo(changes, sender)
  const former = heard ?? formerState(changes, hashes)
  const known = former ?? lostState(changes, hashes)
  const names = [...new Set([...Object.keys(present), ...Object.keys(hashes)])]
  const differing = (from: Fields) => names.filter((name) => (hashes[name] ?? '') !== (from[name] ?? ''))
  const pick = (from: Fields, chosen: string[]): Fields =>
    Object.fromEntries(chosen.map((name) => [name, from[name] ?? '']))

  const told = differing(known?.fields ?? {})
  // Of a copy that was only found to be an old one, nothing is remembered of its device yet.
  const unheard = differing(heard?.fields ?? {})
  // Two tabs of a full phone share a name and not what each has sent: only what a device has fetched it can take away.
  const fetched = knownTo(changes, { ...sender, device: '' })
  const isTakenAway = (name: string) => Boolean(fetched?.fields[name]) && !lastingFields.has(name)
  // What it merely left out it still knows, or it could never delete the record.
  const isSaid = (name: string) => hashes[name] || isTakenAway(name)
  // What it has changed may be as it was before that: see `withLostCopy`.
  const isBaseLost = sender.keptUntil !== undefined
  const said = isBaseLost ? names : unheard
  const remembered = {
    device: sender.device,
    fields: pick(hashes, said.filter(isSaid)),
    ...(isBaseLost && { from: sender.agreed, of: sender.of }),
  }
  if (stored && !differing(present).length) {
    const isNew = sender.device !== '' && unheard.length > 0
    return { is: 'current', changes: isNew ? [{ ...remembered, revision: changes.at(-1)!.revision }] : [] }
  }
  const isFromElsewhere = sent._accountMergeOrigin && !comesFromJoining(changes, hashes)
  const isReturning = sender.keptUntil !== undefined && isSameCast(changes, hashes)
  if (!known && !isReturning && sender.device && (sender.revision !== undefined || isFromElsewhere))
    return { is: 'other' }

  const isNews = (name: string): boolean => {
    if (!hashes[name]) return isTakenAway(name)
    return known !== undefined || !changes.some(({ fields }) => fields?.[name] === hashes[name])
  }
  const news = told.filter(isNews)
  if (!stored) {
    // Saved once more by somebody who had deleted it, and not merely found on the device.
    const isWanted = known?.isDeleted && sender.revision !== undefined
    if (!news.length && !isWanted) return { is: 'deleted' }
    return {
      is: 'changed',
      record: sent,
      changes: [{ revision, device: sender.device, fields: pick(hashes, names) }],
    }
  }

  const record = { ...stored }
  for (const name of news) {
    const isSinceChanged = (known?.fields[name] ?? '') !== (present[name] ?? '')
    const join = known === former && sender.keptUntil === undefined ? joinedField : bothWords
    const value = isSinceChanged ? join(name, stored[name], sent[name]) : sent[name]
    if (value === undefined) delete record[name]
    else record[name] = value
  }
  const result = hashesOf(record)
  const otherwise = said.filter((name) => (result[name] ?? '') !== (hashes[name] ?? ''))
  return {
    is: 'changed',
    record,
    // The device knows what it sent, and will hear of the rest.
    changes: [
      { ...remembered, revision },
      ...(otherwise.length ? [{ revision, device: '', fields: pick(result, otherwise) }] : []),
    ],
  }
}
