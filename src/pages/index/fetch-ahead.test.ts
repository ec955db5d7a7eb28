import { expect, test, vi } from 'vitest'
import { pages } from '@/host/pages'
import { openPage } from '../../../tests/support/open-page'
import { fetchAhead } from './fetch-ahead'

test('pages are fetched ahead one by one while nobody touches the screen, and only on the home page', () => {
  vi.useFakeTimers()
  const prepare = vi.spyOn(pages, 'prepare').mockImplementation(() => {})
  const { vm, run } = openPage<InstanceType<typeof fetchAhead>>({ ...fetchAhead, render: () => null })
  for (const url of ['a', 'b', 'a', 'c']) vm.fetchWhenQuiet(url)
  const after = (ms: number) => {
    vi.advanceTimersByTime(ms)
    return prepare.mock.calls.map(([url]) => url).join('')
  }
  expect(after(3000)).toBe('')
  dispatchEvent(new Event('pointerdown'))
  expect(after(3000)).toBe('')
  expect(after(2000)).toBe('a')
  expect(after(4000)).toBe('ab')
  run('onHide')
  dispatchEvent(new Event('pointerdown'))
  expect(after(60_000)).toBe('ab')
  vi.useRealTimers()
})
