import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'

/** Long enough to read why. */
const leaveAfterMs = 1800

/**
 * For a result page whose query is missing or unreadable: says so and goes back, or home when there is nothing to go
 * back to. A user who leaves earlier by himself isn't taken further. Stop loading after the call.
 */
export function leaveOnInvalidParams(message = '参数已失效，请返回重新排盘'): void {
  feedback.toast({ title: message, durationMs: 2500 })
  pages.backAfter(pages.top(), leaveAfterMs)
}

/** The largest moment that a date can hold, in ms before or after 1970. */
const lastMoment = 8.64e15

/** Reads the ms of a moment. Those before 1970 have a minus sign; null for anything but a whole number. */
export function parseTimestamp(value: unknown): number | null {
  const text = String(value ?? '').trim()
  const read = /^-?\d+$/.test(text) ? Number(text) : NaN
  return Math.abs(read) <= lastMoment ? read : null
}

/** Decodes a query value once; "" for none, and for one that is broken. */
export function decodeUriText(value: string | null | undefined): string {
  try {
    return decodeURIComponent(value ?? '')
  } catch {
    return ''
  }
}

/** For a value that some links encode twice. A broken one stays as it is. */
export function decodeUriTwice(value: string | null | undefined): string {
  if (!value) return ''
  try {
    const once = decodeURIComponent(value)
    return once.includes('%') ? decodeURIComponent(once) : once
  } catch {
    return value
  }
}
