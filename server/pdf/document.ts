import { setImmediate } from 'node:timers/promises'
import { promisify } from 'node:util'
import { deflate, deflateSync } from 'node:zlib'
import { inPieces } from '../frame/turns.ts'
import { glyphsFor, type Glyph } from './glyphs.ts'
import { breakLines } from './line-breaks.ts'
import { fontMetrics, trueTypeFont } from './true-type.ts'

/**
 * Makes a PDF of running text. The letters are embedded, so that it looks the same on every phone, and can be searched
 * and copied.
 */

export interface PdfBlock {
  /** Line breaks count. "" leaves a blank line. */
  text: string
  /** Points, 10.5 when absent. */
  size?: number
  bold?: boolean
  colour?: 'ink' | 'grey' | 'gold'
  /** Space above, in points. */
  before?: number
  indent?: number
  /** A thin line above. */
  rule?: boolean
  /** Never the last on its page. */
  isHeading?: boolean
}

/** A5, which a phone shows at reading size: points. */
const page = { width: 419.5, height: 595.3, side: 40, top: 46, bottom: 52 }

const lineHeight = 1.65

const colours = { ink: '0.13 0.13 0.15', grey: '0.42 0.42 0.44', gold: '0.49 0.36 0.03' }

const footerSize = 8

type Pause = () => Promise<void>

/** `pause` lets others be served in between: a handler's is `call.pause`. */
export async function createPdf(
  title: string,
  blocks: readonly PdfBlock[],
  pause: Pause = setImmediate,
): Promise<Buffer> {
  const font = await loadLetters([title, ...blocks.map(({ text }) => text), '0123456789/ '], pause)
  const pages = await layOut(blocks, font, pause)
  return writeFile(title, pages, font, pause)
}

// ---- Letters ----

interface Letters {
  glyphs: Glyph[]
  codePoints: number[]
  /** In the order of `glyphs`, which is how the document names them. */
  indexOf: Map<string, number>
  split(text: string): string[]
  widthOf(letter: string, size: number): number
}

/** A mark for what no font has, so that nobody takes the text for complete. */
const unknownLetter = '□'
// They only say how the letter before them is to be drawn.
const modifiers = /\p{Cf}|\p{Variation_Selector}|\p{Emoji_Modifier}/gu

async function loadLetters(texts: string[], pause: Pause): Promise<Letters> {
  const cleaned = (text: string) =>
    text
      .replace(modifiers, '')
      .replace(/\t/g, '    ')
      // eslint-disable-next-line no-control-regex
      .replace(/[\u0000-\u001f\u007f]/g, '')
  const used = new Set(unknownLetter)
  await inPieces(texts, pause, (text) => {
    for (const letter of cleaned(text)) used.add(letter)
  })
  const wanted = [...used].map((letter) => letter.codePointAt(0)!)
  const found = await glyphsFor(wanted, pause)
  const blank: Glyph = { advance: 1000, contours: [] }
  const codePoints = [0, ...found.keys()]
  const indexOf = new Map(codePoints.map((codePoint, index) => [String.fromCodePoint(codePoint), index]))
  const glyphs = [blank, ...found.values()]
  return {
    glyphs,
    codePoints,
    indexOf,
    split: (text) => Array.from(cleaned(text), (letter) => (indexOf.has(letter) ? letter : unknownLetter)),
    widthOf: (letter, size) => (glyphs[indexOf.get(letter) ?? 0]!.advance / 1000) * size,
  }
}

// ---- Pages ----

async function layOut(blocks: readonly PdfBlock[], font: Letters, pause: Pause): Promise<string[]> {
  const pages: string[][] = [[]]
  let y = page.height - page.top
  const turnPage = () => {
    pages.push([])
    y = page.height - page.top
  }

  function* drawLines(): Generator<void> {
    for (const {
      text,
      size = 10.5,
      bold,
      colour = 'ink',
      before = 0,
      indent = 0,
      rule,
      isHeading,
    } of blocks) {
      const height = size * lineHeight
      y -= before
      if (y - height * (isHeading ? 4 : 1) < page.bottom) turnPage()
      if (rule) pages.at(-1)!.push(ruleAt(y + before / 2))
      for (const paragraph of text.split(/\r\n?|\n/)) {
        const width = page.width - 2 * page.side - indent
        for (const line of breakLines(font.split(paragraph), (letter) => font.widthOf(letter, size), width)) {
          if (y - height < page.bottom) turnPage()
          y -= height
          const baseline = y + (height - size) / 2 + size * 0.12
          pages
            .at(-1)!
            .push(
              textAt(font, line, { x: page.side + indent, y: baseline, size, bold, colour: colours[colour] }),
            )
          yield
        }
      }
    }
  }
  await inPieces(drawLines(), pause, () => {})

  return pages.map((marks, index) => {
    const number = font.split(`${index + 1} / ${pages.length}`)
    const width = number.reduce((sum, letter) => sum + font.widthOf(letter, footerSize), 0)
    const place = { x: (page.width - width) / 2, y: 28, size: footerSize, colour: colours.grey }
    return [...marks, textAt(font, number, place)].join('\n')
  })
}

const points = (value: number) => value.toFixed(2)

const ruleAt = (y: number) =>
  `0.85 0.82 0.74 RG 0.6 w ${page.side} ${points(y)} m ${page.width - page.side} ${points(y)} l S`

