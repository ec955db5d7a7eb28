import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages, type OpenPage } from '@/host/pages'
import { clearToken } from '@/services/api/tokens'
import { applyRecordMappings } from '@/services/records/history-remap'
import { captureSession, safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import AiChat from './ai-chat.vue'

const birth = (id: unknown, name: string) => ({ id, name, birthTime: '1990年5月6日 08时30分' })
/** Twins: all that tells them apart is the record. */
const records = [birth('old', '林一'), birth('9', '林二')]

let chartPage: OpenPage
let answer: (answer: ScriptedAnswer) => void

beforeEach(() => {
  openDeviceAt('http://localhost', memoryStorage())
  signInAs(1)
  safeSet('baziHistory', records)
  const chart = {
    $data: { historyStorageKey: 'baziHistory', historyRecordId: 'old', aiChatHistory: [] as unknown[] },
    getAiPanData: () => ({ sizhu: { year: '庚午' }, birthTime: records[0]!.birthTime }),
    setData: (patch: object) => Object.assign(chart.$data, patch),
  }
  chartPage = { route: 'pages/bazi-result/bazi-result', options: {}, vm: chart } as unknown as OpenPage
  vi.spyOn(pages, 'below').mockReturnValue(chartPage)
  // A prompt to log in leaves for the profile tab a moment later, maybe after its test has ended.
  vi.spyOn(pages, 'switchTab').mockImplementation(() => {})
  const server = scriptedHttp(({ url }) =>
    url.endsWith('/ai/analyze') ? new Promise((done) => (answer = done)) : { body: { code: 0, data: {} } },
  )
  useFake(http, server)
})

function ask(question: string) {
  const page = openPage<InstanceType<typeof AiChat>>(AiChat, { panType: 'bazi' })
  vi.spyOn(pages, 'stack').mockReturnValue([chartPage, { options: {}, vm: page.vm } as unknown as OpenPage])
  page.vm.aiQuestion = question
  page.vm.onSendQuestion()
  return page
}
const said: ScriptedAnswer = {
  body: { code: 0, msg: '', data: { analysis: '**秋天**', model: '', id: '3' } },
}
const chatOf = (id: unknown) =>
  safeGet<{ id: unknown; aiChatHistory?: { content: string }[] }[]>('baziHistory', [])
    .find((record) => String(record.id) === String(id))
    ?.aiChatHistory?.map(({ content }) => content)

test.each([
  ['its question beside its name', { title: '春风化雨', matter: '开店' }, { 事项: '开店', 盘面: '春风化雨' }],
  ['its name alone, when nothing was asked', { title: '宿曜 · 角宿' }, { 盘面: '宿曜 · 角宿' }],
  ['whose it is', { name: '林晓雯', title: '林晓雯' }, { 姓名: '林晓雯' }],
])('a chart is told by %s', (_, chart, told) => {
  Object.assign(chartPage.vm!, { getAiPanData: () => ({ ...chart, entry: { line: 2 } }) })
  const { summary } = openPage<InstanceType<typeof AiChat>>(AiChat, { panType: 'yuzhishu' }).vm
  expect(Object.fromEntries(summary)).toEqual({ 类型: '预知术', ...told })
})

test('an answer reaches the record that the server has numbered anew meanwhile', async () => {
  const { vm } = ask('何时成家？')
  const mapping = { kind: 'history' as const, type: 'bazi', oldId: 'old', newId: '42' }
  applyRecordMappings([mapping], [{ type: 'bazi', id: 'old', data: records[0]! }], captureSession())
  answer(said)
  await vi.waitFor(() => expect(vm.aiAnalyzing).toBe(false))
  expect(chatOf(42)).toEqual(['何时成家？', '秋天'])
  expect(chatOf(9)).toBeUndefined()
})

test('whoever signs in while the model writes gets neither question nor answer', async () => {
  const { vm, run } = ask('何时成家？')
  signInAs(2)
  run('onShow')
  answer(said)
  await flushPromises()
  expect(vm.aiChatHistory).toEqual([])
  expect(vm.panData).toBeNull()
  run('onUnload')
  expect((chartPage.vm as unknown as { $data: { aiChatHistory: unknown[] } }).$data.aiChatHistory).toEqual([])
  expect(safeGet('baziHistory')).toBeUndefined()
})

test('a refusal leaves the question in the field, and is no part of the kept chat', async () => {
  const { vm, run } = ask('何时成家？')
  answer({ status: 503, body: { code: 503, msg: '暂时不能解读', data: { isFinal: true } } })
  await vi.waitFor(() => expect(vm.aiAnalyzing).toBe(false))
  expect(vm.aiChatHistory.map(({ content }) => content)).toEqual(['何时成家？', '暂时不能解读'])
  expect([vm.aiQuestion, vm.aiCanRetry]).toEqual(['何时成家？', false])
  run('onUnload')
  expect(chartPage.vm!.$data).toMatchObject({ aiChatHistory: [{ content: '何时成家？' }] })
})

test('a login that ends while the model is asked leads to a new one, and the question waits', async () => {
  const { vm, run } = ask('何时成家？')
  const toast = vi.fn()
  useFake(feedback, { toast })
  clearToken()
  answer({ status: 401, body: { code: 401 } })
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith('登录已失效，请重新登录'))
  expect(vm.aiAnalyzing).toBe(false)
  run('onUnload')
  signInAs(1)
  expect(openPage<InstanceType<typeof AiChat>>(AiChat, { panType: 'bazi' }).vm.aiQuestion).toBe('何时成家？')
})
