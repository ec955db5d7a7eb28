import type { Database } from 'better-sqlite3'
import { PlainAnswer, Refusal, get, post, type Call } from '../frame/call.ts'
import { deletePictures, openPicture, savePicture } from '../frame/uploads.ts'

export const maxPictureBytes = 16 * 1024 * 1024

/** As the standard for forms has it. Looking for a long one among near matches would keep everybody waiting. */
const longestBoundary = 70

/** The app's form has one. */
const mostParts = 10

/**
 * The part of a form that is called "file". Node's own reader of forms takes 100 ms for each megabyte, during which
 * nobody else is served.
 */
function fileIn(form: Buffer, contentType: string): Buffer | undefined {
  const boundary = /boundary="?([^";]+)/i.exec(contentType)?.[1]
  if (!boundary || boundary.length > longestBoundary) return undefined
  let part = form.indexOf(`--${boundary}`)
  for (let parts = 0; part >= 0 && parts < mostParts; parts += 1) {
    const headEnd = form.indexOf('\r\n\r\n', part)
    const end = headEnd < 0 ? -1 : form.indexOf(`\r\n--${boundary}`, headEnd)
    if (end < 0) return undefined
    if (/[; ]name="file"/i.test(form.toString('utf8', part, headEnd))) return form.subarray(headEnd + 4, end)
    part = end + 2
  }
  return undefined
}

export async function uploadPicture(call: Call) {
  const { id } = call.user()
  const file = fileIn(Buffer.from(call.sent.buffer), call.header('content-type'))
  if (!file?.length) throw new Refusal('请选择要上传的图片')
  const url = await savePicture(call.db, id, file)
  if (!url) throw new Refusal('图片格式不支持，请上传 JPG、PNG、WebP 或 GIF 图片')
  return new PlainAnswer({ code: 0, success: true, msg: '', data: { url } })
}

async function show({ params, db }: Call<'name'>) {
  const picture = await openPicture(db, params.name)
  if (!picture) throw new Refusal('图片不存在', 404)
  return new Response(picture.content, {
    headers: {
      'Content-Type': picture.mime,
      'Content-Length': String(picture.size),
      // Others see what a user sent: whatever is inside, it stays a picture.
      'X-Content-Type-Options': 'nosniff',
      'Cache-Control': 'public, max-age=31536000, immutable',
      // A page that draws a picture of itself has to read it.
      'Access-Control-Allow-Origin': '*',
    },
  })
}

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  db.prepare('UPDATE uploads SET user_id = ? WHERE user_id = ?').run(toUserId, fromUserId)
}

export const onAccountErase = deletePictures

export const routes = [
  post('/upload/image', uploadPicture, { bodyLimit: maxPictureBytes }),
  get('/uploads/:name', show, { isPublic: true }),
]
