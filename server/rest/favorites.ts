import type { Database } from 'better-sqlite3'
import type { FavoriteCalls } from '../../contracts/account/calls.ts'
import type { FavoritePost, FavoritesAnswer } from '../../contracts/community/favorites.ts'
import { personOf } from '../accounts/users.ts'
import { beijingTimeText } from '../calendar/moment.ts'
import { moveMarks, setMark } from '../community/marks.ts'
import { postBriefs, type PostBrief } from '../community/posts.ts'
import { answers } from '../frame/answers.ts'
import { Refusal, type AccountCounts, type Call } from '../frame/call.ts'
import { boughtItems } from '../orders/rows.ts'

type Kept = PostBrief & { kept_at: number; mayRead: boolean }

/** Latest first. Posts that are gone for this user aren't shown, but come back with the post. */
function keptPosts(db: Database, userId: number, seesAll = false): Kept[] {
  const posts = postBriefs(
    db,
    userId,
    `SELECT item_id FROM favorites WHERE type = 'post' AND user_id = @userId`,
  )
  const bought = boughtItems(db, userId, 'post')
  const rows = db
    .prepare(
      `SELECT item_id, created_at FROM favorites WHERE type = 'post' AND user_id = ?
       ORDER BY created_at DESC, item_id DESC`,
    )
    .all(userId) as { item_id: number; created_at: number }[]
  return rows.flatMap(({ item_id: id, created_at: at }) => {
    const post = posts.get(id)
    const isBought = bought.has(String(id))
    if (!post || (post.deleted_at !== null && !isBought)) return []
    const mayRead = !post.price_cents || isBought || post.user_id === userId || seesAll
    return { ...post, kept_at: at, mayRead }
  })
}

function list({ db, user }: Call): FavoritesAnswer {
  const { id, isAdmin } = user()
  const posts = keptPosts(db, id, isAdmin).map((post): FavoritePost => ({
    id: post.id,
    title: post.title,
    content: post.mayRead ? post.content : '',
    author: { nickName: personOf(db, post.user_id).nickName },
    favoriteTime: beijingTimeText(post.kept_at),
  }))
  return { courses: [], products: [], posts }
}

function remove(call: Call<'type' | 'id'>): null {
  call.user()
  const { type, id } = call.params
  if (type !== 'post') throw new Refusal('该收藏已失效', 404)
  setMark(call, 'favorites', type, Number(id), false)
  return null
}

export const onAccountMerge = moveMarks

export const countForAccount = (db: Database, userId: number): Partial<AccountCounts> => ({
  favorites: keptPosts(db, userId).length,
})

export const routes = answers<FavoriteCalls>('user', { getFavorites: list, removeFavorite: remove })
