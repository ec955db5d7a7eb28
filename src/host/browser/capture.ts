import type { Capture, CaptureOptions } from '../capture'

/** Beyond these an engine gives an empty picture or none: px on a side, and px in all on an iPhone. */
const longestSide = 32_767
const largestArea = 16_777_216

/** The largest scale up to the wanted one at which a picture of this size can be held. */
export function fittingScale(wanted: number, width: number, height: number): number {
  return Math.min(wanted, longestSide / Math.max(width, height), Math.sqrt(largestArea / (width * height)))
}

export function browserCapture(): Capture {
  return {
    async toCanvas(root, options = {}) {
      const part = partOf(root, options)
      const wanted = options.scale ?? Math.min(2, window.devicePixelRatio || 2)
      const scale = fittingScale(wanted, part.width, part.height)
      // An engine short of memory may hold less than it promises.
      for (const share of [1, 0.5]) {
        const canvas = await draw(root, options, part, scale * share)
        if (isDrawn(canvas)) return canvas
      }
      throw new Error('the picture could not be drawn')
    },
    async encode(canvas, type = 'image/jpeg', quality = 0.9) {
      const picture = await new Promise<Blob | null>((done) => canvas.toBlob(done, type, quality))
      if (!picture) throw new Error('the picture could not be encoded')
      return picture
    },
  }
}

interface Part {
  x: number
  y: number
  width: number
  height: number
}

/** The whole element, or what its page's scroll container shows of it. */
function partOf(root: HTMLElement, { visibleOnly, width, height }: CaptureOptions): Part {
  const box = root.getBoundingClientRect()
  const screen = visibleOnly && root.closest('[data-page-scroll]')?.getBoundingClientRect()
  if (!screen) return { x: 0, y: 0, width: width ?? box.width, height: height ?? box.height }
  const x = Math.max(0, screen.left - box.left)
  const y = Math.max(0, screen.top - box.top)
  return {
    x,
    y,
    width: Math.min(box.right, screen.right) - box.left - x,
    height: Math.min(box.bottom, screen.bottom) - box.top - y,
  }
}

/** From the baseline of a font up to the top of its letters' box, in px. */
const ascents = new Map<string, number>()

function ascentOf(font: string): number {
  const known = ascents.get(font)
  if (known !== undefined) return known
  const line = document.createElement('div')
  Object.assign(line.style, { font, position: 'absolute', visibility: 'hidden', whiteSpace: 'nowrap' })
  const letter = document.createElement('span')
  letter.textContent = 'M'
  // An empty block within a line stands on the baseline.
  const mark = document.createElement('span')
  mark.style.display = 'inline-block'
  line.append(letter, mark)
  document.body.append(line)
  const ascent = mark.getBoundingClientRect().bottom - letter.getBoundingClientRect().top
  line.remove()
  ascents.set(font, ascent)
  return ascent
}

let areBaselinesTold = false

/** Before Chrome 87 a canvas doesn't tell where a font's baseline is, and pictures would have all texts too high. */
function tellBaselines(): void {
  if (areBaselinesTold || 'fontBoundingBoxAscent' in TextMetrics.prototype) return
  areBaselinesTold = true
  const { prototype } = CanvasRenderingContext2D
  const { measureText } = prototype
  prototype.measureText = function (text) {
    const value = ascentOf(this.font)
    return Object.defineProperty(measureText.call(this, text), 'fontBoundingBoxAscent', { value })
  }
}

async function draw(root: HTMLElement, options: CaptureOptions, part: Part, scale: number) {
  // 68 kB that most visits never need.
  const { default: html2canvas } = await import('html2canvas-pro')
  tellBaselines()
  return html2canvas(root, {
    ...part,
    scale,
    backgroundColor: options.background ?? '#ffffff',
    ignoreElements: options.ignore,
    onclone: options.onClone,
    windowWidth: options.windowWidth,
    windowHeight: options.windowHeight,
    // One image that forbids reading would spoil the whole picture, so such images are left out.
    useCORS: true,
    allowTaint: false,
    logging: false,
  })
}

/** The background is opaque, so a clear pixel means that the engine gave up on the canvas. */
function isDrawn(canvas: HTMLCanvasElement): boolean {
  return canvas.width > 0 && canvas.getContext('2d')?.getImageData(0, 0, 1, 1).data[3] !== 0
}
