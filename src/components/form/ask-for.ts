import { nextTick, type ComponentPublicInstance } from 'vue'
import { findInPage, scrollToMiddle, topIn } from '@/host/elements'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'

/**
 * What a form still needs: the name of its row, its card or its grid of choices, and the words that ask for it. A row
 * without a name on the screen has one in `data-name`.
 */
export type Missing = [label: string, request: string]

const places = '.form-row-label, .section-title-text, .choice-grid, [data-name]'

const nameOf = (place: Element) =>
  place.getAttribute('data-name') ?? place.getAttribute('aria-label') ?? place.firstChild?.textContent?.trim()

/** Says what a form still needs, and shows where: its row is marked until it is touched, and comes into sight. */
export function askFor(form: Pick<ComponentPublicInstance, '$parent'>, label: string, request: string): void {
  feedback.toast(request)
  const page = pages.of(form)?.root
  // An open sheet lies beside the pages.
  const sheets = page?.closest('.page-stack')?.querySelectorAll('.overlay-panel') ?? []
  const row = [...sheets, page]
    .flatMap((place) => [...(place?.querySelectorAll(places) ?? [])])
    .find((place) => nameOf(place) === label)
    ?.closest<HTMLElement>('.form-row, .choice-grid, .app-card')
  if (!row) return
  row.dataset.missing = ''
  for (const touch of ['pointerdown', 'focusin', 'input'])
    row.addEventListener(touch, () => delete row.dataset.missing, { once: true })
  bringIntoSight(row)
}

/** For a form whose rows say themselves what they lack: brings the first one that does into sight. */
export async function showFault(form: Pick<ComponentPublicInstance, '$parent'>): Promise<void> {
  await nextTick()
  const row = findInPage(pages.of(form), '.form-row-error')?.closest<HTMLElement>('.form-row')
  if (row) bringIntoSight(row)
}

function bringIntoSight(row: HTMLElement): void {
  const scroller = row.closest<HTMLElement>('[data-page-scroll], .sheet-body')
  if (!scroller) return
  const [seen, own] = [scroller.getBoundingClientRect(), row.getBoundingClientRect()]
  if (own.height > seen.height) scroller.scrollTo({ top: topIn(scroller, row), behavior: 'smooth' })
  else if (own.top < seen.top || own.bottom > seen.bottom) scrollToMiddle(scroller, row)
}
