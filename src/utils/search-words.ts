/**
 * Finds again what people wrote years ago, however they spell it today: blanks, signs, capitals and full-width digits make
 * no difference, and 9/25, 9-25 and 9月25日 are one day.
 */

/** Before each month, or 1月5日 would be found in 11月5日. */
const monthMark = '@'

const datesOfYear = /(^|\D)(\d{4})\s*[年\-/.]\s*(\d{1,2})(?!\d)(?:\s*[月\-/.]\s*(?:(\d{1,2})(?!\d)\s*日?)?)?/g
const days = /(^|[^\d@])(\d{1,2})(?:\s*月\s*(?:(\d{1,2})(?!\d)\s*日?)?|[-/](\d{1,2})(?!\d))/g

const dayWords = (month: string, day?: string): string =>
  `${monthMark}${Number(month)}月${day ? `${Number(day)}日` : ''}`

type Found = string | undefined

const spelt = (text: string): string =>
  text
    .normalize('NFKC')
    .toLowerCase()
    .replace(datesOfYear, (_, start: string, year: string, month: string, day: Found) =>
      [start, year, '年', dayWords(month, day)].join(''),
    )
    .replace(
      days,
      (_, start: string, month: string, day: Found, other: Found) => start + dayWords(month, day ?? other),
    )

const signs = /[^\p{L}\p{N}@]+/u

/** What is searched in: each text by itself. */
export const searchable = (...texts: unknown[]): string =>
  texts
    .filter((text) => text !== undefined && text !== null && text !== '')
    .map((text) => spelt(String(text)).split(signs).join(''))
    .join('\n')

/** The words of a search, each of which has to be there. */
export const wordsOf = (search: string): string[] => spelt(search).split(signs).filter(Boolean)

export const hasWords = (searched: string, words: readonly string[]): boolean =>
  words.every((word) => searched.includes(word))

const before = 8

/**
 * For a row that has room for one line: begins shortly before the first of the words. Undefined when none of them stands in
 * the text.
 */
export function linePart(text: string, words: readonly string[]): string | undefined {
  for (const word of words) {
    // What was typed between its characters doesn't matter here either.
    const loose = [...word.replace(monthMark, '')].join('[^\\p{L}\\p{N}]*')
    const at = text.normalize('NFKC').search(new RegExp(loose, 'iu'))
    if (at >= 0) return (at > before ? `…${text.slice(at - before)}` : text).replace(/\s+/g, ' ')
  }
  return undefined
}
