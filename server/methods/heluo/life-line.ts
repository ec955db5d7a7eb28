import { luckOf, readLine } from '../../classics/zhouyi-lines.ts'
import type { PlacedHexagram } from './birth-hexagrams.ts'

/** The line on which half a life stands. A hard one tells of a passage, and nobody shall take it for all his days. */
export function lifeLine({ lines, yuantang }: PlacedHexagram, half: '前半生' | '后半生') {
  const { quote, plain } = readLine(lines, yuantang)
  const isHard = luckOf(quote).luck === '宜慎'
  return { quote, plain: isHard ? `${plain}说的是${half}的一段，不是一生。` : plain }
}
