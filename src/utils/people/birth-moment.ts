import type { MinuteDate } from '@contracts/calendar'
import { clockText, dateText } from '@/utils/dates/dates'
import type { MemberPick } from './people'

const noon = { hour: 12, minute: 0 }

/** The clock at a person's birth, or noon when the hour isn't known. Null without a whole date. */
export function momentOfMember(member: MemberPick): MinuteDate | null {
  const { birthYear: year, birthMonth: month, birthDay: day, birthHour: hour, birthMinute: minute } = member
  if (!year || !month || !day) return null
  const time = hour === null ? noon : { hour, minute: minute ?? 0 }
  return { year, month, day, hour: time.hour, minute: time.minute }
}

/** "1990年5月6日 08:30" */
export const shortMomentText = (moment: MinuteDate): string => `${dateText(moment)} ${clockText(moment)}`

/** What a form that took the person over must say about his birth; "" when all of it is known. */
export function birthGapNote(member: MemberPick): string {
  if (!momentOfMember(member)) return `${member.name}没有记录出生日期，请核对出生时间`
  return member.birthHour === null ? `${member.name}没有记录出生时辰，暂按中午12点排盘` : ''
}

/** For a form in which only a date was typed. */
export const assumedTimeText = (clock: string): string => `没有输入时间，暂按${clock}，请核对`

/** A form's hint, when it says that the time was assumed; "" for other hints. */
export const assumedTimeNote = (hint: string): string => (hint.includes('，暂按') ? hint : '')

/**
 * The time that a hint assumes, "12:00"; undefined when it assumes none. Addresses carry it in place of the sentence: a
 * link could put any words there, and the chart would say them as its own.
 */
export function assumedTimeIn(hint: string): string | undefined {
  const [, time] = /，暂按(中午12点|\d\d:\d\d)/.exec(hint) ?? []
  return time === '中午12点' ? '12:00' : time
}

/** The hint for a time that came with an address. Nobody says whose birth it is. */
export const hintOfAssumedTime = (time: string | undefined): string =>
  /^([01]\d|2[0-3]):[0-5]\d$/.test(time ?? '') ? `没有记录出生时辰，暂按${time}排盘` : ''

/** Below the moment of a question that a person's birth has taken the place of: who asks about today must notice. */
export const birthCastNote = (member: MemberPick): string =>
  birthGapNote(member) || `${member.name}的出生时间；问事请点“回到现在”`

/** A lunar birth also names its solar date, for which a row has no room. */
export const withoutSolarDate = (birthTime: string): string => birthTime.replace(/（公历.*）$/, '')
