import type { HourDate, MinuteDate } from './calendar.ts'
import { UnreadableField, asRecord, text } from './read.ts'
import { many, members, words, yes, type Of } from './shape.ts'

/** 寻物诀: the compute type "xunwu", for its own page (table "xunwu") and for the tab of 掐指速占 ("qiazhi"). */

interface XunwuQuestion {
  action: 'chart'
  dateParts: HourDate
  /** The same with its minute, since terms change within an hour. */
  date?: MinuteDate
  /** The chosen one of `objectOptions`; -1 before anything is chosen. */
  objectIndex: number
}

export interface XunwuPageRequest extends XunwuQuestion {
  table: 'xunwu'
  realtimeYear: number
  realtimeMonth: number
  realtimeDay: number
  realtimeHour: number
  /** What the clock says now, with its minute. */
  realtimeDate?: MinuteDate
}

export interface XunwuTabRequest extends XunwuQuestion {
  table: 'qiazhi'
  headerDateParts: HourDate
  tiangangDateParts: HourDate
}

const row = many(members({ label: words, value: words, full: yes }))

const chart = members({
  sizhuDisplay: words,
  star28Display: words,
  officerDisplay: words,
  star28: words,
  officer: words,
  dayStem: words,
  minggong: members({ display: words }),
  tiangangResult: words,
  xiaoliurenCourse: words,
  xiaoliurenText: words,
  tiangangLostDirection: words,
  tiangangLostThing: words,
  liurenDayYinYang: words,
  liurenTiangangBase: words,
  hourBranch: words,
  liurenGeneral: words,
  liurenFullText: words,
  xunwuRows: many(row),
  objectOptions: many(members({ label: words })),
  zoushiRows: many(row),
})
export type XunwuChart = Of<typeof chart>
export type XunwuCell = XunwuChart['xunwuRows'][number][number]

export function readXunwuChart(answer: unknown): XunwuChart {
  const raw = asRecord(answer)
  if (text(raw, 'action') !== 'chart') throw new UnreadableField('action')
  return chart(raw)
}
