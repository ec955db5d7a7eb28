import {
  UnreadableField,
  asRecord,
  flag,
  integer,
  list,
  listOf,
  number,
  record,
  text,
  texts,
  type JsonRecord,
} from './read.ts'

/**
 * The compute type "calendar": what the app asks (`CalendarRequests`), what it gets (`CalendarAnswers`) and the
 * readers that check an answer against its request. All wall-clock values are Beijing time.
 */

export const calendarVersion = 'calendar-v1'

/** Changes when the server's solar terms do: answers kept by the app are then asked for anew. */
export const calendarRevision = 'solar-terms-v3'

/** The solar terms and lunar months are known up to it. */
export const lastYear = 2100

/** The almanac begins with it; people are born earlier. */
export const firstAlmanacYear = 1901

export interface DayDate {
  year: number
  /** 1 to 12. */
  month: number
  day: number
}

export interface HourDate extends DayDate {
  hour: number
}

export interface MinuteDate extends HourDate {
  minute: number
}

/**
 * The time for which a chart is cast: what a clock showed, or a sundial, and by how many minutes that is ahead of
 * Beijing's standard time. Solar terms begin everywhere at once, so whoever hands on the clock alone gets another chart
 * around one.
 */
export interface CastTime extends MinuteDate {
  sunAhead: number
  /** The same once more where a clock abroad showed the time: its chart isn't one by the sun. */
  zoneAhead?: number
}

/** Four pillars, each a stem and a branch such as "甲子". */
export interface Pillars {
  year: string
  month: string
  day: string
  hour: string
}

/** The fields of each action. Every request also carries `action`, `timeZone`, `version` and `cacheRevision`. */
export interface CalendarRequests {
  inputFields: { year: number; hour: number }
  lunarYear: { lunarYear: number }
  /** `clock` is the device's: the page marks today by it, and an answer is reused within the same hour only. */
  month: { date: DayDate; showReligious: boolean; clock?: HourDate }
  day: { date: DayDate; showReligious: boolean }
  /** Without an hour, or with `dateOnly`, noon counts. */
  info: { date: DayDate & { hour?: number; minute?: number }; dateOnly?: boolean }
  home: { date: MinuteDate }
  travel: { date: MinuteDate }
  /** Without an hour that of the whole day counts, also when it begins late. */
  yuejiang: { date: DayDate & { hour?: number; minute?: number }; mode: 'zhongqi' | 'jieqi' }
  quji: { date: DayDate; contentVersion: 'quji-v1' }
  /** Years from 1800 to 2045. */
  reverse: {
    sizhu: Record<keyof Pillars, { gan: string; zhi: string }>
    startYear: number
    endYear: number
  }
  dateNormalize: {
    operation: keyof NormalizedValues
    date: MinuteDate
    longitude?: number
    /** Of birth, as somebody worded it: each country had summers of its own. In China without one. */
    place?: string
  }
  lunduanHints: { names: string[] }
  lunduanView: { data: JsonRecord; currentYear: number }
  /** 1 to 64 tasks. */
  batch: { tasks: BatchTask[] }
}

export interface CalendarAnswers {
  inputFields: InputFields
  /** At most 13, a leap month after its twin. */
  lunarYear: LunarMonth[]
  /** 28 to 42 cells in weeks that begin on Monday. */
  month: MonthCell[]
  day: CalendarDayInfo
  info: MomentInfo
  home: HomeReadings
  travel: TravelReadings
  yuejiang: MonthGeneral | null
  quji: QujiReadingAnswer
  /** At most 100. */
  reverse: ReverseLookupMatch[]
  dateNormalize: { value: NormalizedValues[keyof NormalizedValues] }
  lunduanHints: { paramHints: Record<string, string> }
  lunduanView: LunduanView
  /** In the order of the tasks. */
  batch: { version: typeof calendarVersion; results: unknown[] }
}

export type CalendarAction = keyof CalendarAnswers

/** The branch of the year and of the double hour, and the latter's place from 1 (子) to 12 (亥). */
export interface InputFields {
  yearZhi: string
  hourZhi: string
  shichen: number
}

