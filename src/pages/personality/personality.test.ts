import { beforeEach, expect, test, vi } from 'vitest'
import { compute } from '../../../server/compute/personality.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import Personality from './personality.vue'

type TestsPage = InstanceType<typeof Personality>

let isOnline = true
const open = vi.spyOn(pages, 'open')

beforeEach(() => {
  isOnline = true
  openDeviceAt('http://localhost', memoryStorage())
  signInAs(1)
  useFake(feedback, { toast: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ body }) =>
      isOnline
        ? { body: { success: true, data: await compute(body as never, {} as never) } }
        : { status: 400, body: { success: false, msg: '服务维护中' } },
    ),
  )
  open.mockReset().mockImplementation(() => {})
  vi.spyOn(pages, 'prepare').mockImplementation(() => {})
})

async function answered(type: Parameters<TestsPage['startTest']>[0]): Promise<TestsPage> {
  const { vm } = openPage<TestsPage>(Personality)
  vm.startTest(type)
  await vi.waitFor(() => expect(vm.stage).toBe('testing'))
  vm.answers = Object.fromEntries(vm.questions.map((_question, place) => [place, 1]))
  return vm
}

test('a test goes on after a reload, without a network too, and is gone once its report is there', async () => {
  const { vm } = openPage<TestsPage>(Personality)
  vm.startTest('enneagram')
  await vi.waitFor(() => expect(vm.stage).toBe('testing'))
  await vm.selectAnswer(1)
  await vm.selectAnswer(2)
  isOnline = false
  const again = openPage<TestsPage>(Personality).vm
  expect([again.stage, again.answers, again.questions]).toEqual(['testing', { 0: 1, 1: 2 }, vm.questions])
  isOnline = true
  again.answers = Object.fromEntries(again.questions.map((_question, place) => [place, 1]))
  again.submitTest()
  await vi.waitFor(() => expect(again.stage).toBe('report'))
  expect(openPage<TestsPage>(Personality).vm.stage).toBe('select')
})

test('a failed scoring keeps the answers; the retry brings a report that is kept once and can be reopened', async () => {
  const vm = await answered('enneagram')
  vm.selectedMemberName = '小王'
  isOnline = false
  vm.submitTest()
  await vi.waitFor(() => expect(vm.personalityError).toBe('服务维护中'))
  expect(vm.allAnswered).toBe(true)

  isOnline = true
  vm.retryPersonality()
  await vi.waitFor(() => expect(vm.stage).toBe('report'))
  const [record, ...others] = getHistoryRecords('personalityHistory')
  expect([record!.name, others]).toEqual([`[小王] ${vm.report!.typeName}`, []])

  const again = openPage<TestsPage>(Personality, {
    recentId: String(record!.id),
    recentKey: 'personalityHistory',
  }).vm
  await vi.waitFor(() => expect(again.report).toMatchObject({ scores: vm.report!.scores }))
  expect(getHistoryRecords('personalityHistory')).toHaveLength(1)
})

test('the report of the sixteen types opens on its own page, which knows its record', async () => {
  ;(await answered('mbti')).submitTest()
  await vi.waitFor(() => expect(open).toHaveBeenCalled())
  const query = Object.fromEntries(new URLSearchParams(open.mock.calls[0]![0].split('?')[1]))
  const [record] = getHistoryRecords('personalityHistory')
  expect(query.historyRecordId).toBe(String(record!.id))
  expect(JSON.parse(query.data!)).toMatchObject({ mbtiType: record!.mbtiType, scores: record!.scores })
})

test('what comes after the user went back to the list changes nothing', async () => {
  const vm = await answered('disc')
  vm.submitTest()
  vm.resetPersonality()
  await new Promise((done) => setTimeout(done, 50))
  expect([vm.stage, getHistoryRecords('personalityHistory')]).toEqual(['select', []])
})
