import type { Database } from 'better-sqlite3'
import type { PostAnswer, PostStatus } from '../../contracts/community/post.ts'
import { yuanOf } from '../../contracts/shop/money.ts'
import { personOf } from '../accounts/users.ts'
import { beijingTimeText } from '../calendar/moment.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { keepPictures } from '../frame/uploads.ts'
import { hasBought, isBought, salesOf } from '../orders/rows.ts'
import { countedMarks, deleteMarks } from './marks.ts'
import { picturesIn } from './post-html.ts'

/** A post in one of its versions. */
export interface PostRow {
  id: number
  user_id: number | null
  is_case: 0 | 1
  case_tool: string
  deleted_at: number | null
  created_at: number
  version_id: number
  title: string
  content: string
  html: string
  images: string
  category: string
  price_cents: number
  status: PostStatus
  reject_reason: string
  like_count: number
  favorite_count: number
  view_count: number
  comment_count: number
}

const postsIn = (versions: string) => `
  SELECT posts.id, posts.user_id, posts.is_case, posts.case_tool, posts.deleted_at, posts.created_at,
    version.id AS version_id, version.title, version.content, version.html, version.images, version.category,
    version.price_cents, version.status, version.reject_reason,
    ${countedMarks('likes', 'post', 'posts.id')} AS like_count,
    ${countedMarks('favorites', 'post', 'posts.id')} AS favorite_count,
    ${countedMarks('views', 'post', 'posts.id')} AS view_count,
    (SELECT count(*) FROM post_comments WHERE post_id = posts.id) AS comment_count
  FROM posts JOIN post_versions AS version
    ON version.id = (SELECT max(id) FROM post_versions WHERE post_id = posts.id ${versions})`

/** Posts as everybody sees them: an edit counts once somebody has looked at it. Deleted ones are among them. */
export const livePosts = postsIn(`AND status = 'published'`)

/** Posts as their authors see them. */
export const newestPosts = postsIn('')

/** Posts as the account `@userId` sees them. */
const seenPosts = postsIn(
  `AND (status = 'published' OR (posts.user_id = @userId AND posts.deleted_at IS NULL)
     OR (is_taken_down = 1 AND EXISTS (SELECT 1 FROM orders WHERE user_id = @userId AND type = 'post'
       AND item_id = CAST(posts.id AS TEXT) AND ${isBought})))`,
)

export const livePost = (db: Database, id: number | string): PostRow | undefined =>
  db.prepare(`${livePosts} WHERE posts.id = ?`).get(Number(id)) as PostRow | undefined

/** Carries no text, so that no list can give away what has to be paid for. */
export const postAnswer = (db: Database, post: PostRow): PostAnswer => ({
  id: post.id,
  title: post.title,
  images: JSON.parse(post.images),
  category: post.category,
  price: yuanOf(post.price_cents),
  is_paid: post.price_cents > 0,
  is_case: post.is_case === 1,
  case_tool: post.case_tool,
  view_count: post.view_count,
  like_count: post.like_count,
  comment_count: post.comment_count,
  favorite_count: post.favorite_count,
  sales_count: salesOf(db, 'post', post.id),
  created_at: beijingTimeText(post.created_at),
  author: personOf(db, post.user_id),
})

/** What readers pay for the earlier version, in yuan, while its author's change isn't published. Null when none is. */
export function livePrice(db: Database, { id, status }: PostRow): number | null {
  const live = status === 'published' ? undefined : livePost(db, id)
  return live ? yuanOf(live.price_cents) : null
}

/** Lists show two lines. */
export const beginningOf = (text: string): string => [...text.slice(0, 400)].slice(0, 200).join('')

export interface OpenPost {
  post: PostRow
  /** Also when it is the viewer's own. */
  hasPurchased: boolean
  mayRead: boolean
}

/** What the viewer may see of a post, undefined when there is none for him. Its buyers keep a deleted one. */
export function postFor({ db, viewer }: Pick<Call, 'db' | 'viewer'>, id: number): OpenPost | undefined {
  const userId = viewer?.id ?? 0
  const post = db.prepare(`${seenPosts} WHERE posts.id = @id`).get({ id, userId }) as PostRow | undefined
  const isOwn = post?.user_id === userId && post.deleted_at === null
  const hasPurchased = isOwn || (viewer !== null && hasBought(db, viewer.id, 'post', id))
  if (!post || (post.deleted_at !== null && !hasPurchased)) return undefined
  return { post, hasPurchased, mayRead: !post.price_cents || hasPurchased || Boolean(viewer?.isAdmin) }
}

export type PostBrief = Pick<PostRow, 'id' | 'user_id' | 'title' | 'content' | 'price_cents' | 'deleted_at'>

/** For lists of what somebody has kept: posts as he sees them, by id. `ids` is a query that may name `@userId`. */
export function postBriefs(db: Database, userId: number, ids: string): Map<number, PostBrief> {
  // Counts that nobody reads aren't counted: SQLite leaves out columns that the outer query doesn't name.
  const rows = db
    .prepare(
      `SELECT id, user_id, title, substr(content, 1, 200) AS content, price_cents, deleted_at
       FROM (${seenPosts}) WHERE id IN (${ids})`,
    )
    .all({ userId }) as PostBrief[]
  return new Map(rows.map((row) => [row.id, row]))
}

export function namedPost(call: Call<'postId'>): OpenPost {
  const found = postFor(call, Number(call.params.postId))
  if (!found) throw new Refusal('帖子不存在或已删除', 404)
  return found
}

/** Whoever paid for it keeps it; of one that nobody bought nothing stays. */
export function deletePost(db: Database, id: number, now: number): void {
  if (salesOf(db, 'post', id)) {
    db.prepare('UPDATE posts SET deleted_at = coalesce(deleted_at, ?) WHERE id = ?').run(now, id)
    return
  }
  db.prepare('DELETE FROM posts WHERE id = ?').run(id)
  deleteMarks(db, 'post', id)
}

/** Before an account goes: what others have paid for stays readable for them, with its pictures. */
export function leavePosts(db: Database, userId: number, now: number): void {
  for (const id of db.prepare('SELECT id FROM posts WHERE user_id = ?').pluck().all(userId) as number[]) {
    deletePost(db, id, now)
    const versions = db.prepare('SELECT html, images FROM post_versions WHERE post_id = ?').all(id) as {
      html: string
      images: string
    }[]
    for (const { html, images } of versions) keepPictures(db, [...picturesIn(html), ...JSON.parse(images)])
  }
}
