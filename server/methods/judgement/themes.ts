import type { LunduanPlace } from '../../../contracts/bazi/lunduan-domains.ts'
import type { LunduanTone } from '../../../contracts/bazi/lunduan.ts'
import { loadModules } from '../../frame/modules.ts'
import { say, type Line, type Said } from '../../classics/listener.ts'
import { ageIn, isChild, isRetired, listenerIn, type Judged } from './judged.ts'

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

/** What a grown-up plans and lives. */
const grownUpThemes = ['career', 'wealth', 'marriage', 'children']

/** Whether a note above the theme says of which time it speaks. Exams are ahead of a child and long past for the old. */
export function isNoted(theme: string, judged: Judged): boolean {
  const age = judged.nowYear ? ageIn(judged, judged.nowYear) : null
  return grownUpThemes.includes(theme) ? isChild(age) || isRetired(age) : theme === 'study' && isRetired(age)
}

export function statementsOn(judged: Judged): Statement[] {
  const listener = { ...listenerIn(judged, judged.nowYear), hearsWholeLife: true }
  return themes
    .flatMap(([, { statements }]) => statements(judged))
    .map((draft) =>
      Object.assign({}, draft, {
        text: say(isNoted(draft.theme, judged) ? { ages: [] } : listener, draft.text),
      }),
    )
}
