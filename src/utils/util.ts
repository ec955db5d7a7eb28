import { feedback } from '@/host/feedback'

export const twoDigits = (value: number): string => String(value).padStart(2, '0')

/** In the device's time zone. The pattern may hold YYYY, MM, M, DD, D, HH, H, mm and ss, each once. */
export function formatDate(date: number | string | Date, pattern = 'YYYY-MM-DD HH:mm:ss'): string {
  const moment = new Date(date)
  const month = moment.getMonth() + 1
  const parts: Record<string, string> = {
    YYYY: String(moment.getFullYear()).padStart(4, '0'),
    MM: twoDigits(month),
    M: String(month),
    DD: twoDigits(moment.getDate()),
    D: String(moment.getDate()),
    HH: twoDigits(moment.getHours()),
    H: String(moment.getHours()),
    mm: twoDigits(moment.getMinutes()),
    ss: twoDigits(moment.getSeconds()),
  }
  return pattern.replace(/YYYY|MM?|DD?|HH?|mm|ss/g, (name) => parts[name]!)
}

export const showToast = (title: string, icon: 'none' | 'success' | 'error' = 'none'): void =>
  feedback.toast({ title, icon, durationMs: 2000 })
