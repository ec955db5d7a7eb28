// @vitest-environment node
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { readPickerData } from '../../contracts/account/groups'
import { startApiServer, type ApiCaller, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
let user: ApiCaller
beforeAll(async () => {
  server = await startApiServer()
})
beforeEach(() => {
  user = server.as(server.newUser().accessToken)
})
afterAll(() => server.close())

const people = async () => readPickerData((await user.get('/group/picker-data')).data)
const newGroup = async (name: string) => (await user.post('/group/groups', { name, icon: '🏠' })).data.id
const profile = { nick_name: '王小明', gender: 1, birth_date: '1990-06-15', sync_to_group: true }

test('a change of one field leaves the others of a member alone', async () => {
  const group = await newGroup('家人')
  const born = {
    birthYear: 1955,
    birthMonth: 2,
    birthDay: 28,
    birthHour: 0,
    birthMinute: 5,
    calendarType: 'lunar',
  }
  const added = {
    id: group,
    groupId: group,
    name: '张三',
    gender: 2,
    role: '母亲',
    birthLongitude: null,
    ...born,
  }
  expect((await user.post(`/group/groups/${group}/members`, added)).code).toBe(0)
  const { id } = (await people()).members[0]!
  expect((await user.put(`/group/members/${id}`, { memberId: id, mbtiType: 'INTJ' })).code).toBe(0)
  expect((await people()).members).toMatchObject([
    {
      name: '张三',
      gender: 2,
      role: '母亲',
      birth_year: 1955,
      birth_hour: 0,
      calendar_type: 'lunar',
      mbti_type: 'INTJ',
    },
  ])
  expect(await user.put(`/group/members/${id}`, { birthDay: 30 })).toMatchObject({
    status: 400,
    msg: expect.stringContaining('出生日期'),
  })
})

test('a form that comes again, since its answer got lost, makes nothing twice and keeps what was corrected', async () => {
  const send = async (path: string, body: object) => (await user.post(path, body)).data.id
  const group = { formKey: 'form-key-1', icon: '🏠' }
  const first = await send('/group/groups', { ...group, name: '家入' })
  expect(await send('/group/groups', { ...group, name: '家人' })).toBe(first)
  const friends = await newGroup('朋友')
  const member = { formKey: 'form-key-2', birthYear: 1955, birthMonth: 2, birthDay: 28 }
  const id = await send(`/group/groups/${first}/members`, { ...member, name: '张三' })
  expect(await send(`/group/groups/${friends}/members`, { ...member, name: '张山' })).toBe(id)
  const { groups, members } = await people()
  expect(groups.map(({ name }) => name)).toEqual(['家人', '朋友'])
  expect(members).toMatchObject([{ id, name: '张山', group_id: friends, birth_year: 1955 }])

  // Nobody learns from somebody else's key.
  const stranger = server.as(server.newUser().accessToken)
  expect((await stranger.post('/group/groups', { ...group, name: '客户' })).data.id).not.toBe(first)
})

test('the owner stands once among his people, first, and follows his profile', async () => {
  const [family, friends] = [await newGroup('家人'), await newGroup('朋友')]
  await user.post(`/group/groups/${family}/members`, { name: '张三' })
  await user.put('/user/profile', profile)
  const self = (await people()).members[0]!
  expect(self).toMatchObject({ name: '王小明', role: 'self', group_id: family, birth_day: 15 })

  expect((await user.put(`/group/members/${self.id}`, { role: '命主', notes: '自己' })).code).toBe(0)
  expect((await user.del(`/group/members/${self.id}`)).code).not.toBe(0)
  expect((await user.post(`/group/groups/${friends}/members`, { name: '李四', role: 'self' })).code).not.toBe(
    0,
  )
  await user.put('/user/profile', {
    birth_place: '',
    province: '广东省',
    city: '佛山市',
    sync_to_group: true,
  })
  await user.put('/user/mbti', { mbtiType: 'ENFP' })
  expect((await people()).members[0]).toMatchObject({
    id: self.id,
    role: 'self',
    notes: '自己',
    birth_day: 15,
    birth_place: '广东省 佛山市',
    mbti_type: 'ENFP',
  })

  // The group goes with its people, but the owner stays, as long as there is a place for him.
  await user.del(`/group/groups/${family}`)
  expect((await people()).members).toMatchObject([{ id: self.id, group_id: friends }])
  await user.del(`/group/groups/${friends}`)
  expect(await people()).toEqual({ groups: [], members: [] })
  await user.put('/user/profile', profile)
  expect(await people()).toMatchObject({ groups: [{ member_count: 1 }], members: [{ role: 'self' }] })
})

test('the owner has one birth and one place, whichever page changes them', async () => {
  await user.put('/user/profile', { ...profile, birth_time: '08:30', province: '广东省', city: '佛山市' })
  const { id } = (await people()).members[0]!
  const inProfile = async () => (await user.get('/user/profile')).data

  const moved = { birthHour: null, birthMinute: null, birthPlace: '内蒙古呼伦贝尔', birthLongitude: 119.77 }
  await user.put(`/group/members/${id}`, { ...moved, birthDay: 16, gender: 2, name: '王明' })
  expect(await inProfile()).toMatchObject({
    birth_date: '1990-06-16',
    birth_time: '',
    province: '内蒙古呼伦贝尔',
    city: '',
    birth_longitude: 119.77,
    gender: 2,
    // Others read this one.
    nick_name: '王小明',
  })

  // The page of the day knows nothing of groups.
  await user.put('/user/profile', { birth_time: '23:30' })
  expect((await people()).members[0]).toMatchObject({
    birth_day: 16,
    birth_hour: 23,
    birth_minute: 30,
    birth_place: '内蒙古呼伦贝尔',
    name: '王明',
  })
  await user.put(`/group/members/${id}`, { birthPlace: '广东省 深圳市 南山区', birthLongitude: 113.93 })
  expect(await inProfile()).toMatchObject({ province: '广东省', city: '深圳市', district: '南山区' })
})

test('nobody reaches into somebody else’s groups', async () => {
  const group = await newGroup('客户')
  await user.post(`/group/groups/${group}/members`, { name: '张三' })
  const member = (await people()).members[0]!.id
  const other = server.as(server.newUser().accessToken)
  const tries = [
    other.get(`/group/groups/${group}/members`),
    other.put(`/group/groups/${group}`, { name: '我的' }),
    other.del(`/group/groups/${group}`),
    other.post(`/group/groups/${group}/members`, { name: '李四' }),
    other.put(`/group/members/${member}`, { name: '李四' }),
    other.del(`/group/members/${member}`),
  ]
  for (const answer of await Promise.all(tries)) expect(answer.status).toBe(404)
  expect((await people()).members).toMatchObject([{ name: '张三' }])
})

test('the key of one form opens nothing that somebody else made with another', async () => {
  const clients = `/group/groups/${await newGroup('客户')}/members`
  const other = server.as(server.newUser().accessToken)
  const form = (number: number) => ({ name: '李四', formKey: `form-number-${number}` })
  const group = async (number: number) => (await other.post('/group/groups', form(number))).data.id
  // A group of the one with the same id as a client of the other.
  let [own, client] = [await group(0), 0]
  while (client <= own) client = (await user.post(clients, { name: '张三', birthYear: 1955 })).data.id
  let number = 0
  while (own < client) own = await group((number += 1))
  await other.post(`/group/groups/${own}/members`, form(number))
  const theirs = readPickerData((await other.get('/group/picker-data')).data)
  expect(theirs.members).toMatchObject([{ name: '李四', birth_year: null }])
  expect((await people()).members.map(({ name }) => name)).not.toContain('李四')
})
