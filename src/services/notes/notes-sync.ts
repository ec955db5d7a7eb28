import {
  readNoteChangesPage,
  readServerNote,
  type NoteChangesPage,
  type NoteMutation,
  type ServerNote,
} from '@contracts/records/notes'
import { isRecord } from '@contracts/read'
import { oneTabAtATime } from '@/host/among-tabs'
import { events } from '@/host/events'
import { network } from '@/host/network'
import { ownChanges } from '@/host/own-changes'
import { failureText } from '@/services/charts/failure-text'
import {
  conflictText,
  currentNotesAccount,
  hasOpenConflict,
  loadNotesState,
  notesStateKey,
  saveNotesState,
  writeNotesStateOrThrow,
  type InspirationNotesState,
} from '@/utils/notes/notes-store'
import { registerSessionHooks } from '@/utils/account/session-hooks'
import { learnJoinedAccounts } from '@/services/records/joined-accounts'
import { reportBug } from '@/utils/app/crash-reporter'
import { captureSession } from '@/utils/storage/safe-storage'
import { followImportedNotes, takeOverJoinedNotes } from './joined-notes'
import {
  callNotesApi,
  captureNotesSession,
  endNotesSession,
  NotesRefusal,
  type NotesSession,
} from './notes-api'
import { applyServerNote, resendNote, resendSince, resolveNoteConflict, settleMutation } from './notes-merge'

/**
 * Keeps the account's notes on this device and on the server in step: first the waiting changes go up, one at a time,
 * then what others changed comes down. Pages may write notes all the while, so the state is read anew after each wait.
 */

interface Run {
  account: string
  /** Throws when the run is nobody's business any more. */
  check(): void
  /** The server said that it was put back from a copy, and gets what it lacks. */
  isResent?: boolean
}

let running: Promise<InspirationNotesState> | null = null
let runningText = ''
let debounce: ReturnType<typeof setTimeout> | undefined
let isInstalled = false

const changeDelayMs = 1200

/** After a failure, as long as something waits to go up. */
const retryDelayMs = 30_000

/** Answers the state afterwards. Rejects with a sentence for the user. A guest's notes stay on the device. */
export function syncNotes(): Promise<InspirationNotesState> {
  if (currentNotesAccount() === 'guest') return Promise.resolve(loadNotesState())
  if (running) return running
  // Noted before the wait for its turn: somebody else may be signed in when that comes.
  const session = captureNotesSession()
  const own = oneTabAtATime('notes', () => synchronise(session)).finally(() => {
    if (running === own) running = null
  })
  running = own
  return own
}

async function synchronise({ account, isCurrent }: NotesSession): Promise<InspirationNotesState> {
  const check = () => {
    if (!isCurrent()) throw new Error('账号已切换')
  }
  check()
  const run: Run = { account, check }
  showStatus('同步中…')
  try {
    // Once something was sent the server can't tell any more that it lacks what this device had heard of before.
    if (loadNotesState(account).pending.length) await fetchChanges(run, Infinity)
    // Whoever waits for this run may have written a note after its changes went up.
    do {
      await pushChanges(run)
      await pullChanges(run)
      await learnJoinedAccounts(captureSession())
      check()
      takeOverJoinedNotes(account)
    } while (
      loadNotesState(account)
        .pending.slice(0, 1)
        .some((next) => !isWrittenElsewhere(next))
    )
    const state = loadNotesState(account)
    if (isInstalled && state.pending.length) scheduleNotesSync(ownTabMs)
    followImportedNotes(state)
    return state
  } catch (error) {
    if (isCurrent()) {
      const state = loadNotesState(account)
      saveNotesState({ ...state, error: failureText(error) }, account, false)
      if (isInstalled && state.pending.length) scheduleNotesSync(retryDelayMs)
    }
    throw error
  } finally {
    if (isCurrent()) showStatus('')
  }
}

function showStatus(text: string): void {
  runningText = text
  events.emit('notes-sync-state')
}

/** One step of the run, between two waits. */
function changeState({ account, check }: Run, change: (state: InspirationNotesState) => void): void {
  check()
  const state = loadNotesState(account)
  change(state)
  writeNotesStateOrThrow(state, account)
}

/**
 * Somebody may be writing on in another tab, which sends its texts itself. Sent from here as well, each pause in his typing
 * could end as a conflict with his own earlier text. When that tab was closed, this one sends them a little later.
 */
const isWrittenElsewhere = ({ action, mutationId, updatedAt = 0 }: NoteMutation): boolean =>
  action === 'save' && !ownChanges.has(mutationId) && Math.abs(Date.now() - updatedAt) < ownTabMs