export interface LunarMonth {
  /** 1 to 12, the same for a leap month and its twin. */
  value: number
  isLeap: boolean
  maxDay: number
  /** Unique within the year. */
  key: string
  /** Such as "闰二月". */
  label: string
}

/** Fills the first and last week. */
export interface BlankCell {
  empty: true
}

export interface MonthDay {
  empty: false
  day: number
  /** "2024-03-05". */
  dateStr: string
  /** 0 is Sunday. */
  dayOfWeek: number
  /** The line below the number: a lunar day, or the name of a term, festival or period. */
  lunarDay: string
  dayGanZhi: string
  holidayTag: '' | '休' | '班'
  /** Empty on all other days. */
  solarTerm: string
  isHoliday: boolean
  /** The line names a day of the dog days (fu) or of the nines of winter (jiu). */
  fujiuReplaced: boolean
  fujiuType: '' | 'fu' | 'jiu'
  /** The western sign that begins on this day. */
  zodiacStart: string
}

export type MonthCell = BlankCell | MonthDay

/** A double hour of 出行诀. */
export interface TravelHour {
  zhi: string
  /** Such as "丑时". */
  label: string
  /** Such as "01:00-03:00". */
  range: string
  isJi: boolean
  totalNumber: number
  duanyu: string
}

export interface TermDay {
  name: string
  shortTime: string
  exactTime: string
  dayText: string
  /** Chooses the day's proverb. */
  dayOffset: number
}

/** The almanac of one day. */
export interface CalendarDayInfo {
  day: number
  lunarMonthDay: string
  holidayFull: string
  /** Of its year. True from servers that don't tell. */
  areDaysOffAnnounced: boolean
  yearGanZhi: string
  monthGanZhi: string
  dayGanZhi: string
  weekday: string
  starZodiac: string
  fujiuText: string
  yiText: string
  jiText: string
  /** 12, from 子. */
  chuxingList: TravelHour[]
  /** The term in force, then the next one. */
  jieqi: TermDay[]
  huangliTable: { label: string; value: string }[][]
  pengzuText: string
  shichenList: { name: string; ganZhi: string; isJi: boolean; lucky: string }[]
}

export interface MomentInfo {
  dateDisplay: string
  sizhu: Pillars
  jieqiRangeDisplay: string
  yuejiang: string
  kongWang: string
  maXing: string
}

/** The quick readings of a moment on the home page. */
export interface HomeReadings {
  /** In the order year, month, day, hour, like the two below. */
  sizhuData: string[]
  sizhuTiangan: string[]
  sizhuDizhi: string[]
  lunarDate: string
  currentSolarTerm: string
  minggong: string
  minggongDizhi: string
  luwangResult: string
  tiangangResult: string
  xiaoliurenLuogong: string
  /** The courses, " - " and the hour. */
  xiaoliurenResult: string
}

export interface ChuxingShichenEntry {
  zhi: string
  timeRange: string
  isJi: boolean
  /** The double hour that was asked for. */
  isCurrent: boolean
  totalNumber: number
  duanyu: string
}

export interface TravelReadings {
  selectedDate: string
  lunarDate: string
  weekDay: string
  paipanY: number
  paipanMo: number
  paipanD: number
  paipanH: number
  ganzhiDay: string
  baseNumber: number
  currentShichen: string
  currentShichenValue: number
  /** 12, from 子. */
  shichenList: ChuxingShichenEntry[]
  currentResult: ChuxingShichenEntry
}

export interface MonthGeneral {
  zhi: string
  solarRange: string
  lunarRange: string
}

export interface QujiReadingAnswer {
  version: 'quji-v1'
  /** The date asked for, "2024-03-05". */
  date: string
  dayGanZhi: string
  /** Begins with the day's pillar and "日". */
  original: string
  explanation: string
  book: string
  introduction: string[]
}

/** A full hour, or the minute from which on the pillars hold where a new month begins within the double hour. */
export interface ReverseLookupMatch extends MinuteDate {
  dateStr: string
  lunarStr: string
}

