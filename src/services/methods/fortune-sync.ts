import type { ProfileFields } from '@contracts/account/calls'
import { asRecord, text } from '@contracts/read'
import {
  isMaskedName,
  isSameBirth,
  loadFortuneProfile,
  markFortuneProfileSent,
  markFortuneProfileUnsent,
  mergeServerFortuneProfile,
  unsentFortuneFields,
  unsentFortuneProfile,
  type FortuneBirth,
} from '@/utils/methods/fortune-profile'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { callServerAPI } from '@/services/api/rest-client'
import { clearPickerCache } from '@/services/people/people'
import { getToken } from '@/services/api/tokens'
import { genderNumber, genderSign } from '@/utils/people/genders'

/**
 * Keeps the birth of the daily fortune the same on the device and in the account. The account decides, except while an
 * edit on this device waits for its upload.
 */

const uploadTimeoutMs = 30_000

/** Uploads run one after the other, so that the latest edit is the last to arrive. */
let fortuneSyncChain: Promise<unknown> = Promise.resolve()

/** Also names the account after the birth. False when the server didn't take it; then the next start tries again. */
export function syncFortuneToServer(birth: FortuneBirth): Promise<boolean> {
  if (!getToken()) return Promise.resolve(false)
  const session = captureSession()
  const upload = fortuneSyncChain.then(async () => {
    const isSent = isSessionCurrent(session) && (await putBirth(birth))
    if (isSent && isSessionCurrent(session)) {
      markFortuneProfileSent(birth)
      // He stands among his people, too.
      clearPickerCache()
    }
    return isSent
  })
  fortuneSyncChain = upload
  return upload
}

async function putBirth({ name, gender, birthDate, birthTime }: FortuneBirth): Promise<boolean> {
  const changed = new Set(unsentFortuneFields())
  const birth: ProfileFields = {
    ...(changed.has('birthDate') && { birth_date: birthDate }),
    ...(changed.has('gender') && { gender: genderNumber(gender) }),
    // An empty time alone would leave the hour of the birth before.
    ...(changed.has('birthTime') &&
      (birthTime ? { birth_time: birthTime } : { birth_hour: null, birth_hour_num: null })),
    // He stands among his people from then on.
    sync_to_group: true,
  }
  const put = async (body: ProfileFields) =>
    (await callServerAPI('/user/profile', body, 'PUT', { timeout: uploadTimeoutMs })).result
  if (!changed.has('name') || !name || isMaskedName(name)) return (await put(birth)).success
  const { success, code } = await put({ ...birth, nick_name: name })
  // An account may not bear every name; its birth is welcome all the same.
  return success || (code === 400 && (await put(birth)).success)
}

/** What the account knows of its owner's birth: null for nothing at all, undefined when it isn't known or not enough. */
export async function fetchFortuneProfileFromServer(): Promise<FortuneBirth | null | undefined> {
  if (!getToken()) return undefined
  const { success, data } = (await callServerAPI('/user/profile', {}, 'GET')).result
  if (!success) return undefined
  const word = (name: string) => text(asRecord(data), name, '')
  const birthDate = word('birth_date')
  if (!birthDate) return null
  if (!/^[12]$/.test(word('gender'))) return undefined
  const ownName = word('self_name')
  return {
    name: ownName && !isMaskedName(ownName) ? ownName : word('nick_name'),
    gender: genderSign(word('gender')),
    birthDate,
    birthTime: word('birth_time'),
    birthPlace: ['province', 'city', 'district'].map(word).filter(Boolean).join(' '),
  }
}

/** Brings the device and the account together. Afterwards the profile on the device is the one that counts. */
export async function reconcileFortuneProfile(): Promise<void> {
  const unsent = unsentFortuneProfile()
  if (unsent) return void (await syncFortuneToServer(unsent))
  const session = captureSession()
  const before = loadFortuneProfile()
  const served = await fetchFortuneProfileFromServer()
  // An edit that was made meanwhile is newer than the answer.
  if (served === undefined || !isSessionCurrent(session) || !isSameBirth(before, loadFortuneProfile())) return
  if (served) mergeServerFortuneProfile(served)
  // Entered before he had an account, which has taken it over with the rest.
  else if (before) await syncFortuneToServer(markFortuneProfileUnsent(before))
}
