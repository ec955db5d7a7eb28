const nothingGoes = '诸事不宜'
/** Stands where a list is empty. */
const none = '无'

/** Closes a day to all that the almanac doesn't name. Both phrases stand in either list. */
const closing = ['馀事勿取', nothingGoes]

interface DayLists {
  yi: string[]
  ji: string[]
}

/** What to do and what to leave on a day. On some the old lists warn of everything among what to do. */
export function almanacLists(day: { getDayYi(): string[]; getDayJi(): string[] }): DayLists {
  const [yi, ji] = [day.getDayYi(), day.getDayJi()]
  if (!yi.includes(nothingGoes)) return { yi, ji }
  const others = (words: string[]) => words.filter((word) => word !== nothingGoes && word !== none)
  const left = others(yi)
  return { yi: left.length ? left : [none], ji: [nothingGoes, ...others(ji)] }
}

/** Whether it says 忌 of a matter, by its name or of all at once. */
export const isWarnedOf = (matter: string, yi: readonly string[], ji: readonly string[]): boolean =>
  ji.includes(matter) || (ji.includes(nothingGoes) && !yi.includes(matter))

/** Whether the almanac on the wall speaks against a matter, by its 宜 and 忌 of the day. */
export function isShunned(matter: string, yi: readonly string[], ji: readonly string[]): boolean {
  if (ji.includes(matter)) return true
  if (yi.includes(matter)) return false
  return closing.some((phrase) => yi.includes(phrase) || ji.includes(phrase))
}
