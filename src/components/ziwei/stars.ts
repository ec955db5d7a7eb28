import type { ZiweiPalace, ZiweiStar } from '@contracts/ziwei/chart'

/** 飞星, 三合 and 四化: three ways to look at one board. */
export type ZiweiBoardMode = 'feixing' | 'sanhe' | 'sihua'

/** Main stars, helpers, troublemakers, stars of love, and all others. */
export type StarKind = 'major' | 'lucky' | 'sha' | 'love' | 'small'

const kindOfType: Record<string, StarKind> = { major: 'major', soft: 'lucky', tough: 'sha' }

/** Older charts tell some stars by their names only. */
const namesOfKind: [StarKind, string][] = [
  ['major', '紫微 天机 太阳 武曲 天同 廉贞 天府 太阴 贪狼 巨门 天相 天梁 七杀 破军'],
  ['lucky', '文昌 文曲 左辅 右弼 天魁 天钺 禄存 天马'],
  ['sha', '擎羊 陀罗 火星 铃星 地空 地劫'],
  ['love', '红鸾 天喜 咸池'],
]
const kindOfName = new Map(
  namesOfKind.flatMap(([kind, names]) => names.split(' ').map((name) => [name, kind])),
)

export const kindOfStar = ({ name, type }: ZiweiStar): StarKind =>
  kindOfType[type] ?? kindOfName.get(name) ?? 'small'

/** The small stars that count for flights, too. */
const smallStarsOfFlights = ['红鸾', '天喜', '天姚', '天刑']

/** The main stars first. Only 三合 reads all of the small ones. */
export function starsOfCell(
  { majorStars, minorStars, adjectiveStars }: ZiweiPalace,
  mode: ZiweiBoardMode,
): ZiweiStar[] {
  const large = [...majorStars, ...minorStars]
  return mode === 'sanhe'
    ? [...large, ...adjectiveStars].slice(0, 15)
    : [...large, ...adjectiveStars.filter(({ name }) => smallStarsOfFlights.includes(name))].slice(0, 12)
}

/**
 * How much of its palace a star takes: columns of `--star-column`, and rows of 2 px. The grid packs them without holes,
 * which floats leave; the fullest palace of any birth then fits into `--palace-height`.
 */
const roomOfStar = {
  sanhe: { major: [3, 20], other: [2, 15] },
  feixing: { major: [4, 22], other: [3, 17] },
  sihua: { major: [4, 22], other: [3, 17] },
} as const
const rowsOfMark = 7

/** For the style of a star with so many marks below its name. */
export function starPlace(mode: ZiweiBoardMode, kind: StarKind, marks: number): Record<string, string> {
  const [columns, rows] = roomOfStar[mode][kind === 'major' ? 'major' : 'other']
  return { gridArea: `span ${rows + rowsOfMark * marks} / span ${columns}` }
}
