/** Closes a day to all that the almanac doesn't name. Both phrases stand in either list. */
const closing = ['馀事勿取', '诸事不宜']

/** Whether the almanac on the wall speaks against a matter, by its 宜 and 忌 of the day. */
export function isShunned(matter: string, yi: readonly string[], ji: readonly string[]): boolean {
  if (ji.includes(matter)) return true
  if (yi.includes(matter)) return false
  return closing.some((phrase) => yi.includes(phrase) || ji.includes(phrase))
}
