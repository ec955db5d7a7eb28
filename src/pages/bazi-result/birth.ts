import type { ClockParts } from '@contracts/bazi/chart'
import { defineComponent } from 'vue'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { birthClockOf } from '@/utils/dates/birth-clock'
import { aheadIn, isSundial } from '@/utils/dates/cast-time'
import { clockText, dateText, findDate, momentText } from '@/utils/dates/dates'
import { buildRecordResultUrl } from '@/utils/charts/record-reopen'
import { parseTimestamp } from '@/utils/charts/route-params'
import { datesShown } from '@/utils/dates/shown-time'
import { noteOfAssumed } from '@/utils/people/birth'
import { genderNumber, readGender, type Gender } from '@/utils/people/genders'

/** What people without a name are called, on the page and in its address. */
export const unnamed = '未知'

/** Who was born, and when. */
export interface Birth {
  name: string
  gender: Gender
  /** As people read it. */
  birthTime: string
  /** By these milliseconds records know the birth; the chart is cast for `birthClock`. See utils/dates/birth-clock. */
  timestamp: number
  birthClock: string
  /** See `CastTime`. */
  sunAhead: number
  zoneAhead: number
  unknownHour: boolean
  /** Why the hour isn't sure, in the words of the form; "" when it was told. */
  hourNote: string
  /** 1: the day changes at 23:00. 2: at midnight. */
  sect: number
  /** The clock was an hour ahead for the summer and has been put back. */
  dstAdjusted: boolean
}

const nobody: Birth = {
  name: '',
  gender: 'male',
  birthTime: '',
  timestamp: 0,
  birthClock: '',
  sunAhead: 0,
  zoneAhead: 0,
  unknownHour: false,
  hourNote: '',
  sect: 1,
  dstAdjusted: false,
}

/** The birth that a page is opened for. Null without a moment. */
export function readBirth(query: PageQuery): Birth | null {
  const timestamp = parseTimestamp(query.timestamp)
  if (timestamp === null) return null
  const birthClock = decodeQuery(query.birthClock)
  const unknownHour = query.unknownHour === '1'
  const clock = birthClockOf(timestamp, birthClock)
  return {
    name: decodeQuery(query.name) || unnamed,
    gender: readGender(query.gender),
    birthTime: decodeQuery(query.birthTime) || birthTimeText(clock, unknownHour),
    timestamp,
    birthClock,
    ...aheadIn(query),
    unknownHour,
    hourNote: noteOfAssumed(decodeQuery(query.assumedTime)),
    sect: query.sect === '2' ? 2 : 1,
    dstAdjusted: query.dst === '1',
  }
}

/** In the words of the form in which births are entered. */
export function birthTimeText([year, month, day, hour, minute]: ClockParts, unknownHour = false): string {
  const moment = { year, month, day, hour, minute }
  return unknownHour ? dateText(moment) : momentText(moment)
}

/** The address that opens the birth again. Takes a page as well, whose members can be read but not spread. */
export function birthUrl(birth: Birth & { assumedTime?: string }): string {
  const { timestamp, birthClock, gender, sect, name, birthTime, unknownHour, dstAdjusted } = birth
  const { assumedTime } = birth
  const record = {
    timestamp,
    birthClock,
    gender: genderNumber(gender),
    sect,
    name,
    birthTime,
    unknownHour,
    dstAdjusted,
    assumedTime,
  }
  const { sunAhead, zoneAhead } = birth
  return buildRecordResultUrl({ type: 'bazi', ...record, sunAhead, zoneAhead })!
}

/**
 * What the chart is cast for, where summer time or the sun have moved the moment that was told. An hour that somebody
 * stepped to by the sun is the sun's already. "" elsewhere.
 */
export function castNote({ birthTime, timestamp, birthClock, sunAhead, zoneAhead }: Birth): string {
  const [, toldHour, toldMinute] = /(\d{1,2})[时:](\d{1,2})/.exec(birthTime) ?? []
  const [, month, day, hour, minute] = birthClockOf(timestamp, birthClock)
  if (!toldHour) return ''
  const sun = isSundial({ sunAhead, zoneAhead }) ? '真太阳时' : ''
  if (Number(toldHour) === hour && Number(toldMinute) === minute) return sun
  const date = findDate(birthTime)?.day === day ? '' : `${month}月${day}日`
  return `按${sun}${date}${clockText({ hour, minute })}排盘`
}

export const birth = defineComponent({
  data: (): Birth => ({ ...nobody }),
  computed: {
    castNote(): string {
      return castNote(this)
    },
    /** For those who see the pillars beside it and might think them wrong. */
    birthText(): string {
      const notes = [this.castNote, this.hourNote].filter(Boolean).join('；')
      const told = datesShown(this.birthTime)
      return notes ? `${told}（${notes}）` : told
    },
  },
  methods: {
    setBirth(changes: Partial<Birth>): void {
      Object.assign(this, changes)
    },
  },
})
