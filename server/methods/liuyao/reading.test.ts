// @vitest-environment node
import { expect, test } from 'vitest'
import { readLiuyaoJieshuo } from '../../../contracts/liuyao.ts'
import { compute } from '../../compute/liuyao-jieshuo.ts'
import type { Call } from '../../frame/call.ts'
import { payloadOf, printedCasts, type PrintedCast } from './printed-casts.ts'

const read = (raw: object, occupy: string, gender = '') =>
  readLiuyaoJieshuo(compute({ action: 'buildJieshuo', raw, occupy, gender }, {} as Call))

const readPrinted = (cast: PrintedCast) => read(payloadOf(cast), cast.matter, cast.gender)

/** -1 for bad, 0 when it hangs in the balance, 1 for good. */
const direction = (reading: ReturnType<typeof read>) => {
  const { tone } = reading.flow.verdict
  return tone === 'mixed' ? 0 : tone.endsWith('good') ? 1 : -1
}

test.each([
  ['火天大有', '庚戌', '寅'],
  ['山火贲', '壬辰', '午'],
  ['地风升', '丙辰', '午'],
  ['风天小畜', '庚子', '辰'],
  ['火地晋', '戊辰', '卯'],
  ['火雷噬嗑', '乙丑', '午'],
  ['雷风恒', '癸卯', ''],
  ['水泽节', '癸亥', '丑'],
  ['地泽临', '癸卯', '辰'],
  ['天山遁', '戊午', '亥'],
  ['地水师', '甲辰', ''],
  ['水山蹇', '丙戌', '未'],
])('%s on %s ends as the book tells, and on the day', (main, day, due) => {
  const cast = printedCasts.find((each) => each.main === main && each.day === day)!
  const reading = readPrinted(cast)
  expect(direction(reading)).toBe(cast.wasGood ? 1 : -1)
  expect(reading.flow.siDuan.section3.narrative).toContain(due && `${due}日`)
})

// The matters that the page offers, on 大有: 世 is 父母辰土, which the day clashes with; 应 is 官鬼巳火.
test.each([
  ['财运', '', '二爻妻财寅木'],
  ['生意', '', '二爻妻财寅木'],
  ['失物', '', '二爻妻财寅木'],
  ['婚姻', 'male', '二爻妻财寅木'],
  ['婚姻', 'female', '应爻官鬼巳火'],
  ['婚姻', '', '应爻官鬼巳火'],
  // Nobody tapped it: 她 tells that a man asks.
  ['和她复合', '', '二爻妻财寅木'],
  ['疾病', '', '世爻父母辰土'],
  ['出行', '', '世爻父母辰土'],
  ['考试', '', '五爻父母未土'],
  ['天气', '', '五爻父母未土'],
  ['工作', '', '应爻官鬼巳火'],
  ['行人', '', '应爻官鬼巳火'],
  ['比赛', '', '世爻父母辰土'],
  ['女儿的疾病', '', '初爻子孙子水'],
  // Whoever is ill is known by what he is to one, but not the boss who lets one stay at home.
  ['老师的疾病', '', '五爻父母未土'],
  ['我们老板的疾病', '', '应爻官鬼巳火'],
  ['老板不让我歇着养疾病', '', '世爻父母辰土'],
  ['老师，我这是什么疾病', '', '世爻父母辰土'],
  ['嫂子的疾病', '', '二爻妻财寅木'],
  ['小叔子的疾病', '', '应爻官鬼巳火'],
  // A neighbour who sues is no client.
  ['被邻居起诉', '', '世爻父母辰土'],
  // Animals belong to 子孙, also when they are lost.
  ['狗走失', '', '初爻子孙子水'],
  // The book: a daughter's family looks at 官鬼, a son's at 妻财, whoever of them asks.
  ['女儿的婚姻', 'male', '应爻官鬼巳火'],
  ['儿子的婚姻', 'female', '二爻妻财寅木'],
  // A partner who is named is the one asked about, whichever sex was chosen.
  ['女朋友的感情', 'female', '二爻妻财寅木'],
  ['老公的感情', 'male', '应爻官鬼巳火'],
  ['夫妻的感情', 'male', '二爻妻财寅木'],
])('%s of %s looks at %s', (matter, gender, line) => {
  const { theoryCard } = read(
    payloadOf(printedCasts.find(({ main }) => main === '火天大有')!),
    matter,
    gender,
  )
  expect(theoryCard.yongShenList[0]).toBe(line)
  expect(theoryCard).toMatchObject({ categoryFallback: false, hitKeyword: matter.slice(-2) })
})

test('a matter that says nothing is read for oneself, and named as unknown', () => {
  const { theoryCard, flow } = read(payloadOf(printedCasts[0]!), '张三')
  expect(theoryCard).toMatchObject({ categoryName: '', categoryFallback: true })
  expect(flow.siDuan.section1.narrative).toContain('代表自己的世爻')
})

