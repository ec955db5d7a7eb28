import type { HistoryType } from '@contracts/records/history-sync'
import { personOf, type PickedPerson } from '@/utils/people/birth'

const nobody = {
  id: 1,
  name: '小满',
  gender: 2 as 1 | 2,
  role: '',
  birthYear: null as number | null,
  birthMonth: null as number | null,
  birthDay: null as number | null,
  birthHour: null as number | null,
  birthMinute: null as number | null,
  calendarType: 'solar' as 'solar' | 'lunar',
  birthPlace: '',
  birthLongitude: null as number | null,
  mbtiType: '',
}

/** What the account tells of somebody in the user's groups. */
export type Told = Partial<typeof nobody>

/** Somebody whom a person picker hands over. Of his birth he has told only what the test says. */
export function picked(told: Told): PickedPerson {
  const known = { ...nobody, ...told }
  return personOf({
    id: known.id,
    group_id: 1,
    name: known.name,
    gender: known.gender,
    role: known.role,
    sort_order: 0,
    birth_year: known.birthYear,
    birth_month: known.birthMonth,
    birth_day: known.birthDay,
    birth_hour: known.birthHour,
    birth_minute: known.birthMinute,
    calendar_type: known.calendarType,
    birth_place: known.birthPlace,
    birth_longitude: known.birthLongitude,
    notes: '',
    mbti_type: known.mbtiType,
  })
}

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
