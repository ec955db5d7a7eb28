import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { compute } from '../../../server/compute/wuyun.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { loadWuyunFortune } from '@/utils/methods/fortune-profile'
import { openPage } from '../../../tests/support/open-page'
import { picked } from '../../../tests/support/picked'
import { constitution } from './constitution'

const page = defineComponent({ mixins: [constitution], render: () => null })

const member = (name: string, birthYear: number | null) =>
  picked({ name, birthYear, birthMonth: 6, birthDay: 1, birthHour: 8, birthMinute: 5 })

beforeEach(() => {
  useFake(storage, memoryStorage())
  useFake(
    http,
    scriptedHttp(async ({ body }) => ({
      body: { success: true, data: await compute(body as never, {} as never) },
    })),
  )
  useFake(feedback, { toast: () => {} })
})

test('nobody gets the constitution of the person before him', async () => {
  const { vm } = openPage<InstanceType<typeof page>>(page)
  await vm.calcCurrentWuyun()
  vm.onMemberSelected(member('甲', 1985))
  // The answer for 甲 is still on its way.
  vm.onMemberSelected(member('乙', 1990))
  await vi.waitFor(() => expect(vm.compareResult).not.toBeNull())
  expect([vm.memberName, vm.innateResult!.ganzhi]).toEqual(['乙', '庚午'])
  vi.spyOn(pages, 'open').mockImplementation(() => {})
  vm.saveToFortuneCard()
  expect(loadWuyunFortune()).toMatchObject({ memberName: '乙', birthDateText: '1990年6月1日 08:05' })

  vm.onMemberSelected(member('丙', null))
  expect([vm.memberName, vm.birthDateText]).toEqual(['丙', ''])
  expect([vm.innateResult, vm.compareResult]).toEqual([null, null])
})
