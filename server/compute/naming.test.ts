// @vitest-environment node
import { expect, test } from 'vitest'
import { readCombinedNames, readNamingPage, readXuanzi } from '../../contracts/naming/proposals.ts'
import type { Call } from '../frame/call.ts'
import { poemLines } from '../methods/naming/poem-lines.ts'
import { compute } from './naming.ts'

const basicOf = (pillars: string) => {
  const [yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, timeGan, timeZhi] = pillars.replaceAll(' ', '')
  return { yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, timeGan, timeZhi }
}

const child = { surname: '陈', gender: 1, basic: basicOf('壬寅 癸卯 庚申 辛巳') }

const ask = (input: object): unknown =>
  JSON.parse(JSON.stringify(compute({ ...child, category: 'baby-boy', ...input }, {} as Call)))
const page = (input: object) => readNamingPage(ask({ action: 'page', ...input }))
const namesOf = (input: object) => page(input).nameList.map(({ name }) => name)

const company = { category: 'company', industry: '教育培训', brandTone: '大气' }

test('a child gets the same fifty different names each time', () => {
  const names = namesOf({})
  expect(new Set(names).size).toBe(50)
  expect(namesOf({})).toEqual(names)
})

const stage = { category: 'stage-name', originalName: '陈晓明', stageNameStyle: 'literary' }

test.each('大气 文雅 创新 传统 国际化 亲和 科技 高端'.split(' '))(
  'a company can leaf through fifty names, %s',
  (brandTone) => expect(new Set(namesOf({ ...company, brandTone })).size).toBe(50),
)

test('no two names of a list sound the same when they are called', () => {
  // As 依诺 and 伊诺, 婉宁 and 宛宁 do.
  for (const asked of [{}, { category: 'baby-girl', gender: 2 }]) {
    const called = page(asked).nameList.map(({ pinyin }) => pinyin.join(' '))
    expect(new Set(called).size).toBe(50)
  }
})

test.each([
  ['another surname', {}, { surname: '吴' }],
  ['another birth', {}, { basic: basicOf('甲辰 丙寅 戊戌 辛酉') }],
  ['the other sex', {}, { category: 'baby-girl', gender: 2 }],
  ['another present name', stage, { ...stage, originalName: '陈国栋' }],
  ['another style', stage, { ...stage, stageNameStyle: 'catchy' }],
  ['another industry', company, { ...company, industry: '金融投资' }],
  ['another tone', company, { ...company, brandTone: '科技' }],
])('%s gets other names', (_, one, other) => expect(namesOf(other)).not.toEqual(namesOf(one)))

test.each([
  ['a baby', { industry: '教育培训', brandTone: '科技', originalName: '陈晓明' }, {}],
  ['a company', { ...company, originalName: '陈晓明' }, company],
])('what was once entered for something else changes nothing for %s', (_, one, other) =>
  expect(namesOf(one)).toEqual(namesOf(other)),
)

test('no name sounds like a word that people laugh at', () => {
  // 吴 sounds like "without": 吴德, 吴知.
  const names = namesOf({ surname: '吴' }).join(' ')
  expect(names).not.toMatch(/(^| )[德知志智]/)
  // 黄书航 begins with smut, 孙子航 with an insult.
  expect(namesOf({ surname: '黄' }).join(' ')).not.toMatch(/(^| )书/)
  expect(namesOf({ surname: '孙' }).join(' ')).not.toMatch(/(^| )[子梓]/)
  // 玉婷 sounds like a pill against pregnancy.
  expect(
    readCombinedNames(ask({ action: 'combine', ming2: ['玉'], ming3: ['婷'] }))[0]!.tabooWarnings,
  ).toEqual(['听来像“毓婷”'])
  expect(
    readCombinedNames(ask({ action: 'combine', surname: '吴', ming2: ['德'], ming3: ['明'] }))[0],
  ).toMatchObject({ name: '吴德明', chars: ['德', '明'], tabooWarnings: ['听来像“无德”'] })
})

test.each([
  ['范', 2, /(^| )[彤桐童]/, '饭桶'],
  ['史', 2, /(^| )[菲霏]/, '是非'],
  ['殷', 2, /(^| )[静婧菁]/, 'a part of the body'],
  ['毕', 1, /(^| )云/, '避孕'],
  ['杜', 2, /(^| )[紫梓子]/, '肚子'],
  ['高', 2, /(^| )[婉宛琬]/, 'another part of it'],
  ['魏', 2, /(^| )妍/, '胃炎'],
  ['姜', 2, /(^| )诗/, '僵尸'],
  ['黎', 1, /(^| )[亦奕]/, '离异'],
  ['王', 2, /(^| )菲( |$)/, 'a singer'],
  ['李', 1, /(^| )宁( |$)/, 'a gymnast'],
  ['胡', 1, /(^| )志明( |$)/, 'a president'],
])('no child called %s (sex %i) gets %s: %s', (surname, gender, pattern) => {
  const category = gender === 1 ? 'baby-boy' : 'baby-girl'
  const births = ['壬寅 癸卯 庚申 辛巳', '甲辰 丙寅 戊戌 辛酉', '庚午 辛巳 甲戌 戊辰', '乙巳 丁亥 壬子 癸卯']
  for (const pillars of births)
    expect(namesOf({ surname, gender, category, basic: basicOf(pillars) }).join(' ')).not.toMatch(pattern)
})

