import { beforeEach, expect, test, vi } from 'vitest'
import { compute as calendar } from '../../../server/compute/calendar.ts'
import { compute as tuting } from '../../../server/compute/tuting.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { chartKeyOf, takeChart } from '@/pages/ai-chat/intake'
import { finishTyping, getHistoryRecords, saveHistoryRecord } from '@/utils/records/history-storage'
import { openPage } from '../../../tests/support/open-page'
import TutingResult from './tuting-result.vue'

const historyKey = 'tuting_secret_history'

beforeEach(() => {
  useFake(storage, memoryStorage())
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      const compute = url.endsWith('/tuting') ? tuting : calendar
      return { body: { success: true, data: await compute(body as never, {} as never) } }
    }),
  )
})

test('what is typed on the reading stays with its own record, not with that of a twin', async () => {
  const question = { surname: '', birthDate: '1990-01-15', birthTime: '12:00', queryDate: '2024-06-01' }
  for (const [id, matter] of [
    [1, '姐姐'],
    [2, '妹妹'],
  ])
    saveHistoryRecord(historyKey, { id, matter, ...question })
  const { vm, wrapper } = openPage<InstanceType<typeof TutingResult>>(TutingResult, {
    ...question,
    matter: encodeURIComponent('姐姐'),
  })
  await vi.waitFor(() => expect(wrapper.text()).toContain('农历1989年腊月十九'))
  expect(wrapper.text()).not.toMatch(/农历\s*农历/)
  vm.onMatterInput('姐姐换工作')
  finishTyping(historyKey)
  expect(getHistoryRecords(historyKey).map(({ matter }) => matter)).toEqual(['妹妹', '姐姐换工作'])
  expect(vm.getAiPanData()).toMatchObject({ matter: '姐姐换工作', entry: { title: vm.result!.entry.title } })
})

test('a reading that somebody sent has nothing of the chat about the user’s own, though both ask the same', async () => {
  const said = [{ type: 'user', content: '我能升职吗', time: '09:00' }]
  const own = { surname: '', birthDate: '1990-01-15', birthTime: '12:00', queryDate: '2024-06-01' }
  saveHistoryRecord(historyKey, { id: 1, matter: '今年运势', ...own, aiChatHistory: said })
  const chatOf = async (question: Record<string, string>) => {
    const { vm } = openPage<InstanceType<typeof TutingResult>>(TutingResult, {
      ...question,
      matter: '今年运势',
    })
    await vi.waitFor(() => expect(vm.result).not.toBeNull())
    return takeChart({ options: question, vm } as never, 'tuting')!
  }
  expect((await chatOf(own)).aiChatHistory).toMatchObject(said)
  const sent = await chatOf({ ...own, birthDate: '1985-03-02' })
  const other = await chatOf({ ...own, birthDate: '1972-11-20' })
  expect([sent.aiChatHistory, other.aiChatHistory]).toEqual([[], []])
  expect(chartKeyOf(sent)).not.toBe(chartKeyOf(other))
})

test('an address without a date shows the way back', async () => {
  const { wrapper } = openPage(TutingResult, { birthDate: '1990-01-15' })
  await vi.waitFor(() => expect(wrapper.text()).toContain('缺少出生日期或占问日期'))
  expect(wrapper.find('button').text()).toBe('返回')
})
