import type { Database } from 'better-sqlite3'
import type { AnnouncementsMeta } from '../../contracts/app/announcements-meta.ts'
import {
  readInteractions,
  type Announcement,
  type AnnouncementForm,
  type AnnouncementComments,
  type AnnouncementList,
  type Interactions,
  type ReactionAnswer,
} from '../../contracts/community/announcement.ts'
import { list } from '../../contracts/read.ts'
import { personOf } from '../accounts/users.ts'
import { beijingTimeText } from '../calendar/moment.ts'
import { commentTextIn, countComment } from '../community/comments.ts'
import { countedMarks, deleteMarks, hasMark, setMark, type Mark } from '../community/marks.ts'
import { answerOnce } from '../frame/answer-once.ts'
import { readAppSetting } from '../frame/app-settings.ts'
import { Refusal, badField, del, get, post, put, type Call } from '../frame/call.ts'
import { filledIn } from '../frame/fields.ts'
import { pageIn } from '../frame/paging.ts'
import { changeRow } from '../frame/rows.ts'
import { deletePicture, keepPictures, uploadedPath } from '../frame/uploads.ts'
import { saveVideo, storedVideo, videoAddress } from '../media/videos.ts'
import { maxPictureBytes, uploadPicture } from './uploads.ts'

interface AnnouncementRow {
  id: number
  title: string
  content: string
  images: string
  video: string
  pinned: 0 | 1
  comments: 0 | 1
  likes: 0 | 1
  favorites: 0 | 1
  created_at: number
  like_count: number
  comment_count: number
}

const announcements = `
  SELECT *, ${countedMarks('likes', 'announcement', 'announcements.id')} AS like_count,
    (SELECT count(*) FROM announcement_comments WHERE announcement_id = announcements.id) AS comment_count
  FROM announcements`

const mostPictures = 9

function admin({ user }: Call): void {
  if (!user().isAdmin) throw new Refusal('只有管理员可以发布和管理公告', 403)
}

function named({ db, params }: Call<'id'>): AnnouncementRow {
  const found = db.prepare(`${announcements} WHERE id = ?`).get(Number(params.id))
  if (!found) throw new Refusal('公告不存在或已删除', 404)
  return found as AnnouncementRow
}

const interactionsOf = ({ comments, likes, favorites }: AnnouncementRow): Interactions => ({
  comments: comments === 1,
  likes: likes === 1,
  favorites: favorites === 1,
})

function answer(call: Call, row: AnnouncementRow): Announcement {
  const { db, viewer } = call
  const has = (mark: Mark) => hasMark(db, mark, 'announcement', row.id, viewer?.id)
  return {
    id: row.id,
    title: row.title,
    content: row.content,
    images: JSON.parse(row.images),
    videoUrl: videoAddress(call, row.video),
    interactions: interactionsOf(row),
    pinned: row.pinned === 1,
    createdAt: beijingTimeText(row.created_at),
    liked: has('likes'),
    favorited: has('favorites'),
    likes: row.like_count,
    comments: row.comment_count,
  }
}

function listAll(call: Call): AnnouncementList {
  const { db, query } = call
  const rows = db
    .prepare(`${announcements} ORDER BY pinned DESC, id DESC LIMIT @limit OFFSET @offset`)
    .all(pageIn(query, 15)) as AnnouncementRow[]
  return {
    list: rows.map((row) => answer(call, row)),
    total: db.prepare('SELECT count(*) FROM announcements').pluck().get() as number,
  }
}

/** `kept` is what the announcement had before: another administrator may have sent it. */
function formIn(call: Call<never, AnnouncementForm>, kept: string[] = [], keptVideo = '') {
  const { db, body, user } = call
  const sent = list(body, 'images', [])
  if (sent.length > mostPictures) throw new Refusal(`图片最多${mostPictures}张`)
  const images = sent.map((url) => {
    const path = uploadedPath(db, url)
    return path && kept.includes(path) ? path : uploadedPath(db, url, user().id)
  })
  if (images.includes(undefined)) throw new Refusal('有图片没有上传成功，请删除后重新添加')
  const video = storedVideo(call, body.videoUrl, [keptVideo])
  if (video && images.length) throw new Refusal('图片和视频只能选一种')
  const { comments, likes, favorites } = readInteractions(body.interactions)
  return {
    title: filledIn(body, 'title', '标题', 120),
    content: filledIn(body, 'content', '正文', 10_000),
    images: images as string[],
    video,
    pinned: body.pinned === true ? 1 : 0,
    comments: comments ? 1 : 0,
    likes: likes ? 1 : 0,
    favorites: favorites ? 1 : 0,
  } satisfies Record<
    Exclude<keyof AnnouncementForm, 'videoUrl' | 'interactions'> | 'video' | keyof Interactions,
    unknown
  >
}

/** Answers whether it is still there. */
const keep = (db: Database, id: number, form: ReturnType<typeof formIn>): boolean =>
  changeRow(db, 'announcements', id, { ...form, images: JSON.stringify(form.images) })

