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
