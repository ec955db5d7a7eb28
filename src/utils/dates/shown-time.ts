export { datesShown } from '@contracts/dates-shown'
import { formatDate } from '@/utils/util'

const isThisYear = (time: number | string | Date) => new Date(time).getFullYear() === new Date().getFullYear()

/** "1月2日", with the year where it is another one. */
export const dayShown = (time: number | string | Date): string =>
  formatDate(time, isThisYear(time) ? 'M月D日' : 'YYYY年M月D日')

/** "1月2日 16:42" */
export const momentShown = (time: number | string | Date): string =>
  `${dayShown(time)} ${formatDate(time, 'HH:mm')}`

/** The same as `momentShown` for what is kept as a text, such as "2027-01-02 16:42". */
export const textShown = (text: string): string =>
  text.replace(/^(\d{4})-(\d\d)-(\d\d)/, (_, year: string, month: string, day: string) => {
    const ofYear = Number(year) === new Date().getFullYear() ? '' : `${year}年`
    return `${ofYear}${Number(month)}月${Number(day)}日`
  })
