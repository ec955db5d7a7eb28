// @vitest-environment node
import type { IncomingMessage, ServerResponse } from 'node:http'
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
    const request = { url, headers: { client }, rawHeaders: ['client', client] }
    const response = {
      writeHead: (status: number) => ({ end: () => refused.push(`${client} ${status}`) }),
    }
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
