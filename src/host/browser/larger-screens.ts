/** Tablets and desks. The pages stay a column; these make it larger there, and let it scroll from anywhere. */

/** Px from which on a screen is a tablet's. */
const tabletWidth = 600
/** The column and a little ground beside it, in px. */
const narrowest = 570
const largest = 1.35

function viewFor(screenWidth: number, isUpright: boolean): string {
  // A tablet that lies is no higher than a phone.
  if (!isUpright || screenWidth < tabletWidth) return 'width=device-width, initial-scale=1'
  // Without a scale: browsers then make it fill the screen.
  return `width=${Math.max(narrowest, Math.round(screenWidth / largest))}`
}

/** By the view's width, not by a zoom in styles: pickers and star charts reckon with where a finger is. */
function fitTablets(): void {
  const view = document.querySelector('meta[name=viewport]')
  const fit = () => {
    // Not by the shape of the window: above a keyboard it is wider than high.
    const isUpright = screen.orientation
      ? screen.orientation.type.startsWith('portrait')
      : !(window.orientation % 180)
    const wanted = `${viewFor(window.outerWidth, isUpright)}, viewport-fit=cover`
    if (view?.getAttribute('content') !== wanted) view?.setAttribute('content', wanted)
  }
  fit()
  window.addEventListener('resize', fit)
}

const scrolls = /auto|scroll/

const isHigh = (element: Element) =>
  element.scrollHeight > element.clientHeight + 1 && scrolls.test(getComputedStyle(element).overflowY)

const isRow = (element: Element) =>
  element.scrollWidth > element.clientWidth + 1 && scrolls.test(getComputedStyle(element).overflowX)

function ancestors(from: EventTarget | null): Element[] {
  const found: Element[] = []
  for (let at = from instanceof Element ? from : null; at; at = at.parentElement) found.push(at)
  return found
}

/** What the user reads: the page, or the sheet above it. */
function readScroller(): Element | undefined {
  const column = document.querySelector('.page-stack')?.getBoundingClientRect()
  if (!column) return undefined
  const middle = document.elementFromPoint(column.left + column.width / 2, column.top + column.height / 2)
  return ancestors(middle).filter(isHigh).at(-1)
}

/** How far each key goes, as browsers have it. */
const keys: Record<string, (page: number) => number> = {
  ' ': (page) => page,
  PageDown: (page) => page,
  PageUp: (page) => -page,
  ArrowDown: () => 40,
  ArrowUp: () => -40,
  Home: () => -Infinity,
  End: () => Infinity,
}
/** Browsers take this long for a smooth step. A further one begins where it would have ended. */
const smoothMs = 400
let aim = { scroller: null as Element | null, top: 0, at: -Infinity }

function onKey(event: KeyboardEvent): void {
  const step = keys[event.key]
  const target = event.target as Element
  if (!step || event.defaultPrevented || event.ctrlKey || event.altKey || event.metaKey) return
  if (target.matches('input, textarea, select, video, audio, [contenteditable], [contenteditable] *')) return
  if (event.key === ' ' && target.matches('button, a, summary, [role]:not([role=dialog])')) return
  // The browser finds the way from a button within the page by itself.
  if (ancestors(target).some(isHigh)) return
  const scroller = readScroller()
  if (!scroller) return
  event.preventDefault()
  const way = step(scroller.clientHeight * 0.875) * (event.key === ' ' && event.shiftKey ? -1 : 1)
  const isUnderWay = aim.scroller === scroller && event.timeStamp - aim.at < smoothMs
  const end = scroller.scrollHeight - scroller.clientHeight
  const top = Math.min(end, Math.max(0, (isUnderWay ? aim.top : scroller.scrollTop) + way))
  aim = { scroller, top, at: event.timeStamp }
  scroller.scrollTo({ top, behavior: 'smooth' })
}

/** A turn of the wheel ends with a pause of this length. Until then it moves what it began with. */
const turnMs = 200
const turn = { row: null as Element | null, at: -Infinity }

function onWheel(event: WheelEvent): void {
  if (event.defaultPrevented || event.ctrlKey || event.shiftKey || event.deltaX) return
  const around = ancestors(event.target)
  // Some browsers count in lines.
  const way = event.deltaY * (event.deltaMode ? 33 : 1)
  if (event.timeStamp - turn.at > turnMs) {
    const row = around.find((element) => isRow(element) || isHigh(element))
    // A touch pad begins gently, and can move a row sideways by itself.
    const isMouse = Math.abs(way) >= 40
    const canMove =
      row && (way > 0 ? row.scrollLeft + row.clientWidth < row.scrollWidth - 1 : row.scrollLeft > 0)
    turn.row = isMouse && canMove && !isHigh(row) ? row : null
  }
  turn.at = event.timeStamp
  if (turn.row) {
    event.preventDefault()
    turn.row.scrollLeft += way
  } else if (!around.some(isHigh)) readScroller()?.scrollBy(0, way)
}

export function useLargerScreens(): void {
  fitTablets()
  window.addEventListener('keydown', onKey)
  // Phones have no wheel that could wait for this.
  window.addEventListener('wheel', onWheel, { passive: false })
}
