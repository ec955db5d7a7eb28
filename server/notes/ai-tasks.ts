import type { Database } from 'better-sqlite3'
import type { RecordIdMapping } from '../../contracts/account/account.ts'
import type { NoteAiRequest, NoteAiTask, NoteAiTasks } from '../../contracts/records/note-ai.ts'
import { Refusal } from '../frame/call.ts'
import type { OutsideServices } from '../frame/outside.ts'
import { careFor } from '../questions/care.ts'
import { askModel } from '../readings/ask-model.ts'
import { orderFor } from './ai-order.ts'
import { notesOf } from './note-store.ts'
import { outlineOf } from './outline.ts'
import { relatedCases } from './related-cases.ts'

interface TaskRow extends Omit<NoteAiTask, 'sources'> {
  id: number
  noteId: string
  sources: string
}

const columns = `id, request_id AS requestId, note_id AS noteId, note_version AS noteVersion, snapshot, question, mode,
  status, response, made_by AS madeBy, sources, error, created_at AS createdAt`

function taskOf({ id: _, noteId: __, sources, ...task }: TaskRow): NoteAiTask {
  // Older answers were written without asking whether somebody needs help.
  const care = task.response && (careFor(task.snapshot) ?? careFor(task.question))
  return care
    ? { ...task, response: care.said, madeBy: 'rules', sources: [] }
    : { ...task, sources: JSON.parse(sources) }
}

const pageSize = 10

/** Five times what devices let anybody write. Each question keeps a copy of its note. */
const mostLetters = 100_000

/** How many earlier turns a model is reminded of. */
const rememberedTurns = 3

/** Rows whose answer is still being written by this process. After a restart nobody writes the others any more. */
const inWork = new Set<number>()

