import { Solar } from 'lunar-typescript'
import {
  fortuneViewVersion,
  type FortuneCardAnswer,
  type FortuneGroupCard,
  type FortuneSectionEntry,
  type WuyunFortuneData,
} from '../../../contracts/fortune.ts'
import {
  branchElement,
  elements,
  growthStage,
  hourBranch,
  stemElement,
  tenGod,
} from '../../calendar/ganzhi.ts'
import { ageOn, lunarDateOf, lunarDayText } from '../../calendar/lunar-date.ts'
import { monthDayText, weekdayText, type Moment, type SolarDate } from '../../calendar/moment.ts'
import { datePillars, fourPillars, type FourPillars } from '../../calendar/pillars.ts'
import { rangeOnDay } from '../../calendar/quick-formulas.ts'
import { say, type Line, type Listener } from '../../classics/listener.ts'
import { animalOf } from '../date-selection/marriage-months.ts'
import { isClash } from '../date-selection/matching.ts'
import { hoursOf } from '../date-selection/search.ts'
import { tieOf } from './branch-ties.ts'
import { dayMasters, dayStrengths, dayThemes } from './day-themes.ts'
import { noData, section } from './section.ts'
import { wuyunGroup } from './wuyun-group.ts'

/**
 * A day as it goes with a birth. Everything starts from the birth's day stem (日主): the day's stem is one of the ten
 * gods to it and gives the theme, the day's branch gives its strength and meets the four branches of the birth. The
 * almanac adds the hours and the directions. No chance is involved: the same birth and hour always read the same.
 */

export interface Birth {
  /** As it was told: taking off summer time may lead to the day before. */
  date: SolarDate
  moment: Moment
  isMale: boolean
  unknownHour: boolean
}

export function fortuneCard(
  birth: Birth,
  date: SolarDate,
  hour: number,
  wuyun: WuyunFortuneData | null,
): FortuneCardAnswer {
  const natal: FourPillars = birth.unknownHour
    ? { ...datePillars(birth.moment), hour: '' }
    : fourPillars(birth.moment)
  const day = datePillars(date)
  const theme = dayThemes[tenGod(natal.day[0]!, day.day[0]!)]!
  const listener = { ages: [ageOn(birth.moment, date)] }
  const zodiac = natal.year[1]!
  const hours = hoursFor(natal, date)
  const now = hourBranch(hour)
  return {
    viewVersion: fortuneViewVersion,
    view: {
      fortune: {
        zodiac: { symbol: zodiac, name: `属${animalOf(zodiac)}` },
        word: theme.word,
        line: say(listener, theme.line),
        hours: hours.map(({ name, isGood, isBest }) => ({ name, isGood, isBest, isNow: name === now })),
      },
      todayMeta: `${monthDayText(date)} ${weekdayText(date)} · ${lunarDayText(lunarDateOf(date))} · ${day.day}日`,
      groupCards: [
        todayGroup(natal, birth.isMale, listener, day.day),
        hoursGroup(natal, date, hour, hours, listener),
        ...(wuyun ? [wuyunGroup(wuyun, date, birth.date)] : []),
        natalGroup(natal),
      ],
    },
    partial: false,
  }
}

function todayGroup(
  natal: FourPillars,
  isMale: boolean,
  listener: Listener,
  today: string,
): FortuneGroupCard {
  const master = natal.day[0]!
  const god = tenGod(master, today[0]!)
  const theme = dayThemes[god]!
  const stage = growthStage(master, today[1]!)
  const strength = dayStrengths[stage]!
  const isSpouse = (isMale ? ['正财', '偏财'] : ['正官', '七杀']).includes(god)
  // Payments and superiors are nothing to a child, nor to the old.
  const toWorkers = (text: string) => say(listener, { text, child: '', late: '' })
  return {
    key: 'today',
    title: '今日',
    featured: null,
    sections: [
      section(
        'work',
        say(listener, { text: '做事', child: '学习和玩', youth: '学习', late: '起居' }),
        god,
        ['', say(listener, theme.work)],
        ['依据', `日主${master}${stemElement(master)}，今日天干${today[0]}为${god}。`],
      ),
      section('money', '钱财', '', ['', toWorkers(theme.money)]),
      section(
        'people',
        '往来',
        '',
        ['', toWorkers(theme.people)],
        [
          '伴侣',
          isSpouse
            ? toWorkers(`${god}也是${isMale ? '男命的妻星' : '女命的夫星'}，今天适合和在意的人说说话。`)
            : '',
        ],
      ),
      section(
        'body',
        '身心',
        strength.word,
        ['', say(listener, strength.text, theme.body)],
        ['依据', `日主${master}到今日${today[1]}为十二长生的“${stage}”，说的是气的起落，与健康寿命无关。`],
      ),
      tiesSection(natal, listener, today[1]!),
    ].filter(({ data }) => data.body),
  }
}

/** What each pillar of a birth stands for, the closest first. */
const domains: [name: keyof FourPillars, label: string, domain: Line][] = [
  ['day', '日支', { text: '自己与伴侣', child: '自己', late: '自己' }],
  [
    'month',
    '月支',
    { text: '工作与同事', child: '玩伴与新本事', youth: '学业与同学', late: '老同事与老朋友' },
  ],
  ['year', '年支', { text: '长辈与老家', late: '老家与亲戚' }],
  ['hour', '时支', { text: '晚辈与长远打算', child: '长远打算', late: '晚辈' }],
]

