// @vitest-environment node
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer, request } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { builtFiles } from './built-files'

const folder = mkdtempSync(join(tmpdir(), 'quelvan-built-'))
mkdirSync(join(folder, 'assets'))
for (const [name, content] of Object.entries({
  'index.html': 'the page',
  'assets/app-1.js': 'a script',
  'assets/app-1.js.gz': 'packed',
  'assets/picture.png': 'a picture',
}))
  writeFileSync(join(folder, name), content)

const server = createServer(builtFiles(folder)).listen(0, '127.0.0.1')
await once(server, 'listening')
afterAll(() => {
  server.close()
  rmSync(folder, { recursive: true })
})

/** Neither follows redirects nor unpacks. */
async function ask(path: string, headers = {}, method = 'GET') {
  const { port } = server.address() as AddressInfo
  const [answer] = await once(request({ port, path, headers, method, agent: false }).end(), 'response')
  let text = ''
  for await (const part of answer) text += part
  return { status: answer.statusCode, text, headers: answer.headers }
}

const answers = [
  ['/', 200, 'the page'],
  ['/?from=a%20friend', 200, 'the page'],
  ['/h5', 302, ''],
  ['/h5/', 200, 'the page'],
  ['/h5/assets/app-1.js', 200, 'a script'],
  ['/assets/none.js', 404, '404 Not Found'],
  ['/assets', 404, '404 Not Found'],
  ['/../package.json', 404, '404 Not Found'],
] as const
for (const [path, status, text] of answers)
  test(`${path} answers ${status}`, async () => expect(await ask(path)).toMatchObject({ status, text }))

test('files go out packed to whoever unpacks them, and only what has a hash in its name is kept for good', async () => {
  const script = await ask('/assets/app-1.js', { 'accept-encoding': 'gzip, deflate, br' })
  expect(script).toMatchObject({
    text: 'packed',
    headers: { 'content-encoding': 'gzip', 'content-type': expect.stringContaining('javascript') },
  })
  expect(script.headers['cache-control']).toContain('immutable')
  expect((await ask('/')).headers['cache-control']).toBe('no-cache')
  expect(await ask('/', {}, 'HEAD')).toMatchObject({ text: '', headers: { 'content-length': '8' } })
})
