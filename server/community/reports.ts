import type { Database } from 'better-sqlite3'
import { reportReasons, type PostCalls, type ReportReason } from '../../contracts/community/post.ts'
import { text } from '../../contracts/read.ts'
import { tellByService } from '../accounts/service-words.ts'
import { personOf } from '../accounts/users.ts'
import { Refusal, badField, type Call } from '../frame/call.ts'
import { textIn, wholeIn } from '../frame/fields.ts'
import type { Review } from '../frame/reviews.ts'
import { countTry } from '../frame/tries.ts'
import { picturesIn } from './post-html.ts'
import { livePost, postFor } from './posts.ts'

interface ReportRow {
  id: number
  type: 'post' | 'comment'
  item_id: number
  reason: ReportReason
  detail: string
}

interface CommentRow {
  post_id: number
  user_id: number
  content: string
}

const commentRow = (db: Database, id: number) =>
  db.prepare('SELECT * FROM post_comments WHERE id = ?').get(id) as CommentRow | undefined

/** Somebody's second report of the same thing says nothing new. */
export function report(call: Call<never, PostCalls['createReport']>): null {
  const { db, body, user, now } = call
  const { id: userId } = user()
  const idIn = (name: 'commentId' | 'postId') =>
    wholeIn(body, name, '举报的内容', 1, Number.MAX_SAFE_INTEGER) ?? 0
  const commentId = idIn('commentId')
  const postId = commentId ? (commentRow(db, commentId)?.post_id ?? 0) : idIn('postId')
  if (!postFor(call, postId)) throw new Refusal('该内容不存在或已删除', 404)
  const reason = text(body, 'reason', '')
  if (!Object.hasOwn(reportReasons, reason)) throw badField('举报原因')
  const detail = textIn(body, 'detail', '补充说明', 500) ?? ''
  const [type, itemId] = commentId ? ['comment', commentId] : ['post', postId]
  const isWaiting = db
    .prepare(`SELECT 1 FROM reports WHERE user_id = ? AND type = ? AND item_id = ? AND status = 'pending'`)
    .get(userId, type, itemId)
  if (isWaiting) return null
  countTry(
    call,
    [{ subject: `reports of ${call.client}`, most: 20, withinMinutes: 60 }],
    '举报过于频繁，请稍后再试',
  )
  db.prepare(
    'INSERT INTO reports (user_id, type, item_id, reason, detail, created_at) VALUES (?, ?, ?, ?, ?, ?)',
  ).run(userId, type, itemId, reason, detail, now())
  return null
}

function contentOf(db: Database, { type, item_id: id }: ReportRow) {
  if (type === 'comment') {
    const comment = commentRow(db, id)
    return comment && { title: '评论', lines: [comment.content], userId: comment.user_id, pictures: [] }
  }
  const post = livePost(db, id)
  if (!post || post.deleted_at !== null) return undefined
  const { title, content, html, images, user_id: userId } = post
  const pictures: string[] = [...picturesIn(html), ...JSON.parse(images)]
  return { title: `帖子《${title}》`, lines: [content], userId, pictures }
}

/** Its author gets it back like one that was refused, with his text. Whoever paid for it keeps it. */
function takeDown(db: Database, postId: number, reason: ReportReason, now: number): void {
  const words = `被举报：${reportReasons[reason]}`
  const post = livePost(db, postId)
  db.prepare(
    `UPDATE post_versions SET is_taken_down = is_taken_down OR status = 'published', status = 'rejected', reject_reason = ?
     WHERE post_id = ?`,
  ).run(words, postId)
  if (post?.user_id)
    tellByService(db, post.user_id, `你的投稿《${post.title}》已下架。${words}。改好后可以重新提交。`, {
      now,
    })
}

export const reportReview: Review = {
  kind: 'reports',
  title: '举报（通过即下架该内容）',
  waiting: (db) =>
    (db.prepare(`SELECT * FROM reports WHERE status = 'pending' ORDER BY id`).all() as ReportRow[]).flatMap(
      (row) => {
        const found = contentOf(db, row)
        if (!found) return []
        return {
          id: row.id,
          title: `${reportReasons[row.reason]}：${found.title}`,
          lines: [
            `作者：${personOf(db, found.userId).nickName}`,
            ...(row.detail ? [`说明：${row.detail}`] : []),
            ...found.lines,
          ],
          pictures: found.pictures,
        }
      },
    ),
  decide({ db, now }, id, isApproved) {
    const {
      type,
      item_id: itemId,
      reason,
    } = db.prepare('SELECT * FROM reports WHERE id = ?').get(id) as ReportRow
    db.transaction(() => {
      db.prepare('UPDATE reports SET status = ? WHERE type = ? AND item_id = ?').run(
        isApproved ? 'approved' : 'rejected',
        type,
        itemId,
      )
      if (!isApproved) return
      if (type === 'post') takeDown(db, itemId, reason, now())
      else db.prepare('DELETE FROM post_comments WHERE id = ?').run(itemId)
    })()
  },
}