/** What each operation of "dateNormalize" gives back. */
export interface NormalizedValues {
  /** True solar time at a longitude, and by how many minutes it differs from the clock. */
  solar: MinuteDate & { timeDiffMinutes: number }
  /** Whether the clock stood on summer time. */
  'dst-hit': boolean
  /** Summer time moved back to standard time, any other time as it was. */
  dst: MinuteDate & {
    adjusted: boolean
    /** By how many minutes it was ahead. */
    ahead: number
    /** By how many the standard time of that place is ahead of Beijing's. */
    zoneAhead: number
  }
}

/** The texts and rows of a BaZi judgement; its page reads them further. */
export interface LunduanView extends JsonRecord {
  baseInfo: JsonRecord
  proShenQiang: JsonRecord
  proGeju: JsonRecord
  proXiJi: JsonRecord
  guoSanguan: JsonRecord
  allItems: unknown[]
  dayunListComputed: unknown[]
  yearlyCardsComputed: unknown[]
  narrativeSections: unknown[]
  dayunTagDescriptions: Record<string, string>
}

export interface LunarDay {
  lunarYear: number
  lunarMonth: number
  lunarDay: number
  isLeapMonth: boolean
  /** "八月", "闰二月". */
  lunarMonthCn: string
  /** "十五". */
  lunarDayCn: string
}

/**
 * The methods of a batch, by source. The server builds them as they stand here; in the app each gives a promise.
 * Null means that there is no such date.
 */
export interface CalendarMethods {
  calendar: {
    /** Without an hour, a day belongs as a whole to the solar term that begins on it. */
    getYearGanzhi(year: number, month: number, day: number, hour?: number, minute?: number): string
    getMonthGanzhi(year: number, month: number, day: number, hour?: number, minute?: number): string
    getDayGanzhi(year: number, month: number, day: number, hour?: number, minute?: number): string
    getHourGanzhi(dayGanzhi: string, hour: number): string
    getSizhu(year: number, month: number, day: number, hour: number, minute?: number): Pillars
    /** With an hour, this and `getLunarMonthDay` begin the lunar day at 23:00, as the day pillar does. */
    getLunarDate(year: number, month: number, day: number, hour?: number): string
    getLunarMonthDay(
      year: number,
      month: number,
      day: number,
      hour?: number,
    ): { lunarMonth: number; lunarDay: number; isLeap: boolean }
    /** The term in force, never empty. */
    getJieQi(year: number, month: number, day: number, hour?: number, minute?: number): string
  }
  cnlunar: {
    solarToLunar(year: number, month: number, day: number): LunarDay | null
    lunarToSolar(
      year: number,
      month: number,
      day: number,
      isLeap: boolean,
    ): { solarYear: number; solarMonth: number; solarDay: number } | null
    getCalendarInfo(
      year: number,
      month: number,
      day: number,
      hour: number,
      minute?: number,
    ): { ganZhi: Pillars; lunar: { month: number; day: number; monthCn: string; dayCn: string } }
  }
  picker: {
    pickerSolarToLunar(year: number, month: number, day: number): LunarDay | null
    getLunarDays(lunarYear: number, month: number, isLeap: boolean): number[]
    findSolarByLunar(lunarYear: number, month: number, day: number, isLeap: boolean): DayDate | null
    /** Holds a blank and "08时05分", and the solar date in brackets. */
    formatLunarConfirmText(year: number, month: number, day: number, hour: number, minute: number): string
  }
}

export type CalendarSource = keyof CalendarMethods

export interface BatchTask {
  source: CalendarSource
  method: string
  args: unknown[]
}

// Readers

const stems = '甲乙丙丁戊己庚辛壬癸'
const branches = '子丑寅卯辰巳午未申酉戌亥'
const pillarPattern = new RegExp(`^[${stems}][${branches}]$`)
const branchPattern = new RegExp(`^[${branches}]$`)

function matching(from: JsonRecord, name: string, pattern: RegExp): string {
  const value = text(from, name)
  if (!pattern.test(value)) throw new UnreadableField(name)
  return value
}

