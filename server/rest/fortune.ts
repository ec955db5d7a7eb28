import { wuyunSummary, type FortuneCardAnswer } from '../../contracts/fortune.ts'
import { isRecord, text } from '../../contracts/read.ts'
import { standardTime } from '../calendar/birth-clock.ts'
import { readMoment, readSolarDate, readWhole, type SolarDate } from '../calendar/moment.ts'
import { badField, chart, type Question } from '../frame/call.ts'
import { fortuneCard } from '../methods/fortune/card.ts'

const readDay = (value: string, label: string): SolarDate => {
  const [, year, month, day] = /^(\d{4})-(\d\d?)-(\d\d?)$/.exec(value) ?? []
  if (!year) throw badField(label)
  return readSolarDate({ year, month, day }, label)
}

/** Whose day it is. */
export function birthIn(body: Question['body']) {
  const [, hour, minute] = /^(\d\d?):(\d\d)$/.exec(text(body, 'birthTime', '')) ?? []
  const born = readMoment({ ...readDay(text(body, 'birthDate', ''), '出生日期'), hour, minute }, '出生时间')
  return {
    date: born,
    moment: hour ? standardTime(born, text(body, 'birthPlace', '')) : born,
    isMale: body.gender !== '女',
    unknownHour: !hour || body.unknownHour === true,
  }
}

/** The day and the hour are those of the phone: somebody abroad reads about his own today. */
function cardOf({ body }: Question): FortuneCardAnswer {
  const clock = isRecord(body.clock) ? body.clock : {}
  const today = readDay(text(clock, 'date', ''), '今天的日期')
  const wuyun = isRecord(body.wuyunData) ? wuyunSummary(body.wuyunData) : null
  return fortuneCard(birthIn(body), today, readWhole(clock.hour, '当前小时', 0, 23), wuyun)
}

export const routes = [chart('POST', '/v2/fortune/card', cardOf)]
