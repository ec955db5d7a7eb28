import { createHash } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import type { VipReport, VipReportEntry, VipReportForm } from '../../contracts/life-report.ts'
import { momentAt, type Moment } from '../calendar/moment.ts'
import { Refusal } from '../frame/call.ts'
import type { Rows } from '../frame/paging.ts'
import { composeReport, contentVersion } from './themes.ts'
import { firstMonth } from './times.ts'

/** A report looks a year ahead, so that each month has its own. The place's name doesn't change it. */
function fingerprintOf(form: VipReportForm, now: Moment): string {
  const answers = Object.entries(form.lifeContext)
    .filter(([, answer]) => answer)
    .sort(([one], [other]) => (one < other ? -1 : 1))
  const { name, gender, year, month, day, hour, minute, hourIdx, dstNoAdjust } = form
  const place = [form.latitude, form.longitude]
  const birth = [name, gender, year, month, day, hour ?? `(${hourIdx})`, minute, dstNoAdjust]
  return createHash('sha256')
    .update(JSON.stringify([contentVersion, firstMonth(now).at, birth, place, answers]))
    .digest('base64url')
}

/** The reports of an account. */
export function lifeReportsOf(db: Database, userId: number) {
  const find = (condition: string, value: string | number): VipReport | undefined => {
    const row = db
      .prepare(`SELECT id, report FROM life_reports WHERE user_id = ? AND ${condition} = ?`)
      .get(userId, value) as { id: number; report: string } | undefined
    return row && { ...(JSON.parse(row.report) as VipReport), recordId: row.id }
  }

  return {
    /** The same form answers the same report. `count` may refuse a new one. */
    make(form: VipReportForm, nowMs: number, count: () => void): VipReport {
      // Beijing's clock.
      const now = momentAt(nowMs + 8 * 3_600_000)
      const fingerprint = fingerprintOf(form, now)
      const known = find('fingerprint', fingerprint)
      if (known) return known
      count()
      const report = composeReport(form, now)
      const { lastInsertRowid } = db
        .prepare(
          `INSERT INTO life_reports (user_id, fingerprint, title, name, meta_text, report, created_at)
           VALUES (?, ?, ?, ?, ?, ?, ?)`,
        )
        .run(
          ...[userId, fingerprint, `${form.name} · ${now.year}年${now.month}月`, form.name, report.meta.text],
          ...[JSON.stringify(report), nowMs],
        )
      return { ...report, recordId: Number(lastInsertRowid) }
    },

    find(id: number): VipReport {
      const report = find('id', id)
      if (!report) throw new Refusal('报告不存在或已删除', 404)
      return report
    },

    /** The newest first. */
    list({ limit, offset }: Rows): { list: VipReportEntry[]; total: number } {
      const total = db.prepare('SELECT count(*) FROM life_reports WHERE user_id = ?').pluck().get(userId)
      const list = db
        .prepare(
          `SELECT id, title, name, meta_text AS metaText FROM life_reports WHERE user_id = ?
           ORDER BY id DESC LIMIT ? OFFSET ?`,
        )
        .all(userId, limit, offset)
      return { list: list as VipReportEntry[], total: total as number }
    },
  }
}

/** Of a report that both accounts have made one is enough. */
export function moveLifeReports(db: Database, fromId: number, toId: number): void {
  db.prepare('UPDATE OR IGNORE life_reports SET user_id = ? WHERE user_id = ?').run(toId, fromId)
  db.prepare('DELETE FROM life_reports WHERE user_id = ?').run(fromId)
}
