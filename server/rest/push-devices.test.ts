// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readLoginResult } from '../../contracts/account/account'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

const phoneWith = (device: string) => async (path: string, body: object, token?: string) => {
  const headers = {
    'Content-Type': 'application/json',
    'X-Device-Id': device,
    ...(token && { Authorization: `Bearer ${token}` }),
  }
  const answer = await fetch(`${server.url}/api${path}`, {
    method: 'POST',
    headers,
    body: JSON.stringify(body),
  })
  return { status: answer.status, ...(await answer.json()) }
}

test('a phone gets the messages of whoever is logged in on it, and of nobody else', async () => {
  const [send, elsewhere] = [phoneWith('device-1'), phoneWith('device-2')]
  const logIn = async (phone: string, from = send) => {
    server.passTime(60_000)
    await from('/auth/sms/send', { phone, type: 'login' })
    return readLoginResult(
      (await from('/auth/login/phone', { phone, code: await server.codeFor(phone) })).data,
    )
  }
  const receivers = () => server.db.prepare('SELECT user_id FROM push_devices ORDER BY cid').pluck().all()

  const first = await logIn('13800138201')
  await send('/app/push/register', { cid: 'a', platform: 'android' }, first.accessToken)
  const next = await logIn('13800138202')
  expect(receivers()).toEqual([next.userInfo.id])
  await send('/auth/logout', {}, next.accessToken)
  expect(receivers()).toEqual([null])

  // A new password ends the login on his other phone.
  const again = await logIn('13800138202', elsewhere)
  await elsewhere('/app/push/register', { cid: 'b', platform: 'ios' }, again.accessToken)
  const { accessToken } = await logIn('13800138202')
  expect(receivers()).toEqual([next.userInfo.id, next.userInfo.id])
  expect((await send('/auth/password/set', { password: 'correct horse 9' }, accessToken)).code).toBe(0)
  expect(receivers()).toEqual([next.userInfo.id, null])
})

test('guests can’t fill the list of phones, and a known phone may always register', async () => {
  const send = phoneWith('device-3')
  const statuses = new Set<number>()
  for (let index = 0; index < 110; index += 1)
    statuses.add((await send('/app/push/register', { cid: `guest ${index}`, platform: 'android' })).status)
  expect([...statuses]).toEqual([200, 429])
  expect((await send('/app/push/register', { cid: 'guest 0', platform: 'android' })).status).toBe(200)
})
