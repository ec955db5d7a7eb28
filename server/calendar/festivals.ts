import { HolidayUtil } from 'lunar-typescript'
import { laterDaysOff, type DayOffTag } from './days-off.ts'
import { lunarDateOf } from './lunar-date.ts'
import { addDays, dayNumber, isoDate, type SolarDate } from './moment.ts'
import { termsOfYear, termStarting } from './solar-terms.ts'

/** Month and day, then the name. The names fit into a cell of the month's grid. */
const table = (text: string): Map<string, string> =>
  new Map(
    text
      .trim()
      .split(/\s+/)
      .map((entry) => entry.split(':') as [string, string]),
  )

const solar = table(`
  1-1:元旦 2-14:情人节 3-8:妇女节 3-12:植树节 5-1:劳动节 5-4:青年节 6-1:儿童节 7-1:建党节 8-1:建军节
  9-10:教师节 10-1:国庆节 12-25:圣诞节`)
const lunar = table(`
  1-1:春节 1-15:元宵节 2-2:龙抬头 5-5:端午节 7-7:七夕节 7-15:中元节 8-15:中秋节 9-9:重阳节 12-8:腊八节
  12-23:小年`)
/** Shown when all festivals are asked for. */
const minorSolar = table(`
  3-15:权益日 4-1:愚人节 4-22:地球日 4-23:读书日 5-12:护士节 6-5:环境日 9-3:胜利日 9-18:九一八 10-31:万圣夜
  11-8:记者节 12-13:公祭日 12-24:平安夜`)
const minorLunar = table(`
  1-5:破五 1-7:人日 1-9:玉皇诞 1-25:填仓节 2-1:中和节 2-3:文昌诞 2-8:佛出家日 2-15:老君诞 2-19:观音诞 3-3:上巳节
  3-15:财神诞 3-16:准提诞 3-23:妈祖诞 4-4:文殊诞 4-8:浴佛节 4-14:吕祖诞 4-28:药王诞 5-13:关公诞 6-6:天贶节
  6-19:观音成道 6-24:雷祖诞 7-13:大势至诞 7-22:增福财神 7-30:地藏诞 8-3:灶君诞 9-19:观音出家 9-30:药师诞
  10-1:寒衣节 10-5:达摩诞 10-15:下元节 11-17:弥陀诞 12-16:尾牙 12-24:南方小年 12-25:接玉皇`)

/** Weekday (0 is Sunday) and its place within the month. */
const movable = [
  { name: '母亲节', month: 5, weekday: 0, place: 2 },
  { name: '父亲节', month: 6, weekday: 0, place: 3 },
]

export const dayOfWeek = (date: SolarDate): number => (dayNumber(date) + 1) % 7

/** The festivals of a day, the most important first. */
export function festivalsOf(date: SolarDate, withMinor: boolean): string[] {
  const { year, month, day, isLeap } = lunarDateOf(date)
  const solarKey = `${date.month}-${date.day}`
  const next = lunarDateOf(addDays(date, 1))
  // Festivals belong to the ordinary month, not to its leap twin. Those of a 30th move up in a short month.
  const lunarKey = isLeap ? '' : `${month}-${day === 29 && next.day === 1 ? 30 : day}`
  const found = [
    next.year !== year && '除夕',
    lunar.get(lunarKey),
    termStarting(date)?.name === '清明' && '清明节',
    solar.get(solarKey),
    ...movable.map(
      (each) =>
        each.month === date.month &&
        each.weekday === dayOfWeek(date) &&
        each.place === Math.ceil(date.day / 7) &&
        each.name,
    ),
    withMinor && minorLunar.get(lunarKey),
    withMinor && minorSolar.get(solarKey),
  ]
  return found.filter((name) => typeof name === 'string')
}

const tags = new Map<number, Map<string, DayOffTag>>()

/** As announced: 休 for a public day off, 班 for a weekend that is worked. */
function announcedTags(year: number): Map<string, DayOffTag> {
  let found = tags.get(year)
  if (!found) {
    const isOfYear = ([day]: [string, DayOffTag]) => day.startsWith(`${year}-`)
    found = new Map([
      ...HolidayUtil.getHolidays(String(year)).map((each): [string, DayOffTag] => [
        each.getDay(),
        each.isWork() ? '班' : '休',
      ]),
      ...[...laterDaysOff].filter(isOfYear),
    ])
    tags.set(year, found)
  }
  return found
}

/** The law of 2025 tells which days are free, not which weekends are worked for them. */
export const areDaysOffAnnounced = (year: number): boolean => year <= 2025 || announcedTags(year).size > 0

/** The year whose days off are still missing although people plan with them: from December on the next one's too. */
export const yearWithoutDaysOff = ({ year, month }: SolarDate): number | undefined =>
  [year, ...(month === 12 ? [year + 1] : [])].find((each) => !areDaysOffAnnounced(each))

export function holidayTag(date: SolarDate): '' | '休' | '班' {
  // A year is announced in the autumn before. Until days-off.ts or the library has it, only what the law says is known.
  if (!areDaysOffAnnounced(date.year)) return isDayOffByLaw(date) ? '休' : ''
  return announcedTags(date.year).get(isoDate(date)) ?? ''
}

function isDayOffByLaw(date: SolarDate): boolean {
  const { month, day, isLeap } = lunarDateOf(date)
  return (
    ['1-1', '5-1', '5-2', '10-1', '10-2', '10-3'].includes(`${date.month}-${date.day}`) ||
    (!isLeap && ['1-1', '1-2', '1-3', '5-5', '8-15'].includes(`${month}-${day}`)) ||
    festivalsOf(date, false).some((name) => name === '除夕' || name === '清明节')
  )
}

export interface SeasonDay {
  type: 'fu' | 'jiu'
  /** "初伏", "三九" */
  name: string
  /** Counts from 1 within the period. */
  day: number
}

/** 三伏 and 数九: the hottest and the coldest days. */
export function seasonDay(date: SolarDate): SeasonDay | undefined {
  const today = dayNumber(date)
  const begins = (year: number, term: string) =>
    Math.floor(termsOfYear(year).find(({ name }) => name === term)!.at / 86_400_000) + 2_440_588

  const winter = [date.year, date.year - 1].map((year) => begins(year, '冬至')).find((day) => day <= today)!
  if (today < winter + 81) {
    const since = today - winter
    return { type: 'jiu', name: `${'一二三四五六七八九'[Math.floor(since / 9)]}九`, day: (since % 9) + 1 }
  }

  // The day numbers of 庚 days end in 7.
  const geng = (from: number) => from + ((17 - (from % 10)) % 10)
  const first = geng(begins(date.year, '夏至')) + 20
  const last = geng(begins(date.year, '立秋'))
  const periods = [
    { name: '初伏', from: first, to: first + 10 },
    { name: '中伏', from: first + 10, to: last },
    { name: '末伏', from: last, to: last + 10 },
  ]
  const period = periods.find(({ from, to }) => today >= from && today < to)
  return period && { type: 'fu', name: period.name, day: today - period.from + 1 }
}
