import type { Database } from 'better-sqlite3'
import { aiFeedbackVerdicts, hasChart } from '../../contracts/ai-record.ts'
import { integer, list, record, text, type JsonRecord } from '../../contracts/read.ts'
import { Refusal, badField, del, get, post, put, type Call } from '../frame/call.ts'
import { pageIn } from '../frame/paging.ts'
import { countAiQuestion } from '../frame/tries.ts'
import { aiRecordsOf, moveAiRecords, type ChartQuestion } from '../readings/ai-records.ts'
import { noModelText } from '../readings/order.ts'

const records = ({ db, user }: Call) => aiRecordsOf(db, user().id)

const longestQuestion = 1000

function questionIn({ body }: Call): ChartQuestion {
  const panData: JsonRecord = record(body, 'panData', {})
  if (!hasChart(panData)) throw new Refusal('没有收到盘面，请回到排盘结果页再打开AI解析')
  if (text(panData, 'question', '').trim().length > longestQuestion)
    throw badField('问题', `不能超过${longestQuestion}个字`)
  const requestId = text(body, 'requestId', '')
  if (requestId && !/^[\w-]{8,64}$/.test(requestId)) throw badField('请求编号')
  return {
    panType: text(body, 'panType', '').slice(0, 40),
    panData,
    requestId: requestId || null,
    startedAt: integer(body, 'startedAt', undefined) ?? null,
    earlier: list(body, 'earlier', []).map(String),
  }
}

function analyze(call: Call) {
  const asked = questionIn(call)
  return records(call).ask(asked, call.now(), call.outside.writeText, () => countAiQuestion(call))
}

const latest = (call: Call) =>
  records(call).latest(text(call.query, 'pan_type', ''), integer(call.query, 'since', 0))

/** By the pillars, and by ju and mode when they are given. */
async function match(call: Call) {
  const asked = (name: string) => text(call.query, name, '')
  const like = {
    year: asked('szYear'),
    month: asked('szMonth'),
    day: asked('szDay'),
    hour: asked('szHour'),
    juNum: asked('juNum'),
    panMode: asked('panMode'),
  }
  if (!like.year || !like.month || !like.day || !like.hour) throw badField('四柱')
  return { list: await records(call).match(asked('pan_type'), like, call.pause) }
}

const listRecords = (call: Call) => records(call).list(pageIn(call.query))

function keepFeedback(call: Call<'id'>) {
  const verdict = aiFeedbackVerdicts.find((each) => each === call.body.verdict)
  if (!verdict) throw badField('反馈结果')
  const content = text(call.body, 'content', '').trim()
  if (content.length > 500) throw badField('反馈内容', '不能超过500个字')
  return records(call).keepFeedback(call.params.id, { verdict, content }, call.now())
}

export function onAccountMerge(db: Database, fromUserId: number, toUserId: number): void {
  moveAiRecords(db, fromUserId, toUserId)
}

export const countForAccount = (db: Database, userId: number) => ({ ai: aiRecordsOf(db, userId).count() })

export const routes = [
  // A lesson of 金口诀 with all its readings has half a megabyte.
  post('/ai/analyze', analyze, { bodyLimit: 2 * 1024 * 1024 }),
  // Asked before anybody types a question.
  get('/settings/ai', ({ outside }) => ({ refusal: outside.writeText ? '' : noModelText }), {
    isPublic: true,
  }),
  get('/ai/records', listRecords),
  get('/ai/records/latest', latest),
  get('/ai/records/match', match),
  get('/ai/records/:id', (call) => records(call).find(call.params.id)),
  del('/ai/records/:id', (call) => records(call).forget(call.params.id)),
  get('/ai/records/:id/feedback', (call) => records(call).feedback(call.params.id)),
  put('/ai/records/:id/feedback', keepFeedback),
]
