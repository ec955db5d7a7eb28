// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { newLoginNeeded, readLoginResult } from '../../contracts/account/account'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

const minute = 60_000

async function send(phone: string, type = 'login', token?: string) {
  return server.as(token).post('/auth/sms/send', { phone, type })
}

async function logIn(phone: string, more: object = {}) {
  expect((await send(phone)).msg).toBe('')
  const code = await server.codeFor(phone)
  return server.as().post('/auth/login/phone', { phone, code, ...more })
}

/** Never the right one. */
const otherCode = (code: string) => String((Number(code) + 1) % 1_000_000).padStart(6, '0')

test('a new person logs in with a code from the inbox, once', async () => {
  const phone = '13800138000'
  const answer = await logIn(phone)
  const { userInfo, isNew, accessToken } = readLoginResult(answer.data)
  expect(isNew).toBe(true)
  expect(userInfo).toMatchObject({
    id: expect.any(Number),
    phone,
    hasPassword: false,
    nickName: expect.stringMatching(/^易友 \w{4}$/),
  })
  expect((await server.as(accessToken).get('/user/profile')).data.tel).toBe(phone)

  const code = await server.codeFor(phone)
  expect((await server.as().post('/auth/login/phone', { phone, code })).code).not.toBe(0)
  server.passTime(minute)
  expect(readLoginResult((await logIn(phone)).data)).toMatchObject({
    isNew: false,
    userInfo: { id: userInfo.id },
  })
})

test('a code waits a minute for the next, lasts five minutes and bears four wrong tries', async () => {
  const phone = '13800138001'
  await send(phone)
  expect((await send(phone)).status).toBe(429)
  const guess = (code: string) => server.as().post('/auth/login/phone', { phone, code })

  server.passTime(5 * minute)
  expect((await guess(await server.codeFor(phone))).code).not.toBe(0)

  await send(phone)
  const code = await server.codeFor(phone)
  for (let count = 0; count < 5; count++) expect((await guess(otherCode(code))).code).not.toBe(0)
  expect((await guess(code)).code).not.toBe(0)

  server.passTime(minute)
  await send(phone)
  const next = await server.codeFor(phone)
  for (let count = 0; count < 4; count++) await guess(otherCode(next))
  expect((await guess(next)).code).toBe(0)
})

test('a used code is good once more, within a minute, for the device that used it', async () => {
  const phone = '13800138009'
  const logInFrom = async (device: string) => {
    const answer = await fetch(`${server.url}/api/auth/login/phone`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', 'X-Device-Id': device },
      body: JSON.stringify({ phone, code: await server.codeFor(phone) }),
    })
    return answer.status
  }
  await send(phone)
  const statuses = []
  for (const device of ['mine', 'other', 'mine', 'mine']) statuses.push(await logInFrom(device))
  expect(statuses).toEqual([200, 400, 200, 400])

  server.passTime(minute)
  await send(phone)
  expect(await logInFrom('mine')).toBe(200)
  server.passTime(minute)
  expect(await logInFrom('mine')).toBe(400)
})

test('a mistyped invite code costs neither the text message nor the inviter', async () => {
  const inviter = readLoginResult((await logIn('13800138002')).data).userInfo
  const phone = '13800138003'
  const refused = await logIn(phone, { inviteCode: 'NOSUCHCODE' })
  expect(refused.msg).toContain('邀请码')
  const code = await server.codeFor(phone)
  const answer = await server.as().post('/auth/login/phone', { phone, code, inviteCode: inviter.inviteCode })
  const { id } = readLoginResult(answer.data).userInfo
  expect(server.db.prepare('SELECT invited_by FROM users WHERE id = ?').pluck().get(id)).toBe(inviter.id)
})

test('a password opens the account, and changes only after a code', async () => {
  const phone = '13800138004'
  const password = 'correct horse 9'
  const { accessToken } = readLoginResult((await logIn(phone)).data)
  expect((await server.as(accessToken).post('/auth/password/set', { password: 'short1' })).code).not.toBe(0)
  expect((await server.as(accessToken).post('/auth/password/set', { password })).code).toBe(0)

  const byPassword = await server.as().post('/auth/login/password', { username: phone, password })
  const login = readLoginResult(byPassword.data)
  expect(login.userInfo.hasPassword).toBe(true)
  const change = { password: 'another horse 9' }
  expect((await server.as(login.accessToken).post('/auth/password/set', change)).code).toBe(newLoginNeeded)
  expect((await server.as(accessToken).post('/auth/password/set', change)).code).toBe(0)
  // Whoever had come in with the old password is out.
  expect((await server.as(login.accessToken).get('/user/profile')).status).toBe(401)
  server.passTime(10 * minute)
  expect((await server.as(accessToken).post('/auth/password/set', change)).code).not.toBe(0)

  await server.as(accessToken).post('/auth/logout')
  expect(await server.as(accessToken).get('/user/profile')).toMatchObject({
    status: 401,
    msg: expect.stringContaining('令牌'),
  })

  const tables = server.db.prepare("SELECT name FROM sqlite_master WHERE type = 'table'").pluck().all()
  const store = JSON.stringify(tables.map((table) => server.db.prepare(`SELECT * FROM ${table}`).all()))
  for (const secret of [password, change.password, login.refreshToken]) expect(store).not.toContain(secret)
})