function within(from: JsonRecord, name: string, least: number, most: number): number {
  const value = integer(from, name)
  if (value < least || value > most) throw new UnreadableField(name)
  return value
}

function nonEmpty(from: JsonRecord, name: string): string {
  return matching(from, name, /[^]/)
}

/** Reads a bare list, which a server answer or a batch result may be. */
function bare<T>(answer: unknown, read: (value: unknown) => T, least: number, most: number): T[] {
  if (!Array.isArray(answer) || answer.length < least || answer.length > most)
    throw new UnreadableField('data')
  return answer.map(read)
}

function exactly<T>(entries: T[], name: string, length: number): T[] {
  if (entries.length !== length) throw new UnreadableField(name)
  return entries
}

function bareText(value: unknown): string {
  return text({ value }, 'value')
}

const orNull =
  <T>(read: (value: unknown) => T) =>
  (value: unknown): T | null =>
    value === null ? null : read(value)

function readPillars(value: unknown): Pillars {
  const raw = asRecord(value, 'sizhu')
  const pillar = (name: string) => matching(raw, name, pillarPattern)
  return { year: pillar('year'), month: pillar('month'), day: pillar('day'), hour: pillar('hour') }
}

const barePillar = (value: unknown) => matching({ pillar: value }, 'pillar', pillarPattern)

function readDay(raw: JsonRecord): DayDate {
  return { year: integer(raw, 'year'), month: within(raw, 'month', 1, 12), day: within(raw, 'day', 1, 31) }
}

function readMinute(raw: JsonRecord): MinuteDate {
  return { ...readDay(raw), hour: within(raw, 'hour', 0, 23), minute: within(raw, 'minute', 0, 59) }
}

function readLunarMonth(value: unknown): LunarMonth {
  const raw = asRecord(value)
  const month = within(raw, 'value', 1, 12)
  const isLeap = flag(raw, 'isLeap', false)
  return {
    value: month,
    isLeap,
    maxDay: within(raw, 'maxDay', 29, 30),
    key: text(raw, 'key', `${month}${isLeap ? '-leap' : ''}`),
    label: text(raw, 'label', `${isLeap ? '闰' : ''}${month}月`),
  }
}

const oneOf = <T extends string>(value: string, ...allowed: T[]): T | '' =>
  allowed.find((entry) => entry === value) ?? ''

function readMonthCell(value: unknown): MonthCell {
  const raw = asRecord(value)
  if (flag(raw, 'empty', false)) return { empty: true }
  return {
    empty: false,
    day: integer(raw, 'day'),
    dateStr: text(raw, 'dateStr'),
    dayOfWeek: integer(raw, 'dayOfWeek', -1),
    lunarDay: text(raw, 'lunarDay', ''),
    dayGanZhi: text(raw, 'dayGanZhi', ''),
    holidayTag: oneOf(text(raw, 'holidayTag', ''), '休', '班'),
    solarTerm: text(raw, 'solarTerm', ''),
    isHoliday: flag(raw, 'isHoliday', false),
    fujiuReplaced: flag(raw, 'fujiuReplaced', false),
    fujiuType: oneOf(text(raw, 'fujiuType', ''), 'fu', 'jiu'),
    zodiacStart: text(raw, 'zodiacStart', ''),
  }
}

function readTravelHour(value: unknown): TravelHour {
  const raw = asRecord(value, 'chuxingList')
  return {
    zhi: text(raw, 'zhi', ''),
    label: text(raw, 'label', ''),
    range: text(raw, 'range', ''),
    isJi: flag(raw, 'isJi', false),
    totalNumber: number(raw, 'totalNumber', 0),
    duanyu: text(raw, 'duanyu', ''),
  }
}

function readTermDay(value: unknown): TermDay {
  const raw = asRecord(value, 'jieqi')
  return {
    name: text(raw, 'name', ''),
    shortTime: text(raw, 'shortTime', ''),
    exactTime: text(raw, 'exactTime', ''),
    dayText: text(raw, 'dayText', ''),
    dayOffset: integer(raw, 'dayOffset', 0),
  }
}

