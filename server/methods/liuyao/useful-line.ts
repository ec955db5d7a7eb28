import { elementRelation } from '../../calendar/element-relation.ts'
import { branchElement } from '../../calendar/ganzhi.ts'
import { relativeOf, type Relative } from '../../classics/hexagram-layout.ts'
import { stateOf, type Figure, type LineState } from './lines.ts'
import type { Matter } from './matter.ts'
import { sum, weigh, type Reason } from './strength.ts'

/** 用神: the line that carries the matter. */
export interface UsefulLine {
  line: LineState
  /** How it was found: ends the sentence that begins with what stands for the matter. */
  told: string
  /** What the way of finding it says about the matter. */
  reasons: Reason[]
  /** Another line of the same relative, void or broken: the matter waits for it, and the date is its date. */
  waitsFor: LineState | null
}

const only = (line: LineState, told: string, reasons: Reason[] = []): UsefulLine => ({
  line,
  told,
  reasons,
  waitsFor: null,
})

const signOf = ({ relative, branch, element }: LineState) => relative + branch + element

const isLame = (line: LineState) => line.isVoid || line.month === 'clashed'

/** No relative stands on more than two lines. The moving one holds, else the stronger. */
function choose(figure: Figure, found: LineState[]): UsefulLine {
  const [line, other] = found.toSorted(
    (one, two) =>
      Number(!!two.change) - Number(!!one.change) || sum(weigh(two, figure)) - sum(weigh(one, figure)),
  ) as [LineState, LineState?]
  if (!other) return only(line, `就是${line.name}。`)
  const why = line.change && !other.change ? '发动' : '更得力'
  const waitsFor = !line.change && !isLame(line) && isLame(other) ? other : null
  const later = waitsFor ? `；${other.name}${other.isVoid ? '旬空' : '月破'}，日子看它` : ''
  return {
    line,
    waitsFor,
    reasons: [],
    told: `卦中有两爻：${line.name}${why}，断吉凶取它${later}。`,
  }
}

/** What a moving line turns into, 世 before the others. */
function findTurned({ cast, changed, lines, world }: Figure, relative: Relative, why: string) {
  const turned = lines.filter((line) => line.change?.relative === relative && line.relative !== relative)
  const from = turned.includes(world) ? world : turned[0]
  if (!from) return undefined
  const line = stateOf(changed.lines[from.at]!, cast, { at: from.at, title: '变出的' })
  const reason = { weight: from === world ? 4 : 2.5, about: from.name, says: `发动，变出${relative}` }
  return only(line, `${why}，${from.name}发动变出${line.branch}${line.element}，就看它。`, [reason])
}

/** Month and day stand for a relative that no line has. */
function findAbove({ cast, main }: Figure, relative: Relative) {
  const { month, day } = cast.pillars
  const [title, pillar] =
    [['日辰', day] as const, ['月建', month] as const].find(
      ([, [, branch]]) => relativeOf(main.palace, branch!) === relative,
    ) ?? []
  if (!title) return undefined
  const [stem, branch] = pillar as unknown as [string, string]
  const line = stateOf({ stem, branch, element: branchElement(branch), relative }, cast, { at: -1, title })
  return only(line, `六爻里没有，${title}${branch}${line.element}正是${relative}，就看它。`)
}

/** 伏神. The line above it presses it down or lets it out. */
function findHidden({ cast, main, lines }: Figure, relative: Relative): UsefulLine {
  const at = main.hidden.findIndex((hidden) => hidden?.relative === relative)
  const above = lines[at]!
  const line = stateOf(main.hidden[at]!, cast, { at: -1, title: '伏神' })
  const relation = elementRelation(above.element, line.element)
  const [weight, says]: [number, string] = isLame(above)
    ? [2.5, `${above.isVoid ? '旬空' : '月破'}，压不住下面的伏神`]
    : relation === 'bears'
      ? [2, '生下面的伏神']
      : relation === 'rules'
        ? [-2, '克住下面的伏神']
        : [0, '盖着伏神']
  return only(line, `六爻里没有，${line.name}藏在${above.name}之下，就看它。`, [
    { weight, about: above.name, says },
  ])
}

export function findUsefulLine(figure: Figure, { kind, stands }: Matter): UsefulLine {
  const { world, response, lines } = figure
  if (stands === '世') return only(world, `是${signOf(world)}。`)
  if (stands === '应') return only(response, `是${signOf(response)}。`)
  if (kind === '考试' && world.relative === '官鬼')
    return only(world, `不过${world.name}已把功名拿在手里，以它为主。`)
  const found = lines.filter(({ relative }) => relative === stands)
  if (!found.length)
    return findAbove(figure, stands) ?? findTurned(figure, stands, '六爻里没有') ?? findHidden(figure, stands)
  const isUseless = found.every((line) => line.isVoid && line.month === 'clashed')
  return (isUseless && findTurned(figure, stands, '六爻里的又空又破')) || choose(figure, found)
}
