import type { Database } from 'better-sqlite3'
import type {
  OwnPostAnswer,
  PostAnswer,
  PurchasedPostRow,
  UserPostsAnswer,
} from '../../contracts/community/post.ts'
import { yuanOf } from '../../contracts/shop/money.ts'
import { personOf } from '../accounts/users.ts'
import { beijingTimeText, clockMs, momentAt } from '../calendar/moment.ts'
import type { Call } from '../frame/call.ts'
import { pageIn } from '../frame/paging.ts'
import { purchasesOf } from '../orders/rows.ts'
import { beijingDay } from './marks.ts'
import {
  beginningOf,
  livePosts,
  livePrice,
  newestPosts,
  postAnswer,
  postBriefs,
  type PostRow,
} from './posts.ts'

type List<Row> = { list: Row[] }

export function listMarket({ db, query }: Call): List<PostAnswer> {
  const rows = db
    .prepare(
      `${livePosts} WHERE is_case = 1 AND deleted_at IS NULL ORDER BY posts.id DESC LIMIT @limit OFFSET @offset`,
    )
    .all(pageIn(query)) as PostRow[]
  return { list: rows.map((post) => postAnswer(db, post)) }
}

export function listOwn({ db, query, user }: Call): List<OwnPostAnswer> {
  const rows = db
    .prepare(
      `${newestPosts} WHERE posts.user_id = @userId AND deleted_at IS NULL
       ORDER BY posts.id DESC LIMIT @limit OFFSET @offset`,
    )
    .all({ userId: user().id, ...pageIn(query) }) as PostRow[]
  return {
    list: rows.map((post) => ({
      ...postAnswer(db, post),
      status: post.status,
      reject_reason: post.reject_reason,
      live_price: livePrice(db, post),
      content: beginningOf(post.content),
    })),
  }
}

export function listOfUser({ db, params, query }: Call<'userId'>): UserPostsAnswer {
  // Links to somebody who has joined his accounts since still find him.
  const userId = db
    .prepare('SELECT coalesce(merged_into, id) FROM users WHERE id = ?')
    .pluck()
    .get(params.userId) as number | undefined
  const rows = db
    .prepare(
      `${livePosts} WHERE posts.user_id = @userId AND deleted_at IS NULL
       ORDER BY posts.id DESC LIMIT @limit OFFSET @offset`,
    )
    .all({ userId: userId ?? 0, ...pageIn(query, 100) }) as PostRow[]
  // Readers also come from a comment. Whoever keeps silent isn't to be found by trying numbers.
  const hasSpoken =
    rows.length > 0 || db.prepare('SELECT 1 FROM post_comments WHERE user_id = ? LIMIT 1').get(userId)
  return {
    list: rows.map((post) => {
      const answer = postAnswer(db, post)
      return { ...answer, userInfo: answer.author, purchaseCount: answer.sales_count }
    }),
    ...(userId && hasSpoken ? { userInfo: personOf(db, userId) } : {}),
  }
}

/** The first moment of the running day, week, month or year in Beijing. Weeks begin on Monday. */
function periodStart(period: string, now: number): number {
  const beijing = 8 * 3_600_000
  const { year, month, day } = momentAt(now + beijing)
  const sinceMonday = (new Date(now + beijing).getUTCDay() + 6) % 7
  const first = {
    day: { month, day },
    month: { month, day: 1 },
    year: { month: 1, day: 1 },
  }[period] ?? { month, day: day - sinceMonday }
  return clockMs({ year, ...first, hour: 0, minute: 0 }) - beijing
}

interface Heat {
  id: number
  likes: number
  views: number
}

const heatKeptMs = 60_000

/** By database, then by the first moment of the period. */
const heats = new WeakMap<Database, Map<number, { countedAt: number; posts: Heat[] }>>()

/** The ten posts of most heat. Counting them reads each like and view of the period, so it's done once a minute. */
function hottestSince(db: Database, start: number, now: number): Heat[] {
  const known = heats.get(db) ?? new Map<number, { countedAt: number; posts: Heat[] }>()
  heats.set(db, known)
  for (const [period, { countedAt }] of known)
    if (Math.abs(now - countedAt) >= heatKeptMs) known.delete(period)
  const kept = known.get(start)
  if (kept) return kept.posts
  const posts = db
    .prepare(
      `SELECT id, likes, views FROM posts JOIN (
         SELECT item_id, sum(is_like) AS likes, sum(1 - is_like) AS views FROM (
           SELECT item_id, 1 AS is_like FROM likes WHERE type = 'post' AND created_at >= @start
           UNION ALL SELECT item_id, 0 FROM views WHERE type = 'post' AND day >= @day
         ) GROUP BY item_id) ON item_id = id
       WHERE deleted_at IS NULL
         AND EXISTS (SELECT 1 FROM post_versions WHERE post_id = posts.id AND status = 'published')
       ORDER BY likes + views / 10 DESC, id DESC LIMIT 10`,
    )
    .all({ start, day: beijingDay(start) }) as Heat[]
  known.set(start, { countedAt: now, posts })
  return posts
}

/** Likes and views are those of the period: the app adds up authors from them. */
export function listHot({ db, query, now }: Call): List<PostAnswer> {
  const hottest = hottestSince(db, periodStart(query.period ?? '', now()), now())
  // The posts themselves are read anew, so that a deleted one is gone at once.
  const rows = db
    .prepare(`${livePosts} WHERE posts.id IN (SELECT value FROM json_each(?)) AND deleted_at IS NULL`)
    .all(JSON.stringify(hottest.map(({ id }) => id))) as PostRow[]
  return {
    list: hottest.flatMap(({ id, likes, views }) => {
      const post = rows.find((row) => row.id === id)
      return post ? { ...postAnswer(db, post), like_count: likes, view_count: views } : []
    }),
  }
}

export function purchasedPosts(db: Database, userId: number): PurchasedPostRow[] {
  const posts = postBriefs(
    db,
    userId,
    `SELECT CAST(item_id AS INTEGER) FROM orders WHERE user_id = @userId AND type = 'post'`,
  )
  return purchasesOf(db, userId, 'post').flatMap(({ item_id: id, cents, paid_at: paidAt }) => {
    const post = posts.get(Number(id))
    if (!post) return []
    const { title, content, price_cents: price } = post
    return {
      Post: {
        id: post.id,
        title,
        content,
        price: yuanOf(price),
        author: personOf(db, post.user_id),
      },
      price_paid: yuanOf(cents),
      created_at: beijingTimeText(paidAt),
    }
  })
}
