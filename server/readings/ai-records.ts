import type { Database } from 'better-sqlite3'
import type {
  AiAnalysis,
  AiFeedbackVerdict,
  AiRecord,
  AiRecordFeedback,
  AiRecordPage,
} from '../../contracts/ai-record.ts'
import type { JsonRecord } from '../../contracts/read.ts'
import { Refusal } from '../frame/call.ts'
import type { OutsideServices } from '../frame/outside.ts'
import type { Rows } from '../frame/paging.ts'
import { inPieces } from '../frame/turns.ts'
import { careFor } from '../questions/care.ts'
import { askModel, type ModelAnswer } from './ask-model.ts'
import { noModelText, orderFor, type EarlierReading } from './order.ts'
import { allReadings, chartOfReading, forgetReading } from './sources.ts'

export interface ChartQuestion {
  panType: string
  /** With the question. */
  panData: JsonRecord
  /** Null from older apps. */
  requestId: string | null
  /** By the phone's clock, in ms; null from older apps. */
  startedAt: number | null
  /** Ids of what was said on this chart before. */
  earlier: string[]
}

/** What two views of one chart share. "" for a ju or a mode that doesn't matter. */
export interface ChartMarks {
  year: string
  month: string
  day: string
  hour: string
  juNum: string
  panMode: string
}

interface ReadingRow {
  id: number
  pan_type: string
  question: string
  status: 'running' | 'success' | 'failed'
  response: string
  created_at: number
}

interface KeptRow {
  id: string
  pan_type: string
  question: string
  /** What else he wrote for it. */
  told?: string
  pan_data: string | null
  response: string
  created_at: number
  verdict: AiFeedbackVerdict | null
}

/** How many earlier answers a model is reminded of. */
const rememberedAnswers = 3

const failedText = 'AI 服务没有给出结果，请稍后重试'

/** Readings that this process is waiting for, by row. After a restart nobody waits for the others any more. */
const inWork = new Map<number, Promise<void>>()

const isoTime = (ms: number) => new Date(ms).toISOString()

/** Older answers were written without asking whether somebody needs help. */
const shownAnswer = (answer: string, ...ownWords: string[]): string =>
  answer && (ownWords.map(careFor).find(Boolean)?.said ?? answer)

