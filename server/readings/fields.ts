import { isRecord, type JsonRecord } from '../../contracts/read.ts'

/** Charts come from phones, some of them years old: whatever isn't there, or is something else, reads as empty. */

export const inner = (chart: unknown, path: string): unknown =>
  path
    .split('.')
    .reduce<unknown>(
      (value, name) =>
        typeof value === 'object' && value !== null && Object.hasOwn(value, name)
          ? (value as JsonRecord)[name]
          : undefined,
      chart,
    )

export function words(chart: unknown, path: string): string {
  const value = inner(chart, path)
  return typeof value === 'string' || typeof value === 'number' ? String(value).trim() : ''
}

export const records = (chart: unknown, path: string): JsonRecord[] => {
  const value = inner(chart, path)
  return Array.isArray(value) ? value.filter(isRecord) : []
}

export function texts(chart: unknown, path: string): string[] {
  const value = inner(chart, path)
  return Array.isArray(value) ? value.filter((each) => typeof each === 'string' && each) : []
}

/** What there is of them. */
export const joined = (parts: readonly (string | false | 0 | null | undefined)[], by = ' '): string =>
  parts.filter(Boolean).join(by)

/** "格局：…", or nothing at all. */
export const labelled = (label: string, text: string): string => text && `${label}：${text}`

/** What a chart says of an hour that nobody told. Older phones send their own words, which may name somebody. */
export function hourNoteIn(chart: unknown): string {
  const time = words(chart, 'assumedTime')
  if (/^\d\d:\d\d$/.test(time)) return `没有记录出生时辰，暂按${time}排盘`
  return words(chart, 'hourNote') && '没有记录出生时辰，时柱是暂定的'
}
