import { expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { writeCases } from '@/utils/cases/case-registry'
import { readResultParams } from '@/utils/charts/result-params'
import { tiebanHistoryKey, tiebanStoreKey } from '@/utils/methods/tieban'
import { saveHistoryRecord } from '@/utils/records/history-storage'
import { openPage } from '../../../tests/support/open-page'
import { savedCases } from './saved-cases'

const page = defineComponent({ mixins: [savedCases], render: () => null })

const birth = { subject: '林清越', gender: '女', birthTime: '1988-07-01 23:30', timeOption: 'early' }

test('a case opens its chart by the cast that it belongs to, and by its own birth when that is gone', () => {
  useFake(storage, memoryStorage())
  useFake(http, scriptedHttp({ status: 503, body: {} }))
  const open = vi.spyOn(pages, 'open').mockImplementation(() => {})
  saveHistoryRecord(tiebanHistoryKey, { id: 3, ...birth })
  writeCases('tieban_cases', [
    { id: 8, historyRecordId: 3, matter: '问婚', ...birth },
    { id: 7, historyRecordId: 2, matter: '问子', ...birth },
  ])
  const { vm } = openPage<InstanceType<typeof page>>(page)
  const [ofCast, alone] = vm.cases.historyList
  vm.cases.openRecord(ofCast!)
  vm.cases.openRecord(alone!)
  const [first, second] = open.mock.calls.map(([url]) => new URL(url, 'http://localhost').searchParams)
  expect([first!.get('historyRecordId'), second!.get('historyRecordId')]).toEqual(['3', null])
  expect(readResultParams(tiebanStoreKey, second!.get('paramsKey')!)).toMatchObject(birth)
})
