import { beforeEach, expect, test, vi } from 'vitest'
import { compute as calendar } from '../../../server/compute/calendar.ts'
import { compute as tuting } from '../../../server/compute/tuting.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import type { CastRecord } from '@/mixins/cast-records'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { openPage } from '../../../tests/support/open-page'
import { picked } from '../../../tests/support/picked'
import Tuting from './tuting.vue'

const historyKey = 'tuting_secret_history'
const records = () => getHistoryRecords(historyKey)

beforeEach(() => {
  useFake(storage, memoryStorage())
  useFake(feedback, {
    toast: () => {},
    hideLoading: () => {},
    modal: async () => ({ confirm: false }) as never,
  })
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      const compute = url.endsWith('/tuting') ? tuting : calendar
      try {
        return { body: { success: true, data: await compute(body as never, {} as never) } }
      } catch (error) {
        return { status: 400, body: { success: false, msg: (error as Error).message } }
      }
    }),
  )
  vi.spyOn(pages, 'open')
    .mockReset()
    .mockImplementation(() => {})
})

const member = { name: '林女士', birthYear: 1988, birthMonth: 7, birthDay: 2, birthHour: 0, birthMinute: 30 }

test('a member’s birth is taken over without the words typed before, and put back from summer time', async () => {
  const { vm } = openPage<InstanceType<typeof Tuting>>(Tuting)
  vm.matter = '问换工作'
  vm.onPerson(picked(member))
  await vm.startDivination()
  // The clock of that summer showed half past midnight an hour early.
  expect(records()).toMatchObject([{ matter: '问换工作', birthDate: '1988-07-01', birthTime: '23:30' }])
  // And is shown as it was told.
  expect(vm.rowOf(records()[0] as CastRecord).info).toContain('1988-07-02 00:30')
  expect(pages.open).toHaveBeenCalledOnce()
})

test('a picked person’s surname takes the place of the one before, and the question stays as it was', () => {
  const { vm } = openPage<InstanceType<typeof Tuting>>(Tuting)
  const surnames = ['林女士', '欧阳建国', 'Stephanie'].map((name) => {
    vm.onPerson(picked({ ...member, name }))
    return vm.surname
  })
  expect([surnames, vm.matter]).toEqual([['林', '欧阳', ''], ''])
})

test('a year that can’t be computed is neither kept nor opened', async () => {
  const { vm } = openPage<InstanceType<typeof Tuting>>(Tuting)
  vm.queryDate = '1980-01-01'
  await vm.startDivination()
  expect([records(), vm.isCasting]).toEqual([[], false])
  expect(pages.open).not.toHaveBeenCalled()
})
