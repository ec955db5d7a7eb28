import { dayShown } from '@/utils/dates/shown-time'

const minuteMs = 60_000
const dayMs = 24 * 60 * minuteMs

/** "刚刚", "5分钟前", "3小时前", "2天前", then the date. "" for whatever isn't a time. */
export function timeAgo(time: string | number, now = Date.now()): string {
  const at = new Date(time).getTime()
  if (!time || Number.isNaN(at)) return ''
  const passed = now - at
  if (passed < minuteMs) return '刚刚'
  if (passed < 60 * minuteMs) return `${Math.floor(passed / minuteMs)}分钟前`
  if (passed < dayMs) return `${Math.floor(passed / (60 * minuteMs))}小时前`
  if (passed < 7 * dayMs) return `${Math.floor(passed / dayMs)}天前`
  return dayShown(at)
}
