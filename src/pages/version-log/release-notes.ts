import { formatDate } from '@/utils/util'

const maxLines = 6

/** A change log as short lines. It lists its changes line by line, or in one line with semicolons. */
export function logLines(updateLog: string): string[] {
  const parts = updateLog.trim().split(/[\r\n]/.test(updateLog.trim()) ? /[\r\n]+/ : /[；;]/)
  return parts
    .map((part) => part.trim().replace(/^[-·•]\s*/, ''))
    .filter(Boolean)
    .slice(0, maxLines)
    .map((part) => `· ${part}`)
}

/** The day in the reader's own time zone, "" for what is no date. */
export function fmtDate(value: string): string {
  // A day without a time has no time zone either.
  if (/^\d{4}-\d\d-\d\d$/.test(value)) return value
  const date = new Date(/^\d+$/.test(value) ? Number(value) : value)
  return value && !Number.isNaN(date.getTime()) ? formatDate(date, 'YYYY-MM-DD') : ''
}
