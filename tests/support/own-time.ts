import { AsyncResource } from 'node:async_hooks'
import { vi } from 'vitest'

let isStill = false

/**
 * Time that passes by a millisecond with each turn of the event loop: hours take moments, and whoever waits for a timer
 * always wakes up between the same two steps of the others. Call the answer to end it.
 */
export function startOwnTime(): () => void {
  vi.useFakeTimers({
    toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
  })
  const { setTimeout, setInterval } = globalThis
  // What begins in one tab goes on there.
  const inPlace = (start: typeof setTimeout | typeof setInterval) => (work: () => void, ms?: number) =>
    start(AsyncResource.bind(work), ms)
  Object.assign(globalThis, { setTimeout: inPlace(setTimeout), setInterval: inPlace(setInterval) })
  let isOver = false
  function pass() {
    if (isOver) return
    if (!isStill) vi.advanceTimersByTime(1)
    setImmediate(pass)
  }
  setImmediate(pass)
  return () => {
    isOver = true
    Object.assign(globalThis, { setTimeout, setInterval })
    vi.useRealTimers()
  }
}

/** For what takes another number of turns each time, such as loading modules. */
export async function outsideTime<T>(work: () => Promise<T>): Promise<T> {
  isStill = true
  return work().finally(() => (isStill = false))
}