test('the day is named: after the decade for a void line, from the next date on late in the evening', () => {
  const { yaoList, yaoMark } = payloadOf(printedCasts.find(({ main }) => main === '火天大有')!)
  const on = (day: number, hour: number) =>
    read({ yaoList, yaoMark, dateInfo: { year: 2024, month: 2, day, hour, minute: 0 } }, '求财')
  // 2024-02-16 was 庚戌; its decade, which lacks 寅, ended on the 19th.
  expect(on(16, 10).flow.siDuan.section3.narrative).toContain('最近是2月20日（甲寅）')
  expect(on(15, 23).flow.siDuan.section3.narrative).toContain('最近是2月20日（甲寅）')
})

test('a relief from illness is no harm that has to pass first', () => {
  // 艮 → 剥 in autumn: 世 is 官鬼寅木, 子孙申金 moves against it.
  const yaoList = ['--', '--', '—', '--', '--', '—']
  const dateInfo = { year: 2027, month: 9, day: 20, hour: 10, minute: 0 }
  const { section2, section3 } = read({ yaoList, yaoMark: ['', '', '○', '', '', ''], dateInfo }, '自己的病')
    .flow.siDuan
  expect(section2.narrative).toContain('子孙申金发动，子孙制住官鬼，能解忧')
  expect(section3.narrative).not.toContain('子孙申金')
})

// 增删卜易: when two lines carry the matter, the void or broken one gives the date.
test.each(['求财', '今天求财', '今年求财'])('%s: the date is that of the line said to give it', (matter) => {
  const dateInfo = { year: 2027, month: 8, day: 13, hour: 17, minute: 40 }
  const readings = Array.from({ length: 64 }, (_, hexagram) => {
    const yaoList = Array.from({ length: 6 }, (__, at) => ((hexagram >> at) & 1 ? '—' : '--'))
    return read({ yaoList, yaoMark: yaoList.map(() => ''), dateInfo }, matter).flow.siDuan
  })
  const waiting = readings.flatMap(({ section1, section3 }) => {
    const [, line] = /；(.{6})(旬空|月破)，日子看它/.exec(section1.narrative) ?? []
    return line ? { line, told: section3.narrative.slice(0, 6) } : []
  })
  expect(waiting.length).toBeGreaterThan(3)
  for (const { line, told } of waiting) expect(told).toBe(line)
})

test.each([
  ['February', 2, '放到月份上是辰月，4月4日清明起'],
  ['November', 11, '放到月份上是巳月，2025年5月5日立夏起'],
])('work takes months: asked in %s, the next such month is named', (_, month, told) => {
  const { yaoList, yaoMark } = payloadOf(printedCasts.find(({ main }) => main === '火天大有')!)
  const dateInfo = { year: 2024, month, day: 16, hour: 10, minute: 0 }
  expect(read({ yaoList, yaoMark, dateInfo }, '工作').flow.siDuan.section3.narrative).toContain(told)
})

// 辰 rests on the world line: it comes when 辰 or, against it, 戌 has its turn. 2027 began in the year 丙午.
test.each([
  ['今天求财', 1, '应：戌时。'],
  ['明天求财', 1, '应：辰时、戌时。'],
  ['今年求财', 1, '应：辰月（4月5日清明起）。'],
  ['明年求财', 1, '应：辰月（2028年4月4日清明起）。'],
  ['今年求财', 5, '应：戌月（10月8日寒露起）。'],
])('%s, asked in month %s, comes within that time', (matter, month, when) => {
  const dateInfo = { year: 2027, month, day: month === 1 ? 1 : 13, hour: 17, minute: 40 }
  const yaoList = ['—', '--', '--', '—', '—', '--']
  const { flow } = read({ yaoList, yaoMark: ['', '', '', '○', '', ''], dateInfo }, matter)
  expect(flow.siDuan.section3.narrative).toContain(when)
})

test('no two of the printed casts read the same', () => {
  // One book prints a cast twice, with and without a line that says nothing of money.
  const casts = printedCasts.filter(({ book }) => book !== '易冒')
  const readings = casts.map((cast) => {
    const { siDuan } = readPrinted({ ...cast, matter: '求财' }).flow
    return siDuan.section2.narrative + siDuan.section3.narrative
  })
  const different = new Set(casts.map(({ month, day, main, changed }) => month + day + main + changed))
  expect(new Set(readings).size).toBe(different.size)
})

test('a line of 辰 is not buried on a day of 辰, as other earth is', () => {
  // 随 on 庚辰: the wealth on the third line is the day's own branch.
  const dateInfo = { year: 2027, month: 1, day: 1, hour: 17, minute: 40 }
  const yaoList = ['—', '--', '--', '—', '—', '--']
  const { section1, section3 } = read({ yaoList, yaoMark: ['', '', '', '○', '', ''], dateInfo }, '求财').flow
    .siDuan
  expect(section1.narrative).toContain('妻财辰土')
  expect(section3.narrative).not.toContain('入墓')
})
