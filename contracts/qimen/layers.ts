import type { MinuteDate } from '../calendar.ts'
import { UnreadableField, type JsonRecord } from '../read.ts'
import { figure, many, members, named, words, yes, type Of } from '../shape.ts'

/** What lies over a Qimen board: each layer is a compute type of its own. Its requests carry the action "display". */

const branches = [...'子丑寅卯辰巳午未申酉戌亥']

const hasTwelve = (map: JsonRecord) =>
  Object.keys(map).length === 12 && branches.every((branch) => map[branch] !== undefined)

/** Half a ring would be read wrongly: better none at all. */
function complete<T>(read: T, isComplete: boolean, field: string): T {
  if (!isComplete) throw new UnreadableField(field)
  return read
}

// ---- "qimen-surface" ----

export interface QimenSurfaceRequest {
  action: 'display'
  /** The page or card that asks: "qimen-result", "qimen-chuantong-result" … Traditional plates have another tomb of 乙. */
  variant: string
  tablesLoaded?: boolean
  info: { xun: string }
  palaces: { id: number; stemSky: string; stemEarth: string; door: string; god: string }[]
}

export const palaceSurface = members({
  id: figure,
  /** 门迫, 击刑, 入墓. */
  problems: members({ menpo: yes, jixing: yes, rumu: yes }),
  /** From a stem to its colour, a value for CSS. A stem that isn't named is black. */
  colors: named(words),
  /** The palace's own, none in the centre. */
  branches: many(words),
  showKongWang: yes,
})
export type QimenPalaceSurface = Of<typeof palaceSurface>

const surfaceAnswer = members({ action: words, rows: many(palaceSurface) })

export function readQimenSurface(answer: unknown): QimenPalaceSurface[] {
  const { rows } = surfaceAnswer(answer)
  return complete(rows, new Set(rows.map(({ id }) => id)).size === 9, 'rows')
}

// ---- "qimen-guishen": the noble and the generals that follow him ----

/** Without an hour, the day noble of `hourGan`. */
export interface QimenGuishenRequest {
  action: 'display'
  dayGan: string
  hour?: number
  hourGan?: string
}

const guishen = members({ guirenDizhi: words, shenMap: named(words) })
export type QimenGuishenMap = Of<typeof guishen>

export const emptyGuishen = (): QimenGuishenMap => guishen({})

export function readQimenGuishen(answer: unknown): QimenGuishenMap {
  const read = guishen(answer)
  return complete(read, hasTwelve(read.shenMap) && read.guirenDizhi in read.shenMap, 'shenMap')
}

// ---- "qimen-yuejiang": the month's general on the hour, and the twelve officers ----

export interface QimenYuejiangRequest {
  action: 'display'
  monthZhi: string
  hourZhi: string
  /** When the chart was cast: the general changes within the month. Older apps don't send it. */
  date?: MinuteDate
  sunAhead?: number
}

const yuejiang = members({
  /** The general's branch. */
  currentYuejiang: words,
  yuejiangMap: named(words),
  jianchuMap: named(words),
  /** 天三门 and 地四户: the names, and the branches on which they stand. */
  tianmenNames: many(words),
  dihuNames: many(words),
  tianmen: many(words),
  dihu: many(words),
})
export type QimenYuejiangDisplay = Of<typeof yuejiang>

export const emptyYuejiang = (): QimenYuejiangDisplay => yuejiang({})

export function readQimenYuejiang(answer: unknown): QimenYuejiangDisplay {
  const read = yuejiang(answer)
  return complete(read, hasTwelve(read.yuejiangMap) && hasTwelve(read.jianchuMap), 'yuejiangMap')
}

// ---- "qimen-minggong": the twelve houses ----

export interface QimenMinggongRequest {
  action: 'display'
  date: [year: number, month: number, day: number, hour: number]
}

/** `current` is the branch of the 命宫. */
const minggong = members({ current: words, gongMap: named(words) })
export type QimenMinggongMap = Of<typeof minggong>

export const emptyMinggong = (): QimenMinggongMap => minggong({})

export function readQimenMinggong(answer: unknown): QimenMinggongMap {
  const read = minggong(answer)
  const isComplete = hasTwelve(read.gongMap) && read.gongMap[read.current] === '命宫'
  return complete(read, isComplete, 'gongMap')
}

// ---- "qimen-calendar", action "header" ----

const dateHeader = members({ action: words, dateStr: words, lunarDate: words, jieqiRangeDisplay: words })
export type QimenDateHeader = Of<typeof dateHeader>

export const emptyDateHeader = (): QimenDateHeader => dateHeader({})

export function readQimenDateHeader(answer: unknown): QimenDateHeader {
  const read = dateHeader(answer)
  return complete(read, read.action === 'header' && read.dateStr !== '', 'dateStr')
}

// ---- "qimen-ganzhi-history": the years and months whose branch lies in a palace ----

export interface QimenGanzhiHistoryRequest {
  action: 'display'
  palaces: { id: number }[]
  currentYear: number
  /** Of a birth: the years are counted from it to the current one. */
  fromYear?: number
  /** "己巳" */
  currentMonthGanZhi: string
}

/** A line of the board, at most seven digits or three and a half characters wide. */
const historyRow = members({ yearPart: words, monthPart: words, isCurrent: yes })
const ganzhiHistory = members({
  /** By palace: groups of lines. */
  ganzhiHistoryMap: named(many(many(historyRow))),
  monthTableMap: named(many(words)),
})
export type QimenGanzhiHistory = Of<typeof ganzhiHistory>

export const emptyGanzhiHistory = (): QimenGanzhiHistory => ganzhiHistory({})

export const readGanzhiHistory = (answer: unknown): QimenGanzhiHistory => {
  const read = ganzhiHistory(answer)
  return complete(read, Object.keys(read.ganzhiHistoryMap).length > 0, 'ganzhiHistoryMap')
}
