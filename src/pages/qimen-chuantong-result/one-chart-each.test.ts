import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { boardAnswer } from '@/mixins/qimen/board-answer'
import { readQimenCast } from '@/mixins/qimen/cast'
import { mainBoard } from '@/mixins/qimen/page'
import { traditionalParamsKey } from '@/utils/methods/qimen-cast'
import { pause } from '@/utils/pause'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { actions } from './actions'
import { person } from './person'
import { plateStyleOf } from './plate-names'
import { savedCase } from './saved-case'

const page = defineComponent({
  mixins: [...mainBoard, person, savedCase, boardAnswer, actions],
  onLoad(query) {
    const cast = readQimenCast(query, traditionalParamsKey)!
    void this.beginCast(cast)
    this.findFirstRecord(cast.historyRecordId)
  },
  render: () => null,
})

const nine = { year: '2026', month: '9', day: '4', hour: '9', minute: '5' }

async function open(query: Record<string, string>) {
  const { vm } = openPage<InstanceType<typeof page>>(page, { ...nine, ...query })
  await vi.waitFor(() => expect(vm.hasChart).toBe(true))
  return vm
}

const shown = (vm: Awaited<ReturnType<typeof open>>) => `${plateStyleOf(vm)} ${vm.chartInfo.ju}`

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  serveQimen()
})

// 白露 begins on 2026-09-07 at 22:41: three days and 14 hours later.
const steps = [
  [{ schoolType: 'maoshan', qiJu: 'custom' }, '茅山·处暑下元 阴遁7局', '茅山·白露上元 阴遁9局'],
  [{ schoolType: 'mingfa', qiJu: 'mingfa' }, '鸣法飞盘·交节定元 阴遁4局', '鸣法飞盘·交节定元 阴遁3局'],
  [{ qiJu: 'chaibu' }, '转盘·拆补 阴遁1局', '转盘·拆补 阴遁3局'],
  [{ qiJu: 'custom', customJu: '阳遁三局' }, '转盘·自选局 阳遁3局', '转盘·置闰 阴遁3局'],
] as const
test.each(steps)('after a step each method has its own ju: %o', async (query, before, after) => {
  const vm = await open(query)
  expect(shown(vm)).toBe(before)
  for (let day = 4; day < 8; day += 1) vm.onNextDay()
  await vi.waitFor(() => expect(vm.currentDay).toBe(8))
  expect(shown(vm)).toBe(after)
})

test('an address without anything shows the usual plate of now', () => {
  const cast = readQimenCast({}, traditionalParamsKey)!
  const usual = { panType: 'zhuanpan', qiJu: 'zhirun', jiGong: 'kun', anGan: 'zhishi', customJu: '' }
  expect(cast).toMatchObject({ ...usual, year: new Date().getFullYear() })
})

test('what is typed reaches the chart’s own record, in the list of its school', async () => {
  const moment = { year: 2026, month: 9, day: 4, hour: 9, minute: 5 }
  safeSet('qimenChuantongHistory', [{ id: 1, ...moment, matter: '别人' }])
  safeSet('mingfaQimenHistory', [{ id: 1, ...moment, panType: 'feipan', matter: '搬家' }])
  const vm = await open({ schoolType: 'mingfa', qiJu: 'mingfa', matter: '搬家' })
  vm.onMatterInput('何时搬家')
  await pause(520)
  const matters = ['qimenChuantongHistory', 'mingfaQimenHistory'].map(
    (key) => safeGet<{ matter: string }[]>(key)![0]!.matter,
  )
  expect(matters).toEqual(['别人', '何时搬家'])
})

test('a question about the hour after a chosen ju is found again under that hour', async () => {
  const moment = { year: 2026, month: 9, day: 4, hour: 9, minute: 5 }
  const chosen = { qiJu: 'custom', customJu: '阳遁三局' }
  safeSet('qimenChuantongHistory', [{ id: 1, ...moment, ...chosen, panType: 'zhuanpan', matter: '求财' }])
  const vm = await open({ ...chosen, matter: '求财' })
  vm.onNextJu()
  await vi.waitFor(() => expect(vm.currentHour).toBe(11))
  vm.onMatterInput('下一个时辰')
  await pause(520)
  // The hour has the ju of its moment.
  const later = await open({ hour: '11', matter: '下一个时辰' })
  expect(later.findKnownRecord()).toMatchObject({ hour: 11, customJu: '' })
})

test('the case of another client, or of the other plate, doesn’t slip under a chart', async () => {
  const first = await open({ matter: '求财', gender: '乾造' })
  await vi.waitFor(() => expect(first.dateStr).toContain('七月'))
  safeSet('qimenChuantongCaseList', [{ id: 9, ...first.caseBase(), matter: '', judgment: '可成' }])
  const same = await open({ matter: '求财', gender: '乾造' })
  await vi.waitFor(() => expect(same.savedCaseId).toBe(9))
  expect([same.matter, same.caseForm.judgment]).toEqual(['求财', '可成'])
  for (const other of [{ gender: '坤造' }, { panType: 'feipan' }, { qiJu: 'chaibu' }] as Record<
    string,
    string
  >[]) {
    const vm = await open({ matter: '婚姻', ...other })
    await vi.waitFor(() => expect(vm.dateStr).toContain('七月'))
    expect([vm.savedCaseId, vm.matter]).toEqual([null, '婚姻'])
  }
})

test('a friend gets a link to the very same board', async () => {
  const vm = await open({ panType: 'feipan', feiGongMode: '阴阳皆顺', qiJu: 'chaibu' })
  const query = Object.fromEntries(new URLSearchParams(vm.sharePath.split('?')[1]))
  const again = readQimenCast(query, traditionalParamsKey)
  const { panType, feiGongMode, qiJu, moment } = vm
  expect(again).toMatchObject({ ...moment, panType, feiGongMode, qiJu })
})
