import type { JsonRecord } from '@contracts/read'
import {
  yicuojinReaders,
  type YicuojinAction,
  type YicuojinAnswers,
  type YicuojinRequests,
} from '@contracts/yicuojin'
import { yizhanReaders } from '@contracts/yizhan'
import { computeChart, type ChartReader } from '@/services/charts/chart-compute'

export const yicuojinHistoryKey = 'yicuojinHistory'
export const shenmiaoHistoryKey = 'shenmiaoHistory'

export const askYicuojin = <Action extends YicuojinAction>(
  action: Action,
  fields: YicuojinRequests[Action],
): Promise<YicuojinAnswers[Action]> =>
  computeChart(
    'yicuojin',
    { action, ...fields },
    { read: yicuojinReaders[action] as ChartReader<YicuojinAnswers[Action]> },
  )

/** A sign of 神妙占 by its number. */
export const fetchShenmiaoSign = (num: number) =>
  computeChart('yizhan', { action: 'shenmiao', num }, { read: yizhanReaders.shenmiao })

const isPlace = (value: number, last: number) => Number.isInteger(value) && value >= 1 && value <= last

/** Null when one of the three is missing: nothing stands in for a trigram that nobody cast. */
export function readYicuojinFigure(from: JsonRecord): YicuojinRequests['chart'] | null {
  const [inner, outer, moving] = [from.inner, from.outer, from.moving].map(Number) as [number, number, number]
  return isPlace(inner, 8) && isPlace(outer, 8) && isPlace(moving, 6) ? { inner, outer, moving } : null
}
