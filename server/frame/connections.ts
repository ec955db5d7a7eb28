import type { Server } from 'node:http'
import { countBytes } from './bodies.ts'
import { clientAddress } from './client-address.ts'

/** A company of hundreds can share an address. Each connection takes a file, and up to 128 KB while its head comes. */
const mostOfAddress = 1000

/** Whoever opens more connections than that is cut off, and everybody else still gets in. */
export function limitConnections(server: Server, most = mostOfAddress): void {
  const open = countBytes()
  server.on('connection', (socket) => {
    const address = clientAddress(socket.remoteAddress)
    if (open.of(address) < most) socket.once('close', open.add(address, 1))
    else socket.destroy()
  })
}
