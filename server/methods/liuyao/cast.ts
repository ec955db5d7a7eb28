import type { LineMark, LineSymbol, LiuyaoCoinLine } from '../../../contracts/liuyao.ts'
import { entryOf, isRecord, type JsonRecord } from '../../../contracts/read.ts'
import { pillars60 } from '../../calendar/ganzhi.ts'
import { readMoment, type Moment } from '../../calendar/moment.ts'
import { fourPillars, type FourPillars } from '../../calendar/pillars.ts'
import type { HexagramCast } from '../../classics/hexagram-cast.ts'
import { Refusal } from '../../frame/call.ts'

/** What everything about a cast follows from. */
export interface LiuyaoCast extends HexagramCast {
  /** Those that nobody knows are empty. */
  pillars: FourPillars
  at: Moment | null
}

/** By the number of backs; a back is the side without characters. */
const coinLines: LiuyaoCoinLine[] = [
  { yao: '--', mark: '×', lineClass: 'yao-line-yin', label: '老阴', isChange: true },
  { yao: '—', mark: '', lineClass: 'yao-line-yang', label: '少阳', isChange: false },
  { yao: '--', mark: '', lineClass: 'yao-line-yin', label: '少阴', isChange: false },
  { yao: '—', mark: '○', lineClass: 'yao-line-yang', label: '老阳', isChange: true },
]

export function lineOfCoins(faces: unknown): LiuyaoCoinLine {
  if (
    !Array.isArray(faces) ||
    faces.length !== 3 ||
    !faces.every((face) => face === 'front' || face === 'back')
  )
    throw new Refusal('三枚钱币的正反面缺失或格式不正确')
  return coinLines[faces.filter((face) => face === 'back').length]!
}

/** Three coins for each line, the bottom one first. */
export function tossCoins(): HexagramCast {
  const backs = Array.from({ length: 6 }, () =>
    Array.from({ length: 3 }, () => Math.round(Math.random())).reduce((sum, back) => sum + back),
  )
  return readLines({
    yaoList: backs.map((count) => coinLines[count]!.yao),
    yaoMark: backs.map((count) => coinLines[count]!.mark),
  })
}

const symbols: Record<string, number> = { '—': 1, '⚊': 1, '--': 0, '⚋': 0 }

/** Six symbols and six marks, the bottom line first. */
export function readLines(value: unknown): HexagramCast {
  const { yaoList, yaoMark } = isRecord(value) ? value : {}
  const lines = (Array.isArray(yaoList) ? yaoList : []).flatMap(
    (symbol) => entryOf(symbols, String(symbol)) ?? [],
  )
  if (lines.length !== 6) throw new Refusal('六爻不完整，请重新起卦')
  const marks = Array.isArray(yaoMark) ? yaoMark : []
  return {
    lines,
    moving: lines.flatMap((_, at) => (marks[at] === '○' || marks[at] === '×' ? at : [])),
  }
}

export const writeLines = ({ lines, moving }: HexagramCast) => ({
  yaoList: lines.map((line): LineSymbol => (line ? '—' : '--')),
  yaoMark: lines.map((line, at): LineMark => (moving.includes(at) ? (line ? '○' : '×') : '')),
})

const isPillar = (value: unknown): value is string => pillars60.includes(value as string)

/**
 * The moment decides the pillars: stored ones may come from a version that asked for the full hour, and are wrong on
 * the day of a term then. Without a complete moment they are all there is.
 */
export function readWhen(from: JsonRecord): Pick<LiuyaoCast, 'pillars' | 'at'> {
  const date = isRecord(from.dateInfo) ? from.dateInfo : {}
  const minute = date.minute ?? (Number(from.currentMinute) || 0)
  const isComplete = ['year', 'month', 'day', 'hour'].every((name) => /^\d+$/.test(String(date[name])))
  const at = isComplete ? readMoment({ ...date, minute }) : null
  const known = (name: string) => (isPillar(from[name]) ? from[name] : '')
  return {
    at,
    pillars: at
      ? fourPillars(at)
      : {
          year: known('yearGanZhi'),
          month: known('monthGanZhi'),
          day: known('dayGanZhi'),
          hour: known('hourGanZhi'),
        },
  }
}

/** Reads a payload, or what `writeCast` made of one. */
export function readCast(value: unknown): LiuyaoCast {
  if (!isRecord(value)) throw new Refusal('卦的内容不完整，请重新起卦')
  const cast = { ...readLines(value), ...readWhen(value) }
  if (!cast.pillars.month || !cast.pillars.day) throw new Refusal('起卦日期不完整，请重新起卦')
  return cast
}

/** What the app sends back for the labels and the reading. */
export const writeCast = (cast: LiuyaoCast): JsonRecord => ({
  ...writeLines(cast),
  dateInfo: cast.at,
  yearGanZhi: cast.pillars.year,
  monthGanZhi: cast.pillars.month,
  dayGanZhi: cast.pillars.day,
  hourGanZhi: cast.pillars.hour,
})
