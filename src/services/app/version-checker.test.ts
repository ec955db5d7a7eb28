import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { runtime } from '@/host/runtime'
import { checkAppVersion, compareVersions, getPendingUpdate, startAppUpdate } from './version-checker'

const toast = vi.fn()
const openExternal = vi.fn(async () => true)
const installPackage = vi.fn(async () => true)
const download = vi.fn(async () => ({ status: 200, headers: {}, tempFilePath: 'app.apk' }))
const request = vi.fn()
const info = { currentVersion: '1.4.52', latestVersion: '1.5.0', changelog: '' }
let restore: (() => void)[]

beforeEach(() => {
  restore = [
    useFake(feedback, { toast, showLoading: vi.fn(), hideLoading: vi.fn() }),
    useFake(http, { download, request }),
    useFake(runtime, {
      isWebPage: () => false,
      versionCode: async () => 202,
      systemInfo: () => ({ platform: 'ios', shellVersion: '1.4.52' }) as never,
      openExternal,
      installPackage,
    }),
  ]
})
afterEach(() => {
  restore.reverse().forEach((each) => each())
  vi.clearAllMocks()
})

test.each([
  ['1.4.52', '1.4.6', 1],
  ['1.4', '1.4.0', 0],
  ['1.4.52.1', '1.4.52', 0],
  ['2.0.0', '', 1],
  ['1.9.9', '1.10.0', -1],
])('version %s against %s', (a, b, order) => expect(compareVersions(a, b)).toBe(order))

test('the newest release is an update only on older phones, and is asked for the phone that asks', async () => {
  const onOptionalUpdate = vi.fn()
  const offer = { hasUpdate: true, forceUpdate: 'true', latestVersion: '1.4.52' }
  request.mockResolvedValue({ status: 200, body: { code: 0, data: offer } })
  expect(await checkAppVersion({ onOptionalUpdate })).toMatchObject({ needUpdate: false })
  offer.latestVersion = '1.4.53'
  expect(await checkAppVersion({ onOptionalUpdate })).toMatchObject({ needUpdate: true, isForced: false })
  expect(onOptionalUpdate).toHaveBeenCalledOnce()
  expect(getPendingUpdate()?.latestVersion).toBe('1.4.53')
  expect(request.mock.lastCall?.[0].url).toContain('platform=ios')
})

test.each([
  ['https://example.org/App.APK?from=app', 'installer'],
  ['https://example.org/store/app', 'browser'],
  ['http://example.org/app.apk', 'nothing'],
  ['javascript:alert(1)', 'nothing'],
  ['', 'nothing'],
])('an update from "%s" goes to: %s', async (updateUrl, way) => {
  startAppUpdate({ ...info, updateUrl })
  await vi.waitFor(() =>
    expect({
      installer: installPackage.mock.calls.length,
      browser: openExternal.mock.calls.length,
      nothing: toast.mock.calls.length,
    }).toEqual({ installer: 0, browser: 0, nothing: 0, [way]: 1 }),
  )
})

test('an installer that can’t be fetched is left to the browser', async () => {
  download.mockRejectedValueOnce(new Error('network'))
  startAppUpdate({ ...info, updateUrl: 'https://example.org/app.apk' })
  await vi.waitFor(() => expect(openExternal).toHaveBeenCalledWith('https://example.org/app.apk'))
  expect(installPackage).not.toHaveBeenCalled()
})

test('where the app can start no installer, the browser fetches it at once', async () => {
  restore.push(useFake(runtime, { isWebPage: () => false, openExternal }))
  startAppUpdate({ ...info, updateUrl: 'https://example.org/app.apk' })
  await vi.waitFor(() => expect(openExternal).toHaveBeenCalledWith('https://example.org/app.apk'))
  expect(download).not.toHaveBeenCalled()
})
