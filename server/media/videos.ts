import busboy from 'busboy'
import type { Database } from 'better-sqlite3'
import { randomBytes } from 'node:crypto'
import { createWriteStream } from 'node:fs'
import { mkdir, rm, stat } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Readable, Transform } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { ReadableStream as WebStream } from 'node:stream/web'
import { Refusal, badField, type Call } from '../frame/call.ts'
import { contentOf } from '../frame/uploads.ts'

/**
 * Videos lie beside the database under random names. Whoever may watch one gets its address with a pass, since a player
 * sends no login: it is good for some hours, and also opens the subtitles beside the video.
 */

const mostVideoBytes = 100 * 1024 * 1024
const mostBytesADay = 5 * 1024 * 1024 * 1024
const hourMs = 60 * 60_000
const dayMs = 24 * hourMs
const goodHours = 12

export const videoFolder = (db: Database) => join(dirname(db.name), 'videos')

const ownName = /^[0-9a-f]{32}\.mp4$/
const ownAddress = /^(?:https?:\/\/[^/]+)?\/api\/uploads\/video\/[^/]+\/([0-9a-f]{32}\.mp4)$/

/** Keeps the "file" of a form while it arrives, so that a large one needs neither memory nor others' time. */
export async function saveVideo({ db, raw, user, now }: Call): Promise<string> {
  const { id: userId } = user()
  const kept = db
    .prepare('SELECT coalesce(sum(bytes), 0) FROM videos WHERE user_id = ? AND created_at > ?')
    .pluck()
    .get(userId, now() - dayMs) as number
  if (kept > mostBytesADay) throw new Refusal('今天上传的视频太多，请明天再试', 429)
  const name = `${randomBytes(16).toString('hex')}.mp4`
  const path = join(videoFolder(db), name)
  await mkdir(videoFolder(db), { recursive: true })
  try {
    const bytes = await writeFile(raw.req.raw, path)
    db.prepare('INSERT INTO videos (name, user_id, bytes, created_at) VALUES (?, ?, ?, ?)').run(
      name,
      userId,
      bytes,
      now(),
    )
    return name
  } catch (error) {
    await rm(path, { force: true })
    throw error
  }
}

async function writeFile({ headers, body }: Request, path: string): Promise<number> {
  const type = headers.get('content-type') ?? ''
  if (!body || !type.startsWith('multipart/form-data')) throw new Refusal('请选择要上传的视频')
  const form = formReader(type)
  let written: Promise<number> | undefined
  form.on('file', (_field, file) => {
    written = keep(file, path)
    // Told below. Until then the rest of the form is read, or the sender would take the answer for a lost connection.
    written.catch(() => file.resume())
  })
  try {
    await pipeline(Readable.fromWeb(body as WebStream), form)
  } catch {
    await written?.catch(() => {})
    throw new Refusal('视频上传中断，请重试')
  }
  if (!written) throw new Refusal('请选择要上传的视频')
  return written
}

function formReader(type: string) {
  try {
    // A file of exactly the limit counts as too long there.
    return busboy({ headers: { 'content-type': type }, limits: { files: 1, fileSize: mostVideoBytes + 1 } })
  } catch {
    // The type doesn't say where the parts begin.
    throw new Refusal('请选择要上传的视频')
  }
}

async function keep(file: Readable & { truncated?: boolean }, path: string): Promise<number> {
  let head = Buffer.alloc(0)
  let bytes = 0
  const checked = new Transform({
    transform(piece: Buffer, _encoding, done) {
      bytes += piece.length
      // The first piece may end anywhere.
      if (head.length < 8) head = Buffer.concat([head, piece.subarray(0, 8)])
      const isVideo = head.length < 8 || head.toString('latin1', 4, 8) === 'ftyp'
      done(isVideo ? null : new Refusal('视频格式不支持，请上传 MP4 视频'), piece)
    },
  })
  // Not by a pipeline, which would end the file after a refusal: whoever reads the form waits for its rest.
  file.on('error', (error) => checked.destroy(error))
  file.pipe(checked)
  await pipeline(checked, createWriteStream(path, { flags: 'wx' }))
  if (file.truncated || bytes > mostVideoBytes) throw new Refusal('视频不能超过 100MB', 413)
  if (head.length < 8) throw new Refusal('视频文件是空的，请重新选择')
  return bytes
}

const passOf = ({ tokens }: Call, name: string, until: number) =>
  tokens.seal(`video ${name.slice(0, 32)} ${until}`).slice(0, 32)

