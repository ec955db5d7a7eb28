import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { startPages } from '@/host/browser/pages'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { expireSession } from '@/services/api/tokens'
import { requireLoginForFeature, takeRefusedUrl } from '@/utils/account/login-gate'
import { routeEntry } from '@/utils/app/route-table'
import { safeRemove, safeSet } from '@/utils/storage/safe-storage'
import { dropRepeatedNavigation, guardPages } from './navigation'

const toast = vi.fn()
const routes = () => pages.stack().map(({ route }) => route)

beforeAll(() => {
  useFake(feedback, { toast })
  dropRepeatedNavigation()
  guardPages()
  startPages({ home: 'pages/index/index', dress: routeEntry, load: async () => ({ render: () => null }) })
})

// The way to the login takes a moment, in which the next test would begin.
beforeEach(async () => {
  pages.switchTab('/pages/index/index')
  await vi.waitFor(() => expect(routes()).toEqual(['pages/index/index']))
})

afterEach(() => {
  safeRemove('access_token')
  vi.clearAllMocks()
})

test.each([
  ['/pages/bazi/bazi?from=home', '登录后即可使用，请先登录/注册'],
  ['/pages/order/order?id=1', '请先登录'],
])('a guest who opens %s is told why he is led to the login', async (url, reason) => {
  pages.open(url)
  pages.open(url)
  expect(toast.mock.calls).toEqual([[reason]])
  await vi.waitFor(() => expect(routes()).toEqual(['pages/profile/profile']))
})

test('a list of an account doesn’t wait for ever when its login ends', async () => {
  safeSet('access_token', 'a.b.c')
  pages.open('/pages/group/group-list')
  await vi.waitFor(() => expect(routes().at(-1)).toBe('pages/group/group-list'))
  expireSession()
  expect(toast.mock.calls).toEqual([['登录已失效，请重新登录']])
  await vi.waitFor(() => expect(routes()).toEqual(['pages/profile/profile']))
  expect(takeRefusedUrl()).toBe('/pages/group/group-list')
})

test('a guest who wants more of an open page comes back to it after the login', async () => {
  const url = '/pages/post-detail/post-detail?id=7&from=a%20b'
  pages.open(url)
  await vi.waitFor(() => expect(routes().at(-1)).toBe('pages/post-detail/post-detail'))
  requireLoginForFeature('AI解析')
  await vi.waitFor(() => expect(routes()).toEqual(['pages/profile/profile']))
  expect(takeRefusedUrl()).toBe(url)
})

test('two quick taps open one page, and another page opens at once', async () => {
  safeSet('access_token', 'a.b.c')
  pages.open('/pages/bazi/bazi')
  pages.open('/pages/bazi/bazi')
  pages.open('/pages/notes/notes')
  await vi.waitFor(() => expect(routes().slice(1)).toEqual(['pages/bazi/bazi', 'pages/notes/notes']))
})

test('a page that was just left opens again at once', async () => {
  safeSet('access_token', 'a.b.c')
  const depth = pages.stack().length
  const url = '/pages/bazi/bazi?again=1'
  pages.open(url)
  await vi.waitFor(() => expect(pages.stack()).toHaveLength(depth + 1))
  pages.back()
  await vi.waitFor(() => expect(pages.stack()).toHaveLength(depth))
  pages.open(url)
  await vi.waitFor(() => expect(pages.stack()).toHaveLength(depth + 1))
})