const ownTabMs = 5000

async function pushChanges(run: Run): Promise<void> {
  for (;;) {
    run.check()
    const [next] = loadNotesState(run.account).pending
    if (!next || isWrittenElsewhere(next)) return
    // Noted before it leaves: a later change may not replace what the server perhaps has.
    const mutation = { ...next, sent: true }
    if (!next.sent) changeState(run, ({ pending }) => (pending[0] = mutation))
    try {
      const answer = readServerNote(await callNotesApi('/mutations', mutation, 'POST', run.account))
      changeState(run, (state) => settleMutation(state, mutation.mutationId, answer))
    } catch (error) {
      run.check()
      settleRefusal(run, mutation, error)
    }
  }
}

/** Throws what ends the run; the change then stays first in the queue. */
function settleRefusal(run: Run, mutation: NoteMutation, error: unknown): void {
  if (!(error instanceof NotesRefusal)) throw error
  const current = currentNoteIn(error.data)
  if (current && isRecord(error.data) && error.data.blocked === true) {
    changeState(run, (state) => {
      state.pending = state.pending.filter(({ mutationId }) => mutationId !== mutation.mutationId)
      applyServerNote(state, current)
    })
    throw error
  }
  if (error.code === 409 && current)
    changeState(run, (state) => resolveNoteConflict(state, current, run.account))
  else if (error.code === 404 && isRecord(error.data) && error.data.isUnknown === true)
    changeState(run, (state) => resendNote(state, mutation.id, run.account))
  else throw error
}

const currentNoteIn = (data: unknown): ServerNote | undefined =>
  isRecord(data) && data.current ? readServerNote(data.current) : undefined

/** Nothing when the server was put back from a copy: then what it lacks waits to be sent. */
async function fetchChanges(run: Run, after: number, until = 0): Promise<NoteChangesPage | undefined> {
  run.check()
  const { cursor, notes, starts = '' } = loadNotesState(run.account)
  const heard = notes.reduce((newest, { revision = 0 }) => Math.max(newest, revision), cursor || 0)
  const query = `after=${Math.min(after, heard)}&until=${until}&heard=${heard}&starts=${starts}`
  const page = readNoteChangesPage(await callNotesApi(`/changes?${query}`, {}, 'GET', run.account))
  if (until || !page.until || page.until >= heard) {
    if (page.starts !== starts) changeState(run, (state) => void (state.starts = page.starts))
    return page
  }
  // A server that says so again would say it for ever.
  if (run.isResent) throw new Error('没有完成，请稍后再试')
  run.isResent = true
  changeState(run, (state) => resendSince(state, page, run.account))
  return undefined
}

async function pullChanges(run: Run): Promise<void> {
  for (let until = 0, hasMore = true; hasMore;) {
    const page = await fetchChanges(run, loadNotesState(run.account).cursor || 0, until)
    if (!page) continue
    changeState(run, (state) => {
      for (const note of page.notes) applyServerNote(state, note)
      state.cursor = page.cursor
      state.error = hasOpenConflict(state) ? conflictText : ''
    })
    ;({ until, hasMore } = page)
  }
}

/** For a change of the account. What still runs writes nothing more. */
export function resetNotesSync(): void {
  endNotesSession()
  clearTimeout(debounce)
  running = null
  showStatus('')
}

const syncQuietly = () => void syncNotes().catch(reportBug)

function scheduleNotesSync(delayMs: number): void {
  clearTimeout(debounce)
  debounce = setTimeout(syncQuietly, delayMs)
}

export function installNotesSyncTriggers(): void {
  if (isInstalled) return
  isInstalled = true
  events.on('notes-changed', () => scheduleNotesSync(changeDelayMs))
  // Another tab of the browser wrote them, and sends them itself.
  events.on('storage:outside', (key: string | null) => {
    if (!key || key === notesStateKey(currentNotesAccount())) events.emit('notes-sync-state')
  })
  network.onChange(({ isConnected }) => {
    // What runs already began on the lost connection, and may fail with it.
    if (isConnected) void Promise.allSettled([running]).then(syncQuietly)
  })
}

/** One line for the notes pages. It changes with "notes-sync-state". */
export function notesSyncStatusText(): string {
  if (currentNotesAccount() === 'guest') return '本机备忘 · 登录同步'
  const { error, pending } = loadNotesState()
  return runningText || error || (pending.length ? `待同步 ${pending.length} 项` : '已同步')
}

registerSessionHooks({ resetNotesSync, syncNotes, installNotesSyncTriggers })
