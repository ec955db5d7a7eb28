import { shallowRef } from 'vue'
import { pages } from '../pages'

/**
 * A browser can't reach the logins and payments of other companies. On a developer's machine stand-ins answer at the
 * port above the server's; `components/frame/stand-in-sheet.vue` frames their pages.
 */

export interface StandInFrame {
  title: string
  nonce: string
  url: string
  /** Takes the sheet away, as the close button does. Later calls do nothing. */
  cancel: () => void
}

export const shownFrame = shallowRef<StandInFrame | null>(null)

const timeoutMs = 5 * 60_000
const probeMs = 2000

/** Null unless the app comes from this very machine, the only one that the stand-ins answer. */
export function standInsUrl(): string | null {
  const { protocol, hostname, port } = location
  if (protocol !== 'http:' || !/^(localhost|127\.0\.0\.1)$/.test(hostname) || !port) return null
  return `http://${hostname}:${Number(port) + 1}`
}

export interface FrameQuestion<Reply> {
  title: string
  url: (standIns: string, page: { nonce: string; origin: string }) => string
  /** Null for a message that isn't the reply: other windows may post to the app too. */
  read: (message: unknown, nonce: string) => Reply | null
}

/**
 * Shows a stand-in's page and answers what it posts. Rejects when nobody answers there, when it was closed, and after
 * five minutes.
 */
export async function askStandIn<Reply>({ title, url, read }: FrameQuestion<Reply>): Promise<Reply> {
  const standIns = standInsUrl()
  if (!standIns) throw new Error('not available')
  // The review desk alone, which is there also without stand-ins, lets no page read its answer.
  await fetch(standIns, { signal: AbortSignal.timeout(probeMs) })
  shownFrame.value?.cancel()
  return new Promise((done, fail) => {
    // A random UUID would be shorter, but phones that reach the server without https can't make one.
    const nonce = crypto.getRandomValues(new Uint32Array(4)).join('-')
    const onMessage = (event: MessageEvent) => {
      if (event.origin !== standIns) return
      const reply = read(event.data, nonce)
      if (reply) end(() => done(reply))
    }
    let ended = false
    const end = (settle: () => void) => {
      if (ended) return
      ended = true
      window.removeEventListener('message', onMessage)
      clearTimeout(timer)
      leave()
      shownFrame.value = null
      settle()
    }
    const cancel = () => end(() => fail(new Error('cancelled')))
    window.addEventListener('message', onMessage)
    const timer = setTimeout(() => end(() => fail(new Error('timeout'))), timeoutMs)
    const leave = pages.addOverlay(cancel)
    shownFrame.value = { title, nonce, url: url(standIns, { nonce, origin: location.origin }), cancel }
  })
}
