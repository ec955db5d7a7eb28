import { lineImagesText } from './zhouyi-line-images.ts'
import { lineSensesText } from './zhouyi-line-senses.ts'
import { hexagramOf, type Lines } from './zhouyi.ts'

/** One line of the 周易, for every method that ends at a hexagram and a line. */
export interface LineReading {
  /** The line's own words, begun with the book's name so that nobody takes them for another book's. */
  quote: string
  /** 小象 */
  image: string
  /** What its picture says to somebody who asks today. */
  plain: string
}

const byHexagram = (text: string) =>
  text
    .trim()
    .split('\n\n')
    .map((entry) => entry.split('\n').slice(1))

const images = byHexagram(lineImagesText)
const senses = byHexagram(lineSensesText)

export interface LineLuck {
  luck: string
  luckLevel: 'great' | 'good' | 'neutral'
}

/** What the line's own words come to. Some tell a picture only and leave the judgement to the reader. */
export function luckOf(text: string): LineLuck {
  // 凶事 are funerals, 用亨 is an offering.
  const isBad = /凶(?!事)|为咎|厉|吝|灾|(?<!无)眚|有悔|无攸利|勿用/.test(text)
  const isGood = /吉|无不利|(?<!用)亨|利见|利涉|利有/.test(text)
  if (isGood && isBad) return { luck: '吉凶参半', luckLevel: 'neutral' }
  if (isBad) return { luck: '宜慎', luckLevel: 'neutral' }
  if (/元吉|大吉/.test(text)) return { luck: '大吉', luckLevel: 'great' }
  if (isGood) return { luck: '吉', luckLevel: 'good' }
  return { luck: /无咎|无悔|悔亡/.test(text) ? '平' : '见爻辞', luckLevel: 'neutral' }
}

/** The position counts from 0 at the bottom. */
export function readLine(lines: Lines, position: number): LineReading {
  const { number, short, lineTexts } = hexagramOf(lines)
  const { name, text } = lineTexts[position]!
  return {
    quote: `《周易》${short}卦${name}：${text}`,
    image: images[number - 1]![position]!,
    plain: senses[number - 1]![position]!,
  }
}
