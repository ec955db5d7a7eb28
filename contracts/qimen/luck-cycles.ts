import { UnreadableField, asRecord } from '../read.ts'
import { figure, many, members, words, yes, type Of } from '../shape.ts'

/** 大运 and their years: the compute type "qimen-dayun". */

export interface QimenLuckRequest {
  action: 'chart'
  date: [year: number, month: number, day: number, hour: number, minute: number]
  /** By how many minutes the moment is ahead of standard time, when a sundial's time was asked for. */
  sunAhead?: number
  /** 1 male, 0 female. */
  gender: 0 | 1
}

const cycle = members({
  /** Empty for the years before the first cycle (童限), like the two signs. */
  pillar: words,
  gan: words,
  zhi: words,
  shiShen: words,
  startYear: figure,
  endYear: figure,
  /** By the count in which a newborn is one. */
  startAge: figure,
  endAge: figure,
  /** In force today. */
  isCurrent: yes,
})

const year = members({
  year: figure,
  age: figure,
  pillar: words,
  gan: words,
  zhi: words,
  shiShen: words,
  isCurrentYear: yes,
})
export type QimenLuckYear = Of<typeof year>

const luck = members({
  dayunList: many(cycle),
  /** Of the cycle that is marked first. */
  liunianList: many(year),
  liunianByDayun: many(many(year)),
  /** By cycle: the year to mark when it is chosen. */
  currentLnByDayun: many(figure),
  currentDayunIdx: figure,
  currentLnIdx: figure,
})
export type QimenDayunResult = Of<typeof luck>

export function readLuckCycles(answer: unknown): QimenDayunResult {
  const read = luck(asRecord(answer))
  const count = read.dayunList.length
  if (!count || read.liunianByDayun.length !== count || read.currentLnByDayun.length !== count)
    throw new UnreadableField('dayunList')
  return read
}
