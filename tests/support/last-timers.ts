import { afterAll } from 'vitest'

/**
 * A page goes on after the last test: toasts leave, a login prompt opens the profile tab. On a busy machine that
 * would happen when the test's window is gone, and fail the whole run.
 */
const started = new Set<ReturnType<typeof setTimeout>>()

function remember(name: 'setTimeout' | 'setInterval'): void {
  const start = globalThis[name] as (...given: unknown[]) => ReturnType<typeof setTimeout>
  const remembering = (...given: unknown[]) => {
    const timer = start(...given)
    started.add(timer)
    return timer
  }
  // Some promise forms of Node hang on the function itself.
  Object.defineProperties(remembering, Object.getOwnPropertyDescriptors(start))
  globalThis[name] = remembering as never
}

remember('setTimeout')
remember('setInterval')

afterAll(() => started.forEach((timer) => clearTimeout(timer)))
