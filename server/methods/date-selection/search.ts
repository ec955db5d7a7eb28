import { Solar } from 'lunar-typescript'
import { firstAlmanacYear, lastYear } from '../../../contracts/calendar.ts'
import { isRecord, text } from '../../../contracts/read.ts'
import { tagOfAlmanac, type ZeriDayResult, type ZeriTag } from '../../../contracts/zeri.ts'
import { badField, Refusal } from '../../frame/call.ts'
import { nayin } from '../../calendar/ganzhi.ts'
import { almanacLists, isShunned, isWarnedOf } from '../../calendar/almanac-lists.ts'
import { taboos } from '../../calendar/daily-reading-texts.ts'
import { godsOfDay } from '../../calendar/day-gods.ts'
import { festivalsOf } from '../../calendar/festivals.ts'
import { luckyHours } from '../../calendar/lucky-hours.ts'
import { lunarDateOf, lunarDayName, lunarMonthName, type LunarDate } from '../../calendar/lunar-date.ts'
import {
  dateOfDayNumber,
  dayNumber,
  daysInMonth,
  isoDate,
  readMoment,
  readSolarDate,
  readWhole,
  weekdayText,
  type SolarDate,
} from '../../calendar/moment.ts'
import { datePillars } from '../../calendar/pillars.ts'
import { wholeLodge } from '../../calendar/lodges.ts'
import { isEvent, marriageEvents } from './events.ts'
import { isForbidden, speakersFor } from './judging.ts'
import { animalOf, marriageMonth, type MarriageMonth } from './marriage-months.ts'
import { isClash, isNobleOf, matchDay, partyBornAt, partyOf, type Party } from './matching.ts'
import { greatMatters, joyfulMatters, undertakings, virtues } from './undertakings.ts'

const maxMonths = 12

interface Wish {
  event: string
  from: SolarDate
  to: SolarDate
  person?: Party
  spouse?: Party
  /** Only for a marriage: her lucky months count. */
  bride?: Party
}

function readWish(params: unknown): Wish {
  if (!isRecord(params)) throw badField('查询条件', '缺失')
  const { eventName: event } = params
  if (!isEvent(event)) throw new Refusal('暂不支持该择日事项')
  const year = (name: string, label: string) => readWhole(params[name], label, firstAlmanacYear, lastYear)
  const month = (name: string, label: string) => readWhole(params[name], label, 1, 12)
  const start = { year: year('startYear', '起始年份'), month: month('startMonth', '起始月份') }
  const end = { year: year('endYear', '结束年份'), month: month('endMonth', '结束月份') }
  const months = (end.year - start.year) * 12 + end.month - start.month + 1
  if (months < 1) throw new Refusal('结束月不能早于起始月')
  if (months > maxMonths) throw new Refusal(`一次最多查询${maxMonths}个月，请缩短查询月份`)

  const isMarriage = marriageEvents.includes(event)
  const person = isRecord(params.person)
    ? isRecord(params.birthClock)
      ? partyBornAt(readMoment(params.birthClock), text(params, 'birthPlace', ''))
      : partyOf(readSolarDate(params.person, '出生日期'))
    : undefined
  const spouse =
    isMarriage && isRecord(params.spouse) ? partyOf(readSolarDate(params.spouse, '配偶生日')) : undefined
  const gender = isRecord(params.person) ? (params.person.gender ?? params.gender) : params.gender
  return {
    event,
    from: { ...start, day: 1 },
    to: { ...end, day: daysInMonth(end.year, end.month) },
    person,
    spouse,
    bride: isMarriage ? (Number(gender) === 2 ? person : spouse) : undefined,
  }
}

/** Days that suit an event, the best first. */
export function searchDays(params: unknown, today: SolarDate): ZeriDayResult[] {
  const wish = readWish(params)
  const [from, to, now] = [wish.from, wish.to, today].map(dayNumber) as [number, number, number]
  const found: ZeriDayResult[] = []
  // Nobody can marry last week. Whoever looks up months that are over wants to see them whole.
  for (let day = now > from && now <= to ? now : from; day <= to; day++) {
    const result = judgeDay(dateOfDayNumber(day), wish)
    if (result) found.push(result)
  }
  return found.sort((one, other) => other.score - one.score || (one.dateStr < other.dateStr ? -1 : 1))
}

