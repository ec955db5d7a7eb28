import type { Database } from 'better-sqlite3'
import type { JieyouCastRequest } from '../../contracts/jieyou.ts'
import { integer, record, text } from '../../contracts/read.ts'
import { userRow } from '../accounts/users.ts'
import { momentAt, readSunAhead, type Moment } from '../calendar/moment.ts'
import { answerOnce } from '../frame/answer-once.ts'
import { readAppSetting } from '../frame/app-settings.ts'
import { Refusal, badField, get, post, type Call } from '../frame/call.ts'
import { pageIn } from '../frame/paging.ts'
import { countAiQuestion, countTry } from '../frame/tries.ts'
import { castQuestion } from '../jieyou/cast.ts'
import { personOf } from '../jieyou/natal.ts'
import { jieyouRecordsOf, moveJieyouRecords } from '../jieyou/records.ts'

const records = ({ db, user, outside }: Call) => jieyouRecordsOf(db, user().id, outside.writeText)

function questionIn({ body }: Call): JieyouCastRequest {
  const question = text(body, 'question', '').trim()
  if (question.length < 4) throw new Refusal('请把问题描述得具体一些（至少4个字）')
  if (question.length > 200) throw badField('问题', '不能超过200个字')
  const gender = body.gender === '女' ? '女' : '男'
  const options = record(body, 'ziweiOptions', {})
  return {
    question,
    gender,
    // Older phones tell none.
    zoneAhead: readSunAhead(body.zoneAhead ?? 0),
    ziweiOptions: {
      algorithm: options.algorithm === 'zhongzhou' ? 'zhongzhou' : 'default',
      dayDivide: options.dayDivide === 'current' ? 'current' : 'forward',
    },
  }
}

/** Minutes ahead of UTC. */
const beijingOffset = 480

/** Where the asker is: day and hour are those of his clock, as for questions to one method alone. */
function minuteThere(now: number, zoneAhead = 0): Moment {
  const { year, month, day, hour, minute } = momentAt(now + (beijingOffset + zoneAhead) * 60_000)
  return { year, month, day, hour, minute, ...(zoneAhead && { sunAhead: zoneAhead }) }
}

function cast(call: Call): { id: number } {
  const { db } = call
  const { id: userId } = call.user()
  if (!readAppSetting(db, 'jieyou').enabled) throw new Refusal('解忧功能维护中，请稍后再试', 503)
  const asked = questionIn(call)
  return answerOnce(call, () => {
    countTry(
      call,
      [{ subject: `jieyou casts of ${call.client}`, most: 60, withinMinutes: 60 }],
      '提问过于频繁，请稍后再问',
    )
    const now = call.now()
    const made = castQuestion(asked, minuteThere(now, asked.zoneAhead), personOf(userRow(db, userId)))
    return { id: records(call).keep(made, now) }
  })
}

const list = (call: Call) => records(call).list(pageIn(call.query, 15))

const idIn = (from: Record<string, unknown>, name: string) => integer(from, name, 0)

const count = (call: Call) => () => countAiQuestion(call)

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void =>
  moveJieyouRecords(db, fromUserId, toUserId)

export const routes = [
  get('/settings/jieyou', ({ db }) => readAppSetting(db, 'jieyou'), { isPublic: true }),
  post('/jieyou/cast', cast),
  get('/jieyou/records', list),
  get('/jieyou/records/:id', (call) => records(call).find(idIn(call.params, 'id'))),
  get('/jieyou/records/:id/pans', (call) => records(call).bundleOf(idIn(call.params, 'id'))),
  post('/jieyou/unlock', (call) => records(call).unlock(idIn(call.body, 'recordId'), count(call))),
  post('/jieyou/retry', (call) => records(call).retry(idIn(call.body, 'recordId'), count(call))),
]
