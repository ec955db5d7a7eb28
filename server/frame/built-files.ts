import { getMimeType } from 'hono/utils/mime'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import type { RequestListener } from 'node:http'
import { join, relative } from 'node:path'

/** What the build has packed, the smallest first. */
const packings = [
  ['br', '.br'],
  ['gzip', '.gz'],
] as const

/**
 * The built app, at the root and again under /h5/, where shared charts open. All of it lies in memory, some 16 MB: an
 * open file for each slow reader would keep others out.
 */
export function builtFiles(folder: string): RequestListener {
  const files = new Map<string, Buffer>()
  if (!existsSync(folder)) console.error(`There is no built app in ${folder}`)
  else
    for (const entry of readdirSync(folder, { recursive: true, withFileTypes: true }))
      if (entry.isFile() && !entry.name.startsWith('.')) {
        const path = join(entry.parentPath, entry.name)
        files.set(`/${relative(folder, path).replaceAll('\\', '/')}`, readFileSync(path))
      }

  return ({ method, url = '/', headers }, response) => {
    response.setHeader('X-Content-Type-Options', 'nosniff')
    const asked = url.split('?', 1)[0]!
    if (asked === '/h5') return void response.writeHead(302, { Location: '/h5/' }).end()
    const path = asked.replace(/^\/h5\//, '/').replace(/\/$/, '/index.html')
    const plain = (method === 'GET' || method === 'HEAD') && files.get(path)
    if (!plain) return void response.writeHead(404, { 'Content-Type': 'text/plain' }).end('404 Not Found')

    response.setHeader('Content-Type', getMimeType(path) ?? 'application/octet-stream')
    response.setHeader('Cache-Control', cachingOf(path))
    const accepted = String(headers['accept-encoding'] ?? '').split(/[,;\s]+/)
    const packing = packings.find(([name, ending]) => accepted.includes(name) && files.has(path + ending))
    if (files.has(`${path}.gz`)) response.setHeader('Vary', 'Accept-Encoding')
    if (packing) response.setHeader('Content-Encoding', packing[0])
    const content = packing ? files.get(path + packing[1])! : plain
    response.setHeader('Content-Length', content.length)
    response.end(method === 'HEAD' ? undefined : content)
  }
}

/**
 * Built files carry a hash of their content in their names. Pictures don't: a new one may show a start later, but no
 * start waits for them. The page itself is asked for each time, since it names all others.
 */
function cachingOf(path: string): string {
  if (path.startsWith('/assets/')) return 'public, max-age=31536000, immutable'
  if (path.startsWith('/static/')) return 'public, max-age=600, stale-while-revalidate=2592000'
  return 'no-cache'
}