function create(call: Call): { id: number } {
  admin(call)
  const { db, now } = call
  const form = formIn(call)
  return answerOnce(
    call,
    () => {
      const { lastInsertRowid } = db
        .prepare(`INSERT INTO announcements (title, content, created_at) VALUES ('', '', ?)`)
        .run(now())
      keep(db, Number(lastInsertRowid), form)
      return { id: Number(lastInsertRowid) }
    },
    ({ id }) => keep(db, id, form),
  )
}

function change(call: Call<'id'>): null {
  admin(call)
  const { db } = call
  const { id, images, video } = named(call)
  const before = JSON.parse(images) as string[]
  const form = formIn(call, before, video)
  db.transaction(() => keep(db, id, form))()
  for (const path of before) if (!form.images.includes(path)) deletePicture(db, path)
  return null
}

function remove(call: Call<'id'>): null {
  admin(call)
  const { db } = call
  const { id, images } = named(call)
  db.transaction(() => {
    db.prepare('DELETE FROM announcements WHERE id = ?').run(id)
    deleteMarks(db, 'announcement', id)
  })()
  for (const path of JSON.parse(images)) deletePicture(db, path)
  return null
}

function react(call: Call<'id'>): ReactionAnswer {
  call.user()
  const { kind, enabled } = call.body
  const mark = kind === 'like' ? 'likes' : kind === 'favorite' ? 'favorites' : undefined
  if (!mark || typeof enabled !== 'boolean') throw badField('操作')
  const row = named(call)
  if (!row[mark]) throw new Refusal(mark === 'likes' ? '该公告已关闭点赞' : '该公告已关闭收藏', 403)
  setMark(call, mark, 'announcement', row.id, enabled)
  return { enabled, likes: named(call).like_count }
}

/** Newest first: after a comment the page loads only the first page again. */
function listComments(call: Call<'id'>): AnnouncementComments {
  const { db, viewer, query } = call
  const row = named(call)
  const interactions = interactionsOf(row)
  if (!interactions.comments) return { list: [], total: 0, interactions }
  const rows = db
    .prepare(
      `SELECT * FROM announcement_comments WHERE announcement_id = @id
       ORDER BY id DESC LIMIT @limit OFFSET @offset`,
    )
    .all({ id: row.id, ...pageIn(query) }) as {
    id: number
    user_id: number
    content: string
    created_at: number
  }[]
  return {
    list: rows.map(({ id, user_id: userId, content, created_at: at }) => ({
      id,
      author: { name: personOf(db, userId).nickName },
      content,
      createdAt: beijingTimeText(at),
      canDelete: viewer !== null && (viewer.isAdmin || viewer.id === userId),
    })),
    total: row.comment_count,
    interactions,
  }
}

function addComment(call: Call<'id'>): { id: number } {
  const { db, user, now } = call
  const { id: userId } = user()
  const row = named(call)
  if (!row.comments) throw new Refusal('该公告已关闭评论', 403)
  const content = commentTextIn(call)
  return answerOnce(
    call,
    () => {
      countComment(call)
      const { lastInsertRowid } = db
        .prepare(
          'INSERT INTO announcement_comments (announcement_id, user_id, content, created_at) VALUES (?, ?, ?, ?)',
        )
        .run(row.id, userId, content, now())
      return { id: Number(lastInsertRowid) }
    },
    ({ id }) =>
      db.prepare('UPDATE announcement_comments SET content = ? WHERE id = ?').run(content, id).changes > 0,
  )
}

function removeComment({ db, params, user }: Call<'id' | 'commentId'>): null {
  const { id: userId, isAdmin } = user()
  const { changes } = db
    .prepare('DELETE FROM announcement_comments WHERE id = ? AND announcement_id = ? AND (user_id = ? OR ?)')
    .run(Number(params.commentId), Number(params.id), userId, isAdmin ? 1 : 0)
  if (!changes) throw new Refusal('评论不存在或已删除', 404)
  return null
}

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  db.prepare('UPDATE announcement_comments SET user_id = ? WHERE user_id = ?').run(toUserId, fromUserId)
}

/** The board stays, whoever wrote it. */
export const onAccountErase = (db: Database): void => {
  const images = db.prepare('SELECT images FROM announcements').pluck().all() as string[]
  keepPictures(
    db,
    images.flatMap((each) => JSON.parse(each)),
  )
}

export const routes = [
  get('/announcements/meta', ({ db, viewer }): AnnouncementsMeta => ({
    enabled: readAppSetting(db, 'announcements').enabled,
    canPublish: viewer?.isAdmin ?? false,
  })),
  get('/announcements', listAll),
  post('/announcements', create),
  post(
    '/announcements/media/image',
    (call) => {
      admin(call)
      return uploadPicture(call)
    },
    { bodyLimit: maxPictureBytes },
  ),
  post(
    '/announcements/media/video',
    async (call) => {
      admin(call)
      return { url: videoAddress(call, await saveVideo(call)) }
    },
    { isStreamed: true },
  ),
  put('/announcements/:id', change),
  del('/announcements/:id', remove),
  put('/announcements/:id/reaction', react),
  get('/announcements/:id/comments', listComments),
  post('/announcements/:id/comments', addComment),
  del('/announcements/:id/comments/:commentId', removeComment),
]