function readDayInfo(answer: unknown): CalendarDayInfo {
  const raw = asRecord(answer)
  return {
    day: integer(raw, 'day'),
    lunarMonthDay: text(raw, 'lunarMonthDay', ''),
    holidayFull: text(raw, 'holidayFull', ''),
    areDaysOffAnnounced: flag(raw, 'areDaysOffAnnounced', true),
    yearGanZhi: text(raw, 'yearGanZhi', ''),
    monthGanZhi: text(raw, 'monthGanZhi', ''),
    dayGanZhi: text(raw, 'dayGanZhi', ''),
    weekday: text(raw, 'weekday', ''),
    starZodiac: text(raw, 'starZodiac', ''),
    fujiuText: text(raw, 'fujiuText', ''),
    yiText: text(raw, 'yiText', ''),
    jiText: text(raw, 'jiText', ''),
    chuxingList: list(raw, 'chuxingList').map(readTravelHour),
    jieqi: listOf(raw, 'jieqi', readTermDay),
    huangliTable: listOf(raw, 'huangliTable', (row) =>
      bare(
        row,
        (value) => {
          const cell = asRecord(value, 'huangliTable')
          return { label: text(cell, 'label', ''), value: text(cell, 'value', '') }
        },
        0,
        Infinity,
      ),
    ),
    pengzuText: text(raw, 'pengzuText', ''),
    shichenList: listOf(raw, 'shichenList', (value) => {
      const hour = asRecord(value, 'shichenList')
      return {
        name: text(hour, 'name', ''),
        ganZhi: text(hour, 'ganZhi', ''),
        isJi: flag(hour, 'isJi', false),
        lucky: text(hour, 'lucky', ''),
      }
    }),
  }
}

function readHome(answer: unknown): HomeReadings {
  const raw = asRecord(answer)
  const none = ['-', '-', '-', '-']
  return {
    sizhuData: exactly(texts(raw, 'sizhuData'), 'sizhuData', 4),
    sizhuTiangan: exactly(texts(raw, 'sizhuTiangan', none), 'sizhuTiangan', 4),
    sizhuDizhi: exactly(texts(raw, 'sizhuDizhi', none), 'sizhuDizhi', 4),
    lunarDate: text(raw, 'lunarDate', ''),
    currentSolarTerm: text(raw, 'currentSolarTerm', ''),
    minggong: text(raw, 'minggong'),
    minggongDizhi: text(raw, 'minggongDizhi', ''),
    luwangResult: text(raw, 'luwangResult', '--'),
    tiangangResult: text(raw, 'tiangangResult', '--'),
    xiaoliurenLuogong: text(raw, 'xiaoliurenLuogong', '--'),
    xiaoliurenResult: text(raw, 'xiaoliurenResult', '--'),
  }
}

function readShichenEntry(value: unknown): ChuxingShichenEntry {
  const raw = asRecord(value, 'shichenList')
  return {
    zhi: text(raw, 'zhi'),
    timeRange: text(raw, 'timeRange', ''),
    isJi: flag(raw, 'isJi'),
    isCurrent: flag(raw, 'isCurrent', false),
    totalNumber: number(raw, 'totalNumber', 0),
    duanyu: text(raw, 'duanyu', ''),
  }
}

function readTravel(answer: unknown): TravelReadings {
  const raw = asRecord(answer)
  return {
    selectedDate: text(raw, 'selectedDate', ''),
    lunarDate: text(raw, 'lunarDate', ''),
    weekDay: text(raw, 'weekDay', ''),
    paipanY: integer(raw, 'paipanY'),
    paipanMo: integer(raw, 'paipanMo'),
    paipanD: integer(raw, 'paipanD'),
    paipanH: integer(raw, 'paipanH'),
    ganzhiDay: text(raw, 'ganzhiDay', ''),
    baseNumber: number(raw, 'baseNumber', 0),
    currentShichen: text(raw, 'currentShichen'),
    currentShichenValue: number(raw, 'currentShichenValue', 0),
    shichenList: exactly(list(raw, 'shichenList').map(readShichenEntry), 'shichenList', 12),
    currentResult: readShichenEntry(record(raw, 'currentResult')),
  }
}

