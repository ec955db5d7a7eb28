import type { DayDate, MinuteDate } from './calendar.ts'
import { asRecord, flag, integer, isRecord, list, listOf, number, record, text, texts } from './read.ts'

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

export interface ZeriMeta {
  /** `icon` is a short text. */
  categories: { name: string; icon: string; items: string[] }[]
  /** The events for which the spouse's birthday and the bride's lucky months count. */
  marriageEvents: string[]
  /** What the almanac's word for an event means today. */
  notes: Record<string, string>
}

/** Lunar months, 1 to 12, in which a woman marries well. */
export interface ZeriLuckyMonths {
  zodiac: string
  big: number[]
  small: number[]
}

export interface ZeriTag {
  type: 'good' | 'warn' | 'bad' | 'info'
  text: string
}

export interface ZeriHour {
  /** The branch. */
  name: string
  ganZhi: string
  lucky: string
  isJi: boolean
  recommend: boolean
  chongPerson: boolean
  isGuiRenShi: boolean
}

export interface ZeriDayResult {
  /** "2024-03-05" */
  dateStr: string
  month: number
  day: number
  weekday: string
  lunarMonthCn: string
  lunarDayCn: string
  /** "上吉", "中吉", "宜" or a lower grade. */
  rating: string
  score: number
  tags: ZeriTag[]
  yearGanZhi: string
  monthGanZhi: string
  dayGanZhi: string
  zodiac: string
  yiList: string[]
  jiList: string[]
  /** Why it is a good day although the almanac doesn't praise it. "" otherwise, and from older servers. */
  reason: string
  // The next six are about the person asked for.
  hasTianYi: boolean
  hasTianDe: boolean
  hasYueDe: boolean
  isLuckyMonth: boolean
  isSmallLuckyMonth: boolean
  dayZhiChong: boolean
  dayGod: string
  isHuangDao: boolean
  naYin: string
  officer: string
  chongSha: { chongZhi: string; chong: string; sha: string } | null
  luckyDirection: Record<ZeriDirection, string>
  taiShen: string
  star28: string
  pengZu: { gan: string; zhi: string } | null
  /** 12, from 子. */
  shichenList: ZeriHour[]
}

export type ZeriDirection = 'xiShen' | 'caiShen' | 'fuShen' | 'yangGuiRen' | 'yinGuiRen'

/** A cell of a month in weeks that begin on Sunday. */
export interface ZeriCalendarDay {
  empty: boolean
  day: number
  dateStr: string
  dayOfWeek: number
  lunarDay: string
  dayGanZhi: string
  isToday: boolean
  isLucky: boolean
  rating: string
}

export function readZeriMeta(answer: unknown): ZeriMeta {
  const raw = asRecord(answer)
  return {
    categories: listOf(raw, 'categories', (value) => {
      const category = asRecord(value, 'categories')
      return {
        name: text(category, 'name'),
        icon: text(category, 'icon', ''),
        items: texts(category, 'items', []),
      }
    }),
    marriageEvents: texts(raw, 'marriageEvents', []),
    notes: Object.fromEntries(
      Object.entries(record(raw, 'notes', {})).map(([event, note]) => [event, String(note)]),
    ),
  }
}

export function readZeriLuckyMonths(answer: unknown): ZeriLuckyMonths {
  const raw = asRecord(answer)
  const months = (name: string) => list(raw, name, []).map((month) => integer({ month }, 'month'))
  return { zodiac: text(raw, 'zodiac', ''), big: months('big'), small: months('small') }
}

const tagTypes: readonly string[] = ['good', 'warn', 'bad', 'info'] satisfies ZeriTag['type'][]

function readTag(value: unknown): ZeriTag {
  const raw = asRecord(value, 'tags')
  const type = text(raw, 'type', '')
  return { type: tagTypes.includes(type) ? (type as ZeriTag['type']) : 'info', text: text(raw, 'text', '') }
}

function readHour(value: unknown): ZeriHour {
  const raw = asRecord(value, 'shichenList')
  return {
    name: text(raw, 'name', ''),
    ganZhi: text(raw, 'ganZhi', ''),
    lucky: text(raw, 'lucky', ''),
    isJi: flag(raw, 'isJi', false),
    recommend: flag(raw, 'recommend', false),
    chongPerson: flag(raw, 'chongPerson', false),
    isGuiRenShi: flag(raw, 'isGuiRenShi', false),
  }
}

function readDayResult(value: unknown): ZeriDayResult {
  const raw = asRecord(value, 'results')
  const word = (name: string) => text(raw, name, '')
  const yes = (name: string) => flag(raw, name, false)
  const part = (name: string) => (isRecord(raw[name]) ? record(raw, name) : null)
  const clash = part('chongSha')
  const taboos = part('pengZu')
  const directions = part('luckyDirection') ?? {}
  return {
    dateStr: text(raw, 'dateStr'),
    month: integer(raw, 'month'),
    day: integer(raw, 'day'),
    weekday: word('weekday'),
    lunarMonthCn: word('lunarMonthCn'),
    lunarDayCn: word('lunarDayCn'),
    rating: word('rating'),
    score: number(raw, 'score', 0),
    tags: listOf(raw, 'tags', readTag),
    yearGanZhi: word('yearGanZhi'),
    monthGanZhi: word('monthGanZhi'),
    dayGanZhi: word('dayGanZhi'),
    zodiac: word('zodiac'),
    yiList: texts(raw, 'yiList', []),
    jiList: texts(raw, 'jiList', []),
    reason: word('reason'),
    hasTianYi: yes('hasTianYi'),
    hasTianDe: yes('hasTianDe'),
    hasYueDe: yes('hasYueDe'),
    isLuckyMonth: yes('isLuckyMonth'),
    isSmallLuckyMonth: yes('isSmallLuckyMonth'),
    dayZhiChong: yes('dayZhiChong'),
    dayGod: word('dayGod'),
    isHuangDao: yes('isHuangDao'),
    naYin: word('naYin'),
    officer: word('officer'),
    chongSha: clash && {
      chongZhi: text(clash, 'chongZhi', ''),
      chong: text(clash, 'chong', ''),
      sha: text(clash, 'sha', ''),
    },
    luckyDirection: {
      xiShen: text(directions, 'xiShen', ''),
      caiShen: text(directions, 'caiShen', ''),
      fuShen: text(directions, 'fuShen', ''),
      yangGuiRen: text(directions, 'yangGuiRen', ''),
      yinGuiRen: text(directions, 'yinGuiRen', ''),
    },
    taiShen: word('taiShen'),
    star28: word('star28'),
    pengZu: taboos && { gan: text(taboos, 'gan', ''), zhi: text(taboos, 'zhi', '') },
    shichenList: listOf(raw, 'shichenList', readHour),
  }
}

export const readZeriResults = (answer: unknown): ZeriDayResult[] =>
  listOf(asRecord(answer), 'results', readDayResult)

export const readZeriCalendar = (answer: unknown): ZeriCalendarDay[] =>
  listOf(asRecord(answer), 'days', (value) => {
    const raw = asRecord(value, 'days')
    return {
      empty: flag(raw, 'empty', false),
      day: integer(raw, 'day', 0),
      dateStr: text(raw, 'dateStr', ''),
      dayOfWeek: integer(raw, 'dayOfWeek', -1),
      lunarDay: text(raw, 'lunarDay', ''),
      dayGanZhi: text(raw, 'dayGanZhi', ''),
      isToday: flag(raw, 'isToday', false),
      isLucky: flag(raw, 'isLucky', false),
      rating: text(raw, 'rating', ''),
    }
  })
