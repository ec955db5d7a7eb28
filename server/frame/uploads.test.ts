// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'
import { openPicture, uploadedPath } from './uploads'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

const png = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGNgAAAAAgABSK+kcQAAAABJRU5ErkJggg==',
  'base64',
)

async function upload(bytes: Uint8Array<ArrayBuffer>, token = server.newUser().accessToken) {
  const body = new FormData()
  body.append('file', new File([bytes], '../../照片.html', { type: 'text/html' }))
  const headers = { Authorization: `Bearer ${token}` }
  const answer = await fetch(`${server.url}/api/upload/image`, { method: 'POST', headers, body })
  return { status: answer.status, body: await answer.json() }
}

test('an uploaded picture is shown to everybody, as a picture whatever its name says', async () => {
  const owner = server.newUser()
  const { body } = await upload(Buffer.from(png), owner.accessToken)
  const shown = await fetch(server.url + body.data.url)
  expect(Buffer.from(await shown.arrayBuffer()).equals(png)).toBe(true)
  expect(Object.fromEntries(shown.headers)).toMatchObject({
    'content-type': 'image/png',
    'x-content-type-options': 'nosniff',
    'access-control-allow-origin': '*',
    'cache-control': expect.stringContaining('immutable'),
  })
  // Records may name uploads, and nothing else.
  expect(uploadedPath(server.db, `https://phone.example${body.data.url}`, owner.id)).toBe(body.data.url)
  expect(uploadedPath(server.db, body.data.url, owner.id + 1)).toBeUndefined()
  expect(uploadedPath(server.db, 'https://elsewhere.example/x.png')).toBeUndefined()
})

test('a large photo passes; a page, an emptied form and a guest are refused', async () => {
  const photo = Buffer.alloc(10 * 1024 * 1024)
  png.copy(photo)
  expect((await upload(photo)).status).toBe(200)
  const page = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg"><script>alert(1)</script></svg>')
  expect(await upload(page)).toMatchObject({
    status: 400,
    body: { success: false, msg: expect.stringContaining('格式') },
  })
  expect((await upload(Buffer.from(png), 'a.b.c')).status).toBe(401)
  const headers = {
    Authorization: `Bearer ${server.newUser().accessToken}`,
    'Content-Type': 'multipart/form-data',
  }
  const broken = await fetch(`${server.url}/api/upload/image`, { method: 'POST', headers, body: 'x' })
  expect(broken.status).toBe(400)
})

test('a form that would take long to search is refused, although a picture is in it', async () => {
  const part = (boundary: string, name: string, content: Buffer | string) =>
    Buffer.concat([
      Buffer.from(`--${boundary}\r\nContent-Disposition: form-data; name="${name}"\r\n\r\n`),
      Buffer.from(content),
      Buffer.from('\r\n'),
    ])
  const send = async (boundary: string, emptyParts: number) => {
    const { status } = await fetch(`${server.url}/api/upload/image`, {
      method: 'POST',
      headers: {
        Authorization: `Bearer ${server.newUser().accessToken}`,
        'Content-Type': `multipart/form-data; boundary=${boundary}`,
      },
      body: Buffer.concat([
        ...Array.from({ length: emptyParts }, () => part(boundary, 'x', '')),
        part(boundary, 'file', png),
        Buffer.from(`--${boundary}--`),
      ]),
    })
    return status
  }
  expect([await send('a'.repeat(70), 3), await send('a'.repeat(71), 0), await send('a', 20)]).toEqual([
    200, 400, 400,
  ])
})

test('a picture’s name can’t lead out of the folder', async () => {
  for (const name of ['..%2Fsigning-key', '..%2Fquelvan.sqlite', `${'0'.repeat(32)}.png`])
    expect((await fetch(`${server.url}/api/uploads/${name}`)).status).toBe(404)
})

test('a deleted picture is gone although the server was killed before it took the file away', async () => {
  const { url } = (await upload(Buffer.from(png))).body.data
  expect((await fetch(server.url + url)).status).toBe(200)
  server.db.prepare('DELETE FROM uploads WHERE name = ?').run(url.split('/').at(-1))
  expect((await fetch(server.url + url)).status).toBe(404)
})

test('a picture is read piece by piece, and nobody fills the disk in a day', async () => {
  const owner = server.newUser()
  const photo = Buffer.alloc(3_000_000)
  png.copy(photo)
  const { url } = (await upload(photo, owner.accessToken)).body.data
  const { size, content } = (await openPicture(server.db, url.split('/').at(-1)))!
  const reader = content.getReader()
  expect((await reader.read()).value!.length).toBeLessThan(size / 10)
  await reader.cancel()

  server.db.prepare('UPDATE uploads SET bytes = 1000 * bytes WHERE user_id = ?').run(owner.id)
  expect(await upload(photo, owner.accessToken)).toMatchObject({
    status: 429,
    body: { msg: '今天上传的图片太多，请明天再试' },
  })
  expect((await upload(photo)).status).toBe(200)
})
