import type { Database } from 'better-sqlite3'
import { livePost, type PostRow } from '../community/posts.ts'
import { Refusal } from '../frame/call.ts'
import type { ItemOffer } from '../orders/offers.ts'

/** What can still be bought, by somebody who hasn't written it. */
function onSale(db: Database, itemId: string, userId: number | null): PostRow {
  const post = livePost(db, itemId)
  if (!post || post.deleted_at !== null) throw new Refusal('该帖子已下架')
  if (post.user_id === userId) throw new Refusal('这是你自己的帖子，无需购买')
  if (!post.price_cents) throw new Refusal('该帖子已免费，刷新页面即可阅读')
  return post
}

export const offer: ItemOffer = {
  quote({ db, user }, itemId) {
    const { title, images, price_cents: cents, user_id: seller } = onSale(db, itemId, user().id)
    const coverUrl = JSON.parse(images)[0] ?? ''
    return { title, coverUrl, cents, seller: seller ?? undefined, sharePercent: 70, onlyOnce: true }
  },
  onPaid(db, { item_id: itemId, user_id: userId }) {
    onSale(db, itemId, userId)
  },
}
