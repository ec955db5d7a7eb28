import type { Database } from 'better-sqlite3'
import { randomBytes, timingSafeEqual } from 'node:crypto'
import { record, text } from '../../contracts/read.ts'
import type { ChartToShare, SharedChart } from '../../contracts/records/shared-chart.ts'
import { PlainAnswer, Refusal, badField, del, get, post, type Call } from '../frame/call.ts'
import { textIn } from '../frame/fields.ts'
import { hashOf } from '../frame/tokens.ts'
import { countTry } from '../frame/tries.ts'
import { deletePicture, uploadedPath } from '../frame/uploads.ts'

/** Bytes. The app sends up to 200,000 characters, and a Chinese one takes three. */
const chartBodyLimit = 2 * 1024 * 1024
const dayMs = 24 * 60 * 60_000

/** Guests may save too: it is the next step that tells them to log in. Nobody can open theirs, so nothing is kept. */
function saveChart(call: Call) {
  const { body, db, viewer, now } = call
  const words = (name: string, label: string, most: number) => textIn(body, name, label, most) ?? ''
  const chart: ChartToShare = {
    type: words('type', '类型', 50),
    typeName: words('typeName', '类型名称', 50),
    title: words('title', '标题', 200),
    datetimeStr: words('datetimeStr', '时间', 100),
    remark: words('remark', '占事', 2000),
    chartData: record(body, 'chartData', {}),
  }
  countTry(
    call,
    [{ subject: `shares from ${viewer?.id ?? call.address}`, most: 300, withinMinutes: 60 }],
    '分享过于频繁，请稍后再试',
  )
  db.prepare('DELETE FROM shared_charts WHERE user_id IS NULL AND created_at < ?').run(now() - dayMs)
  const { lastInsertRowid } = db
    .prepare('INSERT INTO shared_charts (user_id, chart, created_at) VALUES (?, ?, ?)')
    .run(viewer?.id ?? null, viewer ? JSON.stringify(chart) : '{}', now())
  return { id: Number(lastInsertRowid) }
}

/** The same answer for somebody else's chart as for none: ids are easily guessed. */
function ownChartId({ db, user }: Call, id: string): number {
  const owned = db
    .prepare('SELECT id FROM shared_charts WHERE id = ? AND user_id = ?')
    .pluck()
    .get(id, user().id)
  if (!owned) throw new Refusal('分享记录不存在，或不属于当前账号', 404)
  return owned as number
}

function issueToken(call: Call<'id'>) {
  const chartId = ownChartId(call, call.params.id)
  const token = `v1.${randomBytes(32).toString('hex')}`
  call.db.prepare('INSERT INTO share_tokens (hash, chart_id) VALUES (?, ?)').run(hashOf(token), chartId)
  return { token }
}

function bindPicture(call: Call) {
  const { body, db, user } = call
  const chartId = ownChartId(call, text(body, 'recordId'))
  const path = uploadedPath(db, body.snapshotUrl, user().id)
  if (!path) throw badField('图片', '须由本人上传')
  const older = db
    .prepare('SELECT snapshot_url FROM shared_charts WHERE id = ?')
    .pluck()
    .get(chartId) as string
  db.prepare('UPDATE shared_charts SET snapshot_url = ? WHERE id = ?').run(path, chartId)
  // Each time that its owner opens the sheet, a chart gets a picture of two megabytes.
  if (older && older !== path) deletePicture(db, older)
}

/** For whoever regrets a link, or doesn't know any more who has which. */
function endAllShares({ db, user }: Call): { count: number } {
  const pictures = db
    .prepare('DELETE FROM shared_charts WHERE user_id = ? RETURNING snapshot_url')
    .pluck()
    .all(user().id) as string[]
  for (const path of pictures) if (path) deletePicture(db, path)
  return { count: pictures.length }
}

/** For everybody who has the token. */
function showChart({ db, params, query }: Call<'id'>) {
  const given = Buffer.from(hashOf(query.t ?? ''))
  const hashes = db
    .prepare('SELECT hash FROM share_tokens WHERE chart_id = ?')
    .pluck()
    .all(params.id) as string[]
  if (!hashes.some((hash) => timingSafeEqual(Buffer.from(hash), given)))
    throw new Refusal('分享链接无效，或排盘已被删除', 404)
  const row = db.prepare('SELECT chart, snapshot_url FROM shared_charts WHERE id = ?').get(params.id) as {
    chart: string
    snapshot_url: string
  }
  const data: SharedChart = { ...(JSON.parse(row.chart) as ChartToShare), snapshotUrl: row.snapshot_url }
  return new PlainAnswer({ success: true, data, msg: '' })
}

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  db.prepare('UPDATE shared_charts SET user_id = ? WHERE user_id = ?').run(toUserId, fromUserId)
}

export const routes = [
  post('/paipan/share-save', saveChart, { bodyLimit: chartBodyLimit }),
  del('/share', endAllShares),
  post('/share/:id/token', issueToken),
  post('/paipan/bind-snapshot', bindPicture),
  get('/share/:id', showChart, { isPublic: true }),
]
