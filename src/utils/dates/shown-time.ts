import { formatDate } from '@/utils/util'

const isThisYear = (time: number | string | Date) => new Date(time).getFullYear() === new Date().getFullYear()

/** "1月2日", with the year where it is another one. */
export const dayShown = (time: number | string | Date): string =>
  formatDate(time, isThisYear(time) ? 'M月D日' : 'YYYY年M月D日')

/** "1月2日 16:42" */
export const momentShown = (time: number | string | Date): string =>
  `${dayShown(time)} ${formatDate(time, 'HH:mm')}`
