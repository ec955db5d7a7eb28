import { expect, test } from 'vitest'
import { fieldsOf, formOfKept } from './member-form'

test.each([
  [true, 23, 40],
  [false, null, null],
])(
  'somebody whom an older version kept until the login is saved as typed (hour known: %s)',
  (isHourKnown, birthHour, birthMinute) => {
    const older = {
      name: '周晓岚',
      gender: 2 as const,
      isOwner: false,
      preset: '其他',
      customRole: '师姐',
      birth: { year: 1990, month: 6, day: 15 },
      calendarType: 'lunar' as const,
      hour: 23,
      minute: 40,
      isHourKnown,
      birthPlace: '成都',
      notes: '时辰问过母亲',
    }
    expect(fieldsOf(formOfKept(older), 104.07)).toEqual({
      name: '周晓岚',
      gender: 2,
      role: '师姐',
      birthYear: 1990,
      birthMonth: 6,
      birthDay: 15,
      birthHour,
      birthMinute,
      calendarType: 'lunar',
      birthPlace: '成都',
      birthLongitude: 104.07,
      notes: '时辰问过母亲',
    })
  },
)
