import type {
  VipReport,
  VipReportBlock,
  VipReportBoard,
  VipReportForm,
  VipReportSegment,
} from '../../contracts/life-report.ts'
import { vipReportSections } from '../../contracts/life-report.ts'
import { solarText, type Moment } from '../calendar/moment.ts'
import { say, type Listener } from '../classics/listener.ts'
import { loadModules } from '../frame/modules.ts'
import { listenerOf, personOf, type Person } from './person.ts'

/** A file of the folder themes. What its method can't say about somebody is left out, not filled up. */
interface Theme {
  boards(person: Person): VipReportBoard[]
}

const themes = await loadModules<Theme>(new URL('./themes/', import.meta.url))

/** Raise it with every change of what reports say: who asks again then gets a new one. */
export const contentVersion = '9'

/** Whatever page a card has its text from, it holds for whoever reads the report. What it rests on stays as it is. */
const sayBoards = (listener: Listener, boards: VipReportBoard[]): VipReportBoard[] =>
  boards.map((board) =>
    // These speak of a name, and somebody's may be any word.
    board.id === 'naming'
      ? board
      : {
          ...board,
          cards: board.cards.map((card) => ({ ...card, blocks: card.blocks.map(sayBlock(listener)) })),
        },
  )

const sayBlock =
  (listener: Listener) =>
  (block: VipReportBlock): VipReportBlock => {
    const saySegments = (segments: VipReportSegment[]) =>
      segments.map((segment) =>
        segment.t && !segment.em ? { ...segment, t: say(listener, segment.t) } : segment,
      )
    if (block.type === 'list') return { ...block, items: block.items.map(saySegments) }
    return block.type === 'text' && !block.why ? { ...block, segs: saySegments(block.segs) } : block
  }

const order = Object.keys(vipReportSections)

export function composeReport(form: VipReportForm, now: Moment): Omit<VipReport, 'recordId'> {
  const person = personOf(form, now)
  const boards = themes
    .flatMap(([, theme]) => sayBoards({ ...listenerOf(person), hearsWholeLife: true }, theme.boards(person)))
    .sort((one, other) => order.indexOf(one.sectionId!) - order.indexOf(other.sectionId!))
  return {
    meta: { name: form.name, text: birthText(form, person), contentVersion },
    boards,
    boardCount: boards.length,
    cardCount: boards.flatMap(({ cards }) => cards).length,
  }
}

/** "1990年5月6日 辰时 · 男": the hour is that of the chart, from which a summer hour may have been taken. */
function birthText({ gender, ...date }: VipReportForm, { cast }: Person): string {
  const hour = cast.pillars.hour?.[1]
  return `${solarText(date)} ${hour ? `${hour}时` : '时辰未知'} · ${gender === 'male' ? '男' : '女'}`
}
