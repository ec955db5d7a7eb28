import { oneTabAtATime } from '@/host/among-tabs'
import type { SessionToken } from '@/utils/storage/safe-storage'

/**
 * What changes an account's records on the server, or takes them from there, happens one after the other. Otherwise an
 * upload that was under way could bring back what was deleted behind it, and an old answer could replace what has just
 * been sent. That holds across a logout, too: what is on its way arrives all the same.
 */

const last = new Map<string, Promise<unknown>>()

export function inTurn<T>({ account }: SessionToken, step: () => Promise<T>): Promise<T> {
  const before = last.get(account) ?? Promise.resolve()
  const next = () => oneTabAtATime('records', step)
  const own = before.then(next, next)
  last.set(account, own)
  return own
}
