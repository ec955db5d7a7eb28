// @vitest-environment node
import { EventEmitter, once } from 'node:events'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { connect, type AddressInfo } from 'node:net'
import { expect, test } from 'vitest'
import { byTurns } from './arrivals'

const keepBusy = (ms: number) => {
  for (const until = performance.now() + ms; performance.now() < until;);
}

/** Hands requests on as Node does when many have come in the same moment. */
function atOnce(clients: string[], url = '/') {
  const served: string[] = []
  const refused: string[] = []
  const clientOf = ({ headers }: IncomingMessage) => String(headers.client)
  const onRequest = byTurns(clientOf, (request) => {
    served.push(clientOf(request))
    keepBusy(1)
  })
  for (const client of clients) {
    const request = { url, headers: { client }, rawHeaders: ['client', client], socket: {} }
    const response = Object.assign(new EventEmitter(), {
      writeHead: (status: number) => ({ end: () => refused.push(`${client} ${status}`) }),
    })
    onRequest(request as unknown as IncomingMessage, response as unknown as ServerResponse)
  }
  return { served, refused }
}

test('who comes behind a pile of somebody else’s requests is served after the first of them', async () => {
  const { served } = atOnce([...Array<string>(40).fill('greedy'), 'modest'])
  await expect.poll(() => served.length).toBe(41)
  expect(served.indexOf('modest')).toBe(1)
})

test('long addresses that come all at once are refused above some megabytes, and nobody else’s', async () => {
  const { served, refused } = atOnce([...Array<string>(100).fill('greedy'), 'modest'], `/?${'1'.repeat(1e5)}`)
  await expect.poll(() => served.length + refused.length).toBe(101)
  expect(served).toContain('modest')
  expect(refused.length).toBeGreaterThan(40)
  expect(new Set(refused)).toEqual(new Set(['greedy 429']))
})

test('a connection’s next request begins behind its last answer, and never when nobody is there to read', async () => {
  const begun: { url?: string; answer: ServerResponse }[] = []
  const onRequest = byTurns(
    () => 'one',
    ({ url }, answer) => void begun.push({ url, answer }),
  )
  const server = createServer(onRequest).listen(0, '127.0.0.1')
  await once(server, 'listening')
  const ask = (...urls: string[]) => {
    const socket = connect((server.address() as AddressInfo).port, '127.0.0.1')
    socket.write(urls.map((url) => `GET ${url} HTTP/1.1\r\nHost: x\r\n\r\n`).join(''))
    return socket
  }
  const urls = () => begun.map(({ url }) => url)
  const leaver = ask('/first', '/second', '/third')
  await expect.poll(urls).toEqual(['/first'])
  begun[0]!.answer.end('answer')
  await expect.poll(urls).toEqual(['/first', '/second'])
  leaver.destroy()
  await once(begun[1]!.answer, 'close')

  const stayer = ask('/other')
  await expect.poll(urls).toEqual(['/first', '/second', '/other'])
  stayer.destroy()
  server.close()
})
