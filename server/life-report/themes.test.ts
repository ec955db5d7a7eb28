// @vitest-environment node
import { LunarHour, SolarTime } from 'tyme4ts'
import { expect, test } from 'vitest'
import type { VipReport, VipReportBlock, VipReportForm } from '../../contracts/life-report.ts'
import { momentAt } from '../calendar/moment.ts'
import { composeReport } from './themes.ts'

const now = { year: 2027, month: 1, day: 1, hour: 10, minute: 0 }

function formOf(clock: string, more: Partial<VipReportForm> = {}): VipReportForm {
  const [year, month, day, hour, minute] = clock.split(/\D/).map(Number) as [
    number,
    number,
    number,
    number,
    number,
  ]
  return {
    name: '周晓岚',
    gender: 'female',
    year,
    month,
    day,
    solar: 1,
    hour,
    minute,
    hourIdx: 0,
    city: '',
    longitude: null,
    latitude: null,
    lifeContext: {},
    ...more,
  }
}
const reportOn = (clock: string, more?: Partial<VipReportForm>) => composeReport(formOf(clock, more), now)
type Report = ReturnType<typeof reportOn>

const cardsOf = ({ boards }: Pick<VipReport, 'boards'>) => boards.flatMap(({ cards }) => cards)
const sectionsOf = ({ boards }: Report) => boards.map(({ id }) => id)
const wordsOf = (blocks: VipReportBlock[]) =>
  JSON.stringify(blocks)
    .match(/[一-龥]+/g)
    ?.join('') ?? ''
const textOf = (report: Report, title: string) =>
  wordsOf(cardsOf(report).find((card) => card.title === title)?.blocks ?? [])

/** Clock time at birth, and the standard time where the clocks of a summer were an hour ahead. */
const births: [clock: string, standard?: string][] = [
  ['1936-12-07 02:41'],
  ['1949-10-01 15:00'],
  ['1955-02-24 19:15'],
  ['1961-07-10 23:59'],
  ['1976-09-09 00:10'],
  ['1984-02-04 23:18'],
  ['1984-02-04 23:19'],
  ['1988-07-15 09:30', '1988-07-15 08:30'],
  ['1990-05-06 00:20', '1990-05-05 23:20'],
  ['1991-08-08 09:10', '1991-08-08 08:10'],
  ['1999-12-31 23:00'],
  ['2012-02-04 18:30'],
]
for (const [clock, standard = clock] of births)
  test(`a birth at ${clock} has the pillars of another calendar`, () => {
    const [year, month, day, hour, minute] = standard.split(/\D/).map(Number) as [
      number,
      number,
      number,
      number,
      number,
    ]
    const other: LunarHour = SolarTime.fromYmdHms(year, month, day, hour, minute, 0).getLunarHour()
    const block = cardsOf(reportOn(clock))[0]!.blocks.find(({ type }) => type === 'pillars')
    const shown = block?.type === 'pillars' ? block.items.map(({ gz }) => gz).join(' ') : ''
    expect(shown).toBe(other.getEightChar().toString())
  })

test('the palaces have the stars of a printed Ziwei chart', () => {
  const report = reportOn('1997-04-26 02:00', { gender: 'male' })
  expect(textOf(report, '一生的底色')).toContain('命宫有太阳入庙天梁入庙')
  expect(textOf(report, '相处的长处')).toContain('夫妻宫有天同不得地巨门不得地')
})

test('ascendant and planets are those of a widely printed English chart', () => {
  // 19:45 summer time in England.
  const report = reportOn('1961-07-02 02:45', { latitude: 52.83, longitude: 0.5 })
  expect(JSON.stringify(report.boards[1])).toMatch(/射手座18度.*金星 金牛 24°24′/)
})

test('nobody reads another’s report, an empty card or a word that frightens', () => {
  const frightening = /[凶灾祸死病癌亡丧煞]|克[妻夫子父母]|离婚|破产|血光/
  const seen = new Set<string>()
  for (let at = 0; at < 120; at++) {
    const { year, month, day, hour, minute } = momentAt(Date.UTC(1930, 0, 1) + at * 290.37 * 24 * 3_600_000)
    const report = reportOn(`${year}-${month}-${day} ${hour}:${minute}`, {
      gender: at % 3 ? 'female' : 'male',
      ...(at % 2 && { latitude: 30.6, longitude: 104.1 }),
    })
    for (const { title, blocks } of cardsOf(report)) {
      // Fixed pay, a man who insists on being right, and small faults.
      const words = wordsOf(blocks).replace(/死工资|认死理|毛病/g, '')
      expect(words.length, title).toBeGreaterThan(8)
      expect(words, title).not.toMatch(frightening)
      expect(JSON.stringify(blocks), title).not.toMatch(/undefined|null|NaN|。。|；；|：。|""/)
    }
    seen.add(
      cardsOf(report)
        .map(({ blocks }) => wordsOf(blocks.slice(0, 1)))
        .join(),
    )
  }
  expect(seen.size).toBe(120)
})

