import type { Database } from 'better-sqlite3'
import type { CommentAnswer, CommentsAnswer, PostCalls } from '../../contracts/community/post.ts'
import { refuseForbiddenWords } from '../accounts/forbidden-words.ts'
import { personOf } from '../accounts/users.ts'
import { beijingTimeText } from '../calendar/moment.ts'
import { answerOnce } from '../frame/answer-once.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { filledIn, wholeIn } from '../frame/fields.ts'
import { countTry } from '../frame/tries.ts'
import { namedPost } from './posts.ts'

interface CommentRow {
  id: number
  user_id: number
  parent_id: number | null
  content: string
  created_at: number
  answered_id: number | null
}

const commentAnswer = (db: Database, row: CommentRow): CommentAnswer => ({
  id: row.id,
  content: row.content,
  created_at: beijingTimeText(row.created_at),
  parent_id: row.parent_id,
  reply_to: row.answered_id === null ? '' : personOf(db, row.answered_id).nickName,
  author: personOf(db, row.user_id),
})

const mostComments = 50

/** The newest ones, or the newest before one; oldest first, as a conversation. */
export function listComments(call: Call<'postId'>): CommentsAnswer {
  const { db, query } = call
  const { post } = namedPost(call)
  const beforeId = wholeIn(query, 'beforeId', '评论编号', 0, Number.MAX_SAFE_INTEGER)
  const rows = db
    .prepare(
      `SELECT said.*, answered.user_id AS answered_id FROM post_comments AS said
       LEFT JOIN post_comments AS answered ON answered.id = said.parent_id
       WHERE said.post_id = ? AND said.id < ? ORDER BY said.id DESC LIMIT ${mostComments}`,
    )
    .all(post.id, beforeId || Number.MAX_SAFE_INTEGER) as CommentRow[]
  return { list: rows.reverse().map((row) => commentAnswer(db, row)), total: post.comment_count }
}

/** For every kind of comment: what may be said, and how often. */
export function commentTextIn(call: Call<never, { content: string }>): string {
  const content = filledIn(call.body, 'content', '评论', 1000)
  refuseForbiddenWords(call.db, '评论', content, 'text')
  return content
}

export const countComment = (call: Call): void =>
  countTry(
    call,
    [{ subject: `comments of ${call.client}`, most: 30, withinMinutes: 10 }],
    '评论过于频繁，请稍后再试',
  )

export function addComment(call: Call<'postId', PostCalls['addComment']>): { id: number } {
  const { db, body, user, now } = call
  const { id: userId } = user()
  const { post } = namedPost(call)
  const content = commentTextIn(call)
  const parentId = wholeIn(body, 'parentId', '回复的评论', 1, Number.MAX_SAFE_INTEGER) ?? null
  const isHere = db.prepare('SELECT 1 FROM post_comments WHERE id = ? AND post_id = ?').get(parentId, post.id)
  if (parentId && !isHere) throw new Refusal('你回复的评论已删除')
  return answerOnce(
    call,
    () => {
      countComment(call)
      const { lastInsertRowid } = db
        .prepare(
          'INSERT INTO post_comments (post_id, user_id, parent_id, content, created_at) VALUES (?, ?, ?, ?, ?)',
        )
        .run(post.id, userId, parentId, content, now())
      return { id: Number(lastInsertRowid) }
    },
    ({ id }) =>
      db
        .prepare('UPDATE post_comments SET parent_id = ?, content = ? WHERE id = ?')
        .run(parentId, content, id).changes > 0,
  )
}
