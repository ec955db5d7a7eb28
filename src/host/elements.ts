import { nextTick, type ObjectDirective } from 'vue'
import type { OpenPage } from './pages'

/** Finds an element inside its page. Never searches the document: covered pages stay in it. */
export function findInPage(page: OpenPage | undefined, selector: string): HTMLElement | null {
  return page?.root?.querySelector<HTMLElement>(selector) ?? null
}

/** Brings an element to the middle of the row or list that it lies in. The page around that stays where it is. */
export function scrollToMiddle(scroller: HTMLElement, target: HTMLElement, smooth = true): void {
  const [outer, inner] = [scroller.getBoundingClientRect(), target.getBoundingClientRect()]
  scroller.scrollBy({
    left: inner.left + inner.width / 2 - (outer.left + outer.width / 2),
    top: inner.top + inner.height / 2 - (outer.top + outer.height / 2),
    behavior: smooth ? 'smooth' : 'auto',
  })
}

/** Changes what stands above an element without moving the element: the page scrolls along. */
export async function keepInPlace(element: HTMLElement, change: () => unknown): Promise<void> {
  const before = element.getBoundingClientRect().top
  change()
  await nextTick()
  const scroller = element.closest('[data-page-scroll]')
  if (scroller) scroller.scrollTop += element.getBoundingClientRect().top - before
}

/** How much larger than usual the reader has set the type, by which heights that a page counts with grow too. */
export const typeScale = (): number =>
  (Number.parseFloat(getComputedStyle(document.documentElement).fontSize) || 16) / 16

/** How far a page scrolls for an element to begin at its top, below what lies over it: `scroll-margin-top`. */
export function topIn(scroller: HTMLElement, element: Element): number {
  const margin = Number.parseFloat(getComputedStyle(element).scrollMarginTop) || 0
  return (
    element.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop - margin
  )
}

/**
 * Scrolls the page to what a tap has opened, and to the buttons right above that opened it. While it waits for its
 * content the page may be too short, so this goes on as it grows, until a finger comes.
 */
export function bringUp(element: HTMLElement): void {
  const scroller = element.closest<HTMLElement>('[data-page-scroll]')
  if (!scroller) return
  const before = element.previousElementSibling
  const first = before?.matches('.chart-tools') ? before : element
  const sizes = new ResizeObserver(() => {
    const top = topIn(scroller, first)
    if (element.isConnected) scroller.scrollTo({ top, behavior: 'smooth' })
    if (!element.isConnected || scroller.scrollHeight - scroller.clientHeight >= top) sizes.disconnect()
  })
  sizes.observe(element)
  scroller.addEventListener('pointerdown', () => sizes.disconnect(), { once: true })
}

const opened = new WeakSet<HTMLElement>()

/** `v-bring-up` on what a tap opens. What stands there from the start leaves the page where it is. */
export const vBringUp: ObjectDirective<HTMLElement> = {
  beforeMount(element, { instance }) {
    if (instance?.$.isMounted) opened.add(element)
  },
  mounted(element) {
    if (opened.has(element)) bringUp(element)
  },
}