function tiesSection(natal: FourPillars, listener: Listener, today: string): FortuneSectionEntry {
  // Two equal branches of a birth are told together.
  const met = new Map<string, { word: string; text: Line; places: string[] }>()
  for (const [name, label, domain] of domains) {
    const branch = natal[name][1]
    const tie = branch && tieOf(branch, today)
    if (!tie) continue
    const place = `${label}${branch}（${say(listener, domain)}）`
    const same = met.get(tie.name)
    if (same) same.places.push(place)
    else met.set(tie.name, { ...tie, places: [place] })
  }
  if (!met.size) {
    const text = `今日${today}与四柱地支无合无冲，日子平稳，照常安排即可。`
    return section('ties', '合冲', '平稳', ['', text])
  }
  return section(
    'ties',
    '合冲',
    [...met.values()][0]!.word,
    ...[...met].map(([name, { places, text }]): [string, string] => [
      '',
      `${places.join('、')}与今日${today}${name}：${say(listener, text)}`,
    ]),
  )
}

interface HourForPerson {
  name: string
  isGood: boolean
  /** Good, and on somebody's side. */
  isBest: boolean
}

/** The almanac's lucky hours without those that clash with somebody's year or day. */
function hoursFor(natal: FourPillars, date: SolarDate): HourForPerson[] {
  const { year, month, day } = natal
  const person = { pillars: { year, month, day }, yearBranch: year[1]! }
  return hoursOf(datePillars(date).day, person).map(({ name, isJi, chongPerson, recommend }) => {
    const isGood = isJi && !chongPerson && !isClash(day[1]!, name)
    return { name, isGood, isBest: isGood && recommend }
  })
}

function hoursGroup(
  natal: FourPillars,
  date: SolarDate,
  hour: number,
  hours: HourForPerson[],
  listener: Listener,
): FortuneGroupCard {
  const { hour: pillar } = fourPillars({ ...date, hour, minute: 0 }, 2)
  const god = tenGod(natal.day[0]!, pillar[0]!)
  const tie = tieOf(natal.day[1]!, pillar[1]!)
  const isGoodNow = hours.some(({ name, isGood }) => isGood && name === pillar[1])
  // An hour is too short for old matters to come back, and a good one isn't spoken ill of.
  const isSilent = !tie || tie.name === '伏吟' || (isGoodNow && ['相刑', '相害'].includes(tie.name))
  const hourTie = isSilent ? '' : `时支与你的日支${tie.name}，${say(listener, tie.text)}`
  const isNight = hour >= 23 || hour < 5
  const best = hours.filter(({ isBest }) => isBest)
  const good = best.length ? best : hours.filter(({ isGood }) => isGood)
  const almanac = Solar.fromYmd(date.year, date.month, date.day).getLunar()
  return {
    key: 'hours',
    title: '时辰与方位',
    featured: null,
    sections: [
      section(
        'now',
        '此刻',
        `${pillar[1]}时`,
        [
          '',
          isNight
            ? '夜深了，早些歇下，要紧的事天亮再办。'
            : `适合${say(listener, dayThemes[god]!.hour)}。${hourTie}`,
        ],
        ['依据', `此刻为${pillar}时，时干是日主的${god}。`],
      ),
      section(
        'good-hours',
        best.length ? '与你相合' : '吉时',
        good.map(({ name }) => name).join(' '),
        ['', good.map(({ name }) => rangeOnDay(name)).join('，')],
        [
          '依据',
          best.length
            ? '取黄历吉时中与你的年柱、日柱相合或带贵人的。'
            : '取黄历吉时，避开与你年支、日支相冲的。',
        ],
      ),
      section('directions', '方位', '', [
        '',
        `喜神${almanac.getDayPositionXiDesc()}，财神${almanac.getDayPositionCaiDesc()}，福神${almanac.getDayPositionFuDesc()}。出门、落座可作参考。`,
      ]),
    ],
  }
}

function natalGroup(natal: FourPillars): FortuneGroupCard {
  const master = natal.day[0]!
  const letters = [natal.year, natal.month, natal.day, natal.hour].join('')
  const found = [...letters].map((letter, at) => (at % 2 ? branchElement(letter) : stemElement(letter)))
  const counts = elements.map((element) => `${element}${found.filter((each) => each === element).length}`)
  return {
    key: 'mingge',
    title: '命格',
    featured: {
      title: '阴盘命盘',
      data: { ...noData, tag: '奇门', body: '以出生时刻起局，看九宫格局' },
    },
    sections: [
      section('pillars', '四柱', '', [
        '',
        `${natal.year}年 ${natal.month}月 ${natal.day}日 ${natal.hour ? `${natal.hour}时` : '时辰未知'}`,
      ]),
      section('master', '日主', `${master}${stemElement(master)}`, ['', dayMasters[master]!]),
      section('elements', '五行', '', ['', `${counts.join(' ')}（只数天干地支，不含藏干）`]),
    ],
  }
}
