import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { memoryStorage } from '@/host/fakes'
import { storage } from '@/host/storage'
import { bumpAccountEpoch, safeGet, safeSet } from '@/utils/storage/safe-storage'
import { renaming } from './renaming'

beforeEach(() => {
  vi.useFakeTimers()
  useFake(storage, memoryStorage())
  bumpAccountEpoch()
})
afterEach(() => void vi.useRealTimers())

const names = () => safeGet<{ name: string }[]>('baziHistory')!.map(({ name }) => name)

test('the history follows a mended name, and a client born in the same minute keeps his', () => {
  const birth = { timestamp: 641_954_000_000 }
  safeSet('baziHistory', [
    { id: 1, ...birth, gender: 1, name: '王大明' },
    { id: 2, ...birth, gender: 1, name: '' },
  ])
  const page = mount(defineComponent({ mixins: [renaming], render: () => null })).vm
  page.setBirth({ ...birth, name: '未知' })
  page.onNameInput('林')
  vi.runAllTimers()
  page.onNameInput('林清')
  vi.runAllTimers()
  expect(names()).toEqual(['王大明', '林清'])
  page.onNameInput(' ')
  page.onNameBlur()
  vi.runAllTimers()
  expect([page.name, ...names()]).toEqual(['未知', '王大明', '未知'])
})
