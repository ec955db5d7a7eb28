// @vitest-environment node
import { connect } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

test('whoever has megabytes under way is told to wait, others aren’t, and hanging up ends it', async () => {
  const [owner, other] = [server.newUser(), server.newUser()]
  const statusFor = async (token: string) => (await server.as(token).post('/user/check-text', {})).status
  const bytes = 250_000
  const sockets = Array.from({ length: 90 }, () => {
    const socket = connect(Number(new URL(server.url).port), '127.0.0.1')
    socket.write(
      `POST /api/user/check-text HTTP/1.1\r\nHost: x\r\nAuthorization: Bearer ${owner.accessToken}\r\n` +
        `Content-Type: application/json\r\nContent-Length: ${bytes}\r\n\r\n{"text":`,
    )
    return socket
  })
  await expect.poll(() => statusFor(owner.accessToken), { timeout: 10_000 }).toBe(429)
  expect(await statusFor(other.accessToken)).toBe(200)

  server.logged.length = 0
  for (const socket of sockets) socket.destroy()
  await expect.poll(() => statusFor(owner.accessToken), { timeout: 10_000 }).toBe(200)
  // What a phone breaks off is worth a line in the log, and no more.
  expect(server.logged.find((line) => line.includes('499'))).toMatch(/^POST \S+ 499 [\d.]+ ms$/)
  expect(server.logged.filter((line) => line.includes('failed'))).toEqual([])
})
