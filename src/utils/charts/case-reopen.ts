import { decodeQuery, pages, type PageQuery } from '@/host/pages'
import { caseEntryOfKey, readCases, type CaseRecord, type CaseType } from '@/utils/cases/case-registry'
import { findCastOfCase } from '@/utils/cases/chart-of-case'
import { openSavedRecord, pageUrlWithQuery } from './record-reopen'
import { storeResultParams } from './result-params'

/** The charts of methods without a list of casts open from what their cases hold. */

type Address = (saved: CaseRecord) => string

const byRequest =
  (storeKey: string, route: string): Address =>
  ({ request }) =>
    pageUrlWithQuery(route, { paramsKey: storeResultParams(storeKey, request!) })

const ofOracle =
  (type: string): Address =>
  ({ id }) =>
    pageUrlWithQuery('divination/divination', { type, caseId: id })

const addresses: Partial<Record<CaseType, Address>> = {
  'qimen-shanxiang': byRequest(
    'qimen_shanxiang_result_params',
    'qimen-shanxiang-result/qimen-shanxiang-result',
  ),
  sanshi: byRequest('sanshi_params', 'sanshi-result/sanshi-result'),
  // "2026年1月3日 子时"
  chuxing({ dateStr = '', openedAt: timestamp }) {
    const [day, hour = ''] = dateStr.split(' ')
    return pageUrlWithQuery('chuxing/chuxing', { timestamp, day, hour: hour[0] })
  },
  shenmiao: ofOracle('shenmiao'),
  yudong: ofOracle('yudong'),
  qiaolian: ofOracle('qiaolian'),
  xuanguan: ofOracle('xuanguan'),
  xiaoliuren: ofOracle('xiaoliuren'),
  tuiyun: ofOracle('tuiyun'),
}

/** Opens the chart that a case is of. Null when nothing of it is left. */
export function chartOpenerOf(caseKey: string, saved: CaseRecord): (() => void) | null {
  const type = caseEntryOfKey(caseKey)?.type
  const address = type && addresses[type]
  // Older cases of these two don't say from what they were cast.
  const isKnown = saved.request || !['sanshi', 'qimen-shanxiang'].includes(type ?? '')
  if (address) return isKnown ? () => pages.open(address(saved)) : null
  const cast = findCastOfCase(caseKey, saved)
  return cast && (() => void openSavedRecord(cast))
}

/** The case for which an oracle's page was opened. */
export const caseOfQuery = (caseKey: string, { caseId }: PageQuery): CaseRecord | undefined =>
  readCases(caseKey).find(({ id }) => String(id) === decodeQuery(caseId))
