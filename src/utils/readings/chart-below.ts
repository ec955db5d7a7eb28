import { decodeQuery, pages, type OpenPage } from '@/host/pages'
import { readResultParams, storeResultParams } from '@/utils/charts/result-params'

const storeKey = 'ai_result_cache_chart'

/** The largest charts, with all that their pages say of them, have some 300 KB. */
const maxSize = 1024 * 1024

/**
 * What a page about the chart below it took from there. A reload leaves only the page on top, which then finds this by
 * its address. Null when the chart was never there.
 */
export function keepChartBelow<Chart extends object>(
  page: OpenPage | undefined,
  taken: Chart | null,
): { chart: Chart; isReloaded: boolean } | null {
  if (taken) {
    pages.readdress(page, { chart: storeResultParams(storeKey, taken, { maxSize, silent: true }) })
    return { chart: taken, isReloaded: false }
  }
  const kept = page && !pages.below(page) ? readResultParams(storeKey, decodeQuery(page.options.chart)) : null
  return kept && { chart: kept as Chart, isReloaded: true }
}
