import { expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { describeChart } from '@/utils/sharing/share-content'
import { openPage } from '../../../tests/support/open-page'
import { compute } from '../../../server/compute/zeri'
import type { Call } from '../../../server/frame/call'
import { takeChart } from '../ai-chat/intake'
import { birthOfTexts, noBirth } from '@/utils/people/birth'
import ZeriPage from './zeri.vue'

/** As the server computes them. */
const useRealAnswers = () =>
  useFake(
    http,
    scriptedHttp(async ({ body }) => ({
      body: { success: true, data: await compute(body as never, { now: Date.now } as Call) },
    })),
  )

test('who taps before the undertakings have come gets days for the first one, and isn’t told to choose', async () => {
  const said: unknown[] = []
  useFake(storage, memoryStorage())
  useFake(feedback, {
    toast: (text: unknown) => void said.push(text),
    showLoading: () => {},
    hideLoading: () => {},
  })
  useRealAnswers()
  vi.spyOn(pages, 'prepare').mockReturnValue()
  const { vm } = openPage<InstanceType<typeof ZeriPage>>(ZeriPage)
  await vm.doSearch()
  expect(said).toEqual([])
  expect(vm.resultsTitle).toMatch(/^嫁娶吉日/)
})

test('a link to the found days tells nobody the births that they were sought for', () => {
  useFake(storage, memoryStorage())
  useFake(
    http,
    scriptedHttp(() => new Promise(() => {})),
  )
  vi.spyOn(pages, 'prepare').mockReturnValue()
  vi.spyOn(pages, 'top').mockReturnValue({ route: 'pages/zeri/zeri' } as never)
  const { vm } = openPage<InstanceType<typeof ZeriPage>>(ZeriPage)
  const day = { dateStr: '2027-01-26', month: 1, day: 26, lunarMonthCn: '腊月', lunarDayCn: '十九' }
  Object.assign(vm, {
    born: { ...noBirth(), ...birthOfTexts('1990-03-05', '08:05') },
    spouseDate: { year: 1992, month: 5, day: 20 },
    searchDone: true,
    resultsTitle: '嫁娶吉日',
    results: [{ ...day, dayGanZhi: '乙巳', rating: '上吉', tags: [], yiList: [], jiList: [], hours: [] }],
  })
  const sent = JSON.stringify(describeChart(vm.shareState()))
  expect(sent).toMatch(/嫁娶吉日.*2027年1月26日.*上吉/)
  expect(sent).not.toMatch(/1990|1992/)
})

test('the next client who asks for the same days begins a talk of his own', async () => {
  useFake(storage, memoryStorage())
  useFake(feedback, { showLoading: () => {}, hideLoading: () => {} })
  useRealAnswers()
  vi.spyOn(pages, 'prepare').mockReturnValue()
  const { vm } = openPage<InstanceType<typeof ZeriPage>>(ZeriPage)
  Object.assign(vm, { selectedEvent: '嫁娶', startMonth: '2027-02', endMonth: '2027-02' })
  const talks = new Set<string>()
  for (let client = 0; client < 2; client += 1) {
    await new Promise((done) => setTimeout(done, 2))
    await vm.doSearch()
    talks.add(takeChart({ vm, options: {} } as never, 'zeri')!.enteredKey)
  }
  expect(talks.size).toBe(2)
})
