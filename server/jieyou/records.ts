import type { Database } from 'better-sqlite3'
import type { JieyouBrief, JieyouRecord, JieyouRecordPage, JieyouStatus } from '../../contracts/jieyou.ts'
import { Refusal } from '../frame/call.ts'
import type { OutsideServices } from '../frame/outside.ts'
import type { Rows } from '../frame/paging.ts'
import { careFor } from '../questions/care.ts'
import { askModel } from '../readings/ask-model.ts'
import { noModelText, orderForCharts } from '../readings/order.ts'
import type { JieyouCast } from './cast.ts'
import { tellCharts } from './telling.ts'
import { judgeTogether } from './verdict.ts'

interface Row {
  id: number
  question: string
  gender: string
  castTime: string
  briefs: string
  status: 'pending' | 'analyzing' | 'success' | 'failed'
  aiResponse: string
  retryCount: number
}

const columns = `id, question, gender, cast_time AS castTime, briefs, status, response AS aiResponse,
  retry_count AS retryCount`

const retryMax = 3

/** Readings that this process is waiting for, by store. After a restart nobody waits for the others any more. */
const inWork = new WeakMap<Database, Set<number>>()

const statusOf = ({ status, retryCount }: Row): JieyouStatus =>
  status === 'failed' && retryCount >= retryMax ? 'exhausted' : status

type WriteText = OutsideServices['writeText']

/** Somebody's questions with their charts. Without `writeText` they are cast and kept, and none is read. */
export function jieyouRecordsOf(db: Database, userId: number, writeText: WriteText) {
  const written = inWork.get(db) ?? new Set<number>()
  inWork.set(db, written)

  const recordOf = (row: Row): JieyouRecord => {
    const briefs = JSON.parse(row.briefs) as JieyouBrief[]
    // Somebody in need has his answer at once, and what a model once wrote to him is no answer.
    const care = careFor(row.question)
    return {
      ...row,
      ...judgeTogether(row.question, briefs),
      ...(care && { aiResponse: care.said }),
      status: care ? 'success' : statusOf(row),
      okCount: briefs.filter(({ ok }) => ok).length,
      canViewPans: true,
      canResume: !care && row.status === 'analyzing' && !written.has(row.id),
      refusal: care || writeText || row.status === 'success' ? '' : noModelText,
      retryMax,
    }
  }

  function rowOf(id: number): Row {
    const row = db
      .prepare(`SELECT ${columns} FROM jieyou_records WHERE user_id = ? AND id = ?`)
      .get(userId, id) as Row | undefined
    if (!row) throw new Refusal('记录不存在或已删除', 404)
    return row
  }

  const bundleOf = (id: number) =>
    JSON.parse(
      db.prepare('SELECT bundle FROM jieyou_records WHERE id = ?').pluck().get(rowOf(id).id) as string,
    ) as JieyouCast['bundle']

  function setStatus(id: number, status: Row['status'], response = ''): void {
    db.prepare('UPDATE jieyou_records SET status = ?, response = ? WHERE id = ?').run(status, response, id)
  }

  /** As the model hears of it. */
  const toldQuestion = (id: number) => {
    const { question, gender, briefs: text } = rowOf(id)
    const briefs = JSON.parse(text) as JieyouBrief[]
    const { verdict, reason, briefs: judged } = judgeTogether(question, briefs)
    return {
      question,
      gender,
      charts: tellCharts(bundleOf(id), judged),
      verdict: [verdict, reason].filter(Boolean).join('\n'),
    }
  }

  async function write(row: Row, writeText: () => Promise<string>): Promise<void> {
    written.add(row.id)
    let response = ''
    try {
      response = await writeText()
    } catch {
      // Said by the row.
    } finally {
      written.delete(row.id)
    }
    // The server may have closed its store before the model was done.
    if (db.open) setStatus(row.id, response.trim() ? 'success' : 'failed', response)
  }

  /** Answers at once; the reading comes later. `count` may refuse what would be a new question to the model. */
  function begin(row: Row, count: () => void): JieyouRecord {
    const answer = askModel(orderForCharts(toldQuestion(row.id)), writeText, count)
    if (!answer) throw new Refusal(noModelText, 503, 503, { isFinal: true })
    if (answer.write) {
      setStatus(row.id, 'analyzing')
      void write(row, answer.write)
    } else setStatus(row.id, 'success', answer.help)
    return recordOf(rowOf(row.id))
  }

  return {
    keep({ bundle, briefs }: JieyouCast, now: number): number {
      const { question, gender, castTime } = bundle
      const { lastInsertRowid } = db
        .prepare(
          `INSERT INTO jieyou_records (user_id, question, gender, cast_time, briefs, bundle, created_at)
           VALUES (?, ?, ?, ?, ?, ?, ?)`,
        )
        .run(userId, question, gender, castTime, JSON.stringify(briefs), JSON.stringify(bundle), now)
      return Number(lastInsertRowid)
    },

    forget: (id: number): boolean =>
      db.prepare('DELETE FROM jieyou_records WHERE user_id = ? AND id = ?').run(userId, id).changes > 0,

    find: (id: number): JieyouRecord => recordOf(rowOf(id)),
    bundleOf,
    toldQuestion,

    /** The newest first, without briefs and answers. */
    list({ limit, offset }: Rows): JieyouRecordPage {
      const rows = db
        .prepare(`SELECT ${columns} FROM jieyou_records WHERE user_id = ? ORDER BY id DESC LIMIT ? OFFSET ?`)
        .all(userId, limit, offset) as Row[]
      const total = db
        .prepare('SELECT count(*) FROM jieyou_records WHERE user_id = ?')
        .pluck()
        .get(userId) as number
      return {
        list: rows.map((row) => ({ ...recordOf(row), briefs: [], verdict: '', reason: '', aiResponse: '' })),
        total,
      }
    },

    /** Begins a reading, or one again that a restart cut off. Asked twice, it is begun once. */
    unlock(id: number, count: () => void): JieyouRecord {
      const row = rowOf(id)
      const isIdle = row.status === 'pending' || (row.status === 'analyzing' && !written.has(id))
      return isIdle ? begin(row, count) : recordOf(row)
    },

    retry(id: number, count: () => void): JieyouRecord {
      const row = rowOf(id)
      if (row.status !== 'failed') return recordOf(row)
      if (row.retryCount >= retryMax) throw new Refusal('重试次数已用尽，请重新提问', 409)
      return begin(row, () => {
        count()
        db.prepare('UPDATE jieyou_records SET retry_count = retry_count + 1 WHERE id = ?').run(id)
      })
    },
  }
}

export function moveJieyouRecords(db: Database, fromId: number, toId: number): void {
  db.prepare('UPDATE jieyou_records SET user_id = ? WHERE user_id = ?').run(toId, fromId)
}
