import { asRecord } from '../read.ts'
import { asItStands, members, words, type Of } from '../shape.ts'

const sharedChart = members({
  /** Decides how the chart is drawn when it has no picture, such as "bazi". */
  type: words,
  typeName: words,
  title: words,
  /** The chart's moment as its page showed it. */
  datetimeStr: words,
  /** What the page held, by the names of its fields. */
  chartData: asItStands,
  /** The matter that was asked about. */
  remark: words,
  /** Address of the page's picture, "" while there is none. */
  snapshotUrl: words,
})

/** A chart that its owner shares by a link. Whoever has the link's token may see it. */
export type SharedChart = Of<typeof sharedChart>

export const readSharedChart = (answer: unknown): SharedChart => sharedChart(asRecord(answer))

/** What an app sends to have a chart kept; the picture follows later. */
export type ChartToShare = Omit<SharedChart, 'snapshotUrl'>

export const isShareToken = (value: unknown): value is string =>
  typeof value === 'string' && /^v1\.[0-9a-f]{64}$/.test(value)
