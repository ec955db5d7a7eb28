// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApiServer, type ApiCaller, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

function newMember(isAdmin = 0): ApiCaller & { id: number } {
  const { id, accessToken } = server.newUser()
  server.db.prepare('UPDATE users SET is_admin = ? WHERE id = ?').run(isAdmin, id)
  return { id, ...server.as(accessToken) }
}

const form = (more = {}) => ({ title: '新版本', content: '新增星盘', images: [], pinned: false, ...more })

test('administrators keep the board, readers do what each announcement allows', async () => {
  const [writer, colleague, reader, other] = [newMember(1), newMember(1), newMember(), newMember()]
  const guest = server.as()
  expect((await reader.post('/announcements', form())).status).toBe(403)

  const name = `${'c'.repeat(32)}.png`
  server.db.prepare('INSERT INTO uploads (name, user_id, created_at) VALUES (?, ?, 1)').run(name, writer.id)
  const images = [`/api/uploads/${name}`]
  const first = form({ images, pinned: true, formKey: 'announcement-1' })
  const { id } = (await writer.post('/announcements', first)).data
  expect((await writer.post('/announcements', first)).data).toEqual({ id })
  await writer.post('/announcements', form({ title: '较新' }))
  expect((await guest.get('/announcements')).data).toMatchObject({
    total: 2,
    list: [{ id, images, interactions: { comments: true, likes: true, favorites: true } }, { title: '较新' }],
  })

  const page = `/announcements/${id}`
  expect((await guest.put(`${page}/reaction`, { kind: 'like', enabled: true })).status).toBe(401)
  await reader.put(`${page}/reaction`, { kind: 'like', enabled: true })
  expect((await other.put(`${page}/reaction`, { kind: 'favorite', enabled: true })).data).toEqual({
    enabled: true,
    likes: 1,
  })
  // The answer to "两" got lost, and he corrected it before he tried again.
  for (const [content, formKey] of [
    ['一', 'comment-1'],
    ['两', 'comment-2'],
    ['二', 'comment-2'],
  ])
    await reader.post(`${page}/comments`, { content, formKey })
  const comments = async (who: ApiCaller) => (await who.get(`${page}/comments?pageSize=1`)).data
  expect(await comments(other)).toMatchObject({ total: 2, list: [{ content: '二', canDelete: false }] })
  const [{ id: commentId, canDelete }] = (await comments(reader)).list
  expect(canDelete).toBe(true)
  expect((await other.del(`${page}/comments/${commentId}`)).status).toBe(404)
  expect((await colleague.del(`${page}/comments/${commentId}`)).code).toBe(0)

  // Another administrator may leave the pictures as they are, and close what readers may do.
  const closed = form({ images, interactions: { comments: false, likes: false } })
  expect((await colleague.put(page, closed)).code).toBe(0)
  expect((await comments(reader)).interactions).toEqual({ comments: false, likes: false, favorites: true })
  expect((await reader.post(`${page}/comments`, { content: '三' })).status).toBe(403)
  expect((await reader.put(`${page}/reaction`, { kind: 'like', enabled: false })).status).toBe(403)
})

test('only administrators upload pictures for the board', async () => {
  const upload = async (isAdmin: 0 | 1) => {
    const { id, accessToken } = server.newUser()
    server.db.prepare('UPDATE users SET is_admin = ? WHERE id = ?').run(isAdmin, id)
    const body = new FormData()
    body.append('file', new Blob(['\x89PNG\r\n\x1a\n'].map((head) => Buffer.from(head, 'latin1'))), 'a.png')
    const headers = { Authorization: `Bearer ${accessToken}` }
    const answer = await fetch(`${server.url}/api/announcements/media/image`, {
      method: 'POST',
      headers,
      body,
    })
    return { status: answer.status, ...(await answer.json()) }
  }
  expect(await upload(0)).toMatchObject({ status: 403, msg: expect.stringContaining('管理员') })
  expect(await upload(1)).toMatchObject({
    status: 200,
    data: { url: expect.stringContaining('/api/uploads/') },
  })
})

test('a video of the board can be watched by everybody, also from its middle', async () => {
  const [writer, reader] = [server.newUser(), server.newUser()]
  server.db.prepare('UPDATE users SET is_admin = 1 WHERE id = ?').run(writer.id)
  const upload = async (token: string, type?: string) => {
    const body = new FormData()
    body.append('file', new Blob(['\0\0\0\x18ftypisom0123456789']), 'a.mp4')
    const headers = { Authorization: `Bearer ${token}`, ...(type && { 'Content-Type': type }) }
    return fetch(`${server.url}/api/announcements/media/video`, { method: 'POST', headers, body })
  }
  expect((await upload(reader.accessToken)).status).toBe(403)
  expect((await upload(writer.accessToken, 'multipart/form-data')).status).toBe(400)
  const { data } = await (await upload(writer.accessToken)).json()
  await server.as(writer.accessToken).post('/announcements', form({ pinned: true, videoUrl: data.url }))
  server.passTime(24 * 3_600_000)
  const { videoUrl } = (await server.as().get('/announcements')).data.list[0]
  const middle = await fetch(server.url + videoUrl, { headers: { Range: 'bytes=12-15' } })
  expect([middle.status, await middle.text()]).toEqual([206, '0123'])
})
