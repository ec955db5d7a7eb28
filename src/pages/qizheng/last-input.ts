import { asRecord, number, record, text } from '@contracts/read'
import type { QizhengChartRequest } from '@contracts/qizheng'
import type { PickedPlace } from '@/utils/people/picked-place'
import { currentAccountId, safeGet, safeRemove, safeSet } from '@/utils/storage/safe-storage'
import { genderSign, readGender, type Gender } from '@/utils/people/genders'

const lastInputKey = 'qizheng_last_input'
const guest = 'guest'

/** What the form holds. */
export interface QizhengInput extends Pick<QizhengChartRequest, 'date' | 'time' | 'ketuMode'> {
  gender: Gender
  place: PickedPlace | null
}

interface LastInput extends QizhengInput {
  /** Why its hour isn't sure; "" when somebody told it. */
  timeHint: string
}

function readPlace(value: unknown): PickedPlace {
  const from = asRecord(value)
  return {
    latitude: number(from, 'latitude'),
    longitude: number(from, 'longitude'),
    timezone: text(from, 'timezone'),
    placeLabel: text(from, 'placeLabel'),
  }
}

/** A guest signs in for the sake of the chart that he has just cast: its birth goes with him, and stays with nobody else. */
function takeGuestInput(): void {
  const input = currentAccountId() !== guest && safeGet(lastInputKey, null, guest)
  if (input && safeSet(lastInputKey, input)) safeRemove(lastInputKey, { account: guest })
}

/** Of the account that is signed in. */
export function getLastInput(): LastInput {
  takeGuestInput()
  try {
    const from = asRecord(safeGet(lastInputKey))
    return {
      date: text(from, 'date', ''),
      time: text(from, 'time', '12:00'),
      timeHint: text(from, 'timeHint', ''),
      place: readPlace(record(from, 'place')),
      gender: readGender(from.gender),
      ketuMode: from.ketuMode === 'descending-node' ? 'descending-node' : 'apogee',
    }
  } catch {
    return { date: '', time: '12:00', timeHint: '', place: null, gender: 'male', ketuMode: 'apogee' }
  }
}

export const saveLastInput = (input: LastInput): boolean =>
  safeSet(lastInputKey, { ...input, gender: genderSign(input.gender) })
