import type { LunduanPlace } from '../../../contracts/bazi/lunduan-domains.ts'
import type { LunduanTone } from '../../../contracts/bazi/lunduan.ts'
import { loadModules } from '../../frame/modules.ts'
import { firstWorkingAge, say, traitOf, type Line, type Said } from '../../classics/listener.ts'
import { listenerIn, type Judged } from './judged.ts'
import { presentOf } from './present.ts'

/**
 * One sentence on a chart. It stands under its field of life among the statements (命书综述), and those of the eight
 * themes also in 人生专题.
 */
export type Statement = LunduanPlace & Told & { text: Said }

/** The same before it is known who hears it. */
export type Draft = LunduanPlace & Told & { text: Line }

interface Told {
  tone: LunduanTone
  title: string
  /** The stems and branches of this chart that it rests on, and the rule. */
  basis: string[]
  /** The kind of rule, such as 十神分析: the pages know a short name for each. */
  source: string
  /** Only what schools dispute. */
  school?: string
  /** The year, age or luck period that it speaks of. */
  timing?: string
}

/** A file of the folder themes. */
interface Theme {
  statements(judged: Judged): Draft[]
}

const themes = await loadModules<Theme>(new URL('./themes/', import.meta.url))

export function statementsOn(judged: Judged): Statement[] {
  const own = listenerIn(judged, judged.nowYear)
  const listener = {
    ...own,
    hearsWholeLife: true,
    isStudent: own.ages.some((age) => age !== null && age < firstWorkingAge),
  }
  const drafts = [...presentOf(judged), ...themes.flatMap(([, { statements }]) => statements(judged))]
  // What stands together tells a baby once that it is still to come.
  const isYetToCome = ({ theme, subCategory }: Draft, at: number) =>
    ['personality', 'study', 'career', 'wealth', 'marriage'].includes(theme) &&
    drafts.findIndex((each) => each.theme === theme && each.subCategory === subCategory) === at
  return drafts.map((draft, at) =>
    Object.assign({}, draft, {
      text: say(listener, isYetToCome(draft, at) ? traitOf(listener, draft.text) : draft.text),
    }),
  )
}
