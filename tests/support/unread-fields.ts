import { PlainAnswer, type Call, type Route } from '../../server/frame/call.ts'
import { loadAreas } from '../../server/frame/registry.ts'

/** Sent with many requests, and read by some: names of the call itself, and of older servers. */
const mayStayUnread = new Set('action id payType sent replyToUserId content isRecommend'.split(' '))

/**
 * What a page sends and no handler reads is lost without a word: somebody typed it, and it is gone. So such a call fails
 * and names the field. Charts are computed in threads, where nobody looks.
 */
export async function refuseUnreadFields(): Promise<void> {
  for (const { routes } of await loadAreas())
    for (const route of routes) if (route.method !== 'GET' && !route.compute) guard(route)
}

function guard(route: Route): void {
  const { handle } = route
  route.handle = async (call) => {
    const read = new Set<string | symbol>(mayStayUnread)
    const answer = await handle({ ...call, body: noting(call.body, read) })
    // Some refuse in words of their own.
    if (answer instanceof PlainAnswer) return answer
    // What stands in the path is sent once more, at times under another name.
    const inPath = Object.values(call.params)
    const unread = Object.entries(call.body)
      .filter(([name, value]) => !read.has(name) && !(/id$/i.test(name) && inPath.includes(String(value))))
      .map(([name]) => name)
    if (!unread.length) return answer
    const told = `${route.method} ${route.path} doesn't read ${unread.join(', ')}`
    console.error(told)
    throw new Error(told)
  }
}

const noting = (body: Call['body'], read: Set<string | symbol>): Call['body'] =>
  new Proxy(body, {
    get(target, name) {
      read.add(name)
      return Reflect.get(target, name) as unknown
    },
    has(target, name) {
      read.add(name)
      return Reflect.has(target, name)
    },
    // Whoever copies or counts all members has seen each of them.
    ownKeys(target) {
      for (const name of Reflect.ownKeys(target)) read.add(name)
      return Reflect.ownKeys(target)
    },
  })
