import type { HistoryType } from '@contracts/records/history-sync'
import type { MemberPick } from '@/utils/people/people'

/** Somebody whom a person picker hands over. Of his birth he has told only what the test says. */
export const picked = (told: Partial<MemberPick>): MemberPick => ({
  id: 1,
  name: '小满',
  gender: 2,
  role: '',
  birthYear: null,
  birthMonth: null,
  birthDay: null,
  birthHour: null,
  birthMinute: null,
  calendarType: 'solar',
  birthPlace: '',
  birthLongitude: null,
  mbtiType: '',
  ...told,
})

/** Cast for a question or of a date alone, or, like 生肖神数, only one of their ways asks for a birth. */
type OtherMethods =
  | 'taigong'
  | 'feigong'
  | 'jinkue'
  | 'meihua'
  | 'divination'
  | 'liuyao'
  | 'liuren'
  | 'wuxing'
  | 'yapai'
  | 'personality'
  | 'sukuyo'
  | 'sukuyo-match'
  | 'mbti'
  | 'mbti-match'
  | 'yicuojin'
  | 'tarot'
  | 'minggong'
  | 'xiaoliuren'
  | 'tiangang'
  | 'xunwu'
  | 'shenshu'
  | 'mingfa'
  | 'maoshan'
  | 'geomancy'
  | 'haoma'
  | 'lenormand'
  | 'lingqijing'
  | 'yuzhishu'
  | 'mingpan'
  | 'shenmiao'

/** Their forms take a picked person's birth, hour and place. Tests of births have a row for each, so a new method is asked for. */
export type BirthMethod = Exclude<HistoryType, OtherMethods>
