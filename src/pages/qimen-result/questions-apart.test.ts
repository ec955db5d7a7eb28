import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import { readQimenCast } from '@/mixins/qimen/cast'
import { qimenPage } from '@/mixins/qimen/page'
import type { PendingCaseSave } from '@/utils/cases/case-flow'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { aiHandOff } from './ai-hand-off'
import { savedCase as caseOnPage } from './saved-case'
import { sixRelations } from './six-relations'

const page = defineComponent({
  mixins: [qimenPage, caseOnPage, aiHandOff, sixRelations],
  onLoad(query) {
    const cast = readQimenCast(query)!
    void this.beginCast(cast)
    this.findFirstRecord(cast.historyRecordId)
  },
  render: () => null,
})

const moment = { year: 2026, month: 6, day: 29, hour: 9, minute: 5 }

async function open(more: object = { historyRecordId: 1 }) {
  const query = Object.fromEntries(
    Object.entries({ ...moment, ...more }).map(([name, value]) => [name, String(value)]),
  )
  const { vm } = openPage<InstanceType<typeof page>>(page, query)
  await vi.waitFor(() => expect(vm.hasChart).toBe(true))
  return vm
}

async function stepOn(vm: Awaited<ReturnType<typeof open>>) {
  const { currentHour } = vm
  vm.onNextJu()
  await vi.waitFor(() => expect(vm.currentHour).not.toBe(currentHour))
  await vm.$nextTick()
}

const record = { ...moment, panMode: '时盘', gender: '乾造' }
const savedCase = {
  ...moment,
  id: 7,
  type: 'qimen_case',
  historyRecordId: 1,
  matter: '求职',
  judgment: '可成',
  feedback: '',
  aiQuestion: '何时',
  aiAnalysis: '七月',
  aiModel: '甲',
}

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  serveQimen()
  vi.spyOn(pages, 'open').mockImplementation(() => {})
  safeSet('qimenHistory', [
    { ...record, id: 1, matter: '求职' },
    { ...record, id: 2, hour: 13, matter: '搬家', gender: '坤造' },
  ])
  safeSet('qimenCaseList', [savedCase])
})

const saidOn = ({ caseForm, aiQuestion, aiResult, aiModel, savedCaseId }: Awaited<ReturnType<typeof open>>) =>
  [caseForm.judgment, aiQuestion, aiResult, aiModel, savedCaseId] as const

test('a step takes neither case nor reading along, and finds them again', async () => {
  const vm = await open()
  expect(saidOn(vm)).toEqual(['可成', '何时', '七月', '甲', 7])
  await stepOn(vm)
  expect(saidOn(vm)).toEqual(['', '', '', '', null])
  vm.onSaveCase()
  const pending = safeGet<PendingCaseSave>('pendingCaseSave')!
  expect([pending.savedCaseId, pending.caseDraft!.judgment, pending.baseData.hour]).toEqual([null, '', 11])
  vm.onPrevJu()
  await vi.waitFor(() => expect(vm.aiResult).toBe('七月'))
})

test('a question that another method brings isn’t that of a client who was cast in the same minute', async () => {
  const vm = await open({ matter: '' })
  expect([vm.matter, ...saidOn(vm)]).toEqual(['', '', '', '', '', null])
  vm.onMatterInput('寻物')
  await stepOn(vm)
  vm.onPrevJu()
  await vi.waitFor(() => expect(vm.matter).toBe('寻物'))
  expect(saidOn(vm)).toEqual(['', '', '', '', null])
  expect(safeGet<{ matter: string }[]>('qimenHistory')!.map(({ matter }) => matter)).toEqual(['求职', '搬家'])
})

test('the relations of one client’s question end with it', async () => {
  const vm = await open()
  vm.doShiPan()
  vm.onLiuqinStem('丁')
  vm.onLiuqinConfirm()
  await vi.waitFor(() => expect(vm.mainRelations?.丁).toMatch(/^我|\/我/))
  // The same question an hour later keeps what was chosen.
  await stepOn(vm)
  expect(vm.relationSettings.useGod).toBe('丁')
  // Somebody else asked at 13:05.
  await stepOn(vm)
  expect([vm.matter, vm.relationSettings]).toEqual(['搬家', { gender: '女', mode: '远测', useGod: '' }])
})

test('the AI reads of another client’s cast what was asked, and neither who he is nor what he was told', async () => {
  const vm = await open()
  const asked = { matter: '搬家', gender: '坤造', dateStr: '2026-06-29 13时', panMode: '时盘' }
  const told = { aiChatHistory: [{ role: 'user', content: '他有外遇吗' }], clientPhone: '13900001111' }
  vm.onHecanSelectCase({ ...record, ...asked, ...told, id: 2, hour: 13, name: '赵小满' })
  await vi.waitFor(() => expect(vm.hecanPanData).not.toBeNull())
  expect(vm.getAiPanData()).toMatchObject({ hecanPanes: { hecanPan: { palaces: expect.any(Array) } } })
  expect((vm.buildHecanPanes() as { hecanPan: { case: object } }).hecanPan.case).toEqual(asked)
})

test('hexagram and plates for the AI page are those of the chart on the page', async () => {
  const vm = await open()
  expect(vm.buildHecanPanes()).toBeNull()
  vm.doYanGua()
  await vi.waitFor(() => expect(vm.fuShiGua.answers).toHaveLength(1))
  const hexagram = () => (vm.buildHecanPanes() as { yangua: { main: { benGuaName: string } } }).yangua.main
  const before = hexagram().benGuaName
  await stepOn(vm)
  await vi.waitFor(() => expect(hexagram().benGuaName).not.toBe(before))
  await vm.onAiAnalyze()
  expect(pages.open).toHaveBeenCalledWith('/pages/qimen-ai/qimen-ai', expect.anything())
  const { palaces, hour } = vm.getAiPanData() as { palaces: { interpretation?: object }[]; hour: number }
  expect([palaces.filter(({ interpretation }) => interpretation).length, hour]).toEqual([9, 11])
  // The board stays free of them: a shared chart would be too large.
  expect(vm.palaces.some((palace) => 'interpretation' in palace)).toBe(false)
})
