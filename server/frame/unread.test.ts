// @vitest-environment node
import { connect, type Socket } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

const size = 9_000_000

/** Begins to read, comes when so many bytes are there, and closes the connection. */
async function received(socket: Socket, bytes: number): Promise<void> {
  for await (const part of socket) if ((bytes -= (part as Buffer).length) <= 0) return
}

test('whoever leaves his answers unread gets no more of them until he reads, and nobody else waits', async () => {
  const [owner, other] = [server.newUser(), server.newUser()]
  server.db
    .prepare(
      `INSERT INTO history_records (user_id, type, id, revision, type_name, title, summary, data, changes)
       VALUES (?, 'bazi', 1, 2, '', '', '', ?, '[]')`,
    )
    .run(owner.id, JSON.stringify({ text: 'x'.repeat(size) }))
  const sockets = Array.from({ length: 8 }, () => {
    const socket = connect(Number(new URL(server.url).port), '127.0.0.1').pause()
    socket.write(
      `GET /api/paipan/history-sync HTTP/1.1\r\nHost: x\r\nAuthorization: Bearer ${owner.accessToken}\r\n\r\n`,
    )
    return socket
  })
  const answered = () => server.logged.filter((line) => line.startsWith('GET /api/paipan')).length
  await expect.poll(answered, { timeout: 10_000 }).toBe(3)

  const own = server.as(owner.accessToken).get('/user/profile')
  expect((await server.as(other.accessToken).get('/user/profile')).status).toBe(200)
  expect(await Promise.race([own, wait(300)])).toBeUndefined()
  expect(answered()).toBe(3)

  const whole = sockets.map((socket) => received(socket, size))
  expect((await own).status).toBe(200)
  await Promise.all(whole)
  expect(answered()).toBe(8)
})
