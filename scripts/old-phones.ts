import type { Plugin } from 'vite'

/**
 * The oldest browser that the app is made for is the one of iOS 14.0. The build turns newer syntax into older, except for what can't
 * be said in older words: there one expression makes the browser reject its whole file, and every page that needs it.
 */

/** What begins with "(?" in built code stands in a regular expression, or in the text of one. */
const unreadable = [
  ['a lookbehind', /\(\?<[=!]/],
  ['flags within a regular expression', /\(\?[a-z]*-?[a-z]+:/],
  ['a regular expression’s flag d or v', /RegExp\(([`'"])(?:\\.|(?!\1)[^\\])*\1,\s*[`'"][a-z]*[dv]/],
] as const

/** What old phones can't read in built code; undefined when they can read it all. */
export const findUnreadable = (code: string): string | undefined =>
  unreadable.find(([, sign]) => sign.test(code))?.[0]

/** Ends the build, with the name of the file to mend. */
export const readableOnOldPhones: Plugin = {
  name: 'readable-on-old-phones',
  apply: 'build',
  onLog(_level, log) {
    // Such as an await outside of functions: only a warning, for whoever knows his browsers.
    if (log.code === 'TOLERATED_TRANSFORM') this.error(log)
  },
  generateBundle(_options, bundle) {
    for (const file of Object.values(bundle)) {
      const found = file.type === 'chunk' && findUnreadable(file.code)
      if (!found) continue
      const source = Object.entries(file.modules).find(([, { code }]) => code && findUnreadable(code))
      this.error(`iOS 14 can’t read ${found}: ${source?.[0] ?? file.fileName}`)
    }
  },
}
