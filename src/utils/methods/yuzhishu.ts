import type { JsonRecord } from '@contracts/read'

export const yuzhishuHistoryKey = 'yuzhishu_history'

export interface YuzhishuTrigram {
  /** 1 to 8, as casts name it. */
  number: number
  name: string
  symbol: string
  /** From the top down, 1 for a whole line. */
  lines: [number, number, number]
  /** Place on the casting board, from 1. The middle is left for its emblem. */
  row: number
  column: number
}

const trigrams: [name: string, symbol: string, lines: [number, number, number], place: [number, number]][] = [
  ['乾', '☰', [1, 1, 1], [1, 2]],
  ['兑', '☱', [0, 1, 1], [1, 1]],
  ['离', '☲', [1, 0, 1], [2, 1]],
  ['震', '☳', [0, 0, 1], [3, 1]],
  ['巽', '☴', [1, 1, 0], [1, 3]],
  ['坎', '☵', [0, 1, 0], [2, 3]],
  ['艮', '☶', [1, 0, 0], [3, 3]],
  ['坤', '☷', [0, 0, 0], [3, 2]],
]

/** In the early-heaven order. The home page takes this file's addresses alone, hence the marks for the build. */
export const yuzhishuTrigrams: readonly YuzhishuTrigram[] = /* @__PURE__ */ trigrams.map(
  ([name, symbol, lines, [row, column]], index) => ({ number: index + 1, name, symbol, lines, row, column }),
)

/** How a hexagram's lines stand on the board. */
export const lineSlotsTopDown: readonly number[] = [6, 5, 4, 3, 2, 1]

/** Two trigrams, 1 to 8, and a line, 1 to 6: a cast is complete. */
export const isValidYuzhishuCast = (cast: JsonRecord | null | undefined): boolean =>
  /^[1-8],[1-8],[1-6]$/.test([cast?.first, cast?.second, cast?.line].map(String).join())

export function yuzhishuResultUrl(cast: JsonRecord): string {
  const fields = { ...cast, historyId: cast.historyId ?? cast.id }
  const names = 'first second line method matter castDate castTime sunAhead zoneAhead historyId'.split(' ')
  const query = names.map(
    (name) => `${name}=${encodeURIComponent(String((fields as JsonRecord)[name] ?? ''))}`,
  )
  return `/pages/yuzhishu-result/yuzhishu-result?${query.join('&')}`
}

// ---- Pictures as addresses, for images and backgrounds ----

function svgDataUrl(markup: string, viewBox = '0 0 100 100'): string {
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${viewBox}">${markup}</svg>`
  return `data:image/svg+xml,${encodeURIComponent(picture)}`
}

/** The three lines of a trigram, from the top down. */
export function trigramLinesSvg(lines: readonly number[], color = '#8c6316'): string {
  const strokes = lines.map((isWhole, index) => {
    const y = 8 + 12 * index
    return isWhole ? `M6 ${y}H54` : `M6 ${y}H25M35 ${y}H54`
  })
  return svgDataUrl(
    `<path d="${strokes.join('')}" fill="none" stroke="${color}" stroke-width="5" stroke-linecap="round"/>`,
    '0 0 60 40',
  )
}

/** A knot with two loops and two tails; it marks the coin that counts. */
export const redCordIcon = /* @__PURE__ */ svgDataUrl(
  '<path d="M50 46C38 20 12 24 18 44S40 58 50 46C62 20 88 24 82 44S60 58 50 46ZM43 46h14v11H43zM46 57C45 70 36 76 34 90' +
    'M54 57C55 70 64 76 66 90" fill="none" stroke="#a73732" stroke-width="3.8" stroke-linecap="round" stroke-linejoin="round"/>',
)
