import { astrologyChartTypes, type AstrologyChartType } from '@contracts/astrology'

/** In the order in which they stand side by side. */
export const kinds = Object.keys(astrologyChartTypes) as AstrologyChartType[]

/** 本命 for 本命盘, where sixteen of them share a line. */
export const shortKind = (kind: AstrologyChartType): string =>
  astrologyChartTypes[kind].label.replace('星盘', '').replace(/盘$/, '')

/** These lie around the birth as an outer ring. */
const outerKinds: readonly AstrologyChartType[] = ['transit', 'secondary', 'tertiary', 'solar-arc']

export const hasTwoRings = (kind: AstrologyChartType): boolean => outerKinds.includes(kind)

/** These search from the second moment on for their own, which comes again after so many hours. */
export const returnHours: Partial<Record<AstrologyChartType, number>> = {
  'solar-return': 365.2422 * 24,
  'lunar-return': 27.3216 * 24,
}

export const isReturn = (kind: AstrologyChartType): boolean => kind in returnHours
