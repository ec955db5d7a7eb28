import { asRecord } from '@contracts/read'
import { readUgcVisibility as readFlags, type UgcVisibility } from '@contracts/account/visibility'
import { http } from '@/host/http'
import { restBaseUrl } from '@/services/api/api-base'
import { reportBug } from '@/utils/app/crash-reporter'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'

/** Which pages show on which users offer something to others. The maker switches them on and off. */

const storageKey = 'ugc_visibility_cache'
const timeoutMs = 10_000

export const ugcVisibilityTtl = 5 * 60_000
/** Of the last answer in this run. */
export let ugcVisibilityFetchedAt = 0

/** What the server said last, also in an earlier run. Nothing shows before it has spoken. */
export function readUgcVisibility(): UgcVisibility {
  try {
    return readFlags(safeGet(storageKey))
  } catch {
    return readFlags({})
  }
}

/** Asks the server at most once in five minutes. Never rejects: without an answer the last one holds. */
export async function fetchUgcVisibility(): Promise<UgcVisibility> {
  if (Date.now() - ugcVisibilityFetchedAt < ugcVisibilityTtl) return readUgcVisibility()
  try {
    const url = `${restBaseUrl()}/api/settings/ugc-visibility`
    const { status, body } = await http.request({ url, timeoutMs })
    const answer = asRecord(body)
    if (status !== 200 || answer.code !== 0) return readUgcVisibility()
    const flags = readFlags(answer.data)
    safeSet(storageKey, flags)
    ugcVisibilityFetchedAt = Date.now()
    return flags
  } catch (error) {
    reportBug(error)
    return readUgcVisibility()
  }
}
