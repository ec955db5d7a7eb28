import {
  readGeomancyMeta,
  readGeomancyReading,
  type GeomancyMeta,
  type GeomancyReading,
  type GeomancyReadingRequest,
} from '@contracts/geomancy'
import { computeChart, type ChartOptions } from '@/services/charts/chart-compute'

export const geomancyHistoryKey = 'geomancy_history'

/** What makes a chart and its reading. The moment belongs to the record and changes neither. */
export type GeomancyCast = Omit<GeomancyReadingRequest, 'action' | 'castDateTime'>

export const fetchGeomancyMeta = (options?: ChartOptions): Promise<GeomancyMeta> =>
  computeChart('geomancy', { action: 'meta' }, { ...options, read: readGeomancyMeta })

/** `date` and `time` as "2027-01-01" and "12:30". */
export function requestGeomancyReading(
  { matter, topicKey, method, seed, motherKeys }: GeomancyCast,
  { date, time }: { date: string; time: string },
): Promise<GeomancyReading> {
  const castDateTime = `${date}T${time}:00`
  const request: GeomancyReadingRequest = {
    action: 'reading',
    matter,
    topicKey,
    method,
    castDateTime,
    seed,
    motherKeys,
  }
  return computeChart('geomancy', request, { silent: true, noCache: true, read: readGeomancyReading })
}
