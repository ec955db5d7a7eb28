import { connect, createServer, type Server, type Socket } from 'node:net'

/** A way to a local port that can be cut, like a phone's in a lift. */
export async function openLine(from: number, to: number) {
  const sockets = new Set<Socket>()
  let server: Server
  const join = () =>
    new Promise<void>((done) => {
      server = createServer((phone) => {
        const app = connect(to, '127.0.0.1')
        for (const [socket, other] of [
          [phone, app],
          [app, phone],
        ] as const) {
          sockets.add(socket)
          socket.pipe(other)
          socket.on('error', () => other.destroy())
          socket.on('close', () => sockets.delete(socket))
        }
      }).listen(from, '127.0.0.1', done)
    })
  const cut = () =>
    new Promise<void>((done) => {
      server.close(() => done())
      for (const socket of sockets) socket.destroy()
    })
  await join()
  return { join, cut }
}
