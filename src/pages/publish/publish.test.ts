import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { openPage } from '../../../tests/support/open-page'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { publishPrefillKey } from '@/utils/cases/publish-prefill'
import { safeSet } from '@/utils/storage/safe-storage'
import PublishPage from './publish.vue'

const asked = vi.fn()
let isAgreed: boolean

beforeEach(() => {
  isAgreed = false
  asked.mockReset()
  useFake(feedback, {
    toast: () => {},
    modal: async ({ content }) => (asked(content), { confirm: isAgreed, cancel: !isAgreed }),
  })
})

async function submitCase(title: string) {
  safeSet(publishPrefillKey, {
    title,
    content: `事项：${title}`,
    category: 'liuyao',
    mode: 'case',
    tool: 'liuyao',
  })
  const { wrapper } = openPage(PublishPage, { prefill: '1', mode: 'case' })
  await flushPromises()
  const field = wrapper.find<HTMLInputElement>('[placeholder^="请输入标题"]')
  return { wrapper, field }
}

test('what was typed about one case is not lost to the next one unasked', async () => {
  const first = await submitCase('问开店')
  await first.field.setValue('问开店，写了很久')
  // The phone closes the app.
  first.wrapper.unmount()

  const again = await submitCase('问开店')
  expect([again.field.element.value, asked.mock.calls]).toEqual(['问开店，写了很久', []])
  again.wrapper.unmount()

  const second = await submitCase('问出行')
  expect(asked).toHaveBeenLastCalledWith(expect.stringContaining('《问开店，写了很久》还没有提交'))
  expect(second.field.element.value).toBe('问开店，写了很久')
  second.wrapper.unmount()

  isAgreed = true
  expect((await submitCase('问出行')).field.element.value).toBe('问出行')
})
