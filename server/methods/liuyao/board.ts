import type { LiuyaoDisplayRow } from '../../../contracts/liuyao.ts'
import { stems, voidBranches } from '../../calendar/ganzhi.ts'
import { relatedLines, type HexagramCast } from '../../classics/hexagram-cast.ts'
import { layOut, type HexagramLayout, type LaidOutLine } from '../../classics/hexagram-layout.ts'
import { lineNames } from '../../classics/zhouyi.ts'

/** 六神, with the one character that people write beside a line and the key of its style. */
const lineSpirits = [
  { name: '青龙', short: '龙', key: 'qinglong' },
  { name: '朱雀', short: '雀', key: 'zhuque' },
  { name: '勾陈', short: '勾', key: 'gouchen' },
  { name: '螣蛇', short: '蛇', key: 'tengshe' },
  { name: '白虎', short: '虎', key: 'baihu' },
  { name: '玄武', short: '玄', key: 'xuanwu' },
]

/** Which spirit lies on the bottom line, by the day's stem from 甲 to 癸. */
const firstSpirit = [0, 0, 1, 1, 2, 3, 4, 4, 5, 5]

export const spiritsOfLines = (dayStem: string) =>
  lineNames.map((_, at) => lineSpirits[(firstSpirit[stems.indexOf(dayStem)]! + at) % 6]!)

export interface LiuyaoBoard {
  main: HexagramLayout
  changed: HexagramLayout
  /** As the pages draw them: the top line first. */
  rows: LiuyaoDisplayRow[]
}

const written = (line: LaidOutLine) => line.stem + line.branch

/** The six lines of a cast on a day, for every page that draws them. */
export function buildBoard(cast: HexagramCast, dayPillar: string): LiuyaoBoard {
  const changedLines = relatedLines(cast).changed
  const main = layOut(cast.lines)
  const changed = layOut(changedLines, main.palace)
  const spirits = spiritsOfLines(dayPillar[0]!)
  const empty = voidBranches(dayPillar)
  const symbol = (line: number) => (line ? '⚊' : '--')
  const rows = cast.lines.map((yang, at): LiuyaoDisplayRow => {
    const [line, after, hidden] = [main.lines[at]!, changed.lines[at]!, main.hidden[at]!]
    const isMoving = cast.moving.includes(at)
    return {
      label: lineNames[at]!,
      liuShenShort: spirits[at]!.short,
      liuShenClass: spirits[at]!.key,
      liuQin: line.relative,
      tianGan: line.stem,
      diZhi: line.branch,
      isKong: empty.includes(line.branch),
      yaoXiang: symbol(yang),
      hasDong: isMoving,
      yaoMark: isMoving ? (yang ? '○' : '×') : '',
      shiYing: at === main.world ? '世' : at === main.response ? '应' : '',
      isGuaShen: main.bodyAt.includes(at),
      fuShen: !!hidden,
      fuShenLiuQin: hidden?.relative ?? '',
      fuShenGanZhi: hidden ? written(hidden) : '',
      bianYaoXiang: isMoving ? symbol(changedLines[at]!) : '',
      bianLiuQin: after.relative,
      bianTianGan: after.stem,
      bianDiZhi: after.branch,
      bianIsKong: empty.includes(after.branch),
      shenshaLabels: [],
    }
  })
  return { main, changed, rows: rows.toReversed() }
}
