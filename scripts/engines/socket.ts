import type { ChildProcess } from 'node:child_process'

interface Answer {
  id?: number
  method?: string
  result?: unknown
  message?: string
  error?: string | { message: string }
}

/** The address that a browser prints when it is ready to be driven. */
export const printedAddress = (browser: ChildProcess, sign: RegExp) =>
  new Promise<string>((done, fail) => {
    let text = ''
    browser.once('error', fail)
    browser.once('exit', () => fail(new Error(`The browser ended: ${text.slice(-300)}`)))
    browser.stderr!.on('data', (part) => {
      text += part
      const found = sign.exec(text)
      if (found) done(found[1]!)
    })
  })

/** Commands and their answers over a WebSocket, as Firefox and Chromium both number them. */
export async function openSocket(address: string) {
  const socket = new WebSocket(address)
  await new Promise((done, fail) => {
    socket.onopen = done
    socket.onerror = () => fail(new Error(`${address} doesn’t answer`))
  })
  const waiting = new Map<number, (answer: Answer) => void>()
  const listening = new Map<string, () => void>()
  socket.onmessage = ({ data }) => {
    const answer = JSON.parse(String(data)) as Answer
    if (answer.method) listening.get(answer.method)?.()
    if (!answer.id) return
    waiting.get(answer.id)?.(answer)
    waiting.delete(answer.id)
  }
  let lastId = 0
  return {
    send: <Result>(method: string, params: object = {}) =>
      new Promise<Result>((done, fail) => {
        const id = ++lastId
        waiting.set(id, ({ result, message, error }) => {
          if (result) done(result as Result)
          else fail(new Error(message ?? (typeof error === 'object' ? error.message : error)))
        })
        socket.send(JSON.stringify({ id, method, params }))
      }),
    /** The next time that the browser tells of it. */
    next: (event: string) => new Promise<void>((done) => listening.set(event, done)),
    close: () => socket.close(),
  }
}
