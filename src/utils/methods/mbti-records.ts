import type { MbtiMember, MbtiScore } from '@contracts/mbti'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import type { HistoryKey } from '@/utils/records/history-registry'
import {
  freeId,
  getHistoryRecords,
  keepHistoryRecord,
  updateHistoryRecord,
  type HistoryRecord,
} from '@/utils/records/history-storage'

export const mbtiHistoryKey = 'mbtiHistory'
export const mbtiMatchHistoryKey = 'mbtiMatchHistory'

/** Whom a test is for. */
export interface MbtiSubject {
  /** "本人" for the user himself. */
  name: string
  role: string
  isSelf: boolean
  /** Of somebody from the user's groups. */
  memberId: string | null
}

export interface MbtiTestRecord extends HistoryRecord, MbtiSubject {
  mbtiType: string
  typeName: string
  /** How the answers fell, as the server said it. It goes back with the request for the report. */
  counts?: unknown
  /** The member's group doesn't have the type yet. */
  isTypeOpen?: boolean
}

export interface MbtiMatchRecord extends HistoryRecord {
  members: MbtiMember[]
}

/** A full device still shows the result, which then belongs to no record and has no id. */
function saveNew<Fields extends object>(key: HistoryKey, fields: Fields): Fields & HistoryRecord {
  const now = new Date()
  const record = { timestamp: now.getTime(), createTime: formatDateTimeMinute(now), ...fields }
  const kept = keepHistoryRecord(key, { id: freeId(getHistoryRecords(key)), ...record })
  return { ...record, id: kept?.id }
}

export const getMbtiRecords = (): MbtiTestRecord[] => getHistoryRecords<MbtiTestRecord>(mbtiHistoryKey)

export const saveMbtiRecord = (
  { mbtiType, profile, counts }: MbtiScore,
  { name, role, isSelf, memberId }: MbtiSubject,
): MbtiTestRecord =>
  saveNew(mbtiHistoryKey, {
    mbtiType,
    typeName: profile.name,
    counts,
    name: name || '本人',
    role,
    isSelf,
    memberId,
    ...(!isSelf && memberId ? { isTypeOpen: true } : {}),
  })

export const closeMbtiType = (id: unknown): boolean =>
  updateHistoryRecord(mbtiHistoryKey, (each) => String(each.id) === String(id), { isTypeOpen: false })

const titleOf = ({ name, type }: MbtiMember) => `${name}(${type})`

export const membersTitle = (members: readonly MbtiMember[]): string => members.map(titleOf).join(' × ')

export const saveMbtiMatchRecord = (members: MbtiMember[]): MbtiMatchRecord =>
  saveNew(mbtiMatchHistoryKey, { members, name: membersTitle(members) })

export const getMbtiMatchRecords = (): MbtiMatchRecord[] =>
  getHistoryRecords<MbtiMatchRecord>(mbtiMatchHistoryKey)
