import type { JsonRecord } from '../../../contracts/read.ts'
import { tagOfAlmanac } from '../../../contracts/zeri.ts'
import { genderIfTold } from '../../../contracts/records/gender.ts'
import { branches } from '../../calendar/ganzhi.ts'
import { inner, joined, labelled, records, texts, words } from '../fields.ts'

/** Found days, one line each: "2027-01-26 星期二 腊月十九 上吉87分 冲猪 黄道吉日 吉时7-9、11-13点". */

function hoursOf(name: string): string {
  const at = branches.indexOf(name)
  return at < 0 ? name : at === 0 ? '23-1' : `${at * 2 - 1}-${at * 2 + 1}`
}

const tellDay = (day: JsonRecord): string =>
  joined([
    words(day, 'dateStr'),
    words(day, 'weekday'),
    words(day, 'lunarMonthCn') + words(day, 'lunarDayCn'),
    `${words(day, 'dayGanZhi')}日`,
    `${words(day, 'rating')}${words(day, 'score')}分`,
    words(day, 'chongSha.chong') && `冲${words(day, 'chongSha.chong').replace(/^冲/, '')}`,
    day.isHuangDao === true && '黄道吉日',
    day.dayZhiChong === true && '冲命主',
    // The good ones first, as the page has them.
    records(day, 'tags')
      .map((tag) => words(tag, 'text'))
      .filter((tag) => tag !== '黄道吉日')
      .join('、'),
    texts(day, 'jiShi').length > 0 && `吉时${texts(day, 'jiShi').map(hoursOf).join('、')}点`,
  ])

export function tellDays(chart: JsonRecord): string[] {
  const [from, to] = ['start', 'end'].map(
    (end) => `${words(chart, `input.${end}Year`)}年${words(chart, `input.${end}Month`)}月`,
  )
  const birth = ['year', 'month', 'day']
    .map((name) => words(chart, `input.person.${name}`))
    .filter(Boolean)
    .join('-')
  const days = records(chart, 'days')
  const isPassedOver = (day: JsonRecord) => records(day, 'tags').some(({ text }) => text === tagOfAlmanac)
  return [
    labelled('要办的事', words(chart, 'input.eventName')),
    birth && `按${genderIfTold(inner(chart, 'input.person.gender'))}方的生日（${birth}）挑选。`,
    `在${from}到${to}之间找到这些日子，好的在前：`,
    ...(days.some(isPassedOver)
      ? [`“${tagOfAlmanac}”是民间黄历写了余事勿取、而《协纪辨方书》取的日子。`]
      : []),
    ...days.map(tellDay),
  ]
}

export function daysVerdict(chart: JsonRecord): string {
  const [best] = records(chart, 'days').toSorted((one, other) => Number(other.score) - Number(one.score))
  return best
    ? `分数最高的是${words(best, 'dateStr')}（${words(best, 'rating')}，${words(best, 'score')}分）。`
    : ''
}