/** What somebody asked the AI, about charts and whatever else keeps its readings. */
export function aiRecordsOf(db: Database, userId: number) {
  const readings = (rest: string, ...values: unknown[]) =>
    db
      .prepare(
        `SELECT id, pan_type, question, status, response, created_at FROM ai_readings WHERE user_id = ? ${rest}`,
      )
      .all(userId, ...values) as ReadingRow[]

  function finish(id: number, status: ReadingRow['status'], response = ''): void {
    db.prepare('UPDATE ai_readings SET status = ?, response = ? WHERE id = ?').run(status, response, id)
  }

  function endAbandoned(): void {
    for (const { id } of readings("AND status = 'running'")) if (!inWork.has(id)) finish(id, 'failed')
  }

  const kept = (columns: string, rest: string, values: object = {}) =>
    db
      .prepare(
        `SELECT ${columns} FROM ${allReadings} AS reading
         LEFT JOIN ai_feedback ON ai_feedback.user_id = @userId AND ai_feedback.record_id = reading.id ${rest}`,
      )
      .all({ userId, ...values }) as KeptRow[]

  const recordOf = (row: KeptRow): AiRecord => ({
    id: row.id,
    pan_type: row.pan_type,
    question: row.question,
    pan_data: row.pan_data ? (JSON.parse(row.pan_data) as JsonRecord) : null,
    ai_response: shownAnswer(row.response ?? '', row.question, row.told ?? ''),
    status: 'success',
    model: '',
    created_at: isoTime(row.created_at),
    feedback_verdict: row.verdict ?? '',
  })

  /** The question's row, and what answers it when it is new. A question that failed is asked again. */
  function open(
    { panType, panData, requestId, startedAt }: ChartQuestion,
    now: number,
    answer: () => ModelAnswer,
  ): { id: number; answer?: ModelAnswer } {
    endAbandoned()
    const [known] = requestId ? readings('AND request_id = ?', requestId) : []
    if (known) {
      // A phone that tried again looks for the later start.
      db.prepare('UPDATE ai_readings SET started_at = ? WHERE id = ?').run(startedAt, known.id)
      if (known.status !== 'failed') return { id: known.id }
      const again = answer()
      finish(known.id, 'running')
      return { id: known.id, answer: again }
    }
    const first = answer()
    const { question, ...chart } = panData
    const { lastInsertRowid } = db
      .prepare(
        `INSERT INTO ai_readings (user_id, request_id, started_at, pan_type, question, pan_data, status, created_at)
         VALUES (?, ?, ?, ?, ?, ?, 'running', ?)`,
      )
      .run(
        ...[userId, requestId, startedAt, panType, String(question ?? '').trim()],
        ...[JSON.stringify(chart), now],
      )
    return { id: Number(lastInsertRowid), answer: first }
  }

  async function write(id: number, writeText: () => Promise<string>): Promise<void> {
    let written = ''
    try {
      written = await writeText()
    } catch {
      // Said by the row.
    }
    // The server may have closed its store before the model was done.
    if (db.open) finish(id, written ? 'success' : 'failed', written)
  }

  /** By the ids in the chart's chat: one chart may be asked about as several types, by the tabs of its page. */
  const earlierOn = (ids: string[]): EarlierReading[] =>
    ids
      .slice(-rememberedAnswers)
      .flatMap((id) => kept('question, response', 'WHERE reading.id = @id', { id }))

  return {
    /**
     * Waits for the answer, which is kept even if the phone has gone by then. `count` may refuse what is a new question.
     */
    async ask(
      asked: ChartQuestion,
      now: number,
      writeText: OutsideServices['writeText'],
      count: () => void,
    ): Promise<AiAnalysis> {
      const { panType, panData, earlier } = asked
      const { id, answer } = open(asked, now, () => {
        const given = askModel(orderFor(panType, panData, earlierOn(earlier)), writeText, count)
        if (!given) throw new Refusal(noModelText, 503, 503, { isFinal: true })
        return given
      })
      if (answer?.write)
        inWork.set(
          id,
          write(id, answer.write).finally(() => inWork.delete(id)),
        )
      else if (answer) finish(id, 'success', answer.help)
      await inWork.get(id)
      const [row] = readings('AND id = ?', id)
      if (row?.status !== 'success') throw new Refusal(failedText, 503)
      return { analysis: row.response, model: '', id: String(id) }
    },

    /**
     * The reading that a phone began at this moment of its clock. Older apps tell no moment: theirs is the newest since.
     * One that is still being written isn't answered, since whatever comes ends the phone's wait.
     */
    latest(panType: string, since: number) {
      endAbandoned()
      const [row] = readings(
        `AND pan_type = ? AND (started_at = ? OR (started_at IS NULL AND created_at >= ?))
         ORDER BY started_at IS NULL, id DESC LIMIT 1`,
        ...[panType, since, since],
      )
      if (!row || row.status === 'running') return { record: null, running: !!row }
      const { id, question, status, response, created_at } = row
      const record = {
        id: String(id),
        question,
        status,
        ai_response: shownAnswer(response, question),
        model: '',
      }
      return { record: { ...record, created_at: isoTime(created_at) }, running: false }
    },

    /** The newest first, without charts and answers. */
    list(rows: Rows): AiRecordPage {
      const found = kept(
        'id, pan_type, question, created_at, verdict',
        'ORDER BY created_at DESC, id DESC LIMIT @limit OFFSET @offset',
        rows,
      )
      return { list: found.map(recordOf), total: this.count() }
    },

    count: (): number => db.prepare(`SELECT count(*) FROM ${allReadings}`).pluck().get({ userId }) as number,

    /** With their answers, but without charts. */
    async newest(mostLetters: number, pause: () => Promise<void>): Promise<AiRecord[]> {
      let room = mostLetters
      const rows = kept(
        `id, pan_type, question, told, json_object('typeName', pan_data ->> 'typeName') AS pan_data, response, created_at`,
        'ORDER BY created_at DESC, id DESC',
      ).filter(({ question, response }) => (room -= question.length + response.length) >= 0)
      const found: AiRecord[] = []
      await inPieces(rows, pause, (row) => found.push(recordOf(row)))
      return found
    },

    find(id: string): AiRecord {
      const [row] = kept('reading.*, verdict', 'WHERE reading.id = @id', { id })
      if (!row) throw new Refusal('记录不存在或已删除', 404)
      const record = recordOf(row)
      return { ...record, pan_data: record.pan_data ?? chartOfReading(db, userId, id) }
    },

    /** With its question, its chart and what became of the matter. */
    forget(id: string): void {
      db.transaction(() => {
        if (!forgetReading(db, userId, id)) throw new Refusal('记录不存在或已删除', 404)
        db.prepare('DELETE FROM ai_feedback WHERE user_id = ? AND record_id = ?').run(userId, id)
      })()
    },

    /** Oldest first: what was said on a chart that looks the same. Of the charts only their dates come along. */
    async match(panType: string, like: ChartMarks, pause: () => Promise<void>): Promise<AiRecord[]> {
      const newest = db
        .prepare('SELECT id FROM ai_readings WHERE user_id = ? AND pan_type = ? ORDER BY id DESC LIMIT 200')
        .pluck()
        .all(userId, panType) as number[]
      const isLike = db.prepare(
        `SELECT 1 FROM ai_readings WHERE id = @id AND status = 'success'
           AND pan_data ->> '$.chartInfo.sizhu.year' = @year AND pan_data ->> '$.chartInfo.sizhu.month' = @month
           AND pan_data ->> '$.chartInfo.sizhu.day' = @day AND pan_data ->> '$.chartInfo.sizhu.hour' = @hour
           AND (@juNum = '' OR CAST(pan_data ->> '$.chartInfo.juNum' AS TEXT) = @juNum)
           AND (@panMode = '' OR pan_data ->> '$.panMode' = @panMode)`,
      )
      const found: AiRecord[] = []
      // A chart may have two million characters.
      await inPieces(newest, pause, (id) => {
        if (!isLike.get({ ...like, id })) return
        const columns = `reading.id, pan_type, question, json_object('dateStr', pan_data ->> 'dateStr') AS pan_data,
          response, created_at, verdict`
        found.push(...kept(columns, 'WHERE reading.id = @id', { id: String(id) }).map(recordOf))
      })
      return found.reverse()
    },

    feedback(id: string): AiRecordFeedback | null {
      this.find(id)
      const row = db
        .prepare('SELECT verdict, content, updated_at FROM ai_feedback WHERE user_id = ? AND record_id = ?')
        .get(userId, id) as { verdict: AiFeedbackVerdict; content: string; updated_at: number } | undefined
      return row ? { verdict: row.verdict, content: row.content, updatedAt: isoTime(row.updated_at) } : null
    },

    keepFeedback(id: string, { verdict, content }: Omit<AiRecordFeedback, 'updatedAt'>, now: number) {
      this.find(id)
      db.prepare('INSERT OR REPLACE INTO ai_feedback VALUES (?, ?, ?, ?, ?)').run(
        ...[userId, id, verdict, content, now],
      )
      return this.feedback(id)
    },
  }
}

const dayMs = 24 * 60 * 60_000

/** No page shows a question that got no answer: nobody could delete it. */
export function forgetUnanswered(db: Database, now: number): void {
  db.prepare("DELETE FROM ai_readings WHERE status != 'success' AND created_at < ?").run(now - dayMs)
}

export function moveAiRecords(db: Database, fromId: number, toId: number): void {
  for (const table of ['ai_readings', 'ai_feedback'])
    db.prepare(`UPDATE OR REPLACE ${table} SET user_id = ? WHERE user_id = ?`).run(toId, fromId)
}
