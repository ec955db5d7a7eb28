import { runsInShell } from './capability'
import { storage } from './storage'

/** A tab that the browser froze in the middle gives its turn back late, or never. */
const longestWaitMs = 30_000

/**
 * Lets one tab of the browser after the other do what waits for the network. What two tabs write is joined, but two that
 * take the same answers in at the same moment would each settle what the other still works on.
 */
export async function oneTabAtATime<T>(name: string, work: () => Promise<T>): Promise<T> {
  const { locks } = (globalThis.navigator ?? {}) as Partial<Navigator>
  if (!locks || runsInShell()) return work()
  const waiting = new AbortController()
  const limit = setTimeout(() => waiting.abort(), longestWaitMs)
  let isOver = false
  const start = async () => {
    isOver = true
    clearTimeout(limit)
    await storage.settled()
    return work().finally(storage.settled)
  }
  try {
    return await locks.request(`quelvan-${name}`, { signal: waiting.signal }, start)
  } catch (error) {
    if (isOver) throw error
    return start()
  }
}
