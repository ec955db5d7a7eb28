import { branchElement, branches, mod } from '../calendar/ganzhi.ts'
import { elementRelation, type ElementRelation } from '../calendar/element-relation.ts'
import { trigramNamed, trigramOf, trigrams, type Lines } from './zhouyi.ts'

/** 纳甲: palace, 世应, stems, branches and relatives of a hexagram, after 京房. Positions of lines count from 0. */

export type Relative = '兄弟' | '子孙' | '妻财' | '官鬼' | '父母'

export interface LaidOutLine {
  stem: string
  branch: string
  element: string
  relative: Relative
}

export interface HexagramLayout {
  /** The trigram that names the palace, as in "坤". */
  palace: string
  /** "八纯卦", "一世卦" to "五世卦", "游魂卦", "归魂卦" */
  generation: string
  /** 世 */
  world: number
  /** 应 */
  response: number
  /** 卦身, a branch that no line need have, or two. */
  body: string
  bodyAt: number[]
  lines: LaidOutLine[]
  /** 伏神: the relative that the hexagram lacks, under the line where the palace's own hexagram has it. */
  hidden: (LaidOutLine | null)[]
}

/** The lines that a palace's pure hexagram has turned over in each generation, and where 世 then stands. */
const generations = [
  { generation: '八纯卦', turned: '', world: 5 },
  { generation: '一世卦', turned: '0', world: 0 },
  { generation: '二世卦', turned: '01', world: 1 },
  { generation: '三世卦', turned: '012', world: 2 },
  { generation: '四世卦', turned: '0123', world: 3 },
  { generation: '五世卦', turned: '01234', world: 4 },
  { generation: '游魂卦', turned: '0124', world: 3 },
  { generation: '归魂卦', turned: '4', world: 2 },
]

const places = new Map(
  trigrams.flatMap(({ name: palace, lines }) =>
    generations.map(({ turned, ...place }) => {
      const figure = [...lines, ...lines].map((line, at) => (turned.includes(String(at)) ? 1 - line : line))
      return [figure.join(''), { palace, ...place }] as const
    }),
  ),
)

/** Stem and first branch of each trigram below and above. Yang trigrams go on forwards, yin ones backwards. */
const stemsAndBranches: Record<string, { below: string; above: string; step: 2 | -2 }> = {
  乾: { below: '甲子', above: '壬午', step: 2 },
  坎: { below: '戊寅', above: '戊申', step: 2 },
  艮: { below: '丙辰', above: '丙戌', step: 2 },
  震: { below: '庚子', above: '庚午', step: 2 },
  巽: { below: '辛丑', above: '辛未', step: -2 },
  离: { below: '己卯', above: '己酉', step: -2 },
  坤: { below: '乙未', above: '癸丑', step: -2 },
  兑: { below: '丁巳', above: '丁亥', step: -2 },
}

const trigramElements: Record<string, string> = {
  乾: '金',
  兑: '金',
  离: '火',
  震: '木',
  巽: '木',
  坎: '水',
  艮: '土',
  坤: '土',
}

export const trigramElement = (trigram: string): string => trigramElements[trigram]!

/** By what the palace's element does to the line's. */
const relatives: Record<ElementRelation, Relative> = {
  same: '兄弟',
  bears: '子孙',
  rules: '妻财',
  isRuledBy: '官鬼',
  isBornBy: '父母',
}

/** What one element is to another one, which stands for oneself. */
export const relativeAmong = (own: string, element: string): Relative =>
  relatives[elementRelation(own, element)]

export const relativeOf = (palace: string, branch: string): Relative =>
  relativeAmong(trigramElement(palace), branchElement(branch))

function setUp(lines: Lines, palace: string): LaidOutLine[] {
  const halves = [trigramOf(lines.slice(0, 3)).name, trigramOf(lines.slice(3)).name]
  return lines.map((_, at) => {
    const { below, above, step } = stemsAndBranches[halves[at < 3 ? 0 : 1]!]!
    const [stem, first] = (at < 3 ? below : above) as unknown as [string, string]
    const branch = branches[mod(branches.indexOf(first) + step * (at % 3), 12)]!
    return { stem, branch, element: branchElement(branch), relative: relativeOf(palace, branch) }
  })
}

/** `relativesOf` is another palace to name the relatives by: a changed hexagram keeps those of its main one. */
export function layOut(lines: Lines, relativesOf?: string): HexagramLayout {
  const place = places.get(lines.join(''))!
  const named = relativesOf ?? place.palace
  const own = setUp(lines, named)
  const pure = trigramNamed(place.palace).lines
  const body = branches[(lines[place.world] ? 0 : 6) + place.world]!
  return {
    ...place,
    response: (place.world + 3) % 6,
    body,
    bodyAt: own.flatMap(({ branch }, at) => (branch === body ? at : [])),
    lines: own,
    hidden: setUp([...pure, ...pure], named).map((line) =>
      own.some(({ element }) => element === line.element) ? null : line,
    ),
  }
}