interface Place {
  x: number
  y: number
  size: number
  colour: string
  bold?: boolean
}

function textAt({ indexOf }: Letters, letters: string[], { x, y, size, colour, bold }: Place): string {
  if (!letters.length) return ''
  const codes = letters.map((letter) => hex(indexOf.get(letter) ?? 0)).join('')
  // There is one weight; a bold letter gets an outline of its own colour.
  const weight = bold ? `2 Tr ${colour} RG ${points(size * 0.03)} w` : '0 Tr'
  return `BT ${weight} ${colour} rg /F1 ${size} Tf ${points(x)} ${points(y)} Td <${codes}> Tj ET`
}

// ---- The file ----

const hex = (value: number) => value.toString(16).padStart(4, '0')

const utf16 = (text: string) =>
  Array.from({ length: text.length }, (_, at) => hex(text.charCodeAt(at))).join('')

/** For what may be long: in a thread of Node's own. */
const packAside = promisify(deflate)

async function writeFile(title: string, pages: string[], font: Letters, pause: Pause): Promise<Buffer> {
  const objects: Buffer[] = []
  const add = (content: string) => objects.push(Buffer.from(content, 'latin1'))
  const addStream = (packed: Buffer, members = '') =>
    objects.push(
      Buffer.concat([
        Buffer.from(`<< /Filter /FlateDecode /Length ${packed.length}${members} >>\nstream\n`),
        packed,
        Buffer.from('\nendstream'),
      ]),
    )

  const file = await trueTypeFont(font.glyphs, pause)
  const { ascent, descent } = fontMetrics
  const fontFile = addStream(await packAside(file), ` /Length1 ${file.length}`)
  const descriptor = add(
    `<< /Type /FontDescriptor /FontName /Letters /Flags 4 /FontBBox [-200 -300 1200 1100] /ItalicAngle 0
    /Ascent ${ascent} /Descent ${descent} /CapHeight 700 /StemV 80 /FontFile2 ${fontFile} 0 R >>`,
  )
  const letters = add(
    `<< /Type /Font /Subtype /CIDFontType2 /BaseFont /Letters /CIDToGIDMap /Identity
    /CIDSystemInfo << /Registry (Adobe) /Ordering (Identity) /Supplement 0 >>
    /FontDescriptor ${descriptor} 0 R /W [0 [${font.glyphs.map(({ advance }) => advance).join(' ')}]] >>`,
  )
  const meaning = addStream(await packAside(Buffer.from(meaningOf(font), 'latin1')))
  const fontObject = add(
    `<< /Type /Font /Subtype /Type0 /BaseFont /Letters /Encoding /Identity-H
    /DescendantFonts [${letters} 0 R] /ToUnicode ${meaning} 0 R >>`,
  )

  const tree = objects.length + 2 * pages.length + 1
  const kids: number[] = []
  await inPieces(pages, pause, (marks) => {
    const content = addStream(deflateSync(Buffer.from(marks, 'latin1')))
    kids.push(add(`<< /Type /Page /Parent ${tree} 0 R /Contents ${content} 0 R >>`))
  })
  add(
    `<< /Type /Pages /Count ${kids.length} /Kids [${kids.map((kid) => `${kid} 0 R`).join(' ')}]
    /MediaBox [0 0 ${page.width} ${page.height}] /Resources << /Font << /F1 ${fontObject} 0 R >> >> >>`,
  )
  const catalog = add(`<< /Type /Catalog /Pages ${tree} 0 R /Lang (zh-CN) >>`)
  const info = add(`<< /Title <feff${utf16(title)}> >>`)

  const parts = [Buffer.from('%PDF-1.5\n%\xe2\xe3\xcf\xd3\n', 'latin1')]
  let length = parts[0]!.length
  const offsets = objects.map((content, index) => {
    const begin = length
    const object = Buffer.concat([Buffer.from(`${index + 1} 0 obj\n`), content, Buffer.from('\nendobj\n')])
    parts.push(object)
    length += object.length
    return begin
  })
  const entries = offsets.map((offset) => `${String(offset).padStart(10, '0')} 00000 n \n`).join('')
  parts.push(
    Buffer.from(
      `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${entries}trailer
<< /Size ${objects.length + 1} /Root ${catalog} 0 R /Info ${info} 0 R >>\nstartxref\n${length}\n%%EOF\n`,
    ),
  )
  return Buffer.concat(parts)
}

/** Tells which letter each glyph stands for, for searching and copying. At most a hundred in a block. */
function meaningOf({ codePoints }: Letters): string {
  const blocks: string[] = []
  for (let from = 1; from < codePoints.length; from += 100) {
    const rows = codePoints
      .slice(from, from + 100)
      .map((codePoint, at) => `<${hex(from + at)}> <${utf16(String.fromCodePoint(codePoint))}>`)
    blocks.push(`${rows.length} beginbfchar\n${rows.join('\n')}\nendbfchar`)
  }
  return `/CIDInit /ProcSet findresource begin 12 dict begin begincmap
/CIDSystemInfo << /Registry (Adobe) /Ordering (UCS) /Supplement 0 >> def
/CMapName /Meaning def /CMapType 2 def
1 begincodespacerange <0000> <ffff> endcodespacerange
${blocks.join('\n')}
endcmap CMapName currentdict /CMap defineresource pop end end`
}
