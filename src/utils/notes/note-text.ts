import { dayShown } from '@/utils/dates/shown-time'
import { formatDate } from '@/utils/util'

const titleLength = 10

/** How lists and headings name a note. */
export function noteTitleParts(content: string): { title: string; preview: string } {
  const words = content.replace(/\s+/g, ' ').trim()
  return { title: words.slice(0, titleLength) || '新备忘', preview: words.slice(titleLength).trim() }
}

const dayMs = 86_400_000

const midnight = (time: number) => new Date(time).setHours(0, 0, 0, 0)

/** "08:05" today, "昨天", "3月5日" this year, "2023年3月5日" before. "" without a time. */
export function formatNoteTime(time: number | undefined): string {
  if (!time) return ''
  const now = Date.now()
  // Rounded, since a day on which the clocks change has 23 or 25 hours.
  const days = Math.round((midnight(now) - midnight(time)) / dayMs)
  if (days === 0) return formatDate(time, 'HH:mm')
  if (days === 1) return '昨天'
  return dayShown(time)
}

/** "14:30", by which casts of one day differ; "" where the day's text has it already, or nobody told it. */
export function clockBesideDay(time: number | undefined): string {
  if (!time || time === midnight(time) || midnight(time) === midnight(Date.now())) return ''
  return formatDate(time, 'HH:mm')
}
