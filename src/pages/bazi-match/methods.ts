import { compareMethods, type CompareMethod, type MatchCompareResult } from '@contracts/bazi/match'
import { isRecord, type JsonRecord } from '@contracts/read'

type Dimensions = MatchCompareResult['comparison']['dimensions']

/** By the colour roles: from 80, 60 and 40 on. */
export function scoreColor(score: number): string {
  if (score >= 80) return 'var(--color-success)'
  if (score >= 60) return 'var(--color-gold-bright)'
  return score >= 40 ? 'var(--color-warning)' : 'var(--color-danger)'
}

/** By the tool that works most like the method. */
const icons: Record<CompareMethod, string> = {
  chenggu: 'jinkue',
  zhangpanjue: 'qiazhi',
  yizhangjing: 'ziwei',
  lingshu: 'haoma',
  xingzuo: 'sukuyo',
  jiuxing: 'qizheng',
  tuiyun: 'chuxing',
  heluo: 'liuyao',
  fendinging: 'books',
  gongdu: 'astrology',
}

/** Methods that had something to say, in the order of their cards. */
export const methodCards = (dimensions: Dimensions) =>
  compareMethods.flatMap((key) => {
    const item = dimensions[key]
    return item ? [{ key, ...item, icon: icons[key] }] : []
  })

const complementary: CompareMethod[] = ['chenggu', 'lingshu', 'xingzuo', 'jiuxing', 'heluo', 'yizhangjing']

/**
 * What each method says of either: the score belongs to both of them, so that nobody's side may grow by it. Sides are as
 * long as the weights of their bones; all other findings have no size.
 */
export const complements = (dimensions: Dimensions) =>
  complementary.flatMap((key) => {
    const item = dimensions[key]
    const [ownA, ownB] = [item?.dataA, item?.dataB].map((data) => dataLine(data ?? null).split('；')[0]!)
    if (!item || !ownA || !ownB) return []
    const sizeOf = (data: unknown) => Number((isRecord(data) && data.weight) || 1)
    return [{ key, name: item.name, ownA, ownB, sizeA: sizeOf(item.dataA), sizeB: sizeOf(item.dataB) }]
  })

const filled = (value: unknown): value is string | number =>
  (typeof value === 'string' && value !== '') || (typeof value === 'number' && value !== 0)

type Part = (data: JsonRecord) => string | undefined

const plain =
  (name: string, before = '', after = ''): Part =>
  ({ [name]: value }) =>
    filled(value) ? before + value + after : undefined

const joined =
  (name: string, by: string, before = ''): Part =>
  ({ [name]: value }) =>
    Array.isArray(value) && value.length ? before + value.join(by) : undefined

const parts: Part[] = [
  ({ weight }) =>
    filled(weight) ? `骨重 ${typeof weight === 'number' ? weight.toFixed(1) : weight} 两` : undefined,
  plain('lifePathNumber', '主命数 '),
  plain('name'),
  plain('element'),
  plain('star'),
  ({ quality }) => (isRecord(quality) && filled(quality.quality) ? `品质 ${quality.quality}` : undefined),
  plain('geju', '格局「', '」'),
  // The first degree of a palace is 0.
  ({ gong, du }) => (gong !== undefined && du !== undefined ? `${gong}宫${du}度` : undefined),
  plain('nayin'),
  plain('yunqi', '运气数 '),
  ({ mingGong }) => {
    const star = isRecord(mingGong) ? mingGong.star : mingGong
    return filled(star) ? `命宫 ${star}` : undefined
  },
  joined('course', '·'),
  joined('missingNumbers', ',', '缺 '),
  ({ poem }) =>
    typeof poem === 'string' && poem ? poem.slice(0, 30) + (poem.length > 30 ? '...' : '') : undefined,
]

/** What a method found for a person, in one line. */
export function dataLine(data: string | JsonRecord | null): string {
  if (!isRecord(data)) return data ?? ''
  return parts.flatMap((part) => part(data) ?? []).join('；')
}
