// @vitest-environment node
import { expect, test } from 'vitest'
import { readSukuyoChart, readSukuyoMatch, sukuyoSceneGroups } from '../../contracts/sukuyo'
import type { Call } from '../frame/call'
import { compute } from './sukuyo'

const today = '2027-01-01'
const ask = (input: object) => compute({ today, ...input }, {} as Call)
const match = (a: string, b: string, more = {}) =>
  readSukuyoMatch(
    ask({ action: 'match', a: { date: a, name: '林一' }, b: { date: b, name: '陈二' }, ...more }),
  )

test('a chart begins with the birth lodge and with today', () => {
  // 三月初四 is 觜. 2027-01-01 is 冬月廿四, 23 days after 斗.
  const chart = readSukuyoChart(ask({ action: 'chart', date: '2026-04-20', name: ' ' }))
  expect(chart.person).toMatchObject({ name: '命主', lunarText: '农历三月初四', birthYao: '月' })
  expect(chart.input.name).toBe('命主')
  expect([chart.person.mansion.qin, chart.ring[0]!.name, chart.ring[9]!.role]).toEqual(['觜火猴', '觜', '业'])
  expect([chart.calendar.length, chart.calendar[0]!.date, chart.today.mansion]).toEqual([30, today, '房'])
  expect(chart.ring.filter((cell) => cell.today).map(({ name }) => name)).toEqual(['房'])
  expect(chart.ringGuide.flatMap(({ roles }) => roles.flatMap(({ mansions }) => mansions))).toHaveLength(27)
})

test('whoever is named first, two people have one relation, and only their roles change places', () => {
  // 27 days in a row meet every lodge but at most one.
  for (let day = 1; day <= 27; day += 1) {
    const other = `2026-05-${String(day).padStart(2, '0')}`
    const [there, back] = [match('2026-04-20', other), match(other, '2026-04-20')]
    expect([back.relation.family, back.relation.band, back.relation.verdict]).toEqual([
      there.relation.family,
      there.relation.band,
      there.relation.verdict,
    ])
    expect([back.relation.ab, back.relation.ba]).toEqual([there.relation.ba, there.relation.ab])
    expect(back.days.map(({ both }) => both)).toEqual(there.days.map(({ both }) => both))
    expect(there.guide.map(({ family }) => family)).toContain(there.relation.family)
  }
})

test('every scene has something of its own to say, and to the senior where there is one', () => {
  const scenes = sukuyoSceneGroups.flatMap((group) => group.scenes)
  const told = scenes.map(({ key, senior }) => {
    const { sections } = match('1986-04-20', '1990-05-01', { scene: key, senior: 'b' }).reading
    expect(sections.find((section) => section.key === 'senior')?.title).toBe(senior && `给陈二（${senior}）`)
    return sections.find((section) => section.key === 'scene')!.text
  })
  expect(new Set(told).size).toBe(16)
})

test('no scene falls silent, whatever the ages', () => {
  const scenes = sukuyoSceneGroups.flatMap((group) => group.scenes)
  for (const [one, other] of [
    ['2018-03-10', '1985'],
    ['1940-03-10', '1943'],
    ['1950-03-10', '2000'],
  ] as const)
    for (const { key } of scenes)
      // Days far enough apart to meet all six relations.
      for (const day of ['01', '04', '07', '11', '15', '19', '23', '26']) {
        const { sections } = match(one, `${other}-05-${day}`, { scene: key }).reading
        for (const { title, text } of sections) expect(text, `${one} ${key} ${title}`).not.toBe('')
      }
})

test('nobody is the elder of his own mother, whoever was marked', () => {
  const told = (scene: string, a: string, b: string) =>
    match(a, b, { scene, senior: 'a' }).reading.sections.find(({ key }) => key === 'senior')!.title
  expect(told('parent', '2006-04-20', '1975-05-01')).toBe('给陈二（长辈）')
  expect(told('teacher', '2015-04-20', '1990-05-01')).toBe('给陈二（师长）')
  // A grown-up may have a young teacher, and a client any age.
  expect(told('teacher', '1990-04-20', '1960-05-01')).toBe('给林一（师长）')
  expect(told('client', '1990-04-20', '1960-05-01')).toBe('给林一（客户）')
})

test('a baby has no views yet, and is told of as of later', () => {
  const { pairDetail, reading } = match('1965-04-20', '2026-05-03', { scene: 'parent' })
  expect(pairDetail.map(({ key, text }) => [key, text.startsWith('长大以后')])).toEqual([
    ['baby', false],
    ['ab', false],
    ['ba', true],
    ...pairDetail.slice(3).map(({ key }) => [key, false]),
  ])
  const ofBaby = reading.sections.filter(({ key }) => key.startsWith('b-'))
  expect(ofBaby.map(({ text }) => text.slice(0, 4))).toEqual(['长大以后', '长大以后'])
})

test('beside a child there is no love and no business, whatever was asked', () => {
  for (const scene of ['crush', 'spouse', 'ex', 'partner', 'inlaw']) {
    const { sceneName, input } = match('1985-04-20', '2018-05-01', { scene })
    expect([sceneName, input.scene]).toEqual(['综合', 'general'])
  }
  expect(match('1985-04-20', '2018-05-01', { scene: 'parent' }).sceneName).toBe('父母子女')
  expect(match('1985-04-20', '2008-12-31', { scene: 'crush' }).sceneName).toBe('暧昧追求')
})

const refused = [
  [{ action: 'chart', date: '2026-02-30' }, '2026年2月没有30日'],
  [{ action: 'chart', date: '' }, '出生日期缺失'],
  [{ action: 'match', a: { date: today }, b: { date: '' } }, '乙方出生日期缺失'],
  [{ action: 'match', a: { date: today }, b: { date: today }, scene: 'pet' }, '关系场景'],
  [{ action: 'fate' }, '暂不支持'],
] as const
for (const [input, reason] of refused)
  test(`refuses ${JSON.stringify(input)}`, () => expect(() => ask(input)).toThrow(reason))
