import type { Database } from 'better-sqlite3'
import { randomBytes } from 'node:crypto'
import { createReadStream, type ReadStream } from 'node:fs'
import { mkdir, rm, stat, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Refusal } from './call.ts'

/** Pictures that users upload lie beside the database, under random names that never get other bytes. */

const folderOf = (db: Database) => join(dirname(db.name), 'uploads')

const types: Record<string, { mime: string; looksRight: (bytes: Buffer) => boolean }> = {
  jpg: { mime: 'image/jpeg', looksRight: (bytes) => bytes.toString('hex', 0, 3) === 'ffd8ff' },
  png: { mime: 'image/png', looksRight: (bytes) => bytes.toString('hex', 0, 8) === '89504e470d0a1a0a' },
  gif: { mime: 'image/gif', looksRight: (bytes) => /^GIF8[79]a$/.test(bytes.toString('latin1', 0, 6)) },
  webp: {
    mime: 'image/webp',
    looksRight: (bytes) => /^RIFF[^]{4}WEBP$/.test(bytes.toString('latin1', 0, 12)),
  },
}

const dayMs = 24 * 60 * 60_000

/** A shared chart has 2 MB, and takes the place of the one before. */
const mostBytesADay = 300 * 1024 * 1024

/** Answers the picture's path, undefined when the bytes aren't a picture that every browser shows. */
export async function savePicture(db: Database, userId: number, bytes: Buffer): Promise<string | undefined> {
  const type = Object.entries(types).find(([, { looksRight }]) => looksRight(bytes))?.[0]
  if (!type) return undefined
  const kept = db
    .prepare('SELECT coalesce(sum(bytes), 0) FROM uploads WHERE user_id = ? AND created_at > ?')
    .pluck()
    .get(userId, Date.now() - dayMs) as number
  if (kept + bytes.length > mostBytesADay) throw new Refusal('今天上传的图片太多，请明天再试', 429)
  const name = `${randomBytes(16).toString('hex')}.${type}`
  await mkdir(folderOf(db), { recursive: true })
  await writeFile(join(folderOf(db), name), bytes, { flag: 'wx' })
  db.prepare('INSERT INTO uploads (name, user_id, created_at, bytes) VALUES (?, ?, ?, ?)').run(
    name,
    userId,
    Date.now(),
    bytes.length,
  )
  return `/api/uploads/${name}`
}

/**
 * Undefined for every name that no upload has made, such as one that leads out of the folder. The table decides: a
 * server that was killed may have left the file of a deleted picture behind.
 */
export async function openPicture(
  db: Database,
  name: string,
): Promise<{ size: number; mime: string; content: ReadableStream<Uint8Array> } | undefined> {
  const isKept = db.prepare('SELECT 1 FROM uploads WHERE name = ?').get(name) !== undefined
  const type = isKept && types[/^[0-9a-f]{32}\.([a-z]+)$/.exec(name)?.[1] ?? '']
  if (!type) return undefined
  const path = join(folderOf(db), name)
  const found = await stat(path).catch(() => undefined)
  return found && { size: found.size, mime: type.mime, content: contentOf(path) }
}

/**
 * Piece by piece, as fast as the reader takes them. Opened with the first: who only asks for the size reads none. Whoever
 * hangs up may do so at any moment, also while the file is being opened.
 */
export function contentOf(path: string, part?: { start: number; end: number }): ReadableStream<Uint8Array> {
  let file: ReadStream | undefined
  let pieces: AsyncIterator<Uint8Array>
  return new ReadableStream(
    {
      async pull(stream) {
        file ??= createReadStream(path, part)
        pieces ??= file[Symbol.asyncIterator]()
        const { done, value } = await pieces.next()
        if (done) stream.close()
        else stream.enqueue(value)
      },
      cancel: () => void file?.destroy(),
    },
    { highWaterMark: 0 },
  )
}

/** These outlive the account that sent them, such as those in a post that others bought. */
export function keepPictures(db: Database, paths: string[]): void {
  const keep = db.prepare('UPDATE uploads SET user_id = NULL WHERE name = ?')
  for (const path of paths) keep.run(path.replace(/^.*\//, ''))
}

/** Deletes somebody's pictures, without those that an area has kept. */
export const deletePictures = (db: Database, userId: number): void => deleteWhere(db, 'user_id', userId)

/** Deletes one that another has taken the place of. */
export const deletePicture = (db: Database, path: string): void =>
  deleteWhere(db, 'name', path.replace(/^.*\//, ''))

function deleteWhere(db: Database, column: 'user_id' | 'name', value: unknown): void {
  const names = db
    .prepare(`DELETE FROM uploads WHERE ${column} = ? RETURNING name`)
    .pluck()
    .all(value) as string[]
  const exists = db.prepare('SELECT 1 FROM uploads WHERE name = ?')
  // The files go when the transaction around this has ended, and stay when it was rolled back.
  setImmediate(() => {
    if (!db.open) return
    for (const name of names) if (!exists.get(name)) void rm(join(folderOf(db), name), { force: true })
  })
}

/**
 * The path of an uploaded picture, as it is to be stored: phones send it with the server's address before it.
 * Undefined for every other address, and for another user's picture when `userId` is given.
 */
export function uploadedPath(db: Database, url: unknown, userId?: number): string | undefined {
  const name = /^(?:https?:\/\/[^/]+)?\/api\/uploads\/([^/?#]+)$/.exec(String(url))?.[1]
  const found = db.prepare('SELECT user_id AS owner FROM uploads WHERE name = ?').get(name ?? '') as
    | { owner: number | null }
    | undefined
  return found && (userId === undefined || found.owner === userId) ? `/api/uploads/${name}` : undefined
}