test('a name that people laugh at has no good score, however well its characters suit', () => {
  const names = readCombinedNames(ask({ action: 'combine', surname: '范', ming2: ['仁', '俊'], ming3: [] }))
  expect(names.map(({ name }) => name)).toEqual(['范俊', '范仁'])
  expect(names[1]!.score).toBeLessThanOrEqual(55)
})

test('a name that sounds like failure leads no list, however well its characters suit', () => {
  const names = readCombinedNames(ask({ action: 'combine', surname: '吴', ming2: ['城', '玉'], ming3: [] }))
  expect(names.map(({ name }) => name)).toEqual(['吴玉', '吴城'])
  expect(names[1]!.score).toBeGreaterThan(names[0]!.score)
})

test('children of one year get different names first', () => {
  const births = ['丙午 庚寅 庚申 辛巳', '丙午 癸巳 戊戌 辛酉', '丙午 丙申 甲戌 戊辰', '丙午 己亥 壬子 癸卯']
  const firsts = [...'王李张刘陈杨赵周徐朱'].flatMap((surname) =>
    births.map((pillars) => namesOf({ surname, basic: basicOf(pillars) })[0]),
  )
  const most = Math.max(...firsts.map((name) => firsts.filter((other) => other === name).length))
  expect(most).toBeLessThan(firsts.length / 4)
})

test('each trade has names of its own', () => {
  const { industryGroups } = ask({ action: 'meta' }) as { industryGroups: Record<string, { name: string }[]> }
  const trades = Object.values(industryGroups).flat()
  const lists = trades.map(({ name: industry }) => new Set(namesOf({ ...company, industry })))
  expect(lists.length).toBe(35)
  for (const [at, names] of lists.entries())
    for (const others of lists.slice(0, at))
      expect([...names].filter((name) => others.has(name)).length).toBeLessThan(30)
})

test('no founder is offered the name of a firm that everybody knows', () => {
  const { industryGroups } = ask({ action: 'meta' }) as { industryGroups: Record<string, { name: string }[]> }
  for (const { name: industry } of Object.values(industryGroups).flat())
    expect(namesOf({ ...company, industry }).join(' ')).not.toMatch(/娇兰|途安|丰田|讯飞|凯悦|创维|锐捷|远洋/)
})

test('picked characters are joined to whole names, the best first', () => {
  const pairs = readCombinedNames(ask({ action: 'combine', ming2: ['沐', '浩'], ming3: ['辰', '然'] }))
  expect(pairs.map(({ name }) => name).sort()).toEqual(['陈沐然', '陈沐辰', '陈浩然', '陈浩辰'])
  expect(pairs.map(({ score }) => score)).toEqual(
    pairs.map(({ score }) => score).sort((one, other) => other - one),
  )
  const single = readCombinedNames(ask({ action: 'combine', ming2: ['沐'], ming3: [] }))
  expect(single.map(({ name }) => name)).toEqual(['陈沐'])
})

test('each offered character stands in the group of a part that it has', () => {
  const { positions, maxPick } = readXuanzi(ask({ action: 'xuanzi' }))
  expect([positions.map(({ key }) => key), maxPick]).toEqual([['ming2', 'ming3'], 20])
  // A tiger likes water.
  const water = positions[0]!.groups.find(({ reason }) => reason.includes('“水”'))!
  expect(water.chars.map(({ c }) => c)).toEqual(expect.arrayContaining(['沐', '浩', '泽']))
})

test('a name from a poem stands in its line, in this order and close together', () => {
  const stray = poemLines.filter(
    ({ name, line }) => !new RegExp(`${name[0]}[^，。？、]{0,2}${name[1]}`).test(line),
  )
  expect(stray).toEqual([])
  expect(new Set(poemLines.map(({ name }) => name)).size).toBe(poemLines.length)
})

test.each([
  ['no surname', { action: 'page', surname: '' }],
  ['a surname in letters', { action: 'page', surname: 'Tom' }],
  ['pillars that do not exist', { action: 'page', basic: basicOf('甲丑 丙寅 戊戌 辛酉') }],
  ['too many picks', { action: 'combine', ming2: [...'一二三四五六七八九十甲乙丙丁戊己庚辛壬癸子'] }],
  ['no picks', { action: 'combine', ming2: [] }],
  ['an unknown question', { action: 'toString' }],
])('%s is refused in words', (_, input) => expect(() => ask(input)).toThrow(/[\u4e00-\u9fff]/))
