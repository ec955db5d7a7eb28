import {
  UnreadableField,
  asRecord,
  flag,
  integer,
  list,
  listOf,
  number,
  record,
  text,
  texts,
} from '../read.ts'
import type { Funds } from '../shop/wallet.ts'
import { readTokenPair, type TokenPair } from './token-pair.ts'
import type { JsonRecord } from '../read.ts'

export const isPhone = (value: string): boolean => /^1\d{10}$/.test(value.trim())

/** "" for anything but a phone number. */
export const maskPhone = (value: string): string =>
  isPhone(value) ? value.trim().replace(/^(\d{3})\d{4}/, '$1****') : ''

/** For a password that is being set. One that exists may be older than this rule. */
export const isNewPassword = (value: string): boolean => /^(?=.*[a-z])(?=.*\d).{8,32}$/is.test(value)

/** The refusal of another phone number: only the customer service can change it. */
export const supportNeeded = 4033
/** The refusal of a password to somebody whose login is too old to prove who he is. */
export const newLoginNeeded = 4034

/** What a code sent by text message is good for. The last two need a login. */
export const codePurposes = ['login', 'bindPhone', 'logoff'] as const
export type CodePurpose = (typeof codePurposes)[number]

/** Where a record of a joined account is found now. */
export interface RecordIdMapping {
  kind: 'history' | 'case' | 'note'
  /** Record type, "" for notes. */
  type: string
  oldId: string
  newId: string
}

export interface AccountInfo {
  id: number
  nickName: string
  /** "/static/images/avatars/avatar-05.png" for a preset. */
  avatarUrl: string
  /** In full; "" when none is bound. */
  phone: string
  hasPassword: boolean
  mbtiType: string
  inviteCode: string
  /** Accounts that were joined to this one. */
  recordSourceIds: string[]
}

/** What the app keeps of the signed-in user. */
export interface UserInfo extends AccountInfo {
  /** The server still moves records of a joined account. */
  recordRecoveryPending: boolean
}

export function readUserInfo(answer: unknown): UserInfo {
  const raw = asRecord(answer, 'userInfo')
  return {
    // Without it the device would file the user's records under the guest.
    id: integer(raw, 'id'),
    nickName: text(raw, 'nickName', ''),
    avatarUrl: text(raw, 'avatarUrl', ''),
    phone: text(raw, 'phone', ''),
    // Only an open "no" asks for a first password.
    hasPassword: flag(raw, 'hasPassword', true),
    mbtiType: text(raw, 'mbtiType', ''),
    inviteCode: text(raw, 'inviteCode', ''),
    recordSourceIds: readJoinedAccounts(raw),
    recordRecoveryPending: flag(raw, 'recordRecoveryPending', false),
  }
}

export const readJoinedAccounts = (answer: unknown): string[] =>
  list(asRecord(answer), 'recordSourceIds', []).map(String)

/**
 * GET /user/joined-accounts/:id: where each record of a joined account is now, also where its id stayed. These are
 * thousands of lines, so they never travel with the user.
 */
export const readRecordMappings = (answer: unknown): RecordIdMapping[] =>
  listOf(asRecord(answer), 'mappings', readMapping)

function readMapping(value: unknown): RecordIdMapping {
  const raw = asRecord(value, 'mappings')
  const kind = text(raw, 'kind')
  if (kind !== 'history' && kind !== 'case' && kind !== 'note') throw new UnreadableField('kind')
  return { kind, type: text(raw, 'type', ''), oldId: text(raw, 'oldId'), newId: text(raw, 'newId') }
}

/** The answer to each of the three logins. */
export interface LoginResult extends TokenPair {
  userInfo: UserInfo
  /** The login made the account. */
  isNew: boolean
}

export function readLoginResult(answer: unknown): LoginResult {
  const raw = asRecord(answer)
  return {
    ...readTokenPair(raw),
    userInfo: readUserInfo(raw.userInfo),
    isNew: flag(raw, 'isNew', false),
  }
}

/** What the account that a phone number belongs to would bring along. */
export interface MergeSummary {
  history: number
  ai: number
  notes: number
  orders: number
}

/** The figures on the user's card. */
export interface MemberStats {
  favorites: number
  purchased: number
  posts: number
  likes: number
}

export function readMemberStats(answer: unknown): MemberStats {
  const raw = asRecord(answer)
  const count = (name: string) => integer(raw, name, 0)
  return {
    favorites: count('favorites'),
    purchased: count('purchased'),
    posts: count('posts'),
    likes: count('likes'),
  }
}

export interface MemberInfo extends Funds {
  isTeacher: boolean
}

export function readMemberInfo(answer: unknown): MemberInfo {
  const raw = asRecord(answer)
  return {
    balance: number(raw, 'balance', 0),
    refunding: number(raw, 'refunding', 0),
    isTeacher: flag(raw, 'isTeacher', false),
  }
}

