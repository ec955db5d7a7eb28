import {
  readAstrologyChartRequest,
  readAstrologyCompareRequest,
  type AstrologyTimeAnswer,
} from '../../contracts/astrology.ts'
import { integer, text } from '../../contracts/read.ts'
import { chart } from '../frame/call.ts'
import { castChart } from '../methods/astrology/cast.ts'
import { comparePeople } from '../methods/astrology/compare.ts'
import { findPlaces } from '../methods/astrology/places.ts'
import { momentsOf } from '../methods/astrology/setting.ts'

const timeAnswer = (body: Record<string, unknown>): AstrologyTimeAnswer => {
  const [date, time, timezone] = ['date', 'time', 'timezone'].map((name) => text(body, name)) as [
    string,
    string,
    string,
  ]
  return { ambiguous: momentsOf({ date, time, timezone }).length > 1 }
}

const longestName = 100
const mostPlaces = 50

const placesAnswer = (body: Record<string, unknown>) =>
  findPlaces({
    query: text(body, 'query', '').slice(0, longestName),
    limit: Math.min(mostPlaces, Math.max(1, integer(body, 'limit', 20))),
  })

export const routes = [
  chart('POST', '/astrology/chart', ({ body }) => castChart(readAstrologyChartRequest(body))),
  chart('POST', '/astrology/compare', ({ body }) => comparePeople(readAstrologyCompareRequest(body))),
  chart('POST', '/astrology/places', ({ body }) => placesAnswer(body)),
  chart('POST', '/astrology/time', ({ body }) => timeAnswer(body)),
]
