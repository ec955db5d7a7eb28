import type { LunduanReadingItem, LunduanTone } from '../../../contracts/bazi/lunduan.ts'
import type { FourPillars } from '../../calendar/pillars.ts'
import { say, type Line, type Said } from '../../classics/listener.ts'
import { listenerIn, type Judged } from './judged.ts'
import { knownPillars } from './signs.ts'
import { positionNames } from './telling.ts'

/** A line of an old book that the chart fulfils. */
export interface ClassicLine {
  /** Each line opens by its own. */
  id: string
  topic: string
  tone: LunduanTone
  quote: string
  /** What it means, in our words. */
  sense: Line
  /** The pillars that meet it. */
  evidence: string[]
  /** When it holds. */
  condition: string
  /** What the rest of the chart says beside it. */
  context?: string[]
}

/** What a topic is called, and what its lines don't say. */
export type ClassicTopics = Record<string, [title: string, boundary: string]>

export const classicItem =
  (topics: ClassicTopics, judged: Judged) =>
  ({
    id,
    topic,
    tone,
    quote,
    sense,
    evidence,
    condition,
    context = [],
  }: ClassicLine): LunduanReadingItem & { text: Said } => {
    const [title, boundary] = topics[topic]!
    const text = say({ ...listenerIn(judged, judged.nowYear), hearsWholeLife: true }, sense)
    return {
      tone,
      topic,
      school: '',
      text,
      basis: [quote],
      sourceIds: [id],
      reading: { title, boundary, interpretation: text, evidence, context, condition },
    }
  }

/** 年柱甲子, 月柱丙寅 … as far as they are known. */
export const calledPillars = (pillars: FourPillars): [name: string, pillar: string][] =>
  knownPillars(pillars).map(([position, pillar]) => [`${positionNames[position]}柱`, pillar])
