// @vitest-environment node
import { expect, test } from 'vitest'
import { createQueue, createTurns, inPieces, noteArrival } from './turns'

function keepBusy(ms: number): void {
  const until = performance.now() + ms
  while (performance.now() < until);
}

test('neither strangers nor light requests wait for somebody’s pile of work', async () => {
  const takeTurn = createTurns()
  const served: string[] = []
  const serve = async (client: string, kind: string, ms: number) => {
    await takeTurn(client, kind)
    keepBusy(ms)
    served.push(`${client} ${kind}`)
  }
  const pile = Array.from({ length: 12 }, () => serve('greedy', 'charts', 30))
  await pile[5]
  // By now he has to rest, and what others ask needs no more than their own time.
  await Promise.all([
    serve('greedy', 'settings', 0),
    serve('modest', 'charts', 30),
    serve('modest', 'charts', 30),
  ])
  expect(served.length).toBeLessThanOrEqual(11)
  await Promise.all(pile)
  expect(served).toHaveLength(15)
})

test('while more and more connections come, those that are there get on', async () => {
  let isOver = false
  const come = () => {
    noteArrival()
    if (!isOver) setImmediate(come)
  }
  come()
  const takeTurn = createTurns()
  const began = performance.now()
  for (let at = 0; at < 30; at += 1) await takeTurn('modest', 'settings')
  isOver = true
  expect(performance.now() - began).toBeLessThan(700)
})

test('long work on many things lets others in between, and leaves nothing out', async () => {
  const done: number[] = []
  let pauses = 0
  await inPieces(
    [1, 2, 3, 4, 5, 6],
    async () => void (pauses += 1),
    (item) => {
      keepBusy(11)
      done.push(item)
    },
  )
  expect(done).toEqual([1, 2, 3, 4, 5, 6])
  expect(pauses).toBeGreaterThanOrEqual(2)
})

test('one client’s large things come one after the other, also after a failure', async () => {
  const alone = createQueue()
  let atOnce = 0
  const work = async () => {
    expect((atOnce += 1)).toBe(1)
    await new Promise((done) => setTimeout(done, 2))
    atOnce -= 1
    throw new Error('refused')
  }
  const results = await Promise.allSettled([1, 2, 3].map(() => alone('one', work)))
  expect(results.map((result) => result.status === 'rejected' && result.reason.message)).toEqual([
    'refused',
    'refused',
    'refused',
  ])
})

test('what hangs keeps its client waiting for a moment only', async () => {
  const inLine = createQueue(20)
  void inLine('one', () => new Promise(() => {}))
  expect(await inLine('one', async () => 'done')).toBe('done')
})
