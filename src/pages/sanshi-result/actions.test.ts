import { beforeEach, expect, test, vi } from 'vitest'
import { readSanshi } from '@contracts/sanshi'
import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import { labelsOf } from '@/pages/ai-chat/chart-labels'
import { findSavedCase, pendingCaseSaveKey, type PendingCaseSave } from '@/utils/cases/case-flow'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { actions } from './actions'

const page = defineComponent({ mixins: [actions], render: () => null })

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  vi.spyOn(pages, 'open').mockImplementation(() => {})
})

const openAnswer = (question: string) => {
  const { vm } = openPage<InstanceType<typeof page>>(page)
  const input = { year: 2026, month: 9, day: 4, hour: 9, minute: 5 }
  vm.sanshiChart = readSanshi({ meta: { input, question } })
  return vm
}

test('the case of who asked before about the same hour isn’t written over', () => {
  const save = (question: string) => {
    openAnswer(question).onSaveCase()
    return safeGet<PendingCaseSave>(pendingCaseSaveKey)!
  }
  const { baseData } = save('求财')
  safeSet('sanshiCaseList', [{ ...baseData, id: 1, matter: '求财', judgment: '年底可成' }])
  expect(findSavedCase('sanshiCaseList', save('求财').baseData)?.id).toBe(1)
  const { savedCaseId, caseDraft } = save('婚姻')
  expect([savedCaseId, caseDraft!.matter, caseDraft!.judgment]).toEqual([null, '婚姻', ''])
})

test('nor does the next one see what he asked the AI', () => {
  const chatOf = (question: string) => labelsOf('sanshi', '', openAnswer(question).getAiPanData()!).key
  expect(chatOf('求财')).toBe(chatOf('求财'))
  expect(chatOf('婚姻')).not.toBe(chatOf('求财'))
})