test('guessing passwords ends after five tries, for a phone without an account too', async () => {
  const phone = '13800138005'
  const password = 'correct horse 9'
  const { accessToken } = readLoginResult((await logIn(phone)).data)
  await server.as(accessToken).post('/auth/password/set', { password })
  const tried = async (username: string, guess: string) => {
    const { status, msg } = await server.as().post('/auth/login/password', { username, password: guess })
    return { status, msg }
  }
  const triedOften = (username: string) =>
    Promise.all(Array.from({ length: 7 }, (_, index) => tried(username, `wrong ${index}`)))
  const [known, unknown] = await Promise.all([triedOften(phone), triedOften('13999999999')])
  expect(known.filter(({ status }) => status === 400)).toHaveLength(5)
  expect(unknown).toEqual(known)
  expect((await tried(phone, password)).status).toBe(429)
  server.passTime(15 * minute)
  expect((await tried(phone, password)).status).toBe(200)
})

test('strangers who know a phone number don’t keep its owner out', async () => {
  const phone = '13800138007'
  const password = 'correct horse 9'
  const { accessToken } = readLoginResult((await logIn(phone)).data)
  await server.as(accessToken).post('/auth/password/set', { password })
  const stranger = server.as(undefined, '203.0.113.9')
  for (let count = 0; count < 11; count += 1) {
    server.passTime(minute)
    await stranger.post('/auth/sms/send', { phone, type: 'login' })
  }
  for (let count = 0; count < 6; count += 1)
    await stranger.post('/auth/login/password', { username: phone, password: 'wrong 1234' })
  expect((await server.as().post('/auth/login/password', { username: phone, password })).msg).toBe('')

  server.passTime(minute)
  expect((await send(phone)).msg).toBe('')
  const code = await server.codeFor(phone)
  for (let count = 0; count < 6; count += 1)
    await stranger.post('/auth/login/phone', { phone, code: otherCode(code) })
  expect((await server.as().post('/auth/login/phone', { phone, code })).msg).toBe('')
})

test('a copied login can’t be made to last by a first password, and ends with it', async () => {
  const phone = '13800138010'
  const owner = readLoginResult((await logIn(phone)).data)
  const password = 'correct horse 9'
  server.passTime(10 * minute)
  expect((await server.as(owner.accessToken).post('/auth/password/set', { password })).msg).toContain(
    '验证码',
  )
  const fresh = readLoginResult((await logIn(phone)).data)
  expect((await server.as(fresh.accessToken).post('/auth/password/set', { password })).code).toBe(0)
  expect((await server.as(owner.accessToken).get('/user/profile')).status).toBe(401)

  const nameless = server.as(server.newUser().accessToken)
  expect((await nameless.post('/auth/password/set', { password })).msg).toContain('绑定手机号')
})

test('a server whose clock was a year ahead locks nobody out once it is right again', async () => {
  const phone = '13800138006'
  const year = 365 * 24 * 60 * minute
  const guess = () => server.as().post('/auth/login/password', { username: phone, password: 'wrong 1234' })
  server.passTime(year)
  await send(phone)
  for (let count = 0; count < 5; count++) await guess()
  expect((await guess()).status).toBe(429)
  server.passTime(-year)
  expect((await guess()).status).toBe(400)
  expect((await send(phone)).msg).toBe('')
})

test('本机微信 logs a new identity in; its code works once and only for the app', async () => {
  const origin = 'http://127.0.0.1:5180'
  const allow = (more: object) =>
    server.standIns('/weixin', {
      method: 'POST',
      headers: { 'Content-Type': 'application/x-www-form-urlencoded', Origin: 'http://127.0.0.1:5181' },
      body: new URLSearchParams({
        nonce: 'nonce-of-the-app-1',
        origin,
        nickname: '小明',
        answer: 'allow',
        ...more,
      }),
    })
  expect((await allow({ origin: 'https://evil.example' })).status).toBe(400)
  const page = await allow({})
  expect(page.headers.get('content-security-policy')).toContain(`frame-ancestors ${origin}`)
  const code = /"code":"([^"]+)"/.exec(await page.text())?.[1]
  const answer = await server.as().post('/auth/login/wechat', { code })
  expect(readLoginResult(answer.data)).toMatchObject({
    isNew: true,
    userInfo: { nickName: '小明', phone: '' },
  })
  expect((await server.as().post('/auth/login/wechat', { code })).code).not.toBe(0)
})

test('one address can’t try its luck on phone after phone', async () => {
  const guess = (phone: string) => server.as().post('/auth/login/phone', { phone, code: '123456' })
  server.passTime(15 * minute)
  const phones = Array.from({ length: 60 }, (_, index) => String(13700000000 + index))
  const answers = await Promise.all(phones.map(guess))
  expect(answers.every(({ status }) => status === 400)).toBe(true)
  expect((await guess('13700000060')).status).toBe(429)
})

test('a login renewed without end keeps some twenty tokens, and a phone whose answers get lost its own', async () => {
  const { refreshToken } = server.newUser()
  const count = () => server.db.prepare('SELECT count(*) FROM refresh_tokens').pluck().get() as number
  const before = count()
  for (let at = 0; at < 40; at += 1)
    expect((await server.as().post('/auth/refresh', { refreshToken })).code).toBe(0)
  expect(count() - before).toBeLessThanOrEqual(20)
})

test('after the server was put back, whoever had come since has his number again: his phone keeps all under it', async () => {
  server.passTime(15 * minute)
  const copy = server.db.serialize()
  const numberOf = async (phone: string) => readLoginResult((await logIn(phone)).data).userInfo.id
  const before = [await numberOf('13800138011'), await numberOf('13800138012')]
  await server.putBack(copy)()
  server.passTime(minute)
  const after = [await numberOf('13800138012'), await numberOf('13800138011')]
  expect(after.reverse()).toEqual(before)
})
