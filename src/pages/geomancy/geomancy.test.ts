import { beforeEach, expect, test, vi } from 'vitest'
import { compute } from '../../../server/compute/geomancy.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { openPage } from '../../../tests/support/open-page'
import Geomancy from './geomancy.vue'

let isDown: boolean
let asked: Record<string, unknown>[]
const toasts: unknown[] = []

const records = () => getHistoryRecords('geomancy_history')
const read = (input: object) => compute({ action: 'reading', ...input } as never, {} as never) as never

async function openForm() {
  const { vm, run } = openPage<InstanceType<typeof Geomancy>>(Geomancy)
  await vi.waitFor(() => expect(vm.isPreviewCurrent).toBe(true))
  return { vm, run }
}

beforeEach(() => {
  isDown = false
  asked = []
  toasts.length = 0
  useFake(storage, memoryStorage())
  useFake(feedback, { toast: (shown) => void toasts.push(shown), hideLoading: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ body }) => {
      asked.push(body as Record<string, unknown>)
      if (isDown) return { status: 400, body: { success: false, msg: '服务维护中' } }
      return { body: { success: true, data: await compute(body as never, {} as never) } }
    }),
  )
  vi.spyOn(pages, 'prepare').mockImplementation(() => {})
  vi.spyOn(pages, 'open').mockReset()
})

test('what is kept is the chart that opens, also right after a change', async () => {
  const { vm } = await openForm()
  vm.topicKey = 'love'
  vm.matter = '能不能和好'
  await vm.startDivination()
  const [record] = records()
  const { seed, motherKeys, matter } = record!
  const { input, verdict, focus } = read({ method: 'random', seed, topicKey: 'love', matter }) as {
    input: { motherKeys: string[] }
    verdict: { label: string }
    focus: { house: { label: string } }
  }
  expect(record).toMatchObject({
    matter: '能不能和好',
    topicLabel: '感情',
    motherKeys: input.motherKeys,
    verdictLabel: verdict.label,
    title: focus.house.label,
  })
  expect(record!.createTime).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d$/)
  const url = String(vi.mocked(pages.open).mock.calls[0]![0])
  expect(url).toContain(`seed=${seed}&motherKeys=${encodeURIComponent(String(motherKeys))}`)
  expect(url).toContain(`historyRecordId=${record!.id}`)
})

test('the next question gets a chart of its own, and all casts stay', async () => {
  const { vm, run } = await openForm()
  for (let cast = 0; cast < 52; cast++) {
    await vm.startDivination()
    run('onHide')
    run('onShow')
  }
  expect(new Set(records().map(({ seed }) => seed)).size).toBe(52)
})

test('mothers chosen by hand are kept without a seed', async () => {
  const { vm } = await openForm()
  vm.method = 'manual'
  vm.manualMotherIndexes = [15, 0, 0, 9]
  await vm.startDivination()
  expect(records()[0]).toMatchObject({
    method: 'manual',
    seed: '',
    motherKeys: ['via', 'puer', 'puer', 'carcer'],
  })
})

test('the question chooses the topic until somebody picks one', async () => {
  const { vm } = await openForm()
  const { seed } = vm
  vm.matter = '考研能考上吗'
  await vi.waitFor(() => expect(vm.shownTopic).toBe('study'))
  expect(vm.seed).toBe(seed)
  vm.pickTopic('general')
  vm.matter = '考研能考上吗？'
  await vm.$nextTick()
  await vi.waitFor(() => expect(vm.isPreviewCurrent).toBe(true))
  expect(vm.shownTopic).toBe('general')
  expect(vm.seed).not.toBe(seed)
})

test('typing asks once, when it pauses', async () => {
  const { vm } = await openForm()
  // The form of an earlier test may still ask something of its own.
  const typed = () => asked.map(({ matter }) => String(matter)).filter((matter) => matter.startsWith('他'))
  vi.useFakeTimers()
  for (const matter of ['他', '他会', '他会来']) {
    vm.matter = matter
    await vm.$nextTick()
    vi.advanceTimersByTime(300)
  }
  expect(typed()).toEqual([])
  vi.advanceTimersByTime(100)
  vi.useRealTimers()
  await vi.waitFor(() => expect(vm.isPreviewCurrent).toBe(true))
  expect(typed()).toEqual(['他会来'])
})

test('a cast that fails keeps nothing and says why', async () => {
  const { vm } = await openForm()
  isDown = true
  vm.topicKey = 'work'
  await vm.startDivination()
  expect([records().length, vm.isCasting, toasts]).toEqual([0, false, ['服务维护中']])
})