function readQuji(answer: unknown, request: CalendarRequests['quji']): QujiReadingAnswer {
  const raw = asRecord(answer)
  const { year, month, day } = request.date
  const date = [String(year).padStart(4, '0'), ...[month, day].map((n) => String(n).padStart(2, '0'))].join(
    '-',
  )
  const dayGanZhi = matching(raw, 'dayGanZhi', pillarPattern)
  const introduction = texts(raw, 'introduction')
  matching(raw, 'version', /^quji-v1$/)
  if (!introduction.length) throw new UnreadableField('introduction')
  return {
    version: 'quji-v1',
    date: matching(raw, 'date', new RegExp(`^${date}$`)),
    dayGanZhi,
    original: matching(raw, 'original', new RegExp(`^${dayGanZhi}日`)),
    explanation: nonEmpty(raw, 'explanation'),
    book: text(raw, 'book'),
    introduction,
  }
}

function readNormalized(
  answer: unknown,
  { operation }: CalendarRequests['dateNormalize'],
): CalendarAnswers['dateNormalize'] {
  const raw = asRecord(answer)
  if (operation === 'dst-hit') return { value: flag(raw, 'value') }
  const value = record(raw, 'value')
  const moment = readMinute(value)
  return operation === 'dst'
    ? {
        value: {
          ...moment,
          adjusted: flag(value, 'adjusted', false),
          ahead: number(value, 'ahead', 0),
          zoneAhead: number(value, 'zoneAhead', 0),
        },
      }
    : { value: { ...moment, timeDiffMinutes: number(value, 'timeDiffMinutes', 0) } }
}

/** Each name that was asked for has its text. */
function textsByName(from: unknown, names: string[]): Record<string, string> {
  const raw = asRecord(from)
  return Object.fromEntries(names.map((name) => [name, text(raw, name)]))
}

function readLunduanView(answer: unknown): LunduanView {
  const raw = asRecord(answer)
  const cycles = list(raw, 'dayunListComputed')
  const tags = cycles.flatMap((cycle) =>
    listOf(asRecord(cycle), 'tags', (tag) => text(asRecord(tag), 'name')),
  )
  return {
    ...raw,
    baseInfo: record(raw, 'baseInfo'),
    proShenQiang: record(raw, 'proShenQiang'),
    proGeju: record(raw, 'proGeju'),
    proXiJi: record(raw, 'proXiJi'),
    guoSanguan: record(raw, 'guoSanguan'),
    allItems: list(raw, 'allItems'),
    dayunListComputed: cycles,
    yearlyCardsComputed: list(raw, 'yearlyCardsComputed'),
    narrativeSections: list(raw, 'narrativeSections'),
    dayunTagDescriptions: textsByName(raw.dayunTagDescriptions, tags),
  }
}

type AnswerReaders = {
  [A in CalendarAction]: (answer: unknown, request: CalendarRequests[A]) => CalendarAnswers[A]
}

