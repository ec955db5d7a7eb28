import { randomBytes } from 'node:crypto'
import type { LingqijingCounts, LingqijingResult } from '../../../contracts/lingqijing.ts'
import { drawFrom } from '../../classics/draws.ts'
import { matters, signs } from './signs.ts'

const parts = [
  { key: 'upper', mark: '上' },
  { key: 'middle', mark: '中' },
  { key: 'lower', mark: '下' },
] as const

const piecesEach = 4

/** The place of a figure in the book, from 1. Figures that lack a part follow those that have all three. */
export function signNumber({ upper, middle, lower }: LingqijingCounts): number {
  if (upper && middle && lower) return 16 * (upper - 1) + 4 * (middle - 1) + lower
  if (upper && middle) return 64 + 4 * (upper - 1) + middle
  if (middle && lower) return 80 + 4 * (middle - 1) + lower
  if (upper && lower) return 96 + 4 * (upper - 1) + lower
  if (upper) return 112 + upper
  if (middle) return 116 + middle
  return lower ? 120 + lower : 125
}

/** By the parts that show, from the top: 1 for an odd count, which is yang. Two parts or one name a trigram too. */
const trigrams: Record<string, string> = {
  111: '乾天西北',
  110: '巽风东南',
  101: '离火正南',
  100: '艮山东北',
  '011': '兑泽正西',
  '010': '坎水正北',
  '001': '震雷正东',
  '000': '坤地西南',
  11: '乾天西北',
  10: '艮山东北',
  '01': '震雷正东',
  '00': '坤地西南',
  1: '乾天西北',
  0: '坤地西南',
}

/** `faces`: the twelve pieces, four of each part from the top; true lies with its mark up. */
function figureOf(faces: readonly boolean[], meta: LingqijingResult['meta']): LingqijingResult {
  const visual = parts.map(({ key, mark }, at) => {
    const own = faces.slice(at * piecesEach, (at + 1) * piecesEach)
    return {
      key,
      label: `${mark}部`,
      count: own.filter(Boolean).length,
      pieces: own.map((active, index) => ({ index, active })),
    }
  })
  const counts = visual.map(({ count }) => count)
  const [upper = 0, middle = 0, lower = 0] = counts
  const index = signNumber({ upper, middle, lower })
  const { name, image, structure, luck, original, meaning, advice, answers } = signs[index - 1]!
  const orderLabel =
    parts.map(({ mark }, at) => (counts[at] ? '零一二三四'[counts[at]]! + mark : '')).join('') || '纯阴镘'
  const trigram =
    trigrams[
      counts
        .filter(Boolean)
        .map((count) => count % 2)
        .join('')
    ]
  return {
    gua: { name, nameWithSuffix: `${name}卦`, symbol: `${image}之象`, index, orderLabel, luck },
    cast: { upper, middle, lower, patternCode: counts.join(''), trigraph: counts.join('·'), orderLabel },
    summary: { structureLine: [structure, trigram].filter(Boolean).join(' · ') },
    visual,
    sections: [
      { key: 'original', label: '原文', text: `象曰：${original}` },
      { key: 'meaning', label: '卦意', text: meaning },
      { key: 'advice', label: '行止', text: advice },
      ...matters.map((label, at) => ({
        key: `matter${at + 1}`,
        label,
        // Some signs say that it gets well by itself.
        text: `${answers[at]}。${label === '疾病' ? '以医生的诊断为准。' : ''}`,
      })),
    ],
    meta,
  }
}

/** Each piece falls like a coin, so that counts of two are the commonest. */
export const throwPieces = (seed = randomBytes(9).toString('base64url')): LingqijingResult =>
  figureOf(drawFrom(seed).coins(parts.length * piecesEach), { method: 'random', seed })

/** Thrown by the user himself, who tells how many lie face up. */
export const layPieces = (counts: LingqijingCounts): LingqijingResult =>
  figureOf(
    parts.flatMap(({ key }) => Array.from({ length: piecesEach }, (_, at) => at < counts[key])),
    { method: 'manual', seed: '' },
  )
