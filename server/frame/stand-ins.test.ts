// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

test('no page can frame the review desk or the text messages; the app frames payment and 微信', async () => {
  const mayFrame = async (path: string) =>
    !(await server.standIns(path)).headers.get('content-security-policy')?.includes("frame-ancestors 'none'")
  const paths = ['/', '/review', '/messages', '/pay', '/pay/1', '/weixin']
  expect(await Promise.all(paths.map(mayFrame))).toEqual([false, false, false, true, true, true])
})
