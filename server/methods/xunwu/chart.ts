import { Solar } from 'lunar-typescript'
import type { XunwuCell, XunwuChart } from '../../../contracts/xunwu.ts'
import { hourBranch, stems } from '../../calendar/ganzhi.ts'
import { lunarDateAt } from '../../calendar/lunar-date.ts'
import { addDays, type Moment } from '../../calendar/moment.ts'
import { monthGeneral } from '../../calendar/month-general.ts'
import { fourPillars } from '../../calendar/pillars.ts'
import { tiangang } from '../../calendar/quick-formulas.ts'
import { homeReadings } from '../../calendar/readings.ts'
import { wholeLodge } from '../../calendar/lodges.ts'
import { turnPlate, type TurnedPlate } from '../../classics/turned-plate.ts'
import { castSmallSixRen } from '../qiazhi/small-six-ren.ts'
import { chanceOf, findThief, findThing, isEasier, type Chance } from './search.ts'
import { things, type Thing } from './things.ts'

const chanceTexts: Record<Chance, string> = {
  找得到: '能找回来。',
  难找到: '很难找回来。',
  说不定: '还说不准，抓紧去找。',
}

/** A cell across the whole width, or half of it. */
const cell = (label: string, value: string, full = true): XunwuCell => ({ label, value, full })

/** One chance and one direction for the whole page: the rules of the books would give several. */
function searchFor(plate: TurnedPlate, day: string, thing: Thing) {
  const found = findThing(plate, day, thing)
  const thief = found.isTaken ? findThief(plate, day) : null
  return {
    ...found,
    thief,
    // Who took it has it with him.
    direction: thief?.direction ?? found.direction,
    chance: found.comesBack ? '找得到' : chanceOf(plate),
  } as const
}

type Search = ReturnType<typeof searchFor>

const whenFound = ({ isAnimal }: Thing, { chance, comesBack, earth }: Search): string => {
  if (comesBack) return `会${isAnimal ? '自己回来' : '失而复得'}，${earth}日前后。`
  return chance === '难找到' ? `若有消息，多在${earth}日。` : `${earth}日最有希望。`
}

function rowsOfThing(thing: Thing, found: Search): XunwuCell[][] {
  const { label, isAnimal } = thing
  const { earth, direction, fate, isHeld, thief } = found
  const held = isAnimal ? '被关住或受了伤，要快去找。' : '被东西压着、夹着，要翻开来看。'
  return [
    [cell('失物', label, false), cell('方向', `${direction}（${thief?.branch ?? earth}）`, false)],
    [cell('下落', `${fate}。${isHeld ? held : ''}`)],
    [cell('何时找到', whenFound(thing, found))],
  ]
}

/** The day of the moment in the almanac: it ends at 23:00, as the day pillar does. */
function almanacOf(moment: Moment) {
  const { year, month, day } = moment.hour === 23 ? addDays(moment, 1) : moment
  const almanac = Solar.fromYmd(year, month, day).getLunar()
  return {
    star: wholeLodge(almanac.getXiu()),
    officer: almanac.getZhiXing(),
  }
}

/** What is said of the thing; nothing while nobody has told what was lost. */
function verdictOn(thing: Thing | undefined, plate: TurnedPlate, day: string) {
  if (!thing) return { tiangangLostDirection: '', liurenFullText: '', xunwuRows: [], zoushiRows: [] }
  const found = searchFor(plate, day, thing)
  const { chance, thief } = found
  const easier = thief && isEasier(plate, day) ? '拿东西的人藏不住，多问几个人。' : ''
  return {
    tiangangLostDirection: `${found.direction}方`,
    liurenFullText: `${thing.label}在${found.direction}方，${found.fate}；${chanceTexts[chance]}`,
    xunwuRows: [
      [cell('能否找回', chanceTexts[chance] + easier)],
      ...(thief ? [[cell('拿走的人', `人在${thief.direction}方，东西${thief.hiding}。`)]] : []),
    ],
    zoushiRows: rowsOfThing(thing, found),
  }
}

/**
 * 寻物诀 for a moment; the index is -1 before a thing is chosen. `now` is what the page's own clock says, for the readings
 * that follow it.
 */
export function xunwuChart(moment: Moment, objectIndex: number, now = moment): XunwuChart {
  const pillars = fourPillars(moment)
  const { day } = pillars
  const hour = hourBranch(moment.hour)
  const general = monthGeneral(moment).branch
  const plate = turnPlate({ general, hour, day })
  const home = homeReadings({ date: now })
  const nowCast = castSmallSixRen(lunarDateAt(now), hourBranch(now.hour))
  const { star, officer } = almanacOf(moment)
  return {
    sizhuDisplay: `${pillars.year}年 ${pillars.month}月 ${day}日 ${pillars.hour}时`,
    star28Display: star,
    officerDisplay: `${officer}日`,
    star28: star,
    officer,
    dayStem: day[0]!,
    minggong: { display: home.minggong },
    tiangangResult: home.tiangangResult,
    xiaoliurenCourse: home.xiaoliurenResult,
    // Its word on lost things, and that something comes to nothing, would be a second answer.
    xiaoliurenText: nowCast.spirit,
    // No book says what was lost.
    tiangangLostThing: '',
    liurenDayYinYang: stems.indexOf(day[0]!) % 2 ? '阴日' : '阳日',
    liurenTiangangBase: tiangang(general, hour),
    hourBranch: hour,
    // That the rider over the hour counts is inferred.
    liurenGeneral: plate.rider(plate.over(hour)),
    objectOptions: things.map(({ label }) => ({ label })),
    ...verdictOn(things[objectIndex], plate, day),
  }
}
