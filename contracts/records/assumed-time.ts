import type { JsonRecord } from '../read.ts'

/** The time that was taken for an hour that nobody told, "12:00". Older records say so in the words of their note alone. */
export function assumedTimeOf({ assumedTime, hourNote }: JsonRecord): string | undefined {
  if (assumedTime && typeof assumedTime === 'string') return assumedTime
  const [, time] = /，暂按(中午12点|\d\d:\d\d)/.exec(String(hourNote ?? '')) ?? []
  return time === '中午12点' ? '12:00' : time
}
