import type { DayDate, MinuteDate } from './calendar.ts'
import { asRecord, integer, listOf, text } from './read.ts'
import { figure, many, maybe, members, named, needed, oneOf, words, yes, type Of } from './shape.ts'

/** The compute type "zeri": lucky days for an undertaking. The action stands beside the fields of each request. */

interface ZeriRequests {
  meta: object
  /** The bride's birth date. */
  luckyMonths: DayDate & { birthClock?: MinuteDate; birthPlace?: string }
  search: { params: ZeriSearchParams }
  /** `lucky` are the days to mark. */
  calendar: { year: number; month: number; lucky: Pick<ZeriDayResult, 'dateStr' | 'rating'>[] }
}

export type ZeriAction = keyof ZeriRequests
export type ZeriRequest = { [Name in ZeriAction]: { action: Name } & ZeriRequests[Name] }[ZeriAction]

export interface ZeriSearchParams {
  /** One of the items of `ZeriMeta`. */
  eventName: string
  startYear: number
  startMonth: number
  endYear: number
  endMonth: number
  /** 1 male, 2 female: who asks. Says whose birthday `spouse` is, also when there is no `person`. */
  gender: 1 | 2
  person?: DayDate & { hour: number; gender: 1 | 2 }
  /** The person's birth on the clocks of its day, where the time is known: its pillars are those of his chart. */
  birthClock?: MinuteDate
  birthPlace?: string
  spouse?: DayDate
}

const readMeta = members({
  categories: many(members({ name: needed(text), /** A short text. */ icon: words, items: many(words) })),
  /** The events for which the spouse's birthday and the bride's lucky months count. */
  marriageEvents: many(words),
  /** What the almanac's word for an event means today. */
  notes: named(words),
})

export type ZeriMeta = Of<typeof readMeta>

export const readZeriMeta = (answer: unknown): ZeriMeta => readMeta(asRecord(answer))

const readLuckyMonths = members({ zodiac: words, big: many(figure), small: many(figure) })

/** Lunar months, 1 to 12, in which a woman marries well. */
export type ZeriLuckyMonths = Of<typeof readLuckyMonths>

export const readZeriLuckyMonths = (answer: unknown): ZeriLuckyMonths => readLuckyMonths(asRecord(answer))

const tag = members({ type: oneOf('good', 'warn', 'bad', 'info'), text: words })

export type ZeriTag = Of<typeof tag>

/** The tag of a day that the almanac on people's walls passes over. */
export const tagOfAlmanac = '黄历不取'

const hour = members({
  /** The branch. */
  name: words,
  ganZhi: words,
  lucky: words,
  isJi: yes,
  recommend: yes,
  chongPerson: yes,
  isGuiRenShi: yes,
})

export type ZeriHour = Of<typeof hour>

const directions = members({
  xiShen: words,
  caiShen: words,
  fuShen: words,
  yangGuiRen: words,
  yinGuiRen: words,
})

export type ZeriDirection = keyof Of<typeof directions>

const dayResult = members({
  /** "2024-03-05" */
  dateStr: needed(text),
  month: needed(integer),
  day: needed(integer),
  weekday: words,
  lunarMonthCn: words,
  lunarDayCn: words,
  /** "上吉", "中吉", "宜" or a lower grade. */
  rating: words,
  score: figure,
  tags: many(tag),
  yearGanZhi: words,
  monthGanZhi: words,
  dayGanZhi: words,
  zodiac: words,
  yiList: many(words),
  jiList: many(words),
  /** Why it is a good day although the almanac doesn't praise it. "" otherwise, and from older servers. */
  reason: words,
  // The next six are about the person asked for.
  hasTianYi: yes,
  hasTianDe: yes,
  hasYueDe: yes,
  isLuckyMonth: yes,
  isSmallLuckyMonth: yes,
  dayZhiChong: yes,
  dayGod: words,
  isHuangDao: yes,
  naYin: words,
  officer: words,
  chongSha: maybe(members({ chongZhi: words, chong: words, sha: words })),
  luckyDirection: directions,
  taiShen: words,
  star28: words,
  pengZu: maybe(members({ gan: words, zhi: words })),
  /** 12, from 子. */
  shichenList: many(hour),
})

export type ZeriDayResult = Of<typeof dayResult>

export const readZeriResults = (answer: unknown): ZeriDayResult[] =>
  listOf(asRecord(answer), 'results', dayResult)

const calendarDay = members({
  empty: yes,
  day: figure,
  dateStr: words,
  dayOfWeek: figure,
  lunarDay: words,
  dayGanZhi: words,
  isToday: yes,
  isLucky: yes,
  rating: words,
})

/** A cell of a month in weeks that begin on Sunday. */
export type ZeriCalendarDay = Of<typeof calendarDay>

export const readZeriCalendar = (answer: unknown): ZeriCalendarDay[] =>
  listOf(asRecord(answer), 'days', calendarDay)
