// @vitest-environment node
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'
import { mergeAccounts } from '../accounts/merge'
import { savePicture } from '../frame/uploads'
import { onAccountMerge } from './share'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

const chart = {
  type: 'bazi',
  typeName: '八字',
  title: '八字排盘',
  datetimeStr: '1990-05-23 12:05',
  remark: '',
  chartData: { basic: { yearGan: '庚' } },
}

async function shareChart(accessToken: string) {
  const owner = server.as(accessToken)
  const { id } = (await owner.post('/paipan/share-save', chart)).data
  const { token } = (await owner.post(`/share/${id}/token`)).data
  return { owner, id, token }
}

const open = (id: number, query = '') => server.as().get(`/share/${id}${query}`)

test('a shared chart opens for everybody who has one of its tokens, and for nobody else', async () => {
  const { accessToken } = server.newUser()
  const { owner, id, token } = await shareChart(accessToken)
  const other = await shareChart(accessToken)
  const newer = (await owner.post(`/share/${id}/token`)).data.token
  for (const good of [token, newer])
    expect(await open(id, `?t=${good}`)).toMatchObject({ success: true, data: { ...chart, snapshotUrl: '' } })
  for (const bad of ['', '?t=', `?t=${other.token}`, `?t=${token.slice(0, -1)}`, `?t=${token}0`])
    expect(await open(id, bad)).toMatchObject({
      status: 404,
      success: false,
      msg: expect.stringContaining('无效'),
    })
  // Whoever reads the store can't open a chart by what he finds there.
  expect(JSON.stringify(server.db.prepare('SELECT * FROM share_tokens').all())).not.toContain(token.slice(3))
})

test('only the owner gets tokens and binds a picture, and only one of his own', async () => {
  const user = server.newUser()
  const { owner, id, token } = await shareChart(user.accessToken)
  const stranger = server.newUser()
  const png = Buffer.from('89504e470d0a1a0a', 'hex')
  const [own, foreign] = await Promise.all([user, stranger].map(({ id }) => savePicture(server.db, id, png)))
  const bind = (caller: typeof owner, snapshotUrl = own) =>
    caller.post('/paipan/bind-snapshot', { recordId: String(id), snapshotUrl })
  for (const caller of [server.as(), server.as(stranger.accessToken)]) {
    expect((await caller.post(`/share/${id}/token`)).code).not.toBe(0)
    expect((await bind(caller)).code).not.toBe(0)
  }
  for (const url of [foreign, 'https://elsewhere.example/x.png', ''])
    expect(await bind(owner, url)).toMatchObject({ status: 400, msg: expect.stringContaining('图片') })
  expect(await bind(owner, `https://phone.example${own}`)).toMatchObject({ code: 0 })
  expect((await open(id, `?t=${token}`)).data.snapshotUrl).toBe(own)
  // The next one takes its place.
  await bind(owner, await savePicture(server.db, user.id, png))
  await vi.waitFor(async () => expect((await fetch(server.url + own)).status).toBe(404))
})

test('whoever ends his shares ends all of them, with their pictures, and nobody else’s', async () => {
  const user = server.newUser()
  const shares = [await shareChart(user.accessToken), await shareChart(user.accessToken)]
  const [{ owner, id }] = shares as [(typeof shares)[0]]
  const picture = await savePicture(server.db, user.id, Buffer.from('89504e470d0a1a0a', 'hex'))
  await owner.post('/paipan/bind-snapshot', { recordId: String(id), snapshotUrl: picture })
  const others = await shareChart(server.newUser().accessToken)
  expect((await owner.del('/share')).data).toEqual({ count: 2 })
  for (const each of shares) expect(await open(each.id, `?t=${each.token}`)).toMatchObject({ status: 404 })
  expect(await open(others.id, `?t=${others.token}`)).toMatchObject({ success: true })
  await vi.waitFor(async () => expect((await fetch(server.url + picture)).status).toBe(404))
})

test('a guest may save a chart, but nobody can open it', async () => {
  const { data, code } = await server.as().post('/paipan/share-save', chart)
  expect(code).toBe(0)
  expect((await server.as().post(`/share/${data.id}/token`)).code).toBe(401)
  expect(await open(data.id)).toMatchObject({ success: false })
  // Nobody fills the disk with what is never read.
  expect(
    JSON.stringify(server.db.prepare('SELECT * FROM shared_charts WHERE id = ?').get(data.id)),
  ).not.toContain('庚')
  const large = { ...chart, chartData: { text: 'x'.repeat(300_000) } }
  expect(await server.as().post('/paipan/share-save', large)).toMatchObject({
    status: 401,
    msg: expect.stringContaining('登录'),
  })
})

test('a page full of Chinese text fits', async () => {
  const { accessToken } = server.newUser()
  const long = { ...chart, chartData: { text: '盘'.repeat(200_000) } }
  expect((await server.as(accessToken).post('/paipan/share-save', long)).code).toBe(0)
})

test('shares follow their owner into another account, and end with it', async () => {
  const [old, next] = [server.newUser(), server.newUser()]
  const { id, token } = await shareChart(old.accessToken)
  mergeAccounts(server.db, [{ onAccountMerge }], old.id, next.id)
  expect((await server.as(next.accessToken).post(`/share/${id}/token`)).code).toBe(0)
  expect(await open(id, `?t=${token}`)).toMatchObject({ success: true })
  server.db.prepare('DELETE FROM users WHERE id = ?').run(next.id)
  expect(await open(id, `?t=${token}`)).toMatchObject({ success: false })
})
