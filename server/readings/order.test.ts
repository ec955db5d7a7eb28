// @vitest-environment node
import { afterEach, expect, test, vi } from 'vitest'
import { ziweiView } from '../methods/ziwei/view'
import { orderForChart } from './order'

afterEach(() => vi.useRealTimers())

const branches = [...'子丑寅卯辰巳午未申酉戌亥']

test('a long chart stays whole, and what was said about it gives way', () => {
  const { palaces } = ziweiView({ birthDate: '1977-06-20', birthHour: 4, sex: 1, horoscopeDate: '2026-5-5' })
  const said = Array.from({ length: 60 }, (_, at) => ({
    title: `第${at}章`,
    text: '命宫有主星。'.repeat(80),
  }))
  const { request } = orderForChart('ziwei', { palaces, said, question: '今年如何？' })
  expect(request.length).toBeLessThan(16_500)
  for (const branch of branches) expect(request).toContain(`"earthlyBranch":"${branch}"`)
})

test('the signs of a plate stay, whatever is said about each', () => {
  const said = { text: '此宫得生，宜静候时机。'.repeat(12) }
  const palaces = [...'坎坤震巽中乾兑艮离'].map((name) => ({
    name,
    star: `${name}星`,
    interpretation: {
      star: { name, said, more: [said, said, said] },
      door: { said, more: [said, said, said] },
    },
  }))
  const { request } = orderForChart('qimen', { palaces, question: '能成吗？' })
  expect(request.length).toBeLessThan(16_500)
  for (const { star } of palaces) expect(request).toContain(star)
})

test('a model isn’t told whose chart it reads, unless the name is the chart', () => {
  const person = { name: '林晓梅', gender: '女', birthTime: '1990年5月6日', stars: [{ name: '天机' }] }
  const told = (panType: string) => orderForChart(panType, { ...person, persons: [person] }).request
  expect(told('ziwei')).not.toContain('林晓梅')
  expect(told('ziwei')).toContain('天机')
  expect(told('name-analysis')).toContain('林晓梅')
  expect(orderForChart('tieban', { subject: '林晓梅', gender: '女' }).request).not.toContain('林晓梅')
  // Names are sought for a surname, whoever was picked for it.
  const sought = orderForChart('quming', { customerName: '林晓梅', surname: '林', gender: '女' }).request
  expect(sought).toContain('"surname":"林"')
  expect(sought).not.toContain('林晓梅')
  const members = [{ name: '林晓梅', role: '妻子', type: 'INTJ' }]
  const pair = orderForChart('mbti-match', { members, relation: { name: '望远与看路' } }).request
  expect(pair).toMatch(/妻子.*INTJ.*望远与看路/)
  expect(pair).not.toContain('林晓梅')
})

test('a matter is told once, beside the chart', () => {
  const matter = '搬去南方好吗'
  const chart = { matter, siwei: ['戊戌'], meta: { matter, matterKind: '出行' } }
  const { request } = orderForChart('jinkue', { ...chart, question: '何时动身？' })
  expect(request.split(matter)).toHaveLength(2)
  expect(request).toContain('出行')
})

test('a model is told which day it is in Beijing, so that it knows what “this year” means', () => {
  // An hour after midnight there, and three days after 立春 of 2026.
  vi.useFakeTimers({ now: Date.parse('2026-02-06T17:00:00Z') })
  expect(orderForChart('bazi', { dayGan: '庚', question: '今年如何？' }).request).toContain(
    '2026年2月7日，丙午年庚寅月',
  )
})