/** Undefined for a day on which the event is better left alone. */
function judgeDay(date: SolarDate, wish: Wish): ZeriDayResult | undefined {
  const { event, person, spouse, bride } = wish
  const almanac = Solar.fromYmd(date.year, date.month, date.day).getLunar()
  const { yi: yiList, ji: jiList } = almanacLists(almanac)
  // People hold the day against the almanac on their wall, and for what they do once in years, also its 余事勿取.
  const refuses = greatMatters.includes(event) ? isShunned : isWarnedOf
  if (refuses(event, yiList, jiList)) return undefined
  if (joyfulMatters.includes(event) && festivalsOf(date, true).some((name) => daysOfTheDead.includes(name)))
    return undefined
  const gods = godsOfDay(date)
  const isInBook = Object.hasOwn(undertakings, event)
  const speakers = isInBook ? speakersFor(gods, event) : virtues.filter((god) => gods.names.has(god))
  if (isInBook ? !speakers.length : isForbidden(gods, event) || !yiList.includes(event)) return undefined
  const pillars = datePillars(date)
  const branch = pillars.day[1]!
  if ([person, spouse].some((party) => party && isClash(party.yearBranch, branch))) return undefined

  const lunar = lunarDateOf(date)
  const isHuangDao = almanac.getDayTianShenType() === '黄道'
  const general = judgeInGeneral(event, speakers, lunar, { yiList, jiList, isHuangDao })
  const month = bride && marriageMonth(bride.yearBranch, lunar.month)
  const ofMonth = month && monthWeights[month]
  const match = person && matchDay(person, pillars.day)
  const tags = [...(ofMonth?.tags ?? []), ...(match?.tags ?? []), ...general.tags]
  // Whatever else speaks for a day, one bad mark keeps it from being a great one.
  // Nor is that the best grade which the almanac leaves out.
  const best = tags.some(({ type }) => type === 'bad') ? 70 : isShunned(event, yiList, jiList) ? 84 : 99
  const score = Math.max(30, Math.min(best, general.points + (ofMonth?.points ?? 0) + (match?.points ?? 0)))
  return {
    dateStr: isoDate(date),
    month: date.month,
    day: date.day,
    weekday: weekdayText(date),
    lunarMonthCn: lunarMonthName(lunar),
    lunarDayCn: lunarDayName(lunar.day),
    rating: ratingOf(score),
    score,
    tags,
    yearGanZhi: pillars.year,
    monthGanZhi: pillars.month,
    dayGanZhi: pillars.day,
    zodiac: `${animalOf(branch)}日`,
    yiList,
    jiList,
    reason: isInBook ? reasonFor(event, speakers, { yiList, jiList }) : '',
    hasTianYi: match?.hasTianYi ?? false,
    hasTianDe: gods.names.has('天德'),
    hasYueDe: gods.names.has('月德'),
    isLuckyMonth: month === '大利',
    isSmallLuckyMonth: month === '小利',
    dayZhiChong: match?.dayZhiChong ?? false,
    dayGod: almanac.getDayTianShen(),
    isHuangDao,
    naYin: nayin(pillars.day),
    officer: almanac.getZhiXing(),
    chongSha: { chongZhi: branch, chong: almanac.getDayChongShengXiao(), sha: almanac.getDaySha() },
    luckyDirection: {
      xiShen: almanac.getDayPositionXiDesc(),
      caiShen: almanac.getDayPositionCaiDesc(),
      fuShen: almanac.getDayPositionFuDesc(),
      yangGuiRen: almanac.getDayPositionYangGuiDesc(),
      yinGuiRen: almanac.getDayPositionYinGuiDesc(),
    },
    taiShen: almanac.getDayPositionTai(),
    star28: wholeLodge(almanac.getXiu()),
    pengZu: { gan: taboos[pillars.day[0]!]!.line, zhi: taboos[branch]!.line },
    shichenList: hoursOf(pillars.day, person),
  }
}

