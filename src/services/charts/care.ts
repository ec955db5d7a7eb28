import { readCare, type Care } from '@contracts/care'
import { fingerprintOf } from '@contracts/records/fingerprint'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { computeChart } from './chart-compute'

/**
 * Questions that a chart may answer, the newest first: without a network nobody else could tell. Only their fingerprints,
 * so that nothing asked is left here once its record is deleted.
 */
const harmlessKey = 'harmless_questions'
const mostKept = 400
/** The server reads no longer text. */
const longestRead = 2000

const harmless = (): string[] => {
  const kept = safeGet<unknown>(harmlessKey, [])
  return Array.isArray(kept) ? (kept as string[]) : []
}

export const isKnownHarmless = (question: string): boolean => harmless().includes(fingerprintOf([question]))

/** Whether somebody who typed this needs other help than a chart's. */
export async function fetchCare(question: string): Promise<Care> {
  const care = await computeChart(
    'care',
    { question: question.slice(0, longestRead) },
    { silent: true, loading: false, unreadable: '', read: readCare },
  )
  const mark = fingerprintOf([question])
  const kept = harmless().filter((each) => each !== mark)
  if (!care.said) kept.unshift(mark)
  safeSet(harmlessKey, kept.slice(0, mostKept), { silent: true })
  return care
}
