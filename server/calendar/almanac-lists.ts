const nothingGoes = '诸事不宜'
/** Stands where a list is empty. */
const none = '无'

/** Closes a day to all that isn't named among what to do. */
const othersRest = '余事勿取'

interface DayLists {
  yi: string[]
  ji: string[]
}

/** What to do and what to leave on a day. On some the old lists warn of everything among what to do. */
export function almanacLists(day: { getDayYi(): string[]; getDayJi(): string[] }): DayLists {
  // The library writes 馀, the app 余.
  const [yi, ji] = [day.getDayYi(), day.getDayJi()].map((words) =>
    words.map((word) => word.replace('馀', '余')),
  ) as [string[], string[]]
  if (!yi.includes(nothingGoes)) return { yi, ji }
  const others = (words: string[]) => words.filter((word) => word !== nothingGoes && word !== none)
  const left = others(yi)
  return { yi: left.length ? left : [none], ji: [nothingGoes, ...others(ji)] }
}

/** Whether it says 忌 of a matter, by its name or of all at once. */
export const isWarnedOf = (matter: string, yi: readonly string[], ji: readonly string[]): boolean =>
  ji.includes(matter) || (ji.includes(nothingGoes) && !yi.includes(matter))

/** Whether the almanac on the wall speaks against a matter, by its 宜 and 忌 of the day. */
export const isShunned = (matter: string, yi: readonly string[], ji: readonly string[]): boolean =>
  isWarnedOf(matter, yi, ji) || (!yi.includes(matter) && [...yi, ...ji].includes(othersRest))