/** What somebody asked the AI about his notes. */
export function aiTasksOf(db: Database, userId: number) {
  const select = (rest: string, ...values: unknown[]) =>
    db
      .prepare(`SELECT ${columns} FROM note_ai_tasks WHERE user_id = ? ${rest}`)
      .all(userId, ...values) as TaskRow[]

  function endAbandoned(): void {
    for (const { id } of select("AND status = 'running'"))
      if (!inWork.has(id)) finish(id, { status: 'failed', error: '服务器中途重启，分析没有完成，请重新提交' })
  }

  function finish(id: number, outcome: Partial<Pick<NoteAiTask, 'status' | 'response' | 'error'>>): void {
    const { status, response = '', error = '' } = outcome
    const row = db
      .prepare('UPDATE note_ai_tasks SET status = ?, response = ?, error = ? WHERE id = ? RETURNING note_id')
      .get(status, response, error, id) as { note_id: string } | undefined
    // The note may be purged by now, with all that was said about it.
    if (row && status === 'succeeded') countAnswers(row.note_id)
  }

  function countAnswers(noteId: string): void {
    const notes = notesOf(db, userId)
    const note = notes.find(noteId)
    const aiCount = db
      .prepare(
        "SELECT count(*) FROM note_ai_tasks WHERE user_id = ? AND note_id = ? AND status = 'succeeded'",
      )
      .pluck()
      .get(userId, noteId) as number
    if (note && !note.purged) notes.keep({ ...note, aiCount })
  }

  function find(requestId: string): NoteAiTask | undefined {
    endAbandoned()
    const [row] = select('AND request_id = ?', requestId)
    return row && taskOf(row)
  }

  /** Answers at once; the answer's text may come later. `count` may refuse what is a new question. */
  function ask(
    request: NoteAiRequest,
    now: number,
    writeText: OutsideServices['writeText'],
    count = () => {},
  ): NoteAiTask {
    const known = find(request.requestId)
    if (known) return known
    const { noteId, question, mode } = request
    const note = notesOf(db, userId).find(noteId)
    if (!note || note.deletedAt || note.purged) throw new Refusal('这条备忘不存在或已删除', 404)
    if (!note.content.trim()) throw new Refusal('备忘还没有内容')
    if (note.content.length > mostLetters) throw new Refusal('备忘过长，请拆成几条再分析')
    const refuseMore = () => {
      if (request.version < note.textVersion)
        throw new Refusal('备忘已在其他设备上修改，请核对后重新提交', 409)
      const [active] = select("AND status = 'running'")
      if (active)
        throw new Refusal('另一条备忘正在分析，请等它完成', 409, 409, { active: { noteId: active.noteId } })
      count()
    }

    const cases = relatedCases(db, userId, `${note.content}\n${question}`)
    const asked = { note: note.content, question, cases }
    const earlier = select(
      "AND note_id = ? AND status = 'succeeded' ORDER BY id DESC LIMIT ?",
      noteId,
      rememberedTurns,
    )
    const answer = askModel(orderFor(asked, mode, earlier.reverse().map(taskOf)), writeText, refuseMore)
    if (!answer) refuseMore()

    const { lastInsertRowid } = db
      .prepare(
        `INSERT INTO note_ai_tasks (user_id, request_id, note_id, note_version, snapshot, question, mode, status,
           made_by, sources, created_at)
         VALUES (?, ?, ?, ?, ?, ?, ?, 'running', ?, ?, ?)`,
      )
      .run(
        userId,
        request.requestId,
        noteId,
        note.version,
        note.content,
        question,
        mode,
        answer?.write ? 'model' : 'rules',
        JSON.stringify(cases),
        now,
      )
    const id = Number(lastInsertRowid)
    // The server may close its store before the model is done.
    if (answer?.write) void write(id, answer.write).catch(() => {})
    else finish(id, { status: 'succeeded', response: answer?.help ?? outlineOf(asked) })
    return find(request.requestId)!
  }

  async function write(id: number, writeText: () => Promise<string>): Promise<void> {
    inWork.add(id)
    try {
      finish(id, { status: 'succeeded', response: await writeText() })
    } catch {
      finish(id, { status: 'failed', error: 'AI 服务没有给出结果，请稍后重新提交' })
    } finally {
      inWork.delete(id)
    }
  }

  return {
    ask,
    find,

    /** The newest first; `before` is what the page before answered as `next`. */
    list(noteId: string, before: number): NoteAiTasks {
      endAbandoned()
      const rows = select(
        'AND note_id = ? AND id < ? ORDER BY id DESC LIMIT ?',
        noteId,
        before || Number.MAX_SAFE_INTEGER,
        pageSize + 1,
      )
      const list = rows.slice(0, pageSize)
      return { list: list.map(taskOf), next: rows.length > pageSize ? String(list.at(-1)!.id) : '' }
    },

    answersTo: (noteId: string): NoteAiTask[] =>
      select("AND note_id = ? AND status = 'succeeded' ORDER BY id", noteId).map(taskOf),

    /** One answer with its question. */
    forget(id: number): boolean {
      const noteId = db
        .prepare('DELETE FROM note_ai_tasks WHERE user_id = ? AND id = ? RETURNING note_id')
        .pluck()
        .get(userId, id) as string | undefined
      if (noteId) countAnswers(noteId)
      return noteId !== undefined
    },

    forgetNote: (noteId: string) =>
      void db.prepare('DELETE FROM note_ai_tasks WHERE user_id = ? AND note_id = ?').run(userId, noteId),
  }
}

/** Call it behind `moveNotes`, with its answer. */
export function moveAiTasks(db: Database, fromId: number, toId: number, notes: RecordIdMapping[]): void {
  const rename = db.prepare('UPDATE note_ai_tasks SET note_id = ? WHERE user_id = ? AND note_id = ?')
  for (const { oldId, newId } of notes) if (newId !== oldId) rename.run(newId, fromId, oldId)
  db.prepare('UPDATE OR REPLACE note_ai_tasks SET user_id = ? WHERE user_id = ?').run(toId, fromId)
}
