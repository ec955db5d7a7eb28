import { quotaError } from './browser/storage'
import type { Http, HttpAnswer, HttpRequest } from './http'
import type { KeyValueStorage } from './storage'

/** For tests: capabilities that live in memory. `useFake` of './capability' puts one in place. */

/** Refuses what doesn't fit, as the device's own storage does. The capacity counts the characters of keys and texts. */
export function memoryStorage(capacity = Infinity): KeyValueStorage {
  const values = new Map<string, string>()
  const sizeOf = (key: string) => (values.has(key) ? key.length + values.get(key)!.length : 0)
  return {
    ready: async () => {},
    get: (key) => values.get(key) ?? null,
    set(key, text) {
      const others = [...values.keys()].reduce((sum, each) => sum + (each === key ? 0 : sizeOf(each)), 0)
      if (others + key.length + text.length > capacity) throw quotaError()
      values.set(key, text)
    },
    remove: (key) => void values.delete(key),
    keys: () => [...values.keys()],
    size: (key) => values.get(key)?.length ?? 0,
    settled: async () => {},
  }
}

/** What the server says: 200 and no headers unless given. An error, such as an `HttpFailure`, stands for no answer. */
export type ScriptedAnswer = Partial<HttpAnswer> | Error

export interface ScriptedHttp extends Http {
  /** All requests so far. An upload's body is {filePath, fieldName}. */
  sent: HttpRequest[]
}

/** Gives one answer after the other and repeats the last. A function answers by the request. */
export function scriptedHttp(
  ...script: (ScriptedAnswer | ((request: HttpRequest) => ScriptedAnswer | Promise<ScriptedAnswer>))[]
): ScriptedHttp {
  const sent: HttpRequest[] = []
  async function request(asked: HttpRequest): Promise<HttpAnswer> {
    const next = script[Math.min(sent.length, script.length - 1)]
    sent.push(asked)
    const answer = typeof next === 'function' ? await next(asked) : next
    if (answer instanceof Error) throw answer
    return { status: 200, headers: {}, body: null, ...answer }
  }
  return {
    sent,
    request,
    upload: ({ filePath, fieldName, ...rest }) =>
      request({ ...rest, method: 'POST', body: { filePath, fieldName } }),
    async download({ url, headers, timeoutMs }) {
      const answer = await request({ url, headers, timeoutMs })
      return { ...answer, tempFilePath: answer.status < 300 ? 'blob:download' : '' }
    },
    intercept: () => () => {},
  }
}
