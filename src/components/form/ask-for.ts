import type { ComponentPublicInstance } from 'vue'
import { scrollToMiddle } from '@/host/elements'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'

/** Says what a form still needs, and shows where: its row is marked until it is touched, and comes into sight. */
export function askFor(form: Pick<ComponentPublicInstance, '$parent'>, label: string, request: string): void {
  feedback.toast(request)
  const names = pages.of(form)?.root?.querySelectorAll('.form-row-label') ?? []
  const row = [...names]
    .find((name) => name.firstChild?.textContent?.trim() === label)
    ?.closest<HTMLElement>('.form-row')
  const scroller = row?.closest<HTMLElement>('[data-page-scroll]')
  if (!row || !scroller) return
  row.dataset.missing = ''
  for (const touch of ['pointerdown', 'focusin', 'input'])
    row.addEventListener(touch, () => delete row.dataset.missing, { once: true })
  const [seen, own] = [scroller.getBoundingClientRect(), row.getBoundingClientRect()]
  if (own.top < seen.top || own.bottom > seen.bottom) scrollToMiddle(scroller, row)
}