/** What is wrong with a name. */
export interface TextCheck {
  hit: boolean
  words: string[]
}

export function readTextCheck(answer: unknown): TextCheck {
  const raw = asRecord(answer)
  return { hit: flag(raw, 'hit', false), words: texts(raw, 'words', []) }
}

/** Either the question whether to join the phone's account, or the user with his new phone. */
export type BindPhoneAnswer = { needConfirm: true; summary: MergeSummary } | { userInfo: UserInfo }

export function readBindPhoneAnswer(answer: unknown): BindPhoneAnswer {
  const raw = asRecord(answer)
  if (!flag(raw, 'needConfirm', false)) return { userInfo: readUserInfo(raw.userInfo) }
  const summary = record(raw, 'summary', {})
  const count = (name: string) => integer(summary, name, 0)
  return {
    needConfirm: true,
    summary: { history: count('history'), ai: count('ai'), notes: count('notes'), orders: count('orders') },
  }
}

const branches = '子丑寅卯辰巳午未申酉戌亥'

/** The double hour that a clock hour belongs to: 23 and 0 are both 子. */
export const hourToBranch = (hour: number): string => branches[Math.floor(((hour + 1) % 24) / 2)]!

/** The clock hour at which a double hour begins, undefined for any other text. */
export const branchStartHour = (branch: string): number | undefined =>
  branch.length === 1 && branches.includes(branch) ? (branches.indexOf(branch) * 2 + 23) % 24 : undefined

/**
 * The profile as GET /user/profile sends it. Two groups of pages grew up with a vocabulary each, and both are always
 * there. PUT takes the same members, as few or as many as were changed.
 */
export interface ProfileRecord extends AccountInfo {
  avatar: string
  nick_name: string
  /** What the user calls himself among the people in his groups. */
  self_name: string
  /** 1 male, 2 female, 0 not given. */
  gender: 0 | 1 | 2
  /** Solar. */
  birth_year: number | null
  birth_month: number | null
  birth_day: number | null
  /** The double hour's branch. */
  birth_hour: string | null
  /** Null when the hour isn't known, which is not midnight. */
  birth_hour_num: number | null
  birth_minute: number | null
  /** "1990-05-03", "" when not given. */
  birth_date: string
  /** "08:30", "" when not given. */
  birth_time: string
  province: string
  city: string
  district: string
  /** Degrees east. */
  birth_longitude: number | null
  /** In full, "" when none is bound. */
  tel: string
  /** Only there when 微信 is bound. */
  wxopenid?: true
  mbti_type: string
  /** Milliseconds. */
  mbti_updated_at: number | null
}

/** The profile in the app's words. Null and "" stand for what nobody has filled in yet. */
export interface Profile {
  avatar: string
  name: string
  gender: 'male' | 'female' | ''
  birthYear: number | null
  birthMonth: number | null
  birthDay: number | null
  birthHour: number | null
  birthMinute: number | null
  province: string
  city: string
  district: string
  birthLongitude: number | null
  phone: string
  hasWechat: boolean
  mbtiType: string
}

/** Also understands the names that older records carry. */
export function readProfile(answer: unknown): Profile {
  const raw = asRecord(answer)
  const firstText = (...names: string[]) => names.map((name) => text(raw, name, '')).find(Boolean) ?? ''
  const count = (name: string) => integer(raw, name, 0) || null
  const oldAvatar = text(raw, 'headimg', '')
  const phone = text(raw, 'tel', '')
  return {
    avatar: text(raw, 'avatar', '') || (/^(?:fe)?male-/.test(oldAvatar) ? oldAvatar : ''),
    name: firstText('nick_name', 'nickname'),
    gender: readGender(raw),
    birthYear: count('birth_year'),
    birthMonth: count('birth_month'),
    birthDay: count('birth_day'),
    birthHour: readHour(raw),
    birthMinute: integer(raw, 'birth_minute', undefined) ?? null,
    province: text(raw, 'province', ''),
    city: text(raw, 'city', ''),
    district: firstText('area', 'district'),
    birthLongitude: number(raw, 'birth_longitude', undefined) ?? null,
    // A masked number is as good as none.
    phone: isPhone(phone) ? phone : '',
    hasWechat: ['appopenid', 'unionid', 'wxopenid', 'mpopenid'].some((name) => Boolean(raw[name])),
    mbtiType: text(raw, 'mbti_type', ''),
  }
}

function readGender(raw: JsonRecord): Profile['gender'] {
  const told = ['sex', 'gender'].map((name) => text(raw, name, '')).filter((each) => each && each !== '0')
  if (told.some((each) => each === '2' || each === 'female')) return 'female'
  return told.length ? 'male' : ''
}

function readHour(raw: JsonRecord): number | null {
  const hour = integer(raw, 'birth_hour_num', undefined) ?? integer(raw, 'birth_hour', undefined)
  return hour ?? branchStartHour(text(raw, 'birth_hour', '')) ?? null
}
