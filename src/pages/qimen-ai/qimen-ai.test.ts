import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { pages, type OpenPage } from '@/host/pages'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import QimenAi from './qimen-ai.vue'

const moment = { year: 2026, month: 6, day: 29, hour: 9, minute: 5 }
const sizhu = { year: '丙午', month: '甲午', day: '甲戌', hour: '己巳' }
const dateStr = '2026年6月29日 09时05分'

/** What the server remembers of charts with the same pillars. */
let remembered: object[]

beforeEach(() => {
  openDeviceAt('http://localhost', memoryStorage())
  signInAs(1)
  remembered = []
  const server = scriptedHttp(({ url }) => {
    const isQuestion = url.endsWith('/ai/analyze')
    const data = isQuestion ? { analysis: '**可成**', model: '', id: '3' } : { list: remembered }
    return { body: { code: 0, msg: '', data } }
  })
  useFake(http, server)
})

async function open(matter: string, recordId: unknown = 1) {
  const state = { historyStorageKey: 'qimenHistory', historyRecordId: recordId, matter, consultMode: '远测' }
  const chart = {
    $data: state,
    getAiPanData: () => ({
      ...moment,
      dateStr,
      gender: '男',
      panMode: '时盘',
      chartInfo: { sizhu, juNum: '7', yinYangDun: '阳遁' },
      palaces: [{ id: 1, star: '蓬' }],
    }),
    setData: (patch: object) => Object.assign(state, patch),
  }
  vi.spyOn(pages, 'below').mockReturnValue({ options: {}, vm: chart } as unknown as OpenPage)
  const { vm } = openPage<InstanceType<typeof QimenAi>>(QimenAi)
  await flushPromises()
  return { vm, state }
}

async function ask(vm: InstanceType<typeof QimenAi>, question: string) {
  vm.targetGender = '女'
  vm.aiQuestion = question
  vm.onSendQuestion()
  await vi.waitFor(() => expect(vm.aiAnalyzing).toBe(false))
}
const cases = () => safeGet<Record<string, unknown>[]>('qimenCaseList', [])

test('a second question neither renames the matter nor makes a second case', async () => {
  safeSet('qimenHistory', [{ ...moment, id: 1, matter: '合伙开店' }])
  const { vm, state } = await open('合伙开店')
  await ask(vm, '能成吗？')
  await ask(vm, '几月签约？')
  expect(cases()).toMatchObject([{ historyRecordId: 1, matter: '合伙开店', aiQuestion: '几月签约？' }])
  expect(safeGet('qimenHistory')).toMatchObject([{ matter: '合伙开店', hasCase: true, hasAiAnalysis: true }])
  expect(state).toMatchObject({ matter: '合伙开店', aiResult: '**可成**' })
})

test('a chart without a record and a matter takes the first question, and has one case too', async () => {
  const { vm } = await open('', '')
  await ask(vm, '能成吗？')
  await ask(vm, '几月签约？')
  expect(cases()).toMatchObject([{ matter: '能成吗？', aiQuestion: '几月签约？' }])
})

test('what was said on another minute of the same double hour isn’t taken over', async () => {
  const reading = { id: '5', question: '旧问', ai_response: '旧答', pan_type: 'qimen', created_at: '' }
  safeSet('qimenHistory', [{ ...moment, id: 1 }])
  remembered = [{ ...reading, pan_data: { dateStr: '2026年6月29日 10时40分' } }]
  expect((await open('')).vm.aiChatHistory).toEqual([])
  remembered = [{ ...reading, pan_data: { dateStr } }]
  const { vm } = await open('')
  expect(vm.aiChatHistory.map(({ content }) => content)).toEqual(['旧问', '旧答'])
})
