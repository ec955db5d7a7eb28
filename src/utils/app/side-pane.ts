import type { ComponentPublicInstance } from 'vue'
import { pages } from '@/host/pages'

/**
 * On a wide screen a host may show readings and details in a pane beside the chart. No host of ours has one: all these
 * questions are answered with no, and the page that asked shows its own panel.
 */

/** Nothing calls it yet. */
export const isSidePaneLayout = (): boolean => false

/** True: the host has opened the reading, so the page doesn't. */
export const openReadingInSidePane = (): boolean => false

/** True: the host shows the detail, so the page's own dialog stays closed. Nothing calls it yet. */
export const showDetailInSidePane: (kind?: 'palace' | 'feigong', detail?: unknown) => boolean = () => false

/** The section that a host opened the page for, "" when it is the page itself. */
export const requestedSection: (page: ComponentPublicInstance) => string = () => ''

export interface SectionOpening {
  ready: () => boolean
  open: () => void
  /** What to bring to the top of the page, the first that is there. */
  selector: string | string[]
}

/** Called when a page with sections is shown. Nothing calls it yet. */
export function autoOpenRequestedSection(
  page: ComponentPublicInstance,
  section: string,
  opening: SectionOpening,
): void {
  if (requestedSection(page) === section) openSectionOnceReady(page, opening)
}

const tryEveryMs = 300
const giveUpAfterMs = 30_000

export function openSectionOnceReady(
  page: ComponentPublicInstance,
  { ready, open, selector }: SectionOpening,
): void {
  const deadline = Date.now() + giveUpAfterMs
  let isOpen = false
  const timer = setInterval(() => {
    if (Date.now() > deadline) return clearInterval(timer)
    if (!isOpen && !ready()) return
    if (!isOpen) open()
    isOpen = true
    const shown = pages.of(page)
    const target = [selector].flat().find((each) => shown?.root?.querySelector(each))
    if (!target) return
    clearInterval(timer)
    pages.scrollTo({ selector: target, smooth: true }, shown)
  }, tryEveryMs)
}
