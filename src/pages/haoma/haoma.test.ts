import type { JsonRecord } from '@contracts/read'
import { beforeEach, expect, test, vi } from 'vitest'
import { compute } from '../../../server/compute/haoma.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { getHistoryRecords, updateHistoryRecord } from '@/utils/records/history-storage'
import { openPage } from '../../../tests/support/open-page'
import HaomaPage from './haoma.vue'
import { cleanCardNumber, cleanPhoneNumber } from './number-record'

const key = 'haoma_history'
let store: ReturnType<typeof memoryStorage>
let toasts: unknown[] = []
/** Answers wait here until a test lets them go. */
let held: (() => void)[] | null = null

beforeEach(() => {
  toasts = []
  held = null
  store = memoryStorage()
  useFake(storage, store)
  useFake(
    http,
    scriptedHttp(async ({ body }) => {
      if (held) await new Promise<void>((done) => held!.push(done))
      return { body: { success: true, data: await compute(body as never, {} as never) } }
    }),
  )
  vi.spyOn(pages, 'prepare').mockReturnValue()
  useFake(feedback, {
    toast: (told: unknown) => toasts.push(told),
    modal: () => Promise.resolve({ confirm: true, cancel: false }),
  } as never)
})

const open = () => openPage<InstanceType<typeof HaomaPage>>(HaomaPage).vm

async function read(vm: InstanceType<typeof HaomaPage>, phoneNo: string) {
  vm.onNumberTyped(phoneNo)
  await vm.doAnalysis()
}

test('a late answer never stands under the number that was typed meanwhile', async () => {
  const vm = open()
  held = []
  const first = read(vm, '13131313')
  await vi.waitFor(() => expect(held).toHaveLength(1))
  const second = read(vm, '12121212')
  await vi.waitFor(() => expect(held).toHaveLength(2))
  held[1]!()
  await second
  held[0]!()
  await first
  expect([vm.asked!.phoneNo, vm.result!.groups[0]]).toEqual(['12121212', '12'])
  expect(getHistoryRecords(key).map(({ phoneNo }) => phoneNo)).toEqual(['12121212'])

  vm.onNumberTyped('121212123')
  expect([vm.result, vm.getAiPanData(), vm.shareState()]).toEqual([null, null, {}])
})

test('a second look keeps the chat about a number; a man and a woman have their own', async () => {
  const vm = open()
  await read(vm, '13812345678')
  const chat = [{ role: 'user', content: '问' }]
  updateHistoryRecord(key, () => true, { aiChatHistory: chat })
  vm.onGenderChange('女')
  await vm.doAnalysis()
  expect(vm.aiChatHistory).toEqual([])
  vm.onGenderChange('男')
  await read(vm, '138 1234-5678')
  expect(vm.aiChatHistory).toEqual(chat)
  expect(getHistoryRecords(key)).toHaveLength(2)
})

test('a bank card is named by its end everywhere, and two that end alike stay apart', async () => {
  const vm = open()
  vm.onCarrierChange('bankCard')
  const card = '6222021234567890123'
  await read(vm, card)
  const told = [vm.getAiPanData(), vm.shareState(), vm.asked] as JsonRecord[]
  for (const each of told) {
    expect(each.phoneNo).toBe('尾号0123')
    expect(JSON.stringify(each)).not.toMatch(/6222|breakdown|groups":|延年","伏位"/)
  }
  await read(vm, '6217001234567890123')
  const records = getHistoryRecords(key)
  expect(records.map(({ phoneNo }) => phoneNo)).toEqual(['尾号0123', '尾号0123'])
  vm.loadHistory(records[1]!)
  expect([vm.phoneNo, vm.carrier, vm.result!.groups[1]]).toEqual(['', 'bankCard', '22'])
})

test('a number that is pasted in groups keeps its end', () => {
  expect(cleanCardNumber('6222 0212 3456 7890 123')).toBe('6222021234567890123')
  expect(cleanPhoneNumber('+86 138 1234 5678')).toBe('13812345678')
  expect(cleanPhoneNumber('0755-8612 3456')).toBe('075586123456')
})

test('records are called cleared only when they are', async () => {
  const vm = open()
  await read(vm, '13812345678')
  const { set } = store
  store.set = () => {
    throw new Error('refused')
  }
  expect(await vm.clearHistory()).toBe(false)
  store.set = set
  expect(await vm.clearHistory()).toBe(true)
  expect(toasts).toEqual(['清空失败，请稍后重试', { title: '已清空', icon: 'success' }])
  expect(vm.historyList).toEqual([])
})

test('one digit is a house’s number, but no telephone’s', async () => {
  const vm = open()
  await read(vm, '8')
  expect(vm.result).toBeNull()
  vm.onCarrierChange('doorPlate')
  await vm.doAnalysis()
  expect(vm.result!.doorMeaning).not.toBe('')
})
