import {
  readLiuyaoDisplay,
  readLiuyaoShensha,
  type LiuyaoDisplayAnswer,
  type LiuyaoShenshaAnswer,
} from '@contracts/liuyao'
import { isRecord, text, type JsonRecord } from '@contracts/read'
import { usePaipanCache } from '@/services/charts/chart-cache'
import { computeChart } from '@/services/charts/chart-compute'
import { newestCast } from '@/utils/methods/liuyao-payloads'
import { canonicalEquals } from '@/utils/records/record-content'
import { fillPayloadFromServer, normalizeLiuyaoPayload, type PreparedPayload } from './payload'

/** Everything that the board shows of a cast, from the device when it was seen within a week. */

const { getCache, setCache } = usePaipanCache()
const cacheType = 'liuyao'

export interface LiuyaoView extends LiuyaoDisplayAnswer {
  /** Null until the server is asked for them. */
  shensha: LiuyaoShenshaAnswer | null
  /** Under which it is kept on the device. */
  cacheKey: JsonRecord
}

/** All that the display follows from. The matter isn't part of it, and the minute is: a month may begin in its hour. */
const cacheKeyOf = (payload: PreparedPayload): JsonRecord => ({
  ...Object.fromEntries(
    [
      ...['solarDate', 'currentHour', 'currentMinute'],
      ...['yearGanZhi', 'monthGanZhi', 'dayGanZhi', 'hourGanZhi', 'method', 'gender'],
    ].map((name) => [name, text(payload, name, '')]),
  ),
  lines: payload.yaoList.map((line, at) => line + payload.yaoMark[at]),
  v: 'lines-v2',
})

export async function fetchLiuyaoView(value: unknown, { refresh = false } = {}): Promise<LiuyaoView> {
  const { payload: prepared, fill } = normalizeLiuyaoPayload(value)
  const payload = fill ? await fillPayloadFromServer(prepared, fill) : prepared
  const cacheKey = cacheKeyOf(payload)
  // Who asks, and what, is this cast's own.
  const own = { occupy: text(payload, 'occupy', ''), rawData: payload }
  const known = refresh ? null : readKept(cacheKey)
  if (known) return { ...known, display: { ...known.display, ...own }, cacheKey }
  const board = refresh ? null : broughtBoard(cacheKey)
  if (board) {
    const view = { ...board, display: { ...board.display, ...own }, cacheKey }
    keepView(view)
    return view
  }
  const answer = await computeChart(
    'liuyao-display',
    { data: payload },
    { silent: true, noCache: refresh, read: readLiuyaoDisplay },
  )
  const view = { ...answer, shensha: null, cacheKey }
  keepView(view)
  return view
}

export function keepView({ cacheKey, shensha, version, shenshaCtx, display }: LiuyaoView): void {
  setCache(cacheType, cacheKey, { version, shenshaCtx, shensha, display: { ...display, rawData: null } })
}

/** A page steps on to other hours and keeps the name of its cast: only the lines and the moment tell. */
function broughtBoard(cacheKey: JsonRecord): Omit<LiuyaoView, 'cacheKey'> | null {
  if (!newestCast) return null
  const { payload } = normalizeLiuyaoPayload(newestCast.payload)
  return canonicalEquals(cacheKeyOf(payload), cacheKey) ? readBoard(newestCast.board) : null
}

const readKept = (cacheKey: JsonRecord) => readBoard(getCache(cacheType, cacheKey))

function readBoard(kept: unknown): Omit<LiuyaoView, 'cacheKey'> | null {
  if (!isRecord(kept)) return null
  try {
    return { ...readLiuyaoDisplay(kept), shensha: kept.shensha ? readLiuyaoShensha(kept.shensha) : null }
  } catch {
    // An older version of the app wrote it.
    return null
  }
}
