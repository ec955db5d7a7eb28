import {
  readNoteAiTask,
  readNoteAiTasks,
  type NoteAiRequest,
  type NoteAiTask,
} from '@contracts/records/note-ai'
import {
  currentNotesAccount,
  loadNotesState,
  makeNoteId,
  saveNotesState,
  type InspirationNote,
  type InspirationNotesState,
} from '@/utils/notes/notes-store'
import { callNotesApi, NotesRefusal } from './notes-api'

/**
 * Questions to the AI about a note. Each is written down on the device, with an id of its own, before it is sent. When
 * its answer got lost, the server is asked for that id first, so that no question is ever asked twice. A note has one
 * open question at a time.
 */

export const getNoteAiRequest = (noteId: string, account = currentNotesAccount()): NoteAiRequest | null =>
  loadNotesState(account).aiOutbox?.[noteId] ?? null

function changeOutbox(
  account: string,
  failure: string,
  change: (outbox: NonNullable<InspirationNotesState['aiOutbox']>) => void,
): void {
  const state = loadNotesState(account)
  state.aiOutbox ??= {}
  change(state.aiOutbox)
  // The outbox is no change of a note, so nothing has to be synchronised.
  if (!saveNotesState(state, account, false)) throw new Error(failure)
}

/** Throws a sentence for the user; then nothing will be sent. */
export function queueNoteAiRequest(
  note: InspirationNote,
  question: string,
  mode: string,
  account = currentNotesAccount(),
): NoteAiRequest {
  if (account !== currentNotesAccount()) throw new Error('账号已切换')
  if (getNoteAiRequest(note.id, account)) throw new Error('上一次请求还没有结果，请先点“重试查询 / 恢复请求”')
  const request = { requestId: makeNoteId(), noteId: note.id, version: note.version, question, mode }
  changeOutbox(account, '请求无法保存到本机，本次未提交', (outbox) => (outbox[note.id] = request))
  return request
}

export function removeNoteAiRequest(noteId: string, account = currentNotesAccount()): void {
  if (account !== currentNotesAccount()) return
  changeOutbox(account, '本机请求状态保存失败', (outbox) => delete outbox[noteId])
}

/** With these the server says that it won't take the question, now or later. */
const finalRefusals = [400, 403, 404, 409, 503]

/** Asks for the open question's answer, and sends the question if the server doesn't know it. Null without one. */
export async function submitNoteAiRequest(
  noteId: string,
  account = currentNotesAccount(),
): Promise<NoteAiTask | null> {
  const request = getNoteAiRequest(noteId, account)
  if (!request) return null
  const task = (await findTask(request, account)) ?? (await sendRequest(request, account))
  if (task.status === 'succeeded' || task.status === 'failed')
    changeOutbox(account, '结果已在云端，更新本机状态失败，请重试恢复', (outbox) => {
      if (outbox[noteId]?.requestId === request.requestId) delete outbox[noteId]
    })
  return task
}

async function findTask({ requestId }: NoteAiRequest, account: string): Promise<NoteAiTask | null> {
  try {
    return readNoteAiTask(await callNotesApi(`/ai/${encodeURIComponent(requestId)}`, {}, 'GET', account))
  } catch (error) {
    if (error instanceof NotesRefusal && error.code === 404) return null
    throw error
  }
}

async function sendRequest(request: NoteAiRequest, account: string): Promise<NoteAiTask> {
  try {
    return readNoteAiTask(await callNotesApi('/ai', request, 'POST', account))
  } catch (error) {
    if (error instanceof NotesRefusal && finalRefusals.includes(error.code))
      removeNoteAiRequest(request.noteId, account)
    throw error
  }
}

/** The newest turns about a note, or those before `next` of an earlier answer. */
export async function fetchNoteAiTasks(noteId: string, next = '', account = currentNotesAccount()) {
  const before = next && `?before=${encodeURIComponent(next)}`
  return readNoteAiTasks(await callNotesApi(`/${encodeURIComponent(noteId)}/ai${before}`, {}, 'GET', account))
}

/** The note whose question has to be answered first, when that is why the server refused. */
export function activeNoteIn(error: unknown): string {
  const data = error instanceof NotesRefusal ? (error.data as { active?: { noteId?: unknown } }) : null
  return String(data?.active?.noteId ?? '')
}
