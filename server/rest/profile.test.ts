// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readProfile } from '../../contracts/account/account'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

/** What is sent, one request after the other, and what the profile then says. */
const saves: [name: string, bodies: object[], profile: object][] = [
  [
    'a date in words of one page is read in those of the other',
    [{ birth_date: '1990-05-03', birth_time: '08:30', gender: 2, nick_name: ' 王小明 ' }],
    {
      birth_year: 1990,
      birth_month: 5,
      birth_day: 3,
      birth_hour: '辰',
      birth_hour_num: 8,
      nick_name: '王小明',
    },
  ],
  [
    'and the other way round; what isn’t sent stays',
    [
      {
        birth_year: 1984,
        birth_month: 2,
        birth_day: 29,
        birth_hour: '子',
        birth_hour_num: 23,
        birth_minute: 5,
      },
      { birth_day: 1 },
    ],
    { birth_date: '1984-02-01', birth_time: '23:05' },
  ],
  [
    'an unknown hour is null and not midnight',
    [{ birth_time: '00:10' }, { birth_hour: null, birth_hour_num: null, birth_minute: 0 }],
    { birth_hour_num: null, birth_hour: null, birth_minute: null, birth_time: '' },
  ],
  [
    'another birth place takes the old longitude away',
    [
      { province: '四川省', city: '成都市', district: '武侯区', birth_longitude: 104.04 },
      { province: '上海市', city: '上海市', district: '黄浦区' },
    ],
    { city: '上海市', birth_longitude: null },
  ],
  [
    'a preset picture gets its address',
    [{ avatar: 'avatar-05' }],
    { avatarUrl: '/static/images/avatars/avatar-05.png' },
  ],
]

for (const [name, bodies, profile] of saves)
  test(name, async () => {
    const user = server.as(server.newUser().accessToken)
    for (const body of bodies) expect((await user.put('/user/profile', body)).msg).toBe('')
    expect((await user.get('/user/profile')).data).toMatchObject(profile)
  })

test('what can’t be true is refused by its name and changes nothing', async () => {
  const user = server.as(server.newUser().accessToken)
  await user.put('/user/profile', { birth_date: '1990-01-31' })
  const refused: [object, string][] = [
    [{ birth_month: 2 }, '出生日期'],
    [{ nick_name: '新名', birth_time: '25:00' }, '出生时间'],
    [{ nick_name: '  ' }, '姓名'],
    [{ avatar: 'https://elsewhere.example/me.png' }, '头像'],
    [{ birth_longitude: 'east' }, '经度'],
  ]
  for (const [body, field] of refused)
    expect(await user.put('/user/profile', body)).toMatchObject({
      status: 400,
      msg: expect.stringContaining(field),
    })
  expect(readProfile((await user.get('/user/profile')).data)).toMatchObject({
    birthMonth: 1,
    name: expect.stringMatching(/^易友/),
  })
})

test('a name with a forbidden word is found out, however it is written, and not saved', async () => {
  const user = server.as(server.newUser().accessToken)
  const check = async (text: string) => (await user.post('/user/check-text', { text })).data
  expect(await check('王小明')).toEqual({ hit: false, words: [] })
  expect(await check('官 方·客服')).toMatchObject({
    hit: true,
    words: expect.arrayContaining(['官方', '客服']),
  })
  expect((await user.put('/user/profile', { nick_name: '加ＱＱ聊' })).msg).toContain('加qq')
})
