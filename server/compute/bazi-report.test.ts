// @vitest-environment node
import { expect, test } from 'vitest'
import { readBaziReport, readLunduanV3, type LunduanAnswer } from '../../contracts/bazi/lunduan.ts'
import type { Call } from '../frame/call.ts'
import { routes } from '../rest/judgement.ts'
import { compute } from './bazi-report.ts'
import { compute as computeReading } from './bazi-lunduan-v3.ts'

/** A woman of 2000-01-09 04:00, as the result page sends her. */
const basic = {
  yearGan: '己',
  yearZhi: '卯',
  monthGan: '丁',
  monthZhi: '丑',
  dayGan: '丙',
  dayZhi: '寅',
  timeGan: '庚',
  timeZhi: '寅',
  unknownHour: false,
}
const daYun = ['戊寅', '己卯', '庚辰'].map((pillar, at) => ({
  pillar,
  startYear: 2008 + at * 10,
  endYear: 2017 + at * 10,
  startAge: 9 + at * 10,
  endAge: 18 + at * 10,
  isCurrent: at === 1,
}))
const input = { basic, gender: 0, daYun, nowYear: 2026 }

const call = {} as Call
const reportOf = (body: Record<string, unknown>) => readBaziReport(compute(body, call)).report

test('the report says what the screens say, and on what it rests', () => {
  const report = reportOf({ ...input, name: '李四', birthTime: '2000-01-09 04:00', reportVersion: 3 })
  const { summary, sections, liunian } = readLunduanV3(computeReading(input, call))
  for (const text of [
    ...summary,
    ...sections.flatMap(({ items }) => items.map((item) => item.text)),
    ...liunian.map(({ focus }) => focus),
  ])
    expect(report).toContain(text)
  expect(report).toMatch(/己卯 2018–2027年，19岁起：.* ← 当前/)
})

test('the references have no luck periods of their own and take those of the judgement', () => {
  const lunduanResult = routes[0]!.handle({ body: input as Record<string, unknown> } as Call) as LunduanAnswer
  const report = reportOf({ basic, gender: 0, nowYear: 2026, lunduanResult, reportScope: 'reference' })
  expect(report).toMatch(/^命书综述/)
  expect(report).toContain('【大运总览与运势周期】')
  expect(report).not.toContain('【定真经】')
})
