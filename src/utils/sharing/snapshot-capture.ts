import { capture } from '@/host/capture'
import { logWithSource } from '@/utils/logger'
import { pause } from '@/utils/pause'
import { partsOf } from './snapshot-cuts'
import { finishSnapshot } from './snapshot-trim'
import { isSnapshotExcluded, resolveSnapshotTypeName } from './snapshot-types'

/** Draws a whole page, as one picture or as several: also what is scrolled away, and without its buttons, sheets and private parts. */

/**
 * Px on the picture's long and short side. A wider one would only be heavier: phones show no more. With its band of
 * this width, a longer one would be more than an iPhone holds.
 */
const longestHeight = 15_300
const widest = 1080
/** Room below the content for a last shadow. */
const marginBelow = 24
/** How long a slow image may hold up the picture. */
const imagesMs = 8000

export interface SnapshotOptions {
  typeName?: string
  type?: 'image/jpeg' | 'image/png'
  /** A page that is too long to be sharp becomes several pictures. */
  inParts?: boolean
}

/** What a page's `SnapshotRenderer` is asked for. */
export interface CaptureRequest extends SnapshotOptions {
  /** Of the element to draw, inside the page. Where nothing matches, what holds the renderer is drawn. */
  selector?: string
  timeoutMs?: number
}

export async function drawSnapshots(
  root: HTMLElement,
  { typeName, type, inParts }: SnapshotOptions = {},
): Promise<Blob[]> {
  await loadImages(root)
  const ground = groundOf(root)
  const name = resolveSnapshotTypeName(typeName, root)
  const most = longestHeight / sharpnessOf(root) - marginBelow
  const parts = inParts ? asPicture(root, [], () => partsOf(root, most)) : [[]]
  const pictures: Blob[] = []
  // One after the other: a phone holds only a few canvases of this size.
  for (const [at, elsewhere] of parts.entries()) {
    const band = {
      typeName: parts.length > 1 ? `${name} ${at + 1}/${parts.length}` : name,
      background: ground.color,
    }
    const canvas = finishSnapshot(await drawPage(root, elsewhere, ground.below), band)
    pictures.push(await capture.encode(canvas, type))
  }
  return pictures
}

/** The picture is looked at on other screens, so a desktop's single pixels are too coarse. */
const sharpnessOf = ({ offsetWidth }: HTMLElement): number =>
  Math.min(3, Math.max(2, window.devicePixelRatio || 2), widest / offsetWidth)

/** `elsewhere`: what stands on other pictures of the same page. */
async function drawPage(
  root: HTMLElement,
  elsewhere: readonly Element[],
  background: string,
): Promise<HTMLCanvasElement> {
  const width = root.offsetWidth
  const height = asPicture(root, elsewhere, () => wholeHeight(root)) + marginBelow
  const ignore = (element: Element) => elsewhere.includes(element) || isLeftOut(element, root)
  const options = { background, ignore, onClone: unroll }
  const scale = Math.min(sharpnessOf(root), Math.max(1, longestHeight / height))
  try {
    return await capture.toCanvas(root, { ...options, width, height, scale })
  } catch (error) {
    logWithSource('warn', 'utils/snapshot-capture', '[snapshot] 整页截图失败，改为单屏截图:', error)
    return capture.toCanvas(root, { ...options, visibleOnly: true })
  }
}

function isLeftOut(element: Element, root: HTMLElement): boolean {
  // Other open pages would only take time; what surrounds the root gives it its size and colours.
  if (!root.contains(element))
    return document.body.contains(element) && !element.contains(root) && !element.matches('style, link')
  return element !== root && (isSnapshotExcluded(element) || getComputedStyle(element).position === 'fixed')
}

/** By how much more an element holds than it shows, in px. */
function hiddenPart(element: Element, { overflowX, overflowY }: CSSStyleDeclaration) {
  const scrolls = /auto|scroll/
  const { scrollWidth, clientWidth, scrollHeight, clientHeight } = element
  return {
    beside: scrolls.test(overflowX) ? scrollWidth - clientWidth : 0,
    below: scrolls.test(overflowY) ? scrollHeight - clientHeight : 0,
  }
}

