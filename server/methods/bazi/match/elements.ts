import { branchElement, elements, stemElement } from '../../../calendar/ganzhi.ts'
import type { FourPillars } from '../../../calendar/pillars.ts'

/** How often each element stands in the stems and branches, eight signs with a known hour. */
export function elementCounts(pillars: FourPillars): Record<string, number> {
  const signs = Object.values(pillars)
    .filter(Boolean)
    .flatMap((pillar) => [stemElement(pillar[0]), branchElement(pillar[1])])
  return Object.fromEntries(
    elements.map((element) => [element, signs.filter((sign) => sign === element).length]),
  )
}
