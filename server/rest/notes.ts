import type { Database } from 'better-sqlite3'
import type { RecordIdMapping } from '../../contracts/account/account.ts'
import type { NoteAiRequest } from '../../contracts/records/note-ai.ts'
import {
  noteActions,
  type LostNote,
  type NoteMutation,
  type ServerNote,
} from '../../contracts/records/notes.ts'
import { flag, integer, isRecord, text, type JsonRecord } from '../../contracts/read.ts'
import { Refusal, badField, get, post, type Call } from '../frame/call.ts'
import { aiTasksOf, moveAiTasks } from '../notes/ai-tasks.ts'
import { countAiQuestion, countTry } from '../frame/tries.ts'
import { createQueue, inPieces } from '../frame/turns.ts'
import { moveNotes, notesOf } from '../notes/note-store.ts'
import { notesReport, type ReportedNote } from '../notes/report.ts'

const notes = ({ db, user }: Call) => notesOf(db, user().id)
const aiTasks = ({ db, user }: Call) => aiTasksOf(db, user().id)

function idIn(body: Call['body'], name: string, label: string): string {
  const id = text(body, name, '')
  if (!/^[\w-]{1,100}$/.test(id)) throw badField(label)
  return id
}

/**
 * Length isn't checked, though devices let nobody write more than 20,480 characters: a refused text would block
 * everything that waits behind it.
 */
function mutationIn({ body }: Call): NoteMutation {
  const action = noteActions.find((each) => each === body.action)
  if (!action) throw badField('备忘操作')
  return {
    mutationId: idIn(body, 'mutationId', '操作编号'),
    id: idIn(body, 'id', '备忘编号'),
    action,
    baseVersion: integer(body, 'baseVersion', 0),
    content: action === 'save' ? text(body, 'content') : undefined,
    pinned: flag(body, 'pinned', undefined),
    createdAt: integer(body, 'createdAt', undefined),
    updatedAt: integer(body, 'updatedAt', undefined),
    deletedAt: integer(body, 'deletedAt', undefined),
    lost: isRecord(body.lost) ? lostNoteIn(body.lost) : undefined,
  }
}

const lostNoteIn = (lost: JsonRecord): LostNote => ({
  revision: integer(lost, 'revision'),
  keptUntil: integer(lost, 'keptUntil'),
  isWritten: flag(lost, 'isWritten', false),
})

function changeNote(call: Call): ServerNote {
  const mutation = mutationIn(call)
  return call.db.transaction(() => {
    const note = notes(call).change(mutation, call.now())
    if (note.purged) aiTasks(call).forgetNote(note.id)
    return note
  })()
}

function getChanges(call: Call) {
  const { query } = call
  const number = (name: string) => integer(query, name, 0)
  const heard = { revision: number('heard'), starts: query.starts }
  return notes(call).changes(number('after'), number('until'), heard)
}

/** Of all notes together, in UTF-8. A book has a million and a half. */
const mostBytes = 9_000_000

/** A report takes memory while it is made. */
const oneAtATime = createQueue()

async function exportNotes(call: Call): Promise<Response> {
  const { noteId } = call.query
  // Whoever doesn't ask for the talk, as older apps, gets what can be given to a client.
  const withTalk = call.query.talk === '1'
  const size = notes(call).size(noteId)
  if (!size.notes) throw new Refusal('没有可导出的备忘', 404)
  if (size.bytes > mostBytes) throw new Refusal('备忘内容过多，请逐条导出', 413)
  countTry(
    call,
    [{ subject: `note exports of ${call.client}`, most: 60, withinMinutes: 60 }],
    '导出过于频繁，请稍后再试',
  )
  const report = await oneAtATime(call.client, async () => {
    const wanted = notes(call)
      .live()
      .filter(({ id }) => !noteId || id === noteId)
    const reported: ReportedNote[] = []
    await inPieces(wanted, call.pause, (note) =>
      reported.push({ note, answers: withTalk ? aiTasks(call).answersTo(note.id) : [] }),
    )
    return notesReport(reported, call.now(), call.pause)
  })
  return new Response(new Uint8Array(report), {
    headers: { 'Content-Type': 'application/pdf', 'Content-Disposition': 'attachment; filename="notes.pdf"' },
  })
}

const longestQuestion = 4000

function requestIn({ body }: Call): NoteAiRequest {
  const question = text(body, 'question', '').trim()
  if (question.length > longestQuestion) throw badField('问题', `不能超过${longestQuestion}个字`)
  return {
    requestId: idIn(body, 'requestId', '请求编号'),
    noteId: idIn(body, 'noteId', '备忘编号'),
    version: integer(body, 'version', 0),
    question,
    mode: text(body, 'mode', '').slice(0, 40),
  }
}

const askAi = (call: Call) =>
  aiTasks(call).ask(requestIn(call), call.now(), call.outside.writeText, () => countAiQuestion(call))

function getAiTask(call: Call<'requestId'>) {
  const task = aiTasks(call).find(call.params.requestId)
  if (!task) throw new Refusal('没有这次请求', 404)
  return task
}

export function onAccountMerge(db: Database, fromUserId: number, toUserId: number): RecordIdMapping[] {
  const moved = moveNotes(db, fromUserId, toUserId)
  moveAiTasks(db, fromUserId, toUserId, moved)
  return moved
}

export const countForAccount = (db: Database, userId: number) => ({ notes: notesOf(db, userId).size().notes })

export const routes = [
  // A note from before there was a limit may be long.
  post('/notes/mutations', changeNote, { bodyLimit: 2 * 1024 * 1024 }),
  get('/notes/changes', getChanges),
  get('/notes/export', exportNotes),
  post('/notes/ai', askAi),
  get('/notes/ai/:requestId', getAiTask),
  get('/notes/:id/ai', (call) => aiTasks(call).list(call.params.id, integer(call.query, 'before', 0))),
]
