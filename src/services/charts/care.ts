import { readCare, type Care } from '@contracts/care'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { computeChart } from './chart-compute'

/** Questions that a chart may answer, the newest first: without a network nobody else could tell. */
const harmlessKey = 'harmless_questions'
const mostKept = 400
/** A note may be longer, and its AI answers nobody without a network. */
const longestKept = 200
/** The server reads no longer text. */
const longestRead = 2000

const harmless = (): string[] => {
  const kept = safeGet<unknown>(harmlessKey, [])
  return Array.isArray(kept) ? (kept as string[]) : []
}

export const isKnownHarmless = (question: string): boolean => harmless().includes(question)

/** Whether somebody who typed this needs other help than a chart's. */
export async function fetchCare(question: string): Promise<Care> {
  const care = await computeChart(
    'care',
    { question: question.slice(0, longestRead) },
    { silent: true, loading: false, unreadable: '', read: readCare },
  )
  const kept = harmless().filter((each) => each !== question)
  if (!care.said && question.length <= longestKept) kept.unshift(question)
  safeSet(harmlessKey, kept.slice(0, mostKept), { silent: true })
  return care
}
