import { liuyaoHexagrams, type LineMark, type LineSymbol } from '@contracts/liuyao'
import { isRecord, list, record, text, type JsonRecord } from '@contracts/read'
import { computeChart } from '@/services/charts/chart-compute'
import { reportBug } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'

/** Brings casts into one form, whichever version of the app stored them. */

const yang = '⚊'
const yin = '--'

const symbols: Record<string, string> = {
  '⚊': yang,
  '—': yang,
  一: yang,
  阳: yang,
  yang,
  '--': yin,
  '⚋': yin,
  '－': yin,
  阴: yin,
  yin,
}

/** What the server has to add before the chart can be drawn. */
export interface LiuyaoServerFill {
  needLiuShen: boolean
  needGua: boolean
  dayGan: string
}

export interface PreparedPayload extends JsonRecord {
  yaoList: string[]
  yaoMark: string[]
  liuShen: string[]
}

const filled = (from: JsonRecord, name: string): unknown[] | undefined => {
  const found = list(from, name, [])
  return found.length ? found : undefined
}

const six = (values: readonly unknown[] = []) =>
  Array.from({ length: 6 }, (_, at) => (typeof values[at] === 'string' ? (values[at] as string) : ''))

export function normalizeLiuyaoPayload(value: unknown): {
  payload: PreparedPayload
  fill: LiuyaoServerFill | null
} {
  const stored = isRecord(value) ? value : {}
  const hexagrams = Object.fromEntries(liuyaoHexagrams.map((name) => [name, record(stored, name, {})]))
  const yaoData = record(stored, 'yaoData', {})
  const lines =
    filled(stored, 'yaoList') ?? filled(yaoData, 'yaoList') ?? filled(hexagrams.benGua!, 'yaoXiang')
  const yaoList = six(lines?.map((symbol) => symbols[String(symbol).trim()] ?? ''))
  const yaoMark = six(filled(stored, 'yaoMark') ?? filled(yaoData, 'yaoMark'))
  const liuShen = six(filled(stored, 'liuShen'))
  const dayGan = text(stored, 'dayGanZhi', '').slice(0, 1)
  const needLiuShen = dayGan !== '' && liuShen.every((spirit) => !spirit)
  const isNamed = [hexagrams.benGua, hexagrams.bianGua].every((hexagram) => hexagram!.guaName)
  const needGua = yaoList.every((symbol) => symbol) && !isNamed
  return {
    payload: { ...stored, ...hexagrams, yaoList, yaoMark, liuShen },
    fill: needLiuShen || needGua ? { needLiuShen, needGua, dayGan } : null,
  }
}

/** Lines as "liuyao" takes them. */
export const sentLines = (yaoList: readonly string[]): LineSymbol[] =>
  yaoList.map((symbol) => (symbol === yang ? '—' : symbol) as LineSymbol)

/** Never fails: the display may do without. */
export async function fillPayloadFromServer(
  payload: PreparedPayload,
  { needLiuShen, needGua, dayGan }: LiuyaoServerFill,
): Promise<PreparedPayload> {
  const { yaoList, yaoMark } = payload
  const request = {
    mode: 'paipan' as const,
    yaoData: { yaoList: sentLines(yaoList), yaoMark: yaoMark as LineMark[] },
    dayGan,
    dayGanZhi: text(payload, 'dayGanZhi', ''),
  }
  try {
    const answer = await computeChart('liuyao', request, { silent: true })
    if (!isRecord(answer)) return payload
    const spirits = needLiuShen && filled(answer, 'liuShen')
    const named = liuyaoHexagrams.filter((name) => needGua && answer[name])
    return {
      ...payload,
      ...(spirits ? { liuShen: six(spirits) } : {}),
      ...Object.fromEntries(named.map((name) => [name, answer[name]])),
    }
  } catch (error) {
    if (!reportBug(error))
      logWithSource('warn', 'pages/liuyao-result', '[liuyao-result] 服务端补齐盘面失败:', error)
    return payload
  }
}
