import { beforeEach, expect, test, vi } from 'vitest'
import { compute } from '../../../server/compute/tarot.ts'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { pendingCaseSaveKey, type PendingCaseSave } from '@/utils/cases/case-flow'
import { saveHistoryRecord } from '@/utils/records/history-storage'
import { safeGet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import TarotResult from './tarot-result.vue'

let asked: string[]
let refusal: string

const cards = [
  { id: 'fool', isReversed: true, positionName: '过去', positionDesc: '' },
  { id: 'cups-2', isReversed: false, positionName: '现在', positionDesc: '' },
  { id: 'star', isReversed: false, positionName: '未来', positionDesc: '' },
]

const open = (more: Record<string, string> = {}) =>
  openPage<InstanceType<typeof TarotResult>>(TarotResult, {
    spreadId: 'three',
    question: encodeURIComponent('去还是留'),
    cards: encodeURIComponent(JSON.stringify(cards)),
    ...more,
  })

beforeEach(() => {
  asked = []
  refusal = ''
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      if (!url.endsWith('/tarot')) return { status: 404, body: { success: false, msg: '' } }
      if (refusal) return { status: 400, body: { success: false, msg: refusal } }
      asked.push((body as { question: string }).question)
      return { body: { success: true, data: await compute(body as never, {} as never) } }
    }),
  )
  vi.spyOn(pages, 'open').mockImplementation(() => {})
  return () => vi.restoreAllMocks()
})

test('an old reading wears its own date, on the page, in its case and for the AI', async () => {
  const timestamp = new Date(2025, 2, 5, 9, 7).getTime()
  saveHistoryRecord('tarotHistory', { id: 7, spreadId: 'three', question: '去还是留', cards, timestamp })
  const { vm } = open({ historyRecordId: '7', historyStorageKey: 'tarotHistory' })
  await vi.waitFor(() => expect(vm.result).not.toBeNull())
  expect(vm.getAiPanData()).toMatchObject({ dateStr: '2025-03-05 09:07', matter: '去还是留' })
  vm.onSaveCase()
  const { baseData, caseDraft } = safeGet(pendingCaseSaveKey) as PendingCaseSave
  expect(baseData).toMatchObject({ dateStr: '2025年3月5日 9时7分' })
  expect(caseDraft!.judgment).toBe('过去：愚者(逆位)；现在：圣杯二(正位)；未来：星星(正位)')
})

test('another question is asked once typing pauses, of the same cards', async () => {
  const { vm, wrapper } = open()
  await vi.waitFor(() => expect(vm.result).not.toBeNull())
  vm.selectCard(2)
  vi.useFakeTimers()
  for (const typed of ['a', 'ab', 'abc']) vm.onQuestionInput(typed)
  vi.advanceTimersByTime(600)
  vi.useRealTimers()
  await vi.waitFor(() => expect(asked).toEqual(['去还是留', 'abc']))
  await vi.waitFor(() => expect(vm.resultLoading).toBe(false))
  expect([vm.selectedCardIndex, vm.result!.cards.map(({ isReversed }) => isReversed)]).toEqual([
    2,
    [true, false, false],
  ])
  // What stands there stays when the next one fails.
  refusal = '服务维护中'
  await vm.fetchResult()
  expect(wrapper.text()).toContain('共 3 张 · 大牌 2 张 · 逆位 1 张')
})

test('without cards nothing is asked, and the way to the deck is offered', async () => {
  const { wrapper } = open({ cards: 'nonsense' })
  await vi.waitFor(() => expect(wrapper.text()).toContain('去抽牌'))
  expect(asked).toEqual([])
})
