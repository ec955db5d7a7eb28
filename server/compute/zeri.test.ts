import { expect, test } from 'vitest'
import { readZeriCalendar, readZeriLuckyMonths, readZeriResults } from '../../contracts/zeri.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { compute } from './zeri.ts'

const ask = (input: Record<string, unknown>, today = '2000-01-01') =>
  compute(input, { now: () => Date.parse(`${today}T12:00:00+08:00`) } as Call)

const within = (start: string, end = start) => {
  const [startYear, startMonth, endYear, endMonth] = `${start}-${end}`.split('-').map(Number)
  return { startYear, startMonth, endYear, endMonth }
}

const birth = (date: string) => {
  const [year, month, day] = date.split('-').map(Number)
  return { year, month, day }
}

const search = (params: object, today?: string) =>
  readZeriResults(ask({ action: 'search', params: { eventName: '嫁娶', gender: 1, ...params } }, today))

const datesOf = (results: { dateStr: string }[]) => results.map(({ dateStr }) => dateStr).sort()

test.each([
  ['2026-05-12', '四月丙戌', '嫁娶', false, '五墓 and no 月德'],
  ['2026-05-22', '四月丙申', '嫁娶', true, 'a virtue meets 天愿: nothing is barred'],
  ['2026-03-01', '正月甲戌', '嫁娶', false, '阴阳大会 bars the day in spite of 三合 and 天喜'],
  ['2026-03-01', '正月甲戌', '祭祀', false, '… for everything'],
  ['2026-06-30', '五月乙亥', '嫁娶', false, 'nobody marries on a day of 亥'],
  ['2027-07-06', '五月丙戌', '移徙', true, '月德 mends 五墓 in the fifth month'],
  ['2026-05-26', '四月庚子', '移徙', false, 'opposite the year of 丙午'],
  ['2026-05-26', '四月庚子', '祭祀', true, '… but only for great matters'],
  ['2026-02-03', '十二月戊申', '开市', false, 'the eve of 立春'],
  ['2026-02-03', '十二月戊申', '理发', true, '… when old things go'],
  ['2026-09-22', '八月己亥', '移徙', false, 'the eve of 秋分'],
  ['2026-06-21', '五月丙寅', '嫁娶', false, '夏至 itself'],
  ['2026-04-20', '三月甲子', '动土', false, 'earth rules before 立夏'],
  ['2026-04-10', '三月甲寅', '求医', false, 'the moon is halved'],
  ['2027-08-16', '七月丁卯', '嫁娶', false, '中元节'],
  ['2027-04-05', '三月甲寅', '移徙', false, '清明节'],
])('%s, %s, and %s: %s, %s', (date, _day, eventName, isGood) => {
  expect(datesOf(search({ eventName, ...within(date.slice(0, 7)) })).includes(date)).toBe(isGood)
})

test('no day is offered for what the almanac on its own card warns of', () => {
  for (const eventName of ['嫁娶', '入宅', '开市', '安葬', '理发', '出行']) {
    const days = search({ eventName, ...within('2027-1', '2027-12') })
    expect(days.length).toBeGreaterThan(40)
    for (const { dateStr, yiList, jiList } of days) {
      expect(jiList, dateStr).not.toContain(eventName)
      if (!yiList.includes(eventName)) expect(jiList, dateStr).not.toContain('诸事不宜')
    }
  }
})

test('where the almanac leaves out a small matter, the day says why the book allows it', () => {
  const days = search({ eventName: '裁衣', ...within('2026-1', '2026-12') })
  const leftOut = days.filter(({ yiList }) => yiList.includes('余事勿取') && !yiList.includes('裁衣'))
  expect(leftOut.length).toBeGreaterThan(0)
  for (const { tags, reason } of leftOut) {
    expect(tags).toContainEqual({ type: 'warn', text: '黄历不取' })
    expect(reason).toMatch(/^民间黄历不取这天；《协纪辨方书》以.+为裁衣吉日/)
  }
  expect(days.filter(({ yiList }) => yiList.includes('裁衣')).every(({ reason }) => !reason)).toBe(true)
})

test('杨公忌 is marked for what a family does once in years, and costs a day its best grade', () => {
  // 2027-01-26 is the 19th of the twelfth month.
  const marks = (eventName: string) => {
    const day = search({ eventName, ...within('2027-1') }).find(({ dateStr }) => dateStr === '2027-01-26')!
    return [day.rating, day.tags.some(({ text }) => text === '杨公忌')]
  }
  expect(marks('嫁娶')).toEqual(['中吉', true])
  expect(marks('祭祀')[1]).toBe(false)
})

// 立春 of 2000 was at 20:40 of February 4.
test.each([
  ['before 立春', { year: 2000, month: 2, day: 4, hour: 20, minute: 30 }, '兔'],
  ['after it', { year: 2000, month: 2, day: 4, hour: 20, minute: 50 }, '龙'],
])('a bride born %s has the animal of her chart', (_name, birthClock, zodiac) => {
  const answer = ask({ action: 'luckyMonths', year: 2000, month: 2, day: 4, birthClock })
  expect(readZeriLuckyMonths(answer).zodiac).toBe(zodiac)
})

