import type {
  SukuyoCalendarDay,
  SukuyoChart,
  SukuyoGuideRow,
  SukuyoPerson,
  SukuyoReadingSection,
  SukuyoRingCell,
} from '../../../contracts/sukuyo.ts'
import { ageOn, lunarDateOf, lunarDayText } from '../../calendar/lunar-date.ts'
import type { SolarDate } from '../../calendar/moment.ts'
import { isSmall, say, type Listener } from '../../classics/listener.ts'
import { birthTexts } from './birth-texts.ts'
import { comingDays, dayFor, dayNameOn, describeDay } from './day.ts'
import { mansions } from './lodge-facts.ts'
import { lodgeCount, lodgeNames, lodgeOfDay, luminaryOf } from './lodge-of-day.ts'
import { familyTexts } from './relation-texts.ts'
import { distanceOf, families, harmAt, roles, toneLabels, toneOf, type Family } from './three-nines.ts'

export const disclaimer =
  '依《宿曜经》的三九之法推算，经文为转述。供认识自己和安排日子时参考，不能代替医生、律师等专业意见。'

/** The lodges from a person's own one on, by their places. */
export const ringFrom = (lodge: number) =>
  roles.map((role, offset) => {
    const index = (lodge + offset) % lodgeCount
    return { offset, index, name: lodgeNames[index]!, role, tone: toneOf(role) }
  })

/** Which lodges stand in which relation to a lodge. */
export const guideFor = (lodge: number): SukuyoGuideRow[] =>
  (Object.keys(families) as Family[]).map((family) => ({
    family,
    text: familyTexts[family].guide,
    roles: families[family].map((role) => ({
      role,
      mansions: ringFrom(lodge)
        .filter((cell) => cell.role === role)
        .map(({ name }) => name),
    })),
  }))

const ringOf = (lodge: number, today: SolarDate): SukuyoRingCell[] =>
  ringFrom(lodge).map((cell) => ({
    ...cell,
    today: cell.index === lodgeOfDay(today),
    partner: false,
    // On one's own lodge the table would read 害命, "to take a life".
    liuhai: cell.offset ? harmAt(cell.offset) : '',
    band: distanceOf(cell.offset),
  }))

/** "1月5日、1月14日" */
const datesOf = (days: readonly SukuyoCalendarDay[], wanted: string): string =>
  days
    .filter(({ personal }) => wanted.includes(personal.role))
    .map(({ date }) => date.slice(5).split('-').map(Number).join('月') + '日')
    .join('、')

function readingOf(
  lodge: number,
  calendar: readonly SukuyoCalendarDay[],
  listener: Listener,
): SukuyoReadingSection[] {
  const { full, name } = mansions[lodge]!
  const told = birthTexts[name]!
  const inGroup = (group: string, sections: [key: string, title: string, text: string][]) =>
    sections.filter(([, , text]) => text).map(([key, title, text]) => ({ key, title, text, group }))
  // A small child hears who he will be.
  const [later, heard] = isSmall(listener) ? ['长大以后', { ages: [] }] : ['', listener]
  const hear = (text: string) => say({ ...heard, hearsWholeLife: true }, text)
  const [shape, people] = told.portrait.split(/(?<=^[^。]+。)/) as [string, string]
  return [
    {
      key: 'lead',
      title: `${full}：${told.title}`,
      text: shape + later + (later && '，') + hear(people),
      group: '',
    },
    ...inGroup(`${later}为人`, [
      ['gift', '长处', hear(told.gift)],
      ['care', '要留心', hear(told.care)],
    ]),
    ...inGroup(`${later}做事与待人`, [
      ['work', '合适的事', say(heard, { text: told.work, child: `长大以后，${told.work}`, late: '' })],
      ['heart', '对亲近的人', hear(told.heart)],
    ]),
    ...inGroup('往后三十天', [
      ['shine', '让人看见的事（荣日）', datesOf(calendar, '荣')],
      ['finish', '求学和做成一件事（成日）', datesOf(calendar, '成')],
      ['move', '搬家、远行、修房（安日）', datesOf(calendar, '安')],
      ['clear', '只做清理（坏日）', datesOf(calendar, '坏')],
    ]),
  ]
}

export function castSukuyo(birth: SolarDate, input: SukuyoPerson, today: SolarDate): SukuyoChart {
  const lodge = lodgeOfDay(birth)
  const listener = { ages: [ageOn(birth, today)] }
  const calendar = comingDays(today).map((date) => ({
    ...describeDay(date),
    dayName: dayNameOn(date),
    personal: dayFor(lodge, date, listener),
  }))
  const { personal, mansion } = calendar[0]!
  return {
    action: 'chart',
    input,
    person: {
      ...input,
      lunarText: `农历${lunarDayText(lunarDateOf(birth))}`,
      birthYao: luminaryOf(birth),
      mansion: mansions[lodge]!,
    },
    today: { mansion, personal: { ...personal, toneLabel: toneLabels[personal.tone] } },
    ring: ringOf(lodge, today),
    ringGuide: guideFor(lodge),
    reading: { sections: readingOf(lodge, calendar, listener) },
    calendar,
    disclaimer,
  }
}
