import type { Database } from 'better-sqlite3'
import type { VipReportForm } from '../../contracts/life-report.ts'
import { flag, integer, isRecord } from '../../contracts/read.ts'
import { dayNumber, momentAt, readSolarDate, readWhole } from '../calendar/moment.ts'
import { Refusal, badField, get, post, type Call } from '../frame/call.ts'
import { filledIn, numberIn, textIn, wholeIn } from '../frame/fields.ts'
import { pageIn } from '../frame/paging.ts'
import { countTry } from '../frame/tries.ts'
import { lifeReportsOf, moveLifeReports } from '../life-report/reports.ts'

const reports = ({ db, user }: Call) => lifeReportsOf(db, user().id)

function readAnswers(value: unknown): VipReportForm['lifeContext'] {
  if (!isRecord(value)) return {}
  const answers = Object.entries(value).filter(
    (answer): answer is [string, string] => typeof answer[1] === 'string' && answer.join('').length < 60,
  )
  return Object.fromEntries(answers.slice(0, 20))
}

function formIn({ body, now }: Call): VipReportForm {
  const { gender } = body
  if (gender !== 'male' && gender !== 'female') throw badField('性别')
  const { year, month, day } = readSolarDate(body, '出生日期')
  if (year < 1900 || dayNumber({ year, month, day }) > dayNumber(momentAt(now() + 8 * 3_600_000)))
    throw badField('出生日期', '须在1900年至今天之间')
  const hour = wholeIn(body, 'hour', '出生时间', 0, 23) ?? null
  return {
    gender,
    year,
    month,
    day,
    hour,
    solar: 1,
    name: filledIn(body, 'name', '姓名', 16),
    minute: hour === null ? null : (wholeIn(body, 'minute', '出生时间', 0, 59) ?? 0),
    hourIdx:
      hour === null ? readWhole(body.hourIdx ?? 0, '出生时辰', 0, 12) : (Math.floor((hour + 1) / 2) % 12) + 1,
    dstNoAdjust: flag(body, 'dstNoAdjust', false),
    city: textIn(body, 'city', '出生地点', 100) ?? '',
    longitude: numberIn(body, 'longitude', '经度', -180, 180) ?? null,
    latitude: numberIn(body, 'latitude', '纬度', -90, 90) ?? null,
    lifeContext: readAnswers(body.lifeContext),
  }
}

/** Each new report is kept, so that a runaway client would fill the disk. */
const generate = (call: Call) =>
  reports(call).make(formIn(call), call.now(), () =>
    countTry(
      call,
      [{ subject: `life reports of ${call.client}`, most: 60, withinMinutes: 60 }],
      '生成过于频繁，请稍后再试',
    ),
  )

function getReport(call: Call<'id'>) {
  const id = integer(call.params, 'id', 0)
  if (id <= 0) throw new Refusal('报告不存在或已删除', 404)
  return reports(call).find(id)
}

const getReports = (call: Call) => reports(call).list(pageIn(call.query, 10))

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void =>
  moveLifeReports(db, fromUserId, toUserId)

export const routes = [
  post('/vip-report/generate', generate),
  get('/vip-report/records', getReports),
  get('/vip-report/records/:id', getReport),
]
