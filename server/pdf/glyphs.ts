import { create, type Font, type PathCommand } from 'fontkit'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { inPieces } from '../frame/turns.ts'

/**
 * The letters of reports. The fonts come cut into slices of some hundred letters, since browsers load them that way;
 * a report opens the slices that its text needs.
 */

export interface Point {
  x: number
  y: number
  /** False for the point that bends a curve. */
  isOn: boolean
}

/** In thousandths of the font's size. */
export interface Glyph {
  advance: number
  contours: Point[][]
}

interface Slice {
  file: string
  holds: (codePoint: number) => boolean
}

const require = createRequire(import.meta.url)

/** Chinese and Latin, then hexagrams and other signs, then emoji. The first that has a letter draws it. */
const packages = [
  ['@fontsource-variable/noto-serif-sc', 'wght-normal'],
  ['@fontsource/noto-sans-symbols-2', '400-normal'],
  ['@fontsource-variable/noto-emoji', 'wght-normal'],
] as const

/**
 * Rare characters of names, last of all: it comes in one piece. The other file format of this font would hold the server
 * up for most of a second.
 */
const lastFont = '@fontsource/lxgw-wenkai/files/lxgw-wenkai-latin-500-normal.woff'

const weight = 400

let slices: Slice[] | undefined

const listSlices = (): Slice[] => [
  ...packages.flatMap(([name, style]) => {
    const folder = dirname(require.resolve(`${name}/package.json`))
    const ranges = JSON.parse(readFileSync(join(folder, 'unicode.json'), 'utf8')) as Record<string, string>
    return Object.entries(ranges).map(([slice, range]) => ({
      file: join(folder, 'files', `${name.split('/')[1]}-${slice.replace(/[[\]]/g, '')}-${style}.woff2`),
      holds: inRange(range),
    }))
  }),
  { file: require.resolve(lastFont), holds: () => true },
]

/** Reads "U+4e00-4e0f,U+1f004". */
function inRange(range: string): Slice['holds'] {
  const spans = range.split(',').map((span) => {
    const [first, last] = span.trim().slice(2).split('-')
    return [parseInt(first!, 16), parseInt(last ?? first!, 16)] as const
  })
  return (codePoint) => spans.some(([first, last]) => codePoint >= first && codePoint <= last)
}

/** Opening a slice takes some 50 ms, so what was drawn once is kept. Null: no font has it. */
const known = new Map<number, Glyph | null>()

/** Letters that no font has are missing in the answer. */
export async function glyphsFor(
  codePoints: Iterable<number>,
  pause: () => Promise<void>,
): Promise<Map<number, Glyph>> {
  slices ??= listSlices()
  const wanted = [...new Set(codePoints)]
  const missing = new Set(wanted.filter((codePoint) => !known.has(codePoint)))
  for (const { file, holds } of slices) {
    const found = [...missing].filter(holds)
    if (!found.length) continue
    const font = openFont(file)
    await inPieces(found, pause, (codePoint) => {
      const { id, advanceWidth, path } = font.glyphForCodePoint(codePoint)
      if (id === 0) return
      const scale = 1000 / font.unitsPerEm
      known.set(codePoint, {
        advance: Math.round(advanceWidth * scale),
        contours: contoursOf(path.commands, scale),
      })
      missing.delete(codePoint)
    })
    await pause()
  }
  for (const codePoint of missing) known.set(codePoint, null)
  return new Map(
    wanted.flatMap((codePoint) => {
      const glyph = known.get(codePoint)
      return glyph ? [[codePoint, glyph]] : []
    }),
  )
}

function openFont(file: string): Font {
  const font = create(readFileSync(file))
  // Its own way to choose a weight can't read this file format.
  if (Object.keys(font.variationAxes).length) font.variationCoords = [weight]
  return font
}

function contoursOf(commands: PathCommand[], scale: number): Point[][] {
  const contours: Point[][] = []
  for (const { command, args } of commands) {
    if (command === 'closePath') continue
    if (command === 'moveTo') contours.push([])
    for (let at = 0; at < args.length; at += 2)
      contours.at(-1)!.push({
        x: Math.round(args[at]! * scale),
        y: Math.round(args[at + 1]! * scale),
        isOn: at === args.length - 2,
      })
  }
  return contours.filter((points) => points.length > 2)
}
