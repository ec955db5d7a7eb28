import { tiebanOverrides, type TiebanResultParams } from '@contracts/tieban'
import type { PageQuery } from '@/host/pages'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { storeResultParams } from '@/utils/charts/result-params'
import { decodeUriText, decodeUriTwice } from '@/utils/charts/route-params'
import { readRecord } from '@/utils/json'

export const tiebanHistoryKey = 'tieban_history'
export const tiebanCaseKey = 'tieban_cases'

/** Where the result page finds its parameters. */
export const tiebanStoreKey = 'tieban_result_params'

export const defaultTiebanMethod = 'bundle'

/** By this text a chart is known among the records: all that was entered for it, but how the day is counted. */
export function tiebanChartKey(params: TiebanResultParams): string {
  const { gender, birthTime, queryTime, subject, familyFacts } = params
  return [
    ...[defaultTiebanMethod, gender, birthTime, queryTime, subject],
    ...tiebanOverrides.map((name) => params[name]),
    JSON.stringify(familyFacts ?? {}),
  ]
    .map((part) => part ?? '')
    .join('|')
}

/** The address of a chart. It still tells the birth when the stored parameters are gone. */
export function tiebanResultUrl(params: TiebanResultParams): string {
  const { birthTime: birth, queryTime: query = '', gender = '男', timeOption, zoneAhead } = params
  const paramsKey = storeResultParams(tiebanStoreKey, params)
  return pageUrlWithQuery('tieban-result/tieban-result', {
    paramsKey,
    birth,
    query,
    gender,
    timeOption,
    zoneAhead,
  })
}

/** For a link, and for a chart whose stored parameters were cleared away. */
export const tiebanParamsIn = (query: PageQuery): TiebanResultParams => ({
  method: decodeUriText(query.method) || defaultTiebanMethod,
  birthTime: decodeUriTwice(query.birth),
  zoneAhead: Number(query.zoneAhead) || undefined,
  queryTime: decodeUriTwice(query.query),
  gender: decodeUriTwice(query.gender) || '男',
  subject: decodeUriTwice(query.subject),
  timeOption: decodeUriText(query.timeOption),
  ...Object.fromEntries(tiebanOverrides.map((name) => [name, decodeUriText(query[name])])),
  familyFacts: readRecord(decodeUriText(query.familyFacts)),
})
