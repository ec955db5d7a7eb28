/** What the page already knows is drawn before anything that can wait: on a slow phone even sending takes a while. */
export const afterDrawing = (): Promise<void> =>
  new Promise((done) => requestAnimationFrame(() => setTimeout(done)))

/** Milliseconds. */
const longestTask = 8

/**
 * For long work that nobody waits for. Await the answer between two steps: after a while it lets the page draw and answer
 * taps. A hidden page goes on, too, though it has no frames.
 */
export function pauses(): () => Promise<void> {
  let began = performance.now()
  return async () => {
    if (performance.now() - began < longestTask) return
    await new Promise((done) => setTimeout(done))
    began = performance.now()
  }
}
