import { randomInt } from 'node:crypto'
import { yapaiLevels, type YapaiFind, type YapaiRoundResult } from '../../../contracts/yapai.ts'

/** The Chinese set of 32: eleven tiles that are there twice, and ten that are there once. */
const twice = '66 11 44 13 55 33 22 56 46 16 15'.split(' ')
const once = '12 14 23 24 25 34 26 35 36 45'.split(' ')
export const dominoes: readonly string[] = [...twice, ...twice, ...once]

const kaiOf = {
  不同: 6,
  五子: 5,
  合巧: 4,
  分相: 3,
  马军: 3,
  幺二三: 3,
  二三靠: 3,
  对子: 3,
  正快: 1,
} as const
type Kind = keyof typeof kaiOf

const threePairs: Record<string, Kind> = { 445566: '马军', 112233: '幺二三', 223366: '二三靠' }

/**
 * What three neighbours make. Only their six halves count, not how these lie on the tiles. 夺钱, three alike and the rest
 * 5, has a name but counts nothing.
 */
export function kindOf(tiles: readonly string[]): Kind | undefined {
  const halves = [...tiles.join('')].toSorted()
  const shown = halves.join('')
  if (shown === '123456') return '不同'
  const timesOf = (pips: string) => halves.filter((each) => each === pips).length
  const [most = ''] = halves.toSorted((one, other) => timesOf(other) - timesOf(one))
  const rest = halves.filter((each) => each !== most).map(Number)
  const sum = rest.reduce((all, pips) => all + pips, 0)
  switch (timesOf(most)) {
    case 5:
      return '五子'
    case 4:
      return sum === Number(most) ? '合巧' : undefined
    case 3:
      if (new Set(rest).size === 1) return '分相'
      return sum >= 14 ? '正快' : undefined
    default:
      return threePairs[shown]
  }
}

/** Everything that a row of dominoes shows. Finds may overlap: each counts whenever it is seen. */
export const findsIn = (row: readonly string[]): YapaiFind[] =>
  row.flatMap((_, at) => {
    const three = row.slice(at, at + 3)
    const found: [Kind | undefined, number][] = [
      [three.length === 3 ? kindOf(three) : undefined, 3],
      [three[0] === three[1] ? '对子' : undefined, 2],
    ]
    return found.flatMap(([type, tiles]) => (type ? [{ type, kai: kaiOf[type], at, tiles }] : []))
  })

/** The least number of 开 for each code, from 1. */
const leastKai = [1, 5, 8, 10, 12]

export const levelOf = (code: number): Pick<YapaiRoundResult, 'level' | 'code'> => ({
  level: yapaiLevels[code - 1]!,
  code,
})

export function resultOf(finds: readonly YapaiFind[]): YapaiRoundResult {
  const sumOf = (some: readonly YapaiFind[]) => some.reduce((all, { kai }) => all + kai, 0)
  const kaishu = sumOf(finds)
  const kinds = [...new Set(finds.map(({ type }) => type))]
  return {
    kaishu,
    ...levelOf(leastKai.filter((least) => kaishu >= least).length),
    details: kinds.map((type) => ({ type, kai: sumOf(finds.filter((find) => find.type === type)) })),
  }
}

function shuffled(): string[] {
  const row = [...dominoes]
  for (let last = row.length - 1; last > 0; last -= 1) {
    const other = randomInt(last + 1)
    ;[row[last], row[other]] = [row[other]!, row[last]!]
  }
  return row
}

/** One draw. A row without any 开 says nothing, and is shuffled anew. */
export function drawRow(): { row: string[]; finds: YapaiFind[] } {
  for (;;) {
    const row = shuffled()
    const finds = findsIn(row)
    if (finds.length) return { row, finds }
  }
}