test('a birth at 23:30 of summer time belongs to the day that had not ended', () => {
  const [month, gender] = [within('2026-1', '2026-12'), 1]
  const clashes = (params: object) =>
    new Set(search({ ...month, ...params }).flatMap((day) => (day.dayZhiChong ? day.dayGanZhi[1] : [])))
  const person = { year: 1988, month: 7, day: 16, hour: 0, gender }
  const birthClock = { year: 1988, month: 7, day: 15, hour: 23, minute: 30 }
  // 1988-07-15 was 辛未, with which 丑 clashes; the day after 壬申, with 寅.
  expect([...clashes({ person })]).toEqual(['寅'])
  expect([...clashes({ person, birthClock })]).toEqual(['丑'])
})

test.each([
  ['a horse', '1990-06-01', '子'],
  ['a monkey', '1992-06-01', '寅'],
  ['a dog', '1994-06-01', '辰'],
  ['a rat', '1996-06-01', '午'],
  ['a rabbit', '1999-06-01', '酉'],
  ['a rabbit, born before the spring of the dragon’s year', '2000-01-20', '酉'],
])('%s gets no day that clashes with it, as the one who asks or as the spouse', (_name, date, clash) => {
  const year = within('2025-1', '2025-12')
  const branchesOf = (params: object) =>
    new Set(search({ ...year, ...params }).map((day) => day.dayGanZhi[1]))
  expect(branchesOf({})).toContain(clash)
  const person = { ...birth(date), hour: 12, gender: 1 }
  for (const found of [branchesOf({ person }), branchesOf({ spouse: birth(date) })]) {
    expect(found).not.toContain(clash)
    expect(found.size).toBeGreaterThan(7)
  }
})

// 正七迎鸡兔，二八虎与猴，三九蛇共猪，四十龙与狗，五十一牛羊，六腊鼠马走
test.each([
  ['鼠', 1984, [6, 12], [1, 7]],
  ['牛', 1985, [5, 11], [4, 10]],
  ['虎', 1986, [2, 8], [3, 9]],
  ['兔', 1987, [1, 7], [6, 12]],
  ['龙', 1988, [4, 10], [5, 11]],
  ['蛇', 1989, [3, 9], [2, 8]],
  ['马', 1990, [6, 12], [1, 7]],
  ['羊', 1991, [5, 11], [4, 10]],
  ['猴', 1992, [2, 8], [3, 9]],
  ['鸡', 1993, [1, 7], [6, 12]],
  ['狗', 1994, [4, 10], [5, 11]],
  ['猪', 1995, [3, 9], [2, 8]],
])('the lucky months of a bride born under %s', (zodiac, year, big, small) => {
  const answer = ask({ action: 'luckyMonths', year, month: 6, day: 1 })
  expect(readZeriLuckyMonths(answer)).toEqual({ zodiac, big, small })
})

test('lucky months follow the bride, whoever of the two asks', () => {
  // Until 2023-06-17 it is the fourth lunar month: lucky for a dragon, not for a horse.
  const [dragon, horse] = [birth('1988-06-01'), birth('1990-06-01')]
  const luckyDays = (params: object) =>
    datesOf(search({ ...within('2023-6'), ...params }).filter(({ isLuckyMonth }) => isLuckyMonth)).length
  const [man, woman] = [1, 2].map((gender) => ({ hour: 12, gender }))
  expect(luckyDays({ gender: 2, person: { ...dragon, ...woman }, spouse: horse })).toBeGreaterThan(0)
  expect(luckyDays({ gender: 1, person: { ...horse, ...man }, spouse: dragon })).toBeGreaterThan(0)
  expect(luckyDays({ gender: 1, person: { ...dragon, ...man }, spouse: horse })).toBe(0)
  // A woman who only gave her husband's birthday.
  expect(luckyDays({ gender: 2, spouse: dragon })).toBe(0)
})

test('days that are over aren’t offered, unless all the months are', () => {
  const may = datesOf(search(within('2023-5')))
  const later = may.filter((date) => date >= '2023-05-18')
  expect(later.length).toBeLessThan(may.length)
  expect(datesOf(search(within('2023-5'), '2023-05-18'))).toEqual(later)
  expect(datesOf(search(within('2023-5'), '2023-06-01'))).toEqual(may)
})

test('marked days stand in weeks from Sunday on', () => {
  const lucky = [{ dateStr: '2023-05-06', rating: '上吉' }]
  const days = readZeriCalendar(ask({ action: 'calendar', year: 2023, month: 5, lucky }, '2023-05-01'))
  expect(days).toHaveLength(35)
  expect(days[0]!.empty).toBe(true)
  expect(days[1]).toMatchObject({ day: 1, lunarDay: '劳动节', isToday: true, isLucky: false })
  expect(days.filter(({ isLucky }) => isLucky)).toMatchObject([{ dayOfWeek: 6, rating: '上吉' }])
})

test.each([
  ['an unknown event', { eventName: '飞升', ...within('2023-5') }, '择日事项'],
  ['months the wrong way round', within('2023-5', '2023-4'), '结束月'],
  ['more than a year', within('2023-5', '2024-5'), '12个月'],
  ['a month that doesn’t exist', within('2023-13'), '起始月份'],
  ['a birthday that doesn’t exist', { ...within('2023-5'), person: birth('1990-2-30') }, '出生日期'],
])('%s is refused by its name', (_name, params, words) => {
  expect(() => search(params)).toThrow(Refusal)
  expect(() => search(params)).toThrow(words)
})
