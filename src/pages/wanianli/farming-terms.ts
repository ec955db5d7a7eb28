import { readNongyanTerms, type NongyanTerm, type NongyanTerms } from '@contracts/farming-terms'
import { asRecord } from '@contracts/read'
import { http } from '@/host/http'
import { restBaseUrl } from '@/services/api/api-base'
import { reportBug } from '@/utils/app/crash-reporter'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'

/** Farm work and sayings of the solar terms. They hardly ever change, so one answer serves a day, and longer offline. */

type Terms = NongyanTerms['terms']

interface NongyanLibrary extends NongyanTerms {
  savedAt: number
}

const storageKey = 'jieqi_nongyan_lib'
const freshMs = 24 * 3_600_000
const timeoutMs = 10_000

let underWay: Promise<Terms | null> | null = null

function storedLibrary(): NongyanLibrary | null {
  try {
    const stored = asRecord(safeGet(storageKey))
    return { ...readNongyanTerms(stored), savedAt: Number(stored.savedAt) || 0 }
  } catch {
    return null
  }
}

/** Never fails: null when there is nothing to show. */
export async function fetchNongyanTerms(): Promise<Terms | null> {
  const stored = storedLibrary()
  if (stored && Date.now() - stored.savedAt < freshMs) return stored.terms
  underWay ??= requestTerms().finally(() => (underWay = null))
  return (await underWay) ?? stored?.terms ?? null
}

async function requestTerms(): Promise<Terms | null> {
  try {
    const { body } = await http.request({ url: `${restBaseUrl()}/api/app/jieqi-nongyan`, timeoutMs })
    const answer = asRecord(body)
    if (answer.code !== 0) return null
    const library = readNongyanTerms(answer.data)
    safeSet(storageKey, { ...library, savedAt: Date.now() })
    return library.terms
  } catch (error) {
    reportBug(error)
    return null
  }
}

/** The saying of a day, counted from the term's first, and the others in their order. Before the term there is none. */
export function sayingsOf(
  term: NongyanTerm | undefined,
  dayOffset: number,
): { chosen: string; others: string[] } {
  const proverbs = term?.proverbs ?? []
  const at = dayOffset % proverbs.length
  return { chosen: proverbs[at] ?? '', others: proverbs.filter((_, place) => place !== at) }
}