/** Measures the page as the picture will have it. Nothing is drawn before all is as it was. */
function asPicture<T>(root: HTMLElement, elsewhere: readonly Element[], measure: () => T): T {
  const { dataset } = document.documentElement
  const scroller = root.closest('[data-page-scroll]')
  const scrolled = scroller?.scrollTop
  const leftOut = [...root.querySelectorAll<HTMLElement>('*')]
    .filter((element) => elsewhere.includes(element) || isLeftOut(element, root))
    .map(({ style }) => [style, style.display, style.getPropertyPriority('display')] as const)
  dataset.picture = ''
  for (const [style] of leftOut) style.setProperty('display', 'none', 'important')
  const measured = measure()
  for (const [style, display, priority] of leftOut) style.setProperty('display', display, priority)
  delete dataset.picture
  // A shorter page can't stay scrolled as far.
  if (scroller) scroller.scrollTop = scrolled!
  return measured
}

/** The height that the page has once nothing in it is hidden. A little too much does no harm. */
function wholeHeight(root: HTMLElement): number {
  let height = root.offsetHeight
  for (const element of [root, ...root.querySelectorAll('*')]) {
    const { beside, below } = hiddenPart(element, getComputedStyle(element))
    height += below
    if (beside > 0) height += element.clientHeight * Math.ceil(beside / element.clientWidth)
  }
  return height
}

/** Before iOS 16.1 and Chrome 99 a canvas can't draw rings that are filled in part, and would end the whole picture. */
const drawsRings = () => 'createConicGradient' in CanvasRenderingContext2D.prototype

/** Makes the copy of the page lie still and show all that it holds. */
function unroll(copy: Document, root: HTMLElement): void {
  const still = copy.createElement('style')
  // What fades in would begin anew in the copy, and be drawn before it is there.
  still.textContent = '*, ::before, ::after { animation: none !important; transition: none !important }'
  copy.head.append(still)
  // Styles that are meant for pictures alone ask for this mark.
  copy.documentElement.dataset.picture = ''
  const styleOf = (element: Element) => copy.defaultView!.getComputedStyle(element)
  for (const element of [root, ...root.querySelectorAll<HTMLElement>('*')]) {
    const style = styleOf(element)
    if (!drawsRings() && style.backgroundImage.includes('conic-gradient'))
      element.style.background = 'var(--theme-surface-muted)'
    if (style.position === 'sticky') Object.assign(element.style, { position: 'relative', inset: 'auto' })
    // A row of cards goes on in the next line. Whatever can't, such as a table, stays as the user scrolled it.
    if (hiddenPart(element, style).beside > 1) {
      const row = element.childElementCount === 1 ? (element.firstElementChild as HTMLElement) : element
      Object.assign(element.style, { whiteSpace: 'normal' })
      Object.assign(row.style, { flexWrap: 'wrap', width: 'auto', minWidth: '0' })
    }
    if (hiddenPart(element, style).below > 1) grow(element, root, styleOf)
  }
  layOutAnew(copy.body)
}

/** WebKit keeps the heights that table rows had in the copy's first, narrow layout. */
function layOutAnew(body: HTMLElement): void {
  const { display } = body.style
  body.style.display = 'none'
  void body.offsetHeight
  body.style.display = display
}

/** Up to the root, since a column that has the screen's height would cut off what has grown in it. */
function grow(
  from: HTMLElement,
  root: HTMLElement,
  styleOf: (element: Element) => CSSStyleDeclaration,
): void {
  for (let element = from; ; element = element.parentElement!) {
    Object.assign(element.style, { height: 'auto', maxHeight: 'none' })
    if (element === root) return
    if (styleOf(element.parentElement!).flexDirection.startsWith('column')) element.style.flex = 'none'
  }
}

/** Images further down may not have been asked for yet. */
async function loadImages(root: HTMLElement): Promise<void> {
  const images = [...root.querySelectorAll('img')].map((image) => {
    image.loading = 'eager'
    return image.decode()
  })
  await Promise.race([Promise.allSettled(images), pause(imagesMs)])
}

type Color = readonly [red: number, green: number, blue: number, alpha: number]

/** The colour that the user sees at the root's empty places, and the one that lies below the root. */
function groundOf(root: HTMLElement): { color: string; below: string } {
  const layers: Color[] = []
  for (let at: Element | null = root; at; at = at.parentElement) {
    const [red = 0, green = 0, blue = 0, alpha = 1] =
      getComputedStyle(at)
        .backgroundColor.match(/[\d.]+/g)
        ?.map(Number) ?? []
    layers.push([red, green, blue, alpha])
    if (alpha === 1) break
  }
  const seen = (colors: Color[]) => {
    const mixed = colors.reduceRight(
      (ground, color) => ground.map((value, channel) => color[channel]! * color[3] + value * (1 - color[3])),
      [255, 255, 255],
    )
    return `rgb(${mixed.map(Math.round).join(', ')})`
  }
  return { color: seen(layers), below: seen(layers.slice(layers.length > 1 ? 1 : 0)) }
}
