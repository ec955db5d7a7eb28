// @vitest-environment node
import { once } from 'node:events'
import { createServer } from 'node:http'
import { connect, type AddressInfo } from 'node:net'
import { expect, test } from 'vitest'
import { limitConnections } from './connections'

test('an address with too many connections gets no more until one closes, and others get in', async () => {
  const server = createServer((_, response) => response.end('here')).listen(0, '0.0.0.0')
  limitConnections(server, 2)
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  /** From another address of this machine, whose connections come from there too. */
  const from = (localAddress: string) => connect({ port, host: '127.0.0.1', localAddress })
  const isAnswered = (address: string) =>
    new Promise<boolean>((answer) => {
      const socket = from(address).on('error', () => {})
      socket.once('data', () => answer(true)).once('close', () => answer(false))
      socket.write('GET / HTTP/1.0\r\n\r\n')
    })
  const sockets = [from('127.0.0.1'), from('127.0.0.1')]
  await Promise.all(sockets.map((socket) => once(socket, 'connect')))
  expect(await isAnswered('127.0.0.1')).toBe(false)
  expect(await isAnswered('127.0.0.2')).toBe(true)
  sockets[0]!.destroy()
  await expect.poll(() => isAnswered('127.0.0.1')).toBe(true)
  sockets[1]!.destroy()
  server.close()
})
