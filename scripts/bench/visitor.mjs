// Somebody who only wants a page while others attack: `node visitor.mjs <url>`. A process of its own, since the attacker's is
// busy. It asks on a new connection every 5 ms; when it hears a message, it answers how long the slowest answer took.
import { get } from 'node:http'

const url = `${process.argv[2]}/api/settings/tool-visibility`
const pending = new Set()
let longest = 0
let failed = 0
let slept = 0
let last = performance.now()
// A server that has just started takes longer for its first answers.
const warmAt = last + 1000

setInterval(() => {
  const began = performance.now()
  // What this process itself was late isn't the server's fault.
  if (began > warmAt) slept = Math.max(slept, began - last - 5)
  last = began
  pending.add(began)
  const end = (isAnswered) => {
    if (!pending.delete(began) || began < warmAt) return
    longest = Math.max(longest, performance.now() - began)
    if (!isAnswered) failed += 1
  }
  // An address of its own, by the header and where no proxy is trusted.
  const options = { agent: false, localAddress: '127.0.0.9', headers: { 'X-Forwarded-For': '192.0.2.9' } }
  get(url, options, (answer) => answer.resume().on('end', () => end(answer.statusCode === 200))).on(
    'error',
    () => end(false),
  )
}, 5)

process.on('message', () => {
  const now = performance.now()
  for (const began of pending) longest = Math.max(longest, now - began)
  process.send({ longest, failed, slept }, () => process.exit(0))
})
