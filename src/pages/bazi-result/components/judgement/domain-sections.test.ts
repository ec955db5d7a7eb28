import { expect, test } from 'vitest'
import type { LunduanItem } from '@contracts/bazi/lunduan'
import { getItemRank, parentGroups, scrollSections, upcomingKeyYears } from './domain-sections'

const item = (place: string, text: string, more: Partial<LunduanItem> = {}): LunduanItem => {
  const [domain = '', subCategory = ''] = place.split('.')
  return {
    domain,
    subCategory,
    heading: '',
    text,
    title: '',
    timing: '',
    actionAdvice: '',
    source: '',
    basis: [],
    verdict: 'zhong',
    ...more,
  }
}

const headingsOf = (items: LunduanItem[]) =>
  scrollSections(items, []).flatMap(({ subSections }) =>
    subSections.map(({ title, items, topicGroups }) => [
      title,
      items.length,
      topicGroups.map((group) => `${group.title} ${group.items.length}`),
    ]),
  )

test('a warning with a time comes before praise from the constellations', () => {
  const warning = item('wealth.risk', '忌'.repeat(120), { verdict: 'xiong', timing: '2030年' })
  expect(getItemRank(warning)).toBeCloseTo(38.8)
  expect(getItemRank(item('study.exam', '吉'.repeat(50), { verdict: 'ji', source: '二十八宿' }))).toBeCloseTo(
    8.5,
  )
})

test('five statements of one heading are divided by topic, four are not, nor five of one topic', () => {
  const health = ['养肝护心', '心悸', '胃寒', '肺气', '早睡'].map((text) => item('health.body', text))
  expect(headingsOf(health)).toEqual([
    [
      '先天体质与五行脏腑',
      5,
      ['肝胆·筋目(木) 1', '心脑·血脉(火) 1', '脾胃·消化(土) 1', '肺·皮肤(金) 1', '综合研判 1'],
    ],
  ])
  expect(headingsOf(health.slice(1))).toEqual([['先天体质与五行脏腑', 4, []]])
  expect(headingsOf(Array.from({ length: 5 }, () => item('health.body', '胃')))).toEqual([
    ['先天体质与五行脏腑', 5, []],
  ])
})

test('of many statements without a topic each kind of rule makes a group, the largest first', () => {
  const of = (count: number, source: string) =>
    Array.from({ length: count }, () => item('career.path', '……', { source }))
  expect(headingsOf([...of(4, '大运分析'), ...of(16, '我派')])).toEqual([['职业方向与适合行业', 20, []]])
  expect(headingsOf([...of(4, '大运分析'), ...of(17, '我派')])[0]![2]).toEqual([
    '其他·我派 17',
    '其他·大运 4',
  ])
})

test('a statement under no known heading is still shown', () =>
  expect(headingsOf([item('study.luck', '甲'), item('study.exam', '乙')])).toEqual([
    ['考试运与学历发展', 1, []],
    ['补充断语', 1, []],
  ]))

test('of the years of a star the next four are shown, and 运程 exists for them alone', () => {
  const star = (...years: number[]) => ({
    type: 'taohua',
    label: '桃花',
    years: years.map((year) => ({ year, ganZhi: '', reason: `${year}` })),
  })
  const rows = upcomingKeyYears([star(2019, 2026, 2027, 2030, 2031, 2035), star(2019)], 2026)
  expect(rows.map(({ reason, years }) => [reason, ...years.map(({ year }) => year)])).toEqual([
    ['2026', 2026, 2027, 2030, 2031],
  ])
  expect(
    parentGroups(scrollSections([], rows)).map(({ label, totalCount }) => `${label} ${totalCount}`),
  ).toEqual(['运势走向 1'])
})

test('the years of a life are listed one after the other, whatever they bring', () => {
  const years = ['2056年', '2037年', '2106年'].map((timing, at) =>
    item('fortune.keyyear', timing, { timing, verdict: at ? 'xiong' : 'ji' }),
  )
  const [section] = scrollSections(years, [])
  expect(section!.subSections[0]!.items.map(({ text }) => text)).toEqual(['2037年', '2056年', '2106年'])
})
