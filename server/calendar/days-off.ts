import { addDays, isoDate, type SolarDate } from './moment.ts'

/**
 * Public days off that were announced after the package lunar-typescript was published. Fill in a whole year at once: 休 for
 * days off and 班 for weekends that are worked, each from one day to another or for a single one.
 *
 *   休 2030-02-02 2030-02-08
 *   班 2030-02-10
 */
const announced = `
  休 2027-01-01 2027-01-03
  休 2027-02-05 2027-02-13
  休 2027-04-03 2027-04-05
  休 2027-05-01 2027-05-05
  休 2027-06-09
  休 2027-09-15
  休 2027-10-01 2027-10-07
  班 2027-01-31
  班 2027-02-14
  班 2027-05-08
  班 2027-09-26
  班 2027-10-09
`

export type DayOffTag = '休' | '班'

/** A line that can't be read ends the start: half a year off would go unnoticed. */
export function readDaysOff(text: string): Map<string, DayOffTag> {
  const tags = new Map<string, DayOffTag>()
  for (const line of text.split('\n').map((each) => each.trim())) {
    if (!line || line.startsWith('#')) continue
    const [, tag, first, last = first] =
      /^([休班])\s+(\d{4}-\d\d-\d\d)(?:\s+(\d{4}-\d\d-\d\d))?$/.exec(line) ?? []
    if (!tag || !first || !last || last < first) throw new Error(`Days off: ${line}`)
    const [year, month, day] = first.split('-').map(Number) as [number, number, number]
    for (let date: SolarDate = { year, month, day }; isoDate(date) <= last; date = addDays(date, 1))
      tags.set(isoDate(date), tag as DayOffTag)
  }
  return tags
}

export const laterDaysOff = readDaysOff(announced)