test('children and old people read nothing of posts, and those who live alone nothing of a partner', () => {
  for (const year of [2010, 2018]) {
    expect(sectionsOf(reportOn(`${year}-03-01 08:00`))).not.toContain('money')
    expect(textOf(reportOn(`${year}-03-01 08:00`), '另一半')).toBe('')
  }
  for (const year of [1940, 1964]) expect(textOf(reportOn(`${year}-03-01 08:00`), '适合的路')).toBe('')
  const single = reportOn('1990-05-06 08:20', { lifeContext: { relationship: 'single' } })
  expect(JSON.stringify(single.boards.find(({ id }) => id === 'relationships'))).not.toMatch(/另一半|伴侣/)
})

test('each year ahead is told in words for its own age', () => {
  for (let day = 1; day < 11; day++) {
    const years = cardsOf(reportOn(`2017-06-${day} 08:00`))
      .find(({ title }) => title === '往后五年')!
      .blocks.find((block) => block.type === 'years')!
    const texts = years.type === 'years' ? years.items.map(({ text }) => text) : []
    // He turns 10 in the first one, and 14 in the last.
    expect(texts[0]).toMatch(
      /学会分享|夸一夸|动手的时间|把话说完|多带出去|放回原处|运动|守规矩|一起找答案|读书的习惯/,
    )
    expect(texts[4]).not.toMatch(/学会分享|夸一夸|让孩子|陪着|工作|同行|合伙/)
  }
})

test('the ten years in force are told in words for today’s age, whenever they began', () => {
  for (let year = 1940; year < 1966; year++)
    expect(textOf(reportOn(`${year}-08-09 10:00`), '现在这十年'), String(year)).not.toMatch(
      /责任与名声|压力与突破|同辈与合作|收入与家庭|先把手上的做/,
    )
})

test('the ten years in force are the same on all cards, also in the year of a change', () => {
  const luckOn = (report: Report, title: string) => /走(..)大运/.exec(textOf(report, title))?.[1]
  let told = 0
  for (let at = 0; at < 200; at++) {
    const { year, month, day, hour, minute } = momentAt(Date.UTC(1965, 0, 1) + at * 47.13 * 24 * 3_600_000)
    const report = reportOn(`${year}-${month}-${day} ${hour}:${minute}`)
    for (const title of ['工作上最顺的十年', '攒钱最顺的十年']) {
      const best = luckOn(report, title)
      if (!best) continue
      told += 1
      const isNow = textOf(report, title).includes('就是现在')
      expect(isNow, `${year}-${month}-${day}`).toBe(best === luckOn(report, '现在这十年'))
    }
  }
  expect(told).toBeGreaterThan(100)
})

const moneyLeads: [answers: Record<string, string>, says: string][] = [
  [{ debt: 'pressure', reserve: 'none', tolerance: 'high' }, '不借新债'],
  [{ debt: 'none', reserve: 'none', horizon: 'under1' }, '必要开支'],
  [{ horizon: 'under1', tolerance: 'high' }, '不会亏本'],
  [{ cashflow: 'deficit' }, '三十天'],
]
for (const [lifeContext, says] of moneyLeads)
  test(`with ${JSON.stringify(lifeContext)} the money section begins with “${says}”`, () => {
    const { boards } = reportOn('1990-05-06 08:20', { lifeContext })
    expect(wordsOf(boards.find(({ id }) => id === 'money')!.cards[0]!.blocks)).toContain(says)
  })

test('a whole name is told by its numbers, a nickname by its elements alone', () => {
  const titles = (name: string) =>
    reportOn('1990-05-06 08:30', { name })
      .boards.find(({ id }) => id === 'naming')
      ?.cards.map(({ title }) => title)
  // 诸葛浩宇 has 48 strokes, the number of 古松立鹤.
  expect(textOf(reportOn('1990-05-06 08:30', { name: '诸葛浩宇' }), '名字的五个数')).toContain('古松立鹤')
  expect(titles('诸葛浩宇')).toHaveLength(4)
  expect(titles('浩')).toEqual(['名字里的五行'])
  expect(titles('Tom')).toBeUndefined()
})
