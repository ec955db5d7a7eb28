import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { readResultParams } from '@/utils/charts/result-params'
import { compute } from '../../../server/compute/tieban-view.ts'
import { openDeviceAt } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import TiebanCalibrationPage from './tieban-calibration.vue'

let asked: number

beforeEach(() => {
  openDeviceAt('http://localhost')
  asked = 0
  useFake(
    http,
    scriptedHttp(async ({ body }) => {
      asked += 1
      return { body: { success: true, data: await compute(body as never, {} as never) } }
    }),
  )
})

test('the chart opens with the settled 刻 and with what is still said of the parents', async () => {
  const open = vi.spyOn(pages, 'open').mockReturnValue()
  const query = { birth: '1990-01-15%2008%3A30', gender: '女', timeOption: 'early' }
  const { vm } = openPage<InstanceType<typeof TiebanCalibrationPage>>(TiebanCalibrationPage, query)
  await vi.waitFor(() => expect([vm.selectedKe, vm.calibrationLoading]).toEqual([7, false]))

  await vm.chooseSign('father', vm.guide!.calibrationGuide.father.options[6]!)
  expect(vm.guide!.calibrationGuide.father.options[6]!.selected).toBe(true)
  const before = asked
  for (const year of ['1', '19', '196', '1960', '']) vm.tellBirthYear('mother', year)
  expect(asked - before).toBe(2)
  vm.tellAlive('mother', false)
  vm.onDone()

  const { searchParams } = new URL(open.mock.lastCall![0], location.href)
  expect(readResultParams('tieban_result_params', searchParams.get('paramsKey')!)).toMatchObject({
    birthTime: '1990-01-15 08:30',
    gender: '女',
    timeOption: 'early',
    dingkeKeIndexOverride: '7',
    familyFacts: { fatherZodiac: '马', fatherBranch: '午', motherAlive: false },
  })
  expect(vm.familyFacts).not.toHaveProperty('motherBirthYear')
})
