import { readCaseSyncRequest } from '../../contracts/records/case-sync.ts'
import type { Database } from 'better-sqlite3'
import { integer, list, text } from '../../contracts/read.ts'
import { Refusal, del, get, post, type Call } from '../frame/call.ts'
import { jsonAnswer } from '../frame/packed.ts'
import { streamInPieces } from '../frame/turns.ts'
import { keepCase } from '../records/case-store.ts'
import { historyOf } from '../records/history-store.ts'
import { moveRecords } from '../records/move-records.ts'
import { recordsReport } from '../records/report.ts'
import { exportReadings } from '../readings/report.ts'

/** Devices send up to 8 MiB at once, and some web servers in between add to it. */
const uploadLimit = 12 * 1024 * 1024

const history = ({ db, user }: Call) => historyOf(db, user().id)
/** Older apps name themselves by their device alone. */
const deviceOf = ({ body, query, header }: Call) =>
  text(body, 'sender', '') || query.sender || header('x-device-id')
const typeIn = ({ query }: Call) => query.type || undefined

/** As many as devices send at once. */
const mostRecords = 200

function uploadHistory(call: Call) {
  const records = list(call.body, 'records')
  if (records.length > mostRecords) throw new Refusal(`一次最多同步${mostRecords}条记录`, 413)
  const heard = { revision: integer(call.body, 'heard', 0), starts: text(call.body, 'starts', '') }
  return history(call).upload(records, { device: deviceOf(call), heard }, call.pause)
}

function getHistory(call: Call) {
  const number = (name: string, fallback: number) => Math.max(0, integer(call.query, name, fallback))
  const since = number('since', 0)
  const page = history(call).pageJson(number('cursor', since), {
    since,
    limit: number('limit', 200) || 200,
    heard: { revision: number('heard', 0), starts: call.query.starts },
  })
  return jsonAnswer(`{"code":0,"msg":"","data":${page}}`, call.header('accept-encoding'))
}

function deleteRecord(call: Call<'id'>): null {
  const revision = integer(call.query, 'revision', undefined)
  history(call).remove(call.params.id, typeIn(call), { device: deviceOf(call), revision })
  return null
}

async function clearHistory(call: Call): Promise<null> {
  await history(call).clear(typeIn(call), deviceOf(call), call.pause)
  return null
}

function exportRecords(call: Call): Response | Promise<Response> {
  if (call.query.scope === 'ai') return exportReadings(call)
  const ids = text(call.query, 'ids', '').split(',').filter(Boolean)
  const { findLive, find } = history(call)
  const found = findLive([...new Set(ids)], typeIn(call))
  if (!found.length) throw new Refusal('没有可导出的记录', 404)
  const madeAt = new Date(call.now()).toLocaleString('zh-CN', { timeZone: 'Asia/Shanghai' })
  const withTalk = call.query.talk === '1'
  const report = recordsReport(found, ({ type, id }) => find(type, id), { madeAt, withTalk })
  return new Response(streamInPieces(report, call.pause), {
    headers: {
      'Content-Type': 'text/html; charset=utf-8',
      'Content-Disposition': 'attachment; filename="records.html"',
      // Whoever opens the address in a browser gets a document that can't run anything.
      'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
    },
  })
}

export const onAccountMerge = moveRecords

export const countForAccount = (db: Database, userId: number) => ({ history: historyOf(db, userId).count() })

export const routes = [
  post('/paipan/history-sync', uploadHistory, { bodyLimit: uploadLimit }),
  get('/paipan/history-sync', getHistory),
  del('/paipan/history-sync/:id', deleteRecord),
  del('/paipan/history-sync', clearHistory),
  post(
    '/paipan/case-sync',
    ({ db, user, body, now }) => keepCase(db, user().id, readCaseSyncRequest(body), now()),
    {
      bodyLimit: uploadLimit,
    },
  ),
  get('/paipan/export', exportRecords),
]
