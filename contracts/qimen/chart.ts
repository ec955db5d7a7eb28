import type { MinuteDate } from '../calendar.ts'
import { UnreadableField, asRecord, record } from '../read.ts'
import { figure, many, maybe, members, named, words, type Of } from '../shape.ts'

/**
 * A Qimen chart: the compute type "qimen" of the yin plate. The other schools answer in the same form, some with more
 * members.
 */

export interface QimenChartRequest extends MinuteDate {
  /** By how many minutes the moment is ahead of standard time, when a sundial's time was asked for. */
  sunAhead?: number
  /** "阳遁一局" to "阴遁九局"; empty for the ju of the moment. */
  customJu?: string
  /** 时盘 when absent. */
  panMode?: string
  /** The yin plate has one way to find its ju, so that this has no effect there. */
  qiJu?: string
  withChangSheng?: boolean
  withFlying?: boolean
  /** Which page or card asks: what it shows around the board then comes along as `around`. */
  aroundFor?: string
}

/** The answers to "qimen-surface", "qimen-calendar" and "qimen-yuejiang" for a chart, as they would come by themselves. */
export interface QimenSurroundings {
  surface: object
  header: object
  generals: object
}

const info = members({
  /** Year, month, day and hour, for a 刻盘 the ke too, parted by single blanks. */
  ganzhi: words,
  /** "阳遁7局" */
  ju: words,
  /** "甲子旬" */
  xun: words,
  /** "甲子" */
  xunShou: words,
  /** The stem that hides the 甲. */
  xunShouStem: words,
  /** "戌亥" */
  kongWang: words,
  /** One character. */
  zhiFu: words,
  /** Where the star stands now. */
  zhiFuPalace: figure,
  /** "休门" */
  zhiShi: words,
  zhiShiPalace: figure,
  maXing: words,
  panType: words,
  /** Only of the traditional plates: what harms, by the name of its palace. */
  siHai: named(words),
  /** The stems (ngan, ygan, rgan, tgan) and the pillars (year, month, day, hour). */
  sizhu: named(words),
})
export type QimenAnswerInfo = Of<typeof info>

export const chartPalace = members({
  /** 1 to 9, as in 坎一宫. */
  id: figure,
  /** "坎一宫" */
  name: words,
  star: words,
  /** One character; none in the centre of a rotating plate. */
  door: words,
  god: words,
  /** One stem, or two where the centre lodges. */
  stemSky: words,
  stemEarth: words,
  /** The door at home here. */
  diDoor: words,
})
export type QimenAnswerPalace = Of<typeof chartPalace>

/** From a palace's id to its stems, and from each to its stage there: "养长生" with two branches, "" in the centre. */
const stages = members({ action: words, map: named(named(words)) })
export type QimenGrowthStages = Of<typeof stages>

const flyingStar = members({ number: figure, star: words, shortName: words, color: words })
export type QimenFlyingStar = Of<typeof flyingStar>

/** The flying stars by palace. */
const flying = members({ koujue: words, map: named(flyingStar) })
export type QimenFlyingStars = Of<typeof flying>

const chart = members({
  info,
  /** As the board shows them: 4 9 2, 3 5 7, 8 1 6. */
  palaces: many(chartPalace),
  /** Hidden stems by palace. */
  yinGan: named(words),
  changSheng: stages,
  flying: maybe(flying),
})
export type QimenChartAnswer = Of<typeof chart>

/** A board with a hole in it would be read wrongly: better none at all. */
export function readQimenChart(answer: unknown): QimenChartAnswer {
  const read = chart(asRecord(answer))
  const isWhole =
    read.info.ganzhi.split(' ').length >= 4 &&
    read.info.ju.includes('局') &&
    new Set(read.palaces.map(({ id }) => id)).size === 9 &&
    read.palaces.every(({ id, stemSky, stemEarth }) => [...stemSky, ...stemEarth].every(hasStage(read, id)))
  if (!isWhole) throw new UnreadableField('palaces')
  return read
}

const hasStage =
  ({ changSheng }: QimenChartAnswer, id: number) =>
  (stem: string): boolean =>
    changSheng.map[id]?.[stem] !== undefined

/** With the flying stars of all nine palaces, for requests that ask for them. */
export function readQimenChartWithFlying(answer: unknown): QimenChartAnswer {
  const read = readQimenChart(answer)
  readNineStars(record(asRecord(answer), 'flying'))
  return read
}

/** The answer of "qimen-flying", and the member of a chart. */
export function readNineStars(answer: unknown): QimenFlyingStars {
  const read = flying(answer)
  const stars = Object.values(read.map)
  if (stars.length !== 9 || !stars.every(({ number, star }) => number >= 1 && star))
    throw new UnreadableField('flying')
  return read
}
