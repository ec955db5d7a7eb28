import type { CastTime, MinuteDate } from '@contracts/calendar'
import type { JsonRecord } from '@contracts/read'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { isGiven } from '@/utils/cases/chart-identity'
import { readResultParams } from '@/utils/charts/result-params'
import { aheadIn, onDeviceClock } from '@/utils/dates/cast-time'
import { currentDateParts } from '@/utils/dates/dates'
import {
  qimenParamsKey,
  readPlateSettings,
  yinPlate,
  type QimenPlateSettings,
} from '@/utils/methods/qimen-cast'
import { genderSign } from '@/utils/people/genders'

/** What a result page of any school is opened with. */
export interface QimenCast extends CastTime, QimenPlateSettings {
  matter: string
  gender: '男' | '女'
  /** 远测 or 面测. */
  consultMode: string
  /** 时盘, 命盘 or 刻盘. */
  panMode: string
  /** Empty for the ju of the moment. */
  customJu: string
  qiJu: string
  fromBazi: boolean
  fromGroup: boolean
  /** Under which the open layers of this cast were kept. */
  snapshotKey: string
  /** Of the user's record, when a casting page hands it over. */
  historyRecordId: string
  /** 年命 of whoever asks. */
  birthYear: number | null
  birthYearGanzhi: string
}

/** Null when the address names parameters that are no longer kept. */
export function readQimenCast(query: PageQuery, storeKey = qimenParamsKey): QimenCast | null {
  const paramsKey = decodeQuery(query.paramsKey)
  const stored = readResultParams(storeKey, paramsKey)
  if (paramsKey && !stored) return null
  const given: JsonRecord =
    stored ?? Object.fromEntries(Object.entries(query).map(([name, value]) => [name, decodeQuery(value)]))

  const now = new Date()
  const clock: MinuteDate = { ...currentDateParts(now), minute: now.getMinutes() }
  const part = (name: keyof MinuteDate, otherwise = clock[name]) => {
    const read = Number.parseInt(String(given[name]), 10)
    return Number.isNaN(read) ? otherwise : read
  }
  const word = (name: string, otherwise = '') => (isGiven(given[name]) ? String(given[name]) : otherwise)
  const isSet = (name: string) => (stored ? Boolean(given[name]) : given[name] === '1')
  return {
    year: part('year'),
    month: part('month'),
    day: part('day'),
    hour: part('hour'),
    // Somebody else's hour has nothing to do with the minute of this clock.
    minute: part('minute', isGiven(given.hour) ? 0 : clock.minute),
    ...aheadIn(isGiven(given.hour) ? given : { ...onDeviceClock(clock) }),
    // The records of life plates have a name in its place.
    matter: word('matter', word('name')),
    gender: genderSign(given.gender),
    consultMode: word('consultMode', '远测'),
    panMode: word('panMode', '时盘'),
    customJu: word('customJu'),
    qiJu: word('qiJu', 'zhirun'),
    fromBazi: isSet('fromBazi'),
    fromGroup: isSet('fromGroup'),
    snapshotKey: word('snapshotKey'),
    // The address names it, also beside parameters that are kept.
    historyRecordId: decodeQuery(query.historyRecordId) || word('historyRecordId'),
    ...(storeKey === qimenParamsKey ? yinPlate() : readPlateSettings(given)),
    birthYear: Number.parseInt(String(given.birthYear), 10) || null,
    birthYearGanzhi: word('birthYearGanzhi'),
  }
}