/** The address by which somebody who may watch a stored video does so. Links to other places stay as they are. */
export function videoAddress(call: Call, stored: string): string {
  if (!ownName.test(stored)) return stored
  // By the hour, so that a page that is loaded again finds what it has fetched already.
  const until = Math.floor(call.now() / hourMs) + 1 + goodHours
  return `/api/uploads/video/${until}-${passOf(call, stored, until)}/${stored}`
}

/**
 * What to store of an address that a form sends: the name of an own video, or a link. Somebody else's video is refused,
 * unless it stood there already: `kept` are the stored ones. `label` says which of several is meant.
 */
export function storedVideo(
  { db, user }: Call,
  address: unknown,
  kept: string[] = [],
  label = '视频',
): string {
  const text = typeof address === 'string' ? address.trim() : ''
  if (!text) return ''
  const name = ownAddress.exec(text)?.[1]
  if (name) {
    const isOwn = db.prepare('SELECT 1 FROM videos WHERE name = ? AND user_id = ?').get(name, user().id)
    if (!isOwn && !kept.includes(name)) throw badField(label, '已不在服务器上，请重新上传')
    return name
  }
  if (!/^https?:\/\/[^\s"'<>]{3,1000}$/i.test(text))
    throw badField(`${label}链接`, '须以 http:// 或 https:// 开头')
  return text
}

const mimeTypes = { mp4: 'video/mp4', srt: 'text/plain; charset=utf-8' }

/** Answers a video, or the part of it that the player asks for, and the subtitles that lie beside it. */
export async function showVideo(call: Call<'pass' | 'name'>): Promise<Response> {
  const [until, pass] = [Number.parseInt(call.params.pass, 10), call.params.pass.replace(/^\d+-/, '')]
  const [, name, type] = /^([0-9a-f]{32})\.(mp4|srt)$/.exec(call.params.name) ?? []
  const isKept = name && call.db.prepare('SELECT 1 FROM videos WHERE name = ?').get(`${name}.mp4`)
  if (!isKept) throw new Refusal('视频不存在', 404)
  if (pass !== passOf(call, name, until) || until * hourMs <= call.now())
    throw new Refusal('视频地址已过期，请刷新页面', 403)
  const path = join(videoFolder(call.db), `${name}.${type}`)
  const size = (await stat(path).catch(() => undefined))?.size
  if (size === undefined) throw new Refusal(type === 'srt' ? '没有字幕' : '视频不存在', 404)
  const range = rangeIn(call.header('range'), size)
  const headers: Record<string, string> = {
    'Content-Type': mimeTypes[type as keyof typeof mimeTypes],
    'Accept-Ranges': 'bytes',
    'X-Content-Type-Options': 'nosniff',
    'Cache-Control': 'private, max-age=3600',
    // Pages of the phone shell ask for the subtitles from another address.
    'Access-Control-Allow-Origin': '*',
  }
  if (range === null)
    return new Response(null, { status: 416, headers: { ...headers, 'Content-Range': `bytes */${size}` } })
  const { start, end } = range ?? { start: 0, end: size - 1 }
  headers['Content-Length'] = String(end - start + 1)
  if (range) headers['Content-Range'] = `bytes ${start}-${end}/${size}`
  return new Response(size ? contentOf(path, { start, end }) : null, { status: range ? 206 : 200, headers })
}

/** Undefined when everything is wanted, null when there is nothing of the kind. Several ranges are answered whole. */
function rangeIn(header: string, size: number): { start: number; end: number } | null | undefined {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header) ?? []
  if (!from && !to) return undefined
  const start = from ? Number(from) : Math.max(0, size - Number(to))
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1
  return start > end ? null : { start, end }
}

/** Deletes what no course and no announcement names a day after it came: forms are given up after an upload, too. */
export async function deleteUnusedVideos(db: Database, now: number): Promise<void> {
  const unused = db
    .prepare(
      `DELETE FROM videos WHERE created_at < ?
       AND NOT EXISTS (SELECT 1 FROM courses WHERE instr(chapters, name))
       AND NOT EXISTS (SELECT 1 FROM announcements WHERE instr(video, name)) RETURNING name`,
    )
    .pluck()
    .all(now - dayMs) as string[]
  for (const name of unused)
    for (const file of [name, name.replace('.mp4', '.srt')])
      await rm(join(videoFolder(db), file), { force: true })
}
