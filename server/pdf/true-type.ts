import { inPieces } from '../frame/turns.ts'
import type { Glyph, Point } from './glyphs.ts'

/** Writes a TrueType font with just these glyphs, numbered in their order, as documents embed it. */

const ascent = 880
const descent = -120

export const fontMetrics = { ascent, descent }

/** What the tables say of a glyph. */
interface Drawing {
  advance: number
  outline: Buffer
  box: Box
  contours: number
  points: number
}

/** `pause` lets others be served while many glyphs are drawn. */
export async function trueTypeFont(glyphs: readonly Glyph[], pause: () => Promise<void>): Promise<Buffer> {
  const drawings: Drawing[] = []
  await inPieces(glyphs, pause, ({ advance, contours }) => {
    const points = contours.flat()
    drawings.push({
      advance,
      outline: outlineOf(contours),
      box: boxOf(points),
      contours: contours.length,
      points: points.length,
    })
  })
  const offsets = [0]
  for (const { outline } of drawings) offsets.push(offsets.at(-1)! + outline.length)
  const most = (of: (drawing: Drawing) => number) =>
    drawings.reduce((max, each) => Math.max(max, of(each)), 0)
  const corners = drawings
    .filter(({ points }) => points)
    .flatMap(({ box: [left, bottom, right, top] }) => [
      { x: left, y: bottom },
      { x: right, y: top },
    ])
  await pause()
  const glyf = Buffer.concat(drawings.map(({ outline }) => outline))
  await pause()

  return fontFile(pause, {
    glyf,
    head: bytes(
      [u32, 0x00010000, 0x00010000, 0, 0x5f0f3cf5],
      [u16, 0, 1000],
      // Two dates that nobody reads.
      [u32, 0, 0, 0, 0],
      [i16, ...boxOf(corners)],
      // The last but one: offsets below are 32 bits wide.
      [i16, 0, 8, 2, 1, 0],
    ),
    hhea: bytes(
      [u32, 0x00010000],
      [i16, ascent, descent, 0, most(({ advance }) => advance)],
      [i16, ...Array<number>(11).fill(0)],
      [u16, glyphs.length],
    ),
    hmtx: Buffer.concat(drawings.map(({ advance, box }) => bytes([u16, advance], [i16, box[0]]))),
    loca: bytes([u32, ...offsets]),
    maxp: bytes(
      [u32, 0x00010000],
      [u16, glyphs.length],
      [u16, most(({ points }) => points)],
      [u16, most(({ contours }) => contours)],
      [u16, 0, 0, 2, ...Array<number>(8).fill(0)],
    ),
  })
}

type Writer = (buffer: Buffer, value: number, at: number) => number

const u16: Writer = (buffer, value, at) => buffer.writeUInt16BE(value, at)
const i16: Writer = (buffer, value, at) => buffer.writeInt16BE(value, at)
const u32: Writer = (buffer, value, at) => buffer.writeUInt32BE(value, at)

function bytes(...runs: [Writer, ...number[]][]): Buffer {
  const size = runs.reduce((sum, [writer, ...values]) => sum + values.length * (writer === u32 ? 4 : 2), 0)
  const buffer = Buffer.alloc(size)
  let at = 0
  for (const [writer, ...values] of runs) for (const value of values) at = writer(buffer, value, at)
  return buffer
}

/** Left, bottom, right and top. */
type Box = [number, number, number, number]

function boxOf(points: readonly Pick<Point, 'x' | 'y'>[]): Box {
  const box: Box = [Infinity, Infinity, -Infinity, -Infinity]
  for (const { x, y } of points) {
    box[0] = Math.min(box[0], x)
    box[1] = Math.min(box[1], y)
    box[2] = Math.max(box[2], x)
    box[3] = Math.max(box[3], y)
  }
  return points.length ? box : [0, 0, 0, 0]
}

function outlineOf(contours: Point[][]): Buffer {
  const points = contours.flat()
  // A blank has no outline at all.
  if (!points.length) return Buffer.alloc(0)
  let last = -1
  const steps = (axis: 'x' | 'y') => points.map((point, at) => point[axis] - (points[at - 1]?.[axis] ?? 0))
  const outline = Buffer.concat([
    bytes(
      [i16, contours.length, ...boxOf(points)],
      [u16, ...contours.map((contour) => (last += contour.length))],
      // No instructions.
      [u16, 0],
    ),
    Buffer.from(points.map(({ isOn }) => Number(isOn))),
    bytes([i16, ...steps('x')], [i16, ...steps('y')]),
  ])
  return Buffer.concat([outline, Buffer.alloc(-outline.length & 3)])
}

/** Tables in the order of their names, each from a multiple of four on. */
async function fontFile(pause: () => Promise<void>, tables: Record<string, Buffer>): Promise<Buffer> {
  const names = Object.keys(tables).sort()
  const power = Math.floor(Math.log2(names.length))
  const range = 2 ** power * 16
  let offset = 12 + names.length * 16
  const directory = [bytes([u32, 0x00010000], [u16, names.length, range, power, names.length * 16 - range])]
  const contents: Buffer[] = []
  for (const name of names) {
    const table = tables[name]!
    const padded = table.length & 3 ? Buffer.concat([table, Buffer.alloc(-table.length & 3)]) : table
    directory.push(Buffer.from(name, 'latin1'), bytes([u32, checksumOf(padded), offset, table.length]))
    contents.push(padded)
    offset += padded.length
    await pause()
  }
  return Buffer.concat([...directory, ...contents])
}

function checksumOf(table: Buffer): number {
  let sum = 0
  for (let at = 0; at < table.length; at += 4) sum = (sum + table.readUInt32BE(at)) >>> 0
  return sum
}
