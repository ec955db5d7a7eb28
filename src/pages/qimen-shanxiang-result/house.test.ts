import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import { labelsOf } from '@/pages/ai-chat/chart-labels'
import { findSavedCase, pendingCaseSaveKey, type PendingCaseSave } from '@/utils/cases/case-flow'
import { storeResultParams } from '@/utils/charts/result-params'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { actions } from './actions'

const page = defineComponent({ mixins: [actions], render: () => null })
type Page = InstanceType<typeof page>

const caseKey = 'qimenShanxiangCaseList'

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  vi.spyOn(pages, 'open').mockImplementation(() => {})
})

async function openHouse(params: object) {
  const paramsKey = storeResultParams('qimen_shanxiang_result_params', params)
  const { vm } = openPage<Page>(page)
  expect(vm.takeBuilding(paramsKey)).toBe(true)
  await vi.waitFor(() => expect(vm.fengshui).not.toBeNull())
  return vm
}

test('the board stays while people move in and aids are switched', async () => {
  serveQimen()
  const vm = await openHouse({ degree: 165, year: 2004, subJuIdx: 1 })
  const gone = vi.fn()
  vm.$watch(() => !vm.plate || !vm.fengshui, gone)
  vm.onOwner('nan', '甲子')
  vm.onOwner('nv', '乙丑')
  vm.toggleFs('fsTh')
  await vi.waitFor(() => expect(vm.fengshui!.display.outerFsMarks).toHaveLength(2))
  await vi.waitFor(() => expect([vm.owners.nan, vm.owners.nv].every(Boolean)).toBe(true))
  expect(gone).not.toHaveBeenCalled()
  expect(vm.mountainText).toBe('壬山丙向')
  const shared = JSON.stringify(vm.shareState())
  expect([shared.includes('壬山丙向'), shared.includes(vm.owners.nan), shared.includes('甲子')]).toEqual([
    true,
    false,
    false,
  ])
})

test('two houses of one year are two cases, also when they face one way', async () => {
  serveQimen()
  const save = async (degree: number, matter = '') => {
    const vm = await openHouse({ degree, year: 2004, matter })
    vm.onSaveCase()
    return safeGet<PendingCaseSave>(pendingCaseSaveKey)!.baseData
  }
  const first = await save(165)
  safeSet(caseKey, [{ ...first, id: 1, matter: '老宅' }])
  expect(findSavedCase(caseKey, await save(165))?.id).toBe(1)
  // The same mountain and the same ju.
  expect(findSavedCase(caseKey, await save(166))).toBeNull()
  expect(findSavedCase(caseKey, await save(165, '王家'))).toBeNull()
  // Older versions kept no name of their own.
  safeSet(caseKey, [{ ...first, question: undefined, id: 1 }])
  expect(findSavedCase(caseKey, await save(165, '王家'))?.id).toBe(1)
})

test('what the AI said of one house isn’t shown with another of the same year', async () => {
  serveQimen()
  const chatOf = async (degree: number, matter = '张家') =>
    labelsOf('qimen-shanxiang', '', (await openHouse({ degree, year: 2004, matter })).getAiPanData()!).key
  const house = await chatOf(165)
  expect(await chatOf(165)).toBe(house)
  for (const other of [await chatOf(45), await chatOf(165, '王家'), await chatOf(165, '')])
    expect(other).not.toBe(house)
})

test('without a building nothing is asked or shown', async () => {
  const server = serveQimen()
  const { vm } = openPage<Page>(page)
  expect(vm.takeBuilding('qr_lost')).toBe(false)
  await vm.$nextTick()
  expect([server.sent.length, vm.plate, vm.mountainText, vm.getAiPanData()]).toEqual([0, null, '', null])
})
