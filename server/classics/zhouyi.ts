import { zhouyiText } from './zhouyi-text.ts'

/** The 64 hexagrams with the text of the classic, for every method that casts one. */

/** Values from the bottom up: 1 for a yang line, 0 for a yin line. Positions of lines count from 0 at the bottom. */
export type Lines = readonly number[]

export interface Trigram {
  name: string
  /** What it stands for in the names of hexagrams, such as 天. */
  image: string
  lines: Lines
}

export const trigrams: readonly Trigram[] = [
  { name: '乾', image: '天', lines: [1, 1, 1] },
  { name: '兑', image: '泽', lines: [1, 1, 0] },
  { name: '离', image: '火', lines: [1, 0, 1] },
  { name: '震', image: '雷', lines: [1, 0, 0] },
  { name: '巽', image: '风', lines: [0, 1, 1] },
  { name: '坎', image: '水', lines: [0, 1, 0] },
  { name: '艮', image: '山', lines: [0, 0, 1] },
  { name: '坤', image: '地', lines: [0, 0, 0] },
]

/** Of three lines. */
export const trigramOf = (lines: Lines): Trigram =>
  trigrams.find((trigram) => trigram.lines.join() === lines.join())!

export const trigramNamed = (name: string): Trigram => trigrams.find((trigram) => trigram.name === name)!

export const lineNames = ['初爻', '二爻', '三爻', '四爻', '五爻', '上爻']

export interface HexagramLine {
  /** "初九", "六二" */
  name: string
  text: string
}

export interface Hexagram {
  /** Place in the classic, from 1. */
  number: number
  /** "水火既济", "乾为天" */
  name: string
  /** "既济", "乾" */
  short: string
  lines: Lines
  /** 卦辞 */
  judgement: string
  /** 大象 */
  image: string
  lineTexts: readonly HexagramLine[]
  /** 用九 of 乾 and 用六 of 坤, for when all six lines move. */
  allMoving?: HexagramLine
}

function figureOf(name: string): Lines {
  const [upper, lower] = name as unknown as [string, string]
  if (lower === '为') {
    const { lines } = trigramNamed(upper)
    return [...lines, ...lines]
  }
  const half = (image: string) => trigrams.find((trigram) => trigram.image === image)!.lines
  return [...half(lower), ...half(upper)]
}

export const hexagrams: readonly Hexagram[] = zhouyiText
  .trim()
  .split('\n\n')
  .map((entry, at) => {
    const [name, judgement, image, ...rest] = entry.split('\n') as [string, string, string, ...string[]]
    const lineTexts = rest.map((line) => {
      const [name, text] = line.split('：') as [string, string]
      return { name, text }
    })
    const [allMoving] = lineTexts.splice(6)
    return {
      number: at + 1,
      name,
      short: name[1] === '为' ? name[0]! : name.slice(2),
      lines: figureOf(name),
      judgement,
      image,
      lineTexts,
      ...(allMoving && { allMoving }),
    }
  })

const byFigure = new Map(hexagrams.map((hexagram) => [hexagram.lines.join(''), hexagram]))
const byName = new Map(hexagrams.map((hexagram) => [hexagram.name, hexagram]))

export const hexagramOf = (lines: Lines): Hexagram => byFigure.get(lines.join(''))!

export const hexagramNamed = (name: string): Hexagram | undefined => byName.get(name)

/** The lines after one of them has moved. */
export const moveLine = (lines: Lines, position: number): Lines =>
  lines.map((line, at) => (at === position ? 1 - line : line))
