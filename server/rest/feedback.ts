import type { Database } from 'better-sqlite3'
import type { FeedbackCalls } from '../../contracts/account/calls.ts'
import { list } from '../../contracts/read.ts'
import { answerOnce } from '../frame/answer-once.ts'
import { answers } from '../frame/answers.ts'
import { badField, type Call } from '../frame/call.ts'
import { filledIn } from '../frame/fields.ts'
import { countTry } from '../frame/tries.ts'
import { uploadedPath } from '../frame/uploads.ts'

const maxImages = 3

function keepFeedback(call: Call<never, FeedbackCalls['submitFeedback']>): null {
  const { body, viewer, db, now } = call
  const title = filledIn(body, 'title', '反馈标题', 50)
  const content = filledIn(body, 'content', '反馈内容', 500)
  const images = list(body, 'images', []).map((url) => viewer && uploadedPath(db, url, viewer.id))
  if (images.length > maxImages || images.includes(undefined) || images.includes(null)) throw badField('图片')
  countTry(
    call,
    [{ subject: `feedback from ${call.address}`, most: 20, withinMinutes: 60 }],
    '反馈过于频繁，请稍后再试',
  )
  const written = { title, content, images: JSON.stringify(images) }
  answerOnce(
    call,
    () =>
      db
        .prepare(
          `INSERT INTO feedback (user_id, title, content, images, created_at)
           VALUES (@owner, @title, @content, @images, @at)`,
        )
        .run({ ...written, owner: viewer?.id ?? null, at: now() }).lastInsertRowid,
    (id) =>
      db
        .prepare('UPDATE feedback SET title = @title, content = @content, images = @images WHERE id = @id')
        .run({ ...written, id }),
  )
  return null
}

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  db.prepare('UPDATE feedback SET user_id = ? WHERE user_id = ?').run(toUserId, fromUserId)
}

export const routes = answers<FeedbackCalls>('user', { submitFeedback: keepFeedback })
