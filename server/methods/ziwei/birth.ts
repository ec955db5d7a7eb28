import type { ZiweiConfig } from '../../../contracts/ziwei/chart.ts'
import { genderWord } from '../../../contracts/records/gender.ts'
import { flag, isRecord, text, type JsonRecord } from '../../../contracts/read.ts'
import { trueSolarTime } from '../../calendar/clock-time.ts'
import { branches } from '../../calendar/ganzhi.ts'
import { readLunarMonth, solarDateOf } from '../../calendar/lunar-date.ts'
import {
  addDays,
  addMinutes,
  isoDate,
  readDateText,
  readWhole,
  type Moment,
  type SolarDate,
} from '../../calendar/moment.ts'
import { Refusal } from '../../frame/call.ts'

/** From what was entered, or what a page still knows of a birth, to the day and the double hour that a chart counts. */

export interface DayAndHour {
  day: SolarDate
  /** From 子 (0) to 亥 (11). */
  hour: number
}

export interface ZiweiBirth extends DayAndHour {
  name: string
  isMale: boolean
  config: ZiweiConfig
  /** The same as `hour`, but 12 for the hour before midnight that belongs to its day. */
  timeIndex: number
  /** What the clocks in Beijing showed: solar terms begin by it. */
  standard: Moment
  /** By how many minutes those of the birthplace were ahead. */
  zoneAhead: number
  /** After the correction for true solar time. The middle of the double hour where only that is known. */
  clock: Moment
  /** "佛山市", with true solar time. */
  place: string
  /** The days of a leap month belong half to its month and half to the next one. */
  fixLeap: boolean
  /** Asked with this, the same chart comes again. */
  originalInput: JsonRecord
}

/** With "forward" the hour before midnight is the first one of the next day. */
export const countHour = (
  date: SolarDate,
  timeIndex: number,
  { dayDivide }: Pick<ZiweiConfig, 'dayDivide'>,
): DayAndHour =>
  timeIndex === 12 && dayDivide === 'forward'
    ? { day: addDays(date, 1), hour: 0 }
    : { day: date, hour: timeIndex % 12 }

/** 12 for 23:00 to 24:00, whatever day that belongs to. */
const timeIndexAt = ({ hour }: Moment): number => (hour + 1) >> 1

function readBirthday(input: JsonRecord): SolarDate {
  if (input.birthdayType !== 'lunar') return readDateText(input.birthDate ?? input.solarDate, '出生日期')
  const [year, month, day] = String(input.birthDate).split('-')
  const lunarMonth = readLunarMonth(year, month, flag(input, 'isLeapMonth', false))
  const date = solarDateOf({ ...lunarMonth, day: readWhole(day, '农历日', 1, 30) })
  if (!date) throw new Refusal('出生日期不存在：该农历月份没有这一天')
  return date
}

const isGiven = (value: unknown) => value !== undefined && value !== null && value !== ''

/** The double hour of a birth whose clock isn't known. */
function readHourIndex(input: JsonRecord): number {
  const index = [input.hourIndex, input.timeIndex].find(isGiven)
  if (index !== undefined) return readWhole(index, '出生时辰', 0, 12)
  const branch = branches.indexOf(String(input.hourZhi))
  if (branch < 0) throw new Refusal('缺少出生时辰，无法排盘')
  return branch
}

const readClock = (input: JsonRecord): Moment => ({
  ...readBirthday(input),
  hour: readWhole(input.birthHour, '出生的小时', 0, 23),
  minute: readWhole(input.birthMinute || 0, '出生的分钟', 0, 59),
})

function middleOfHour(input: JsonRecord): Moment {
  const index = readHourIndex(input)
  return { ...readBirthday(input), hour: index === 12 ? 23 : index * 2, minute: 0 }
}

function readConfig(input: JsonRecord): ZiweiConfig {
  const options = isRecord(input.configOptions) ? input.configOptions : {}
  const setting = (name: keyof ZiweiConfig) => input[name] ?? options[name]
  return {
    algorithm: setting('algorithm') === 'zhongzhou' ? 'zhongzhou' : 'default',
    dayDivide: setting('dayDivide') === 'current' ? 'current' : 'forward',
  }
}

function readLongitude(input: JsonRecord): number {
  const longitude = isGiven(input.longitude) ? Number(input.longitude) : NaN
  if (!(Math.abs(longitude) <= 180)) throw new Refusal('真太阳时需要出生城市的经度')
  return longitude
}

export function readZiweiBirth(input: JsonRecord): ZiweiBirth {
  const config = readConfig(input)
  const gender = [input.sex, input.gender].find(isGiven)
  if (gender === undefined) throw new Refusal('缺少性别，无法排盘')
  const isMale = genderWord(gender) !== '女'
  const fixLeap = input.fixLeap !== false
  const name = text(input, 'clientName', '')

  const isClockKnown = isGiven(input.birthHour)
  const shift = readWhole(input.birthTimeShiftHours || 0, '时辰移动', -240, 240)
  const told = addMinutes(isClockKnown ? readClock(input) : middleOfHour(input), shift * 60)
  const bySun = isClockKnown && flag(input, 'trueSolarTime', false)
  const zoneAhead = isClockKnown ? readWhole(input.zoneAhead ?? 0, '时区差', -1440, 1440) : 0
  const standard = zoneAhead ? addMinutes(told, -zoneAhead) : told
  const place = bySun && { longitude: readLongitude(input), locationName: text(input, 'locationName', '') }
  const clock = place ? trueSolarTime(standard, place.longitude) : told
  const lastHour = config.dayDivide === 'forward' ? 0 : 12
  const timeIndex = timeIndexAt(clock)
  // A lunar date can't be moved by hours, so it stays only while the clock does.
  const isLunar = !shift && input.birthdayType === 'lunar'
  return {
    name,
    isMale,
    config,
    fixLeap,
    standard,
    zoneAhead,
    clock,
    place: place ? place.locationName : '',
    ...countHour(clock, timeIndex, config),
    timeIndex: timeIndex === 12 ? lastHour : timeIndex,
    originalInput: {
      birthDate: isLunar ? input.birthDate : isoDate(told),
      birthdayType: isLunar ? 'lunar' : 'solar',
      isLeapMonth: isLunar && flag(input, 'isLeapMonth', false),
      ...(isClockKnown ? { birthHour: told.hour, birthMinute: told.minute } : { hourIndex: timeIndex }),
      gender: isMale ? 'male' : 'female',
      sex: isMale ? 1 : 0,
      clientName: name,
      birthTimeZone: 'Asia/Shanghai',
      ...(zoneAhead && { zoneAhead }),
      trueSolarTime: bySun,
      ...place,
      fixLeap,
      language: 'zh-CN',
      ...config,
    },
  }
}
