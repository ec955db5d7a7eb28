// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { callGroups, fetchPickerData } from '@/services/people/people'
import { newFormKey } from '@/utils/random-text'
import { safeSet } from '@/utils/storage/safe-storage'
import { startApiServer, type ApiServer } from '../../../tests/support/api-server'
import { openDeviceAt } from '../../../tests/support/device'
import { changesOf, fieldsOf, formOf, formOfKept, otherRole, type MemberForm } from './member-form'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

/** Nobody's form begins so: what gets lost on its way is missed. */
const typed: MemberForm = {
  name: '林女士',
  gender: 'female',
  isOwner: false,
  preset: otherRole,
  customRole: '房东',
  born: {
    date: { year: 1988, month: 7, day: 2 },
    clock: { hour: 0, minute: 30 },
    calendar: 'lunar',
    place: '乌鲁木齐',
  },
  notes: '左撇子',
}

test('all that is typed of a person, at first or later, stands in the form of another phone', async () => {
  const { accessToken } = server.newUser()
  const takeNewPhone = () => {
    openDeviceAt(server.url)
    safeSet('access_token', accessToken)
  }
  const send = async (...call: Parameters<typeof callGroups>) => {
    const { success, msg, data } = await callGroups(...call)
    expect(success, msg).toBe(true)
    return data as { id: number }
  }
  takeNewPhone()
  const { id: groupId } = await send('createGroup', { name: '家人', icon: '🏠', formKey: newFormKey() })
  for (const form of [typed, { ...formOf(), name: '甲' }])
    await send('createMember', { groupId, formKey: newFormKey(), ...fieldsOf(form, null) })
  const later = (await fetchPickerData()).members[1]!
  await send('updateMember', { memberId: later.id, ...changesOf(typed, null, later) })
  takeNewPhone()
  expect((await fetchPickerData()).members.map(formOf)).toEqual([typed, typed])
})

test('a form that waited on the phone is whole where an older version lacked a field', () => {
  const older: MemberForm = JSON.parse(JSON.stringify({ ...typed, notes: undefined }))
  expect(formOfKept(older)).toEqual({ ...typed, notes: '' })
})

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
    expect(fieldsOf(formOfKept(older), 104.07)).toMatchObject({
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
