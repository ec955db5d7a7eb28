import { beforeEach, expect, test } from 'vitest'
import { memoryStorage } from '@/host/fakes'
import type { OpenPage } from '@/host/pages'
import { safeSet } from '@/utils/storage/safe-storage'
import { compute as heluo } from '../../../server/compute/heluo-lisu.ts'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { formatAiContent } from '@/utils/readings/answer-text'
import { chartKeyOf, takeChart } from './intake'

beforeEach(() => {
  openDeviceAt('http://localhost', memoryStorage())
  signInAs(1)
})

const pageOf = (data: object, more: object = {}, options = {}) =>
  ({ options, vm: { $data: data, ...more } }) as unknown as OpenPage

const pan = (birthTime: string) => ({ birthTime, gender: '男', sizhu: { year: '庚午' } })

test('nothing can be asked without a chart', () => {
  expect(takeChart(undefined, 'bazi')).toBeNull()
  expect(takeChart(pageOf({}, { getAiPanData: () => null }), 'bazi')).toBeNull()
  expect(takeChart(pageOf({}, { getAiPanData: () => ({ typeName: '八字', sizhu: {} }) }), 'bazi')).toBeNull()
})

test('a chart is known by its record, and one without a record by what was entered', () => {
  safeSet('baziHistory', [{ id: 7, aiChatHistory: [{ type: 'user', content: '旧问题', time: '09:00' }] }])
  const own = { historyStorageKey: 'baziHistory', historyRecordId: 7, aiChatHistory: [] }
  const recorded = takeChart(pageOf(own, { getAiPanData: () => pan('1990年') }), 'bazi')!
  expect(recorded.aiChatHistory).toMatchObject([{ content: '旧问题' }])
  expect(chartKeyOf(recorded)).toBe('baziHistory:7')
  // The page has stepped on to another hour and let go of its record.
  const left = { ...own, historyRecordId: '' }
  const keyOf = (birthTime: string, matter: string) =>
    chartKeyOf(takeChart(pageOf(left, { getAiPanData: () => ({ ...pan(birthTime), matter }) }), 'bazi')!)
  expect(keyOf('辰时', '')).toBe(keyOf('辰时', '求财'))
  expect(keyOf('辰时', '')).not.toBe(keyOf('巳时', ''))
})

test('what was asked of one type of people isn’t shown under another', () => {
  const keyOf = (mbtiType: string) =>
    chartKeyOf(takeChart(pageOf({}, { getAiPanData: () => ({ mbtiType, name: '' }) }), 'mbti')!)
  expect(keyOf('INTJ')).not.toBe(keyOf('ENFP'))
})

test('a man and a woman with the same four pillars, whose charts have no record, have a chat each', async () => {
  const keyOf = async (gender: string) => {
    const pillars = { yearGZ: '甲寅', monthGZ: '甲戌', dayGZ: '己卯', hourGZ: '壬申' }
    const chart = await heluo({ ...pillars, gender }, {} as never)
    return chartKeyOf(takeChart(pageOf({}, { getAiPanData: () => chart as never }), 'heluo-lisu')!)
  }
  expect(await keyOf('男')).not.toBe(await keyOf('女'))
})

const methods = [
  ['a page that names what came out', 'personality', { typeName: '指挥官', mbtiType: 'ENTJ' }, '性格测试'],
  ['one that casts in several ways', 'liuren', { typeName: '阴盘六壬', siKe: ['甲子'] }, '阴盘六壬'],
  ['one that says nothing', 'wuyun', { currentAnalysis: '太过' }, '五运六气'],
] as const
for (const [name, panType, chart, method] of methods)
  test(`the model is told the method by which was cast: ${name}`, () => {
    const handed = pageOf({}, { getAiPanData: () => chart })
    expect(takeChart(handed, panType)!.panData.typeName).toBe(method)
  })

test.each(['jinkue', 'liuren'])('the chat about a lesson of %s names the question', (panType) => {
  const lesson = { typeName: '大六壬', matter: '开店', dateStr: '2027年1月2日', siKe: ['甲子'] }
  const handed = takeChart(pageOf({}, { getAiPanData: () => lesson }), panType)
  expect(handed).toMatchObject({ panTitle: '开店', panInfo: '2027年1月2日' })
})

test('the model is told nothing of a page that doesn’t say what it hands over', () => {
  const data = { resultText: '上吉', clientPhone: '13900001111' }
  const getAiPanData = () => {
    throw new Error('not yet')
  }
  expect(takeChart(pageOf(data), 'xunwu')).toBeNull()
  expect(takeChart(pageOf(data, { getAiPanData }), 'xunwu')).toBeNull()
})

const answers = [
  ['headings, bold words and numbers', '## 结论\n**可以**成\n1. 先等\n- 再谈', '结论\n可以成\n先等\n• 再谈'],
  ['star bullets', '* 财星旺\n* 官星弱', '• 财星旺\n• 官星弱'],
  ['a product', '三 * 四 * 五', '三 * 四 * 五'],
  ['nothing but code', '```\nx\n```', ''],
] as const
for (const [name, markdown, text] of answers)
  test(`an answer with ${name} is kept without marks`, () => expect(formatAiContent(markdown)).toBe(text))
