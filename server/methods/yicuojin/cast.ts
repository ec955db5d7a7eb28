import type { YicuojinAnswers, YicuojinRequests } from '../../../contracts/yicuojin.ts'
import { mod } from '../../calendar/ganzhi.ts'
import { characterOf } from '../../classics/characters.ts'
import { readLine } from '../../classics/zhouyi-lines.ts'
import { hexagramOf, trigrams } from '../../classics/zhouyi.ts'

/** What is left over after division; nothing left counts as all. */
const among = (count: number, all: number) => mod(count - 1, all) + 1

/** The first character is the inner trigram, the second the outer one: the order in which the page asks for them. */
export function countCharacters(chars: YicuojinRequests['input']): YicuojinAnswers['input'] {
  const { charA, charB, charC } = chars
  const strokesOf = (char: string) => characterOf(char)?.strokes ?? 0
  const [strokeA, strokeB, strokeC] = [strokesOf(charA), strokesOf(charB), strokesOf(charC)]
  const missing = [...new Set([charA, charB, charC].filter((char) => !strokesOf(char)))]
  const figure = missing.length
    ? { inner: 0, outer: 0, moving: 0 }
    : { inner: among(strokeA, 8), outer: among(strokeB, 8), moving: among(strokeC, 6) }
  return { missing, ...figure, strokeA, strokeB, strokeC }
}

/** The 384 verses of the book aren't to be had. In their place stands the line of the 周易, which says so itself. */
export function chartOf({ inner, outer, moving }: YicuojinRequests['chart']): YicuojinAnswers['chart'] {
  const lines = [...trigrams[inner - 1]!.lines, ...trigrams[outer - 1]!.lines]
  const { quote, plain } = readLine(lines, moving - 1)
  const drawn = lines.map((line, at) => ({
    type: line ? ('yang' as const) : ('yin' as const),
    isMoving: at === moving - 1,
  }))
  return {
    inner,
    outer,
    moving,
    hexName: hexagramOf(lines).name,
    duanyuText: `${quote}\n${plain}`,
    displayLines: drawn.toReversed(),
  }
}