/** 妨夫 and 妨妇 are the months that custom avoids; those that concern the parents can be made good. */
const monthWeights: Record<MarriageMonth, { points: number; tags: ZeriTag[] }> = {
  大利: { points: 12, tags: [{ type: 'good', text: '大利月' }] },
  小利: { points: 5, tags: [{ type: 'info', text: '小利月' }] },
  妨翁姑: { points: -4, tags: [{ type: 'warn', text: '妨翁姑月' }] },
  妨父母: { points: -4, tags: [{ type: 'warn', text: '妨父母月' }] },
  妨夫: { points: -20, tags: [{ type: 'bad', text: '妨夫月' }] },
  妨妇: { points: -20, tags: [{ type: 'bad', text: '妨妇月' }] },
}

const ratingOf = (score: number) =>
  score >= 85 ? '上吉' : score >= 74 ? '中吉' : score >= 60 ? '宜' : '次吉'

/** 三娘煞, days of the lunar month on which custom doesn't marry. */
const sanniang = [3, 7, 13, 18, 22, 27]
/** 月忌日 */
const monthTaboos = [5, 14, 23]
/** 杨公忌, by lunar month and day. */
const yanggong = '1-13 2-11 3-9 4-7 5-5 6-3 7-1 7-29 8-27 9-25 10-23 11-21 12-19'.split(' ')
const daysOfTheDead = ['清明节', '中元节', '寒衣节']

/** Why the day stands here although the almanac on the wall doesn't praise it; "" where it does. */
function reasonFor(
  event: string,
  speakers: string[],
  almanac: Pick<ZeriDayResult, 'yiList' | 'jiList'>,
): string {
  const isAgainstIt = isShunned(event, almanac.yiList, almanac.jiList)
  if (!speakers.length || (almanac.yiList.includes(event) && !isAgainstIt)) return ''
  const gods = speakers.slice(0, 3).map(godText).join('、')
  const almanacSays = isAgainstIt ? '民间黄历不取这天' : `民间黄历没有写宜${event}`
  return `${almanacSays}；《协纪辨方书》以${gods}为${event}吉日，本页依此书`
}

const godText = (god: string) => (god.length > 1 ? god : `${god}日`)

/** What speaks for and against a day that the book allows, whoever asks. */
function judgeInGeneral(
  event: string,
  speakers: string[],
  lunar: LunarDate,
  almanac: Pick<ZeriDayResult, 'yiList' | 'jiList' | 'isHuangDao'>,
): { points: number; tags: ZeriTag[] } {
  const marks: [applies: boolean, points: number, type: ZeriTag['type'], text: string][] = [
    ...speakers.map((god): [boolean, number, 'good', string] => [
      true,
      virtues.includes(god) ? 8 : 4,
      'good',
      godText(god),
    ]),
    [almanac.isHuangDao, 4, 'good', '黄道吉日'],
    [marriageEvents.includes(event) && sanniang.includes(lunar.day), -8, 'warn', '三娘煞'],
    [monthTaboos.includes(lunar.day), -5, 'warn', '月忌日'],
    [
      greatMatters.includes(event) && !lunar.isLeap && yanggong.includes(`${lunar.month}-${lunar.day}`),
      -8,
      'warn',
      '杨公忌',
    ],
    // People compare the day with the almanac on their wall.
    [almanac.yiList.includes(event), 5, 'info', '黄历亦宜'],
    [isShunned(event, almanac.yiList, almanac.jiList), -5, 'warn', tagOfAlmanac],
  ]
  const found = marks.filter(([applies]) => applies)
  return {
    points: found.reduce((sum, [, points]) => sum + points, 58),
    tags: found.map(([, , type, text]) => ({ type, text })),
  }
}

/** The twelve double hours of a day, and how they suit somebody. */
export const hoursOf = (dayPillar: string, person: Party | undefined): ZeriDayResult['shichenList'] =>
  luckyHours(dayPillar).map(({ branch, pillar, luck }) => {
    const isJi = luck === '吉'
    const chongPerson = person !== undefined && isClash(person.yearBranch, branch)
    const match = person && matchDay(person, pillar)
    return {
      name: branch,
      ganZhi: pillar,
      lucky: luck,
      isJi,
      recommend: isJi && !chongPerson && !isClash(dayPillar[1]!, branch) && (match?.points ?? 0) > 0,
      chongPerson,
      isGuiRenShi: isNobleOf(dayPillar, branch),
    }
  })
