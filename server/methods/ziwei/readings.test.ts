// @vitest-environment node
import { expect, test } from 'vitest'
import { readZiweiKnowledge, readZiweiSayings } from '../../../contracts/ziwei/readings.ts'
import type { ZiweiDestinyBook } from '../../../contracts/ziwei/destiny-book.ts'
import { compute } from '../../compute/ziwei-jieshuo.ts'
import { compute as mingshu } from '../../compute/ziwei-mingshu-view.ts'
import { Refusal, type Call } from '../../frame/call.ts'
import { readZiweiBoard } from './board.ts'
import { shortPalaceName } from './ring.ts'
import { readRunningPalaces } from './running-palaces.ts'
import { sayingsOf } from './sayings.ts'
import { ziweiView } from './view.ts'

const viewOf = (birth: object) =>
  ziweiView({ birthDate: '1977-06-20', birthHour: 4, sex: 1, horoscopeDate: '2026-5-5', ...birth })

const knowledgeOf = (chart: object) => readZiweiKnowledge(compute({ ctx: chart }, {} as Call))

function sayings(birth: object) {
  const { palaces, horoscope } = viewOf(birth)
  const board = readZiweiBoard(palaces, 'default')
  return readZiweiSayings(sayingsOf(board, readRunningPalaces(board, horoscope)))
}

const hours = Array.from({ length: 12 }, (_, at) => ({ birthHour: at * 2 }))

test('twelve births of one day are twelve different people', () => {
  const told = hours.map((hour) => knowledgeOf(viewOf(hour)).interpretData!.chartInsights.plainSummary)
  expect(new Set(told.map(([first]) => first)).size).toBe(12)
  for (const sentences of told) expect(sentences.length).toBeGreaterThanOrEqual(4)
})

test('each saying names a star and a palace, and each star stands where it is said to', () => {
  for (const hour of hours) {
    const { palaces } = viewOf(hour)
    for (const [title, said] of Object.entries(sayings(hour).palaceDuanyu)) {
      const { majorStars, minorStars } = palaces.find(({ name }) => `${shortPalaceName(name)}宫` === title)!
      const names = [...majorStars, ...minorStars].map(({ name }) => name)
      for (const { category, name, description } of said) {
        // A note on the time that is told stands for all below it.
        if (category === '提示') continue
        expect(description).toContain(title)
        if (category === '辅星' || category === '生年四化') expect(names).toContain(name.slice(0, 2))
        if (category === '主星' && !majorStars.length) expect(description).toContain('借对宫')
      }
    }
  }
})

test('of the four that a year of 丁 changes, 忌 alone is a bad one', () => {
  const { sihuaList } = knowledgeOf(viewOf({})).interpretData!
  expect(sihuaList.map(({ star, tag, nature }) => star + tag + nature)).toEqual([
    '太阴禄吉',
    '天同权吉',
    '天机科吉',
    '巨门忌凶',
  ])
})

test('what runs is read by the palaces of the birth', () => {
  const { yunshiData, monthlyData } = knowledgeOf(viewOf({}))
  const { decadalInfo, yearlyInfo, xiaoxianInfo } = yunshiData!
  expect([decadalInfo!.stemBranch, decadalInfo!.palaceName, decadalInfo!.mainStarName]).toEqual([
    '壬子',
    '财帛宫',
    '武曲、天府',
  ])
  expect(decadalInfo!.stemOverview!.sihua.map(({ star, type }) => star + type)).toEqual([
    '天梁禄',
    '紫微权',
    '左辅科',
    '武曲忌',
  ])
  // Counted from 财帛, 官禄 is what 命宫 is at birth.
  expect(decadalInfo!.palaceEffect!.career).toMatch(/本命命宫，有紫微/)
  expect([yearlyInfo!.stemBranch, xiaoxianInfo!.palaceName]).toEqual(['丙午', '官禄宫'])
  // The third month lies in 午, whatever its own branch.
  expect([monthlyData!.stemBranch, monthlyData!.palaceName]).toEqual(['壬辰', '福德宫'])
})

test('nobody is told of the work and love of a child of five', () => {
  const { decadalInfo, yearlyInfo } = knowledgeOf(viewOf({ birthDate: '2022-08-09' })).yunshiData!
  for (const effect of [decadalInfo!.palaceEffect!, yearlyInfo!.stemEffect!])
    expect([effect.career, effect.wealth, effect.love]).toEqual(['', '', ''])
})

test('nobody finds a trade for a man of eighty-six', () => {
  const { decadalInfo } = knowledgeOf(viewOf({ birthDate: '1940-08-09' })).yunshiData!
  expect(decadalInfo!.palaceEffect!.career).toBe('')
  expect(decadalInfo!.palaceEffect!.health).not.toBe('')
})

test('a woman of ninety-four hears nothing of superiors, exams and trades', () => {
  for (const hour of hours) {
    const { yunshiData, monthlyData } = knowledgeOf(viewOf({ ...hour, birthDate: '1933-06-20' }))
    expect(JSON.stringify([yunshiData, monthlyData])).not.toMatch(/上司|考试|长辈|求财|客户|事业|创业|合伙/)
  }
})

test('the method of 河洛 answers from the ninth palace', () => {
  const { qishuwei, sanxiong, zhuanji } = sayings({}).heluoJifa!
  expect(qishuwei[0]!.description).toMatch(/官禄宫（戊干）：天机化忌入兄弟宫，落在兄友线/)
  expect(qishuwei[1]!.description).toMatch(/命宫（甲干）：太阳化忌入子女宫，落在父疾线/)
  expect(sanxiong[0]!.description).toMatch(/子女宫.*田宅宫.*财帛宫/)
  expect(zhuanji[0]!.description).toMatch(/官禄宫.*兄弟宫/)
})

test('a chart that nothing runs over is read without times, and half a chart is refused', () => {
  const view = viewOf({})
  const { interpretData, yunshiData, monthlyData } = knowledgeOf({ ...view, horoscope: null })
  expect([interpretData!.soulStars.length, yunshiData, monthlyData]).toEqual([2, null, null])
  expect(() => knowledgeOf({ ...view, palaces: view.palaces.slice(1) })).toThrow(Refusal)
})

test('this year, decade and month of a child are about his play, his school and his family', () => {
  for (const hour of hours) {
    const chart = viewOf({ ...hour, birthDate: '2025-06-20' })
    const { yunshiData, monthlyData } = knowledgeOf(chart)
    expect(JSON.stringify([yunshiData, monthlyData])).not.toMatch(/感情|配偶|伴侣|求财|客户|上司|事业|创业/)
    const love = sayings({ ...hour, birthDate: '2025-06-20' }).palaceDuanyu.夫妻宫!
    expect(love[0]!.description).toBe('年纪还小，这里说的是长大以后。')
  }
})

test('the life book says nothing twice', () => {
  const chart = viewOf({})
  const { chapters } = mingshu({ payload: chart }, {} as Call) as ZiweiDestinyBook
  const lines = chapters.flatMap(({ blocks }) =>
    blocks.filter(({ t }) => t !== 'sub').map(({ text }) => text),
  )
  const twice = lines.filter((line, at) => line.length > 12 && lines.indexOf(line) !== at)
  expect(twice).toEqual([])
  const open = chapters.flatMap(({ blocks }) => blocks.filter(({ t }) => t !== 'fold'))
  expect(open.filter(({ text }) => /^.{1,3}宫.干?使/.test(text))).toEqual([])
})
