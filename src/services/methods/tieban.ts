import {
  readTiebanCalibration,
  readTiebanResult,
  tiebanOverrides,
  type TiebanCalibrationContext,
  type TiebanCalibrationRequest,
  type TiebanCalibrationView,
  type TiebanResultParams,
  type TiebanResultRequest,
  type TiebanResultView,
} from '@contracts/tieban'
import type { ChartReader } from '@/services/charts/chart-compute'
import { fetchViewWithFallback } from '@/services/charts/chart-views'
import { isGiven } from '@/utils/cases/chart-identity'
import { readBirthClock } from '@/utils/dates/birth-clock'
import { currentClock } from '@/utils/dates/device-clock'
import { defaultTiebanMethod } from '@/utils/methods/tieban'

/** What the pages of 铁板神数 ask. Both reject with an error whose message can be shown. */

function requestTiebanView<View>(
  request: TiebanResultRequest | TiebanCalibrationRequest,
  read: ChartReader<View>,
): Promise<View> {
  const clock = currentClock()
  return fetchViewWithFallback({
    type: 'tieban-view',
    params: { ...request, timeZone: clock.timeZone },
    question: request,
    clock,
    key: 'pp_cache_tieban_view_v1',
    maxSize: 1024 * 1024,
    read,
    message: '铁板结果数据不完整',
  })
}

const chartFields = [
  ...['method', 'gender', 'subject', 'birthTime', 'queryTime', 'timeOption'],
  ...['cityName', 'cityLongitude', 'zoneAhead', 'dstNoAdjust', 'dstAdjusted', 'familyFacts'],
  ...tiebanOverrides,
] as (keyof TiebanResultParams)[]

/** Equal for one chart, cast anew or opened from its record: without a network the kept answer is found by it. */
const requestedParams = (given: TiebanResultParams): TiebanResultParams => {
  const params = { ...given, method: given.method || defaultTiebanMethod }
  return Object.fromEntries(
    chartFields.filter((name) => isGiven(params[name])).map((name) => [name, params[name]]),
  )
}

export function fetchTiebanChart(given: TiebanResultParams): Promise<TiebanResultView> {
  const params = requestedParams(given)
  const { birthTime } = params
  const birthParts = birthTime ? (readBirthClock(birthTime) ?? Array<null>(5).fill(null)) : undefined
  return requestTiebanView({ action: 'result', params: { ...params, birthParts } }, readTiebanResult)
}

export const fetchTiebanGuide = (ctx: TiebanCalibrationContext): Promise<TiebanCalibrationView> =>
  requestTiebanView({ action: 'calibration', ctx }, readTiebanCalibration)
