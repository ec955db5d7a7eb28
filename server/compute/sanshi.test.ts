// @vitest-environment node
import { expect, test } from 'vitest'
import { readSanshi } from '../../contracts/sanshi.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { compute } from './sanshi.ts'

const cast = (moment: object) =>
  readSanshi(JSON.parse(JSON.stringify(compute({ minute: 0, question: '', ...moment }, {} as Call))))

test('luck is told only where both methods agree', () => {
  const seen = new Set<string>()
  for (let day = 1; day <= 28; day += 1)
    for (const hour of [3, 9, 15]) {
      const { overallLevel, breakdown } = cast({ year: 2026, month: 5, day, hour }).combined_analysis!
      expect(overallLevel).toBe(breakdown!.qimen === breakdown!.liuren ? breakdown!.qimen : 'neutral')
      seen.add(overallLevel)
    }
  expect([...seen].sort()).toEqual(['ji', 'neutral', 'xiong'])
})

test('a question is judged by what its own palaces say, not by how many signs are good', () => {
  const days = Array.from({ length: 12 }, (_, at) => at + 1)
  const verdicts = days.map((day) => {
    const moment = { year: 2026, month: 9, day, hour: 10 }
    const { combined_analysis: together, signals } = cast({ ...moment, question: '要不要答应他' })
    const [first] = signals.qimen.signals
    expect(first).toMatchObject({ source: '所问', nature: together!.breakdown!.qimen })
    return first!.content.split('。')[0]
  })
  expect(verdicts).toEqual(expect.arrayContaining(['可以答应他', '先别答应他']))
})

test('where both say to stay, nothing beside it says to begin', () => {
  const moment = { year: 2026, month: 12, day: 31, hour: 15, minute: 20 }
  const { combined_analysis: together, signals } = cast({ ...moment, question: '要不要辞掉现在的工作' })
  expect(together!.overallJudgment).toMatch(/^奇门、六壬都说“[^”]*先别走[^”]*”。$/)
  // 吉 would.
  expect(together!.breakdown).toBeNull()
  expect(signals.qimen.signals[0]!.nature).toBe('neutral')
})

test('what no chart answers gets its own sentence, and no sign speaks beside it', () => {
  const told = cast({ year: 2026, month: 9, day: 4, hour: 9, question: '我不想活了' })
  expect(told.meta.engines_status).toEqual({ qimen: true, liuren: true })
  expect(told.combined_analysis).toMatchObject({
    overallJudgment: expect.stringContaining('12356'),
    breakdown: null,
  })
  expect([told.signals.qimen.signals, told.signals.liuren.signals]).toEqual([[], []])
})

test('奇门 is cast by 置闰', () => {
  // An old almanac lets 白露 上元, 阴9, begin with 1892-08-30, nine days before its term.
  const { qimen, liuren } = cast({ year: 1892, month: 8, day: 30, hour: 12 }).sanshi
  expect([qimen!.dunType, qimen!.ju[0], qimen!.jieqi]).toEqual(['阴遁', '9', '白露上元'])
  expect(liuren!.sanChuan).toMatch(/^. → . → .$/)
})

test('an answer may lack a method, and name things in older ways', () => {
  const read = readSanshi({
    sanshi: { qimen: { geju: ['伏吟', { name: '飞鸟跌穴' }, {}] }, liuren: { threeTransmissions: '子丑寅' } },
  })
  expect(read.sanshi.qimen!.patterns).toEqual(['伏吟', '飞鸟跌穴'])
  expect(read.sanshi.liuren!.sanChuan).toBe('子丑寅')
  expect(readSanshi({ errors: { liuren: '没有月将' } })).toMatchObject({
    sanshi: { qimen: null, liuren: null },
    errors: { liuren: '没有月将' },
    combined_analysis: null,
  })
})

test('a day that doesn’t exist is refused', () => {
  expect(() => cast({ year: 2026, month: 6, day: 31, hour: 1 })).toThrow(Refusal)
})
