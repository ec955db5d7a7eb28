import { expect, test } from 'vitest'
import { readFortuneCard } from '../../contracts/fortune.ts'
import type { Call } from '../frame/call.ts'
import { routes } from './fortune.ts'

const ask = (birth: object, clock: object) =>
  readFortuneCard(routes[0]!.handle({ body: { gender: '男', ...birth, clock } } as unknown as Call)).view

type View = ReturnType<typeof ask>

const reading = ({ groupCards }: View, key: string) => {
  const { data } = groupCards.flatMap(({ sections }) => sections).find((each) => each.key === key)!
  return [data.tag, ...data.detail.sections.map(({ text }) => text)].join('\n')
}

// 2024-02-10, the first day of that lunar year, is a 甲辰 day. The births are told by their day pillars.
const newYear = { date: '2024-2-10', hour: 9 }

test.each([
  ['戊午', '2000-01-01', '七杀', '冠带', '月支子（工作与同事）与今日辰相合'],
  ['甲子', '1984-03-31', '比肩', '衰', '日支子（自己与伴侣）、年支子（长辈与老家）与今日辰相合'],
  ['庚戌', '1949-11-16', '偏财', '养', '日支戌（自己）与今日辰相冲'],
])('a 甲辰 day for somebody born on a %s day', (_pillar, birthDate, god, stage, tie) => {
  const view = ask({ birthDate, birthTime: '12:00' }, newYear)
  expect(view.todayMeta).toBe('2月10日 星期六 · 正月初一 · 甲辰日')
  expect(reading(view, 'work')).toContain(god)
  expect(reading(view, 'body')).toContain(`“${stage}”`)
  expect(reading(view, 'ties')).toContain(tie)
  expect(view.groupCards.find(({ key }) => key === 'mingge')!.featured).not.toBeNull()
})

test('pupils and the retired hear nothing of superiors, customers and spouses, on any day', () => {
  const told = (birthDate: string) =>
    Array.from({ length: 10 }, (_, day) =>
      JSON.stringify(ask({ birthDate }, { date: `2024-1-${day + 1}`, hour: 9 })),
    ).join()
  const ofWork = /上级|客户|结尾款|报税|伴侣/
  expect(told('1984-03-31')).toMatch(ofWork)
  for (const birthDate of ['2015-05-01', '2008-05-01', '1955-05-01'])
    expect(told(birthDate), birthDate).not.toMatch(ofWork)
})

test('an unknown hour is not read as noon', () => {
  const birthDate = '2000-01-01'
  const known = ask({ birthDate, birthTime: '12:00' }, newYear)
  const unknown = ask({ birthDate, birthTime: '12:00', unknownHour: true }, newYear)
  expect(reading(known, 'pillars')).toContain('戊午时')
  expect(reading(unknown, 'pillars')).toContain('时辰未知')
})

test('a birth in a summer whose clocks went ahead has the pillars of its standard time', () => {
  const view = ask({ birthDate: '1988-08-02', birthTime: '13:30' }, newYear)
  expect(reading(view, 'pillars')).toContain('午时')
})

test('the hour’s pillar at night is that of the next day, the day’s own isn’t', () => {
  const view = ask({ birthDate: '2000-01-01', birthTime: '12:00' }, { ...newYear, hour: 23 })
  expect(view.todayMeta).toContain('甲辰日')
  expect(view.fortune.hours.filter(({ isNow }) => isNow)).toMatchObject([{ name: '子' }])
  // 乙巳 follows 甲辰, and its first hour is 丙子.
  expect(reading(view, 'now')).toContain('丙子时')
})

test('a summary of 五运六气 has a group of its own; a former year’s says nothing about these weeks', () => {
  const summary = {
    ganzhi: '甲辰',
    fortune: '土运太过',
    qiStep: '初之气',
    compare: { suggestions: ['早睡'] },
  }
  const with_ = (wuyunData: object) => ask({ birthDate: '2000-01-01', wuyunData }, newYear)
  expect(reading(with_(summary), 'wuyun-year')).toContain('甲辰年，土运太过')
  expect(reading(with_(summary), 'wuyun-step')).toContain('初之气')
  expect(JSON.stringify(with_({ ...summary, ganzhi: '癸卯' }))).not.toContain('初之气')
})

test('somebody else’s day says nothing of the constitution that was kept', () => {
  const innate = { primaryName: '土形', primaryColor: '', secondaryName: '' }
  const compare = { suggestions: ['早睡'] }
  const wuyunData = {
    ganzhi: '甲辰',
    birthDateText: '2000年1月1日 08:05',
    memberName: '张三',
    innate,
    compare,
  }
  const toldOn = (birthDate: string) => JSON.stringify(ask({ birthDate, wuyunData }, newYear))
  expect(toldOn('2000-01-01')).toMatch(/张三.*土形.*调养/)
  expect(toldOn('2000-01-02')).not.toMatch(/张三|土形|调养/)
})

test('a summary of 五运六气 that was kept in spring tells in August what the qi of August asks for', () => {
  const compare = { warnings: ['当下客气也偏火'], suggestions: ['这两个月早睡'] }
  const wuyunData = { ganzhi: '甲辰', qiStep: '初之气', birthDateText: '1984年3月31日 08:05', compare }
  const view = ask({ birthDate: '2000-01-01', wuyunData }, { date: '2024-8-10', hour: 9 })
  expect(reading(view, 'wuyun-step')).toContain('四之气')
  expect(JSON.stringify(view)).not.toContain('。；')
  // The guest is now 厥阴, which is wood.
  expect(JSON.stringify(view)).not.toMatch(/初之气|客气也偏火|这两个月早睡/)
})

test.each([
  ['出生日期', { birthDate: '90-01-01' }],
  ['出生日期', { birthDate: '2001-02-29' }],
  ['出生时间', { birthDate: '2001-02-28', birthTime: '25:00' }],
])('a bad %s is refused by its name', (name, birth) => {
  expect(() => ask(birth, newYear)).toThrow(name)
})
