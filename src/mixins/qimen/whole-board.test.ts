import { beforeEach, expect, test, vi } from 'vitest'
import type { MinuteDate } from '@contracts/calendar'
import { defineComponent } from 'vue'
import { openDeviceAt } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { wholeBoard } from './whole-board'

const fetchBoard = vi.fn((_page: unknown, { hour }: MinuteDate) => Promise.resolve({ ofHour: hour }))
const page = defineComponent({ mixins: [wholeBoard(fetchBoard)], render: () => null })

beforeEach(() => void openDeviceAt('http://localhost'))

test('a board never stands under another moment, and what failed can be asked again', async () => {
  const { vm } = openPage<InstanceType<typeof page>>(page)
  await vm.loadBoard({ year: 2026, month: 9, day: 4, hour: 9, minute: 0, sunAhead: 0 })
  fetchBoard.mockRejectedValueOnce(new Error('超出范围'))
  vm.onNextJu()
  await vi.waitFor(() => expect(vm.boardError).toBe('超出范围'))
  expect([vm.currentHour, vm.board]).toEqual([9, { ofHour: 9 }])
  vm.retryBoard()
  await vi.waitFor(() => expect([vm.currentHour, vm.board]).toEqual([11, { ofHour: 11 }]))
})