const answerReaders: AnswerReaders = {
  inputFields(answer) {
    const raw = asRecord(answer)
    return {
      yearZhi: matching(raw, 'yearZhi', branchPattern),
      hourZhi: matching(raw, 'hourZhi', branchPattern),
      shichen: within(raw, 'shichen', 1, 12),
    }
  },
  lunarYear: (answer) => bare(answer, readLunarMonth, 1, 13),
  month: (answer) => bare(answer, readMonthCell, 28, 42),
  day: readDayInfo,
  info(answer) {
    const raw = asRecord(answer)
    return {
      dateDisplay: text(raw, 'dateDisplay'),
      sizhu: readPillars(raw.sizhu),
      jieqiRangeDisplay: text(raw, 'jieqiRangeDisplay', ''),
      yuejiang: text(raw, 'yuejiang', ''),
      kongWang: text(raw, 'kongWang', ''),
      maXing: text(raw, 'maXing', ''),
    }
  },
  home: readHome,
  travel: readTravel,
  yuejiang: orNull((answer) => {
    const raw = asRecord(answer)
    return {
      zhi: text(raw, 'zhi'),
      solarRange: text(raw, 'solarRange', ''),
      lunarRange: text(raw, 'lunarRange'),
    }
  }),
  quji: readQuji,
  reverse: (answer) =>
    bare(
      answer,
      (value) => {
        const raw = asRecord(value)
        return {
          ...readDay(raw),
          hour: within(raw, 'hour', 0, 23),
          minute: within({ minute: 0, ...raw }, 'minute', 0, 59),
          dateStr: text(raw, 'dateStr'),
          lunarStr: text(raw, 'lunarStr', ''),
        }
      },
      0,
      100,
    ),
  dateNormalize: readNormalized,
  lunduanHints: (answer, { names }) => ({ paramHints: textsByName(asRecord(answer).paramHints, names) }),
  lunduanView: readLunduanView,
  batch(answer, { tasks }) {
    const raw = asRecord(answer)
    matching(raw, 'version', new RegExp(`^${calendarVersion}$`))
    return { version: calendarVersion, results: exactly(list(raw, 'results'), 'results', tasks.length) }
  },
}

/** Throws an `UnreadableField` when the answer doesn't fit the request. */
export function readCalendarAnswer<A extends CalendarAction>(
  action: A,
  answer: unknown,
  request: CalendarRequests[A],
): CalendarAnswers[A] {
  return answerReaders[action](answer, request)
}

function readLunarDay(value: unknown): LunarDay {
  const raw = asRecord(value)
  return {
    lunarYear: integer(raw, 'lunarYear'),
    lunarMonth: within(raw, 'lunarMonth', 1, 12),
    lunarDay: within(raw, 'lunarDay', 1, 30),
    isLeapMonth: flag(raw, 'isLeapMonth', false),
    lunarMonthCn: text(raw, 'lunarMonthCn'),
    lunarDayCn: text(raw, 'lunarDayCn'),
  }
}

type Result<Method> = Method extends (...args: never[]) => infer Value ? Value : never

type MethodReaders = {
  [S in CalendarSource]: {
    [M in keyof CalendarMethods[S]]: (value: unknown) => Result<CalendarMethods[S][M]>
  }
}

/** Reads one result of a batch. Its keys are the list of methods. */
export const methodReaders: MethodReaders = {
  calendar: {
    getYearGanzhi: barePillar,
    getMonthGanzhi: barePillar,
    getDayGanzhi: barePillar,
    getHourGanzhi: barePillar,
    getSizhu: readPillars,
    getLunarDate: bareText,
    getLunarMonthDay(value) {
      const raw = asRecord(value)
      return {
        lunarMonth: within(raw, 'lunarMonth', 1, 12),
        lunarDay: within(raw, 'lunarDay', 1, 30),
        isLeap: flag(raw, 'isLeap', false),
      }
    },
    getJieQi: bareText,
  },
  cnlunar: {
    solarToLunar: orNull(readLunarDay),
    lunarToSolar: orNull((value) => {
      const raw = asRecord(value)
      return {
        solarYear: integer(raw, 'solarYear'),
        solarMonth: within(raw, 'solarMonth', 1, 12),
        solarDay: within(raw, 'solarDay', 1, 31),
      }
    }),
    getCalendarInfo(value) {
      const raw = asRecord(value)
      const lunar = record(raw, 'lunar')
      return {
        ganZhi: readPillars(raw.ganZhi),
        lunar: {
          month: within(lunar, 'month', 1, 12),
          day: within(lunar, 'day', 1, 30),
          monthCn: text(lunar, 'monthCn'),
          dayCn: text(lunar, 'dayCn'),
        },
      }
    },
  },
  picker: {
    pickerSolarToLunar: orNull(readLunarDay),
    getLunarDays: (value) => bare(value, (day) => within({ day }, 'day', 1, 30), 1, 30),
    findSolarByLunar: orNull((value) => readDay(asRecord(value))),
    formatLunarConfirmText: bareText,
  },
}
