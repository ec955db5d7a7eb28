import { formatDate } from '@/utils/util'

const isThisYear = (time: number | string | Date) => new Date(time).getFullYear() === new Date().getFullYear()

/** "1月2日", with the year where it is another one. */
export const dayShown = (time: number | string | Date): string =>
  formatDate(time, isThisYear(time) ? 'M月D日' : 'YYYY年M月D日')

/** "1月2日 16:42" */
export const momentShown = (time: number | string | Date): string =>
  `${dayShown(time)} ${formatDate(time, 'HH:mm')}`

const moments =
  /(\d{4})[-/年](\d{1,2})[-/月](\d{1,2})日?(?:[ T]*(\d{1,2})(?::|时(?=\d)|点(?=\d))(\d{1,2})(?::\d{2}|分)?)?/g

const twoDigits = (part: string) => part.padStart(2, '0')

/** All dates of a text in one spelling, "2027年1月2日 08:05": charts, cases and older records have several. */
export const datesShown = (text: string): string =>
  text
    .replace(moments, (_, year: string, month: string, day: string, hour?: string, minute = '0') => {
      const clock = hour === undefined ? '' : ` ${twoDigits(hour)}:${twoDigits(minute)}`
      return `${year}年${Number(month)}月${Number(day)}日${clock}`
    })
    .replace(/([年月])0(?=\d)/g, '$1')

/** The same for a moment that is kept as a text, such as "2027-01-02 16:42". */
export const textShown = (text: string): string =>
  text.replace(/^(\d{4})-(\d\d)-(\d\d)/, (_, year: string, month: string, day: string) => {
    const ofYear = Number(year) === new Date().getFullYear() ? '' : `${year}年`
    return `${ofYear}${Number(month)}月${Number(day)}日`
  })
