import type { Database } from 'better-sqlite3'
import { postCategories, type PostCalls, type PostFields } from '../../contracts/community/post.ts'
import { list, text } from '../../contracts/read.ts'
import { centsOf } from '../../contracts/shop/money.ts'
import { answerOnce } from '../frame/answer-once.ts'
import { Refusal, badField, type Call } from '../frame/call.ts'
import { filledIn, textIn } from '../frame/fields.ts'
import { insertRow } from '../frame/rows.ts'
import { countTry } from '../frame/tries.ts'
import { uploadedPath } from '../frame/uploads.ts'
import { readPostHtml } from './post-html.ts'

/** How posts are written and changed. Each change is a new version, which waits until somebody has looked at it. */

const leastHanChars = 120
const mostPictures = 9
const mostArticlePictures = 200
const mostCents = 9999_00
/** Characters: the longest text with each word on a line of its own. What is longer would hold up others. */
const mostHtml = 200_000

/** As it is kept. */
type Version = Record<
  Exclude<keyof PostFields, 'htmlContent' | 'price'> | 'html' | 'price_cents',
  string | number
>

function imagesIn({ db, body, user }: Call<never, PostFields>): string[] {
  const sent = list(body, 'images', [])
  if (sent.length > mostPictures) throw new Refusal(`图片最多${mostPictures}张`)
  const images = sent.map((url) => uploadedPath(db, url, user().id))
  if (images.includes(undefined)) throw new Refusal('有图片没有上传成功，请删除后重新添加')
  return images as string[]
}

function formIn(call: Call<never, PostFields>): Version {
  const { db, body, user } = call
  const html = text(body, 'htmlContent', '')
  if ((html.match(/<img/gi)?.length ?? 0) > mostArticlePictures)
    throw badField('文中图片', `不能超过${mostArticlePictures}张`)
  if (html.length > mostHtml) throw badField('内容', '过长，请精简后重试')
  const article = readPostHtml(html, (url) => uploadedPath(db, url, user().id))
  // Readers see the article: its words are what counts, whatever was sent beside it.
  const content = filledIn({ content: article.text || body.content }, 'content', '内容', 20_000)
  const count = content.match(/[\u4e00-\u9fa5]/g)?.length ?? 0
  if (count < leastHanChars) throw new Refusal(`案例内容需至少${leastHanChars}个汉字，当前${count}字`)
  const category = text(body, 'category', '')
  if (!Object.hasOwn(postCategories, category)) throw badField('分类')
  const cents = centsOf(body.price ?? 0)
  if (cents === undefined || cents < 0 || cents > mostCents)
    throw badField('价格', `须为0至${mostCents / 100}元，最多两位小数`)
  return {
    title: filledIn(body, 'title', '标题', 100),
    content,
    html: article.html,
    images: JSON.stringify(imagesIn(call)),
    category,
    price_cents: cents,
  }
}

/** Takes the place of what nobody has published: only the newest one is ever reviewed. */
function keepVersion(db: Database, postId: number, form: Version, now: number): void {
  db.prepare(
    `DELETE FROM post_versions WHERE post_id = ? AND status != 'published' AND is_taken_down = 0`,
  ).run(postId)
  insertRow(db, 'post_versions', { ...form, post_id: postId, created_at: now })
}

export function createPost(call: Call<never, PostCalls['createPost']>): { id: number } {
  const { db, body, user, now } = call
  const { id: userId } = user()
  const form = formIn(call)
  const isCase = body.isCase === 1 || body.isCase === true
  const caseTool = isCase ? (textIn(body, 'caseTool', '案例工具', 40) ?? '') : ''
  return answerOnce(
    call,
    () => {
      countTry(
        call,
        [{ subject: `posts of ${call.client}`, most: 20, withinMinutes: 60 }],
        '发布过于频繁，请稍后再试',
      )
      const { lastInsertRowid } = db
        .prepare('INSERT INTO posts (user_id, is_case, case_tool, created_at) VALUES (?, ?, ?, ?)')
        .run(userId, isCase ? 1 : 0, caseTool, now())
      keepVersion(db, Number(lastInsertRowid), form, now())
      return { id: Number(lastInsertRowid) }
    },
    ({ id }) => {
      if (!ownPost(call, id)) return false
      keepVersion(db, id, form, now())
      return true
    },
  )
}

const ownPost = ({ db, user }: Call, id: number): boolean =>
  db.prepare('SELECT 1 FROM posts WHERE id = ? AND user_id = ? AND deleted_at IS NULL').get(id, user().id) !==
  undefined

export function changePost(call: Call<'postId', PostFields>): { id: number } {
  const id = Number(call.params.postId)
  if (!ownPost(call, id)) throw new Refusal('帖子不存在或已删除', 404)
  const form = formIn(call)
  countTry(
    call,
    [{ subject: `post changes of ${call.client}`, most: 60, withinMinutes: 60 }],
    '修改过于频繁，请稍后再试',
  )
  call.db.transaction(() => keepVersion(call.db, id, form, call.now()))()
  return { id }
}
