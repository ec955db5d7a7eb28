import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import type { NetworkChange } from '@/host/network'

const offline: NetworkChange = { isConnected: false, networkType: 'none' }
const online: NetworkChange = { isConnected: true, networkType: 'wifi' }

/** The app as it starts, on a phone whose connection the test switches. */
async function startApp(...script: ScriptedAnswer[]) {
  vi.resetModules()
  const { useFake } = await import('@/host/capability')
  const toasts: string[] = []
  let tell = (_: NetworkChange) => {}
  const server = scriptedHttp(...script)
  useFake((await import('@/host/storage')).storage, memoryStorage())
  useFake((await import('@/host/http')).http, server)
  useFake((await import('@/host/feedback')).feedback, {
    toast: (toast) => void toasts.push(typeof toast === 'string' ? toast : toast.title),
  })
  useFake((await import('@/host/network')).network, {
    type: () => 'wifi',
    watchServer: () => {},
    onChange(listener) {
      tell = listener
      return () => {}
    },
  })
  const guard = await import('./network-guard')
  const { safeSet } = await import('@/utils/storage/safe-storage')
  const signIn = (id: number) => {
    safeSet('access_token', 'token')
    safeSet('userInfo', { id })
  }
  return {
    ...guard,
    ...(await import('./compute-api')),
    signIn,
    server,
    toasts,
    become: (to: NetworkChange) => tell(to),
  }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('the user hears once that the connection went and came, and charts are refused meanwhile', async () => {
  const { initNetworkGuard, computeApi, server, toasts, become } = await startApp()
  initNetworkGuard()
  become(offline)
  become(offline)
  await expect(computeApi.request('qimen')).rejects.toMatchObject({ code: 'NETWORK_OFFLINE' })
  expect(server.sent).toHaveLength(0)
  become(online)
  become(online)
  expect(toasts).toEqual(['网络已断开', '网络已恢复'])
})

test('a waiting action is tried three times, and one that went through goes', async () => {
  const { enqueueOfflineAction, getOfflineQueue, server } = await startApp(
    { status: 500 },
    {},
    { status: 500 },
  )
  enqueueOfflineAction({ type: 'request', url: '/api/a' })
  enqueueOfflineAction({ type: 'request', url: '/api/b' })
  await vi.advanceTimersByTimeAsync(2000)
  expect(getOfflineQueue()).toMatchObject([{ url: '/api/a', attempts: 1 }])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(getOfflineQueue()).toEqual([])
  expect(server.sent.map(({ url }) => url)).toEqual(['/api/a', '/api/b', '/api/a', '/api/a'])
})

test("one account's actions never go out with another's login", async () => {
  const app = await startApp()
  app.signIn(1)
  const sent: unknown[] = []
  app.setCloudAdapter({
    async callFunction({ data }) {
      sent.push(data.action)
      app.signIn(2)
      return { result: { code: 0 } }
    },
  })
  for (const action of ['like', 'follow'])
    app.enqueueOfflineAction({ type: 'cloudCall', name: 'community', action })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(sent).toEqual(['like'])
  expect(app.getOfflineQueue()).toEqual([])
  app.signIn(1)
  expect(app.getOfflineQueue().at(-1)).toMatchObject({ action: 'follow' })
})
