import type { Database } from 'better-sqlite3'
import type { PostCalls, PostPageAnswer } from '../../contracts/community/post.ts'
import { addComment, listComments } from '../community/comments.ts'
import { listHot, listMarket, listOfUser, listOwn, purchasedPosts } from '../community/lists.ts'
import { countView, hasMark, setMark, type Mark } from '../community/marks.ts'
import { postReview } from '../community/post-review.ts'
import { deletePost, leavePosts, livePrice, namedPost, postAnswer } from '../community/posts.ts'
import { report, reportReview } from '../community/reports.ts'
import { changePost, createPost } from '../community/writing.ts'
import { answers } from '../frame/answers.ts'
import { Refusal, badField, type AccountCounts, type Call } from '../frame/call.ts'

function showPost(call: Call<'postId'>): PostPageAnswer {
  const { db, viewer } = call
  const { post: row, hasPurchased, mayRead } = namedPost(call)
  // What became of it concerns its author alone: buyers also keep what was taken down.
  const isOwn = row.user_id === viewer?.id
  return {
    post: {
      ...postAnswer(db, row),
      content: mayRead ? row.content : '',
      html_content: mayRead ? row.html : '',
      status: isOwn ? row.status : 'published',
      // One that was refused first and published by hand later still has it.
      reject_reason: isOwn && row.status === 'rejected' ? row.reject_reason : '',
      live_price: isOwn ? livePrice(db, row) : null,
    },
    hasPurchased,
    isLiked: hasMark(db, 'likes', 'post', row.id, viewer?.id),
    isFavorited: hasMark(db, 'favorites', 'post', row.id, viewer?.id),
    isAdmin: viewer?.isAdmin ?? false,
  }
}

function removePost(call: Call<'postId'>): null {
  const { db, user, params, now } = call
  const { id: userId, isAdmin } = user()
  const found = db
    .prepare('SELECT id FROM posts WHERE id = ? AND deleted_at IS NULL AND (user_id = ? OR ?)')
    .pluck()
    .get(Number(params.postId), userId, isAdmin ? 1 : 0) as number | undefined
  if (!found) throw new Refusal('帖子不存在或已删除', 404)
  db.transaction(() => deletePost(db, found, now()))()
  return null
}

/** Each wish says how it is to be, so that one that comes twice does no harm. */
function mark(call: Call<'postId'>, which: Mark, wish: unknown): null {
  call.user()
  if (typeof wish !== 'boolean') throw badField(which === 'likes' ? '点赞' : '收藏')
  setMark(call, which, 'post', namedPost(call).post.id, wish)
  return null
}

function view(call: Call<'postId'>): null {
  const { post: row } = namedPost(call)
  if (row.user_id !== call.viewer?.id) countView(call, 'post', row.id)
  return null
}

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  for (const table of ['posts', 'post_comments', 'reports'])
    db.prepare(`UPDATE ${table} SET user_id = ? WHERE user_id = ?`).run(toUserId, fromUserId)
}

export const onAccountErase = (db: Database, userId: number): void => leavePosts(db, userId, Date.now())

export const countForAccount = (db: Database, userId: number): Partial<AccountCounts> => ({
  posts: db
    .prepare('SELECT count(*) FROM posts WHERE user_id = ? AND deleted_at IS NULL')
    .pluck()
    .get(userId) as number,
  purchased: purchasedPosts(db, userId).length,
})

export const reviews = [postReview, reportReview]

/** Text and HTML carry the same words, of three bytes each. */
const bodyLimit = 1024 * 1024

export const routes = answers<PostCalls>('community', {
  getCaseMarket: listMarket,
  getHotPosts: listHot,
  getMyPosts: listOwn,
  getMyPurchasedPosts: ({ db, user }) => ({ list: purchasedPosts(db, user().id) }),
  getUserPosts: listOfUser,
  createReport: report,
  createPost: [createPost, { bodyLimit }],
  getPostDetail: showPost,
  updatePost: [changePost, { bodyLimit }],
  deletePost: removePost,
  getComments: listComments,
  addComment,
  likePost: (call) => mark(call, 'likes', call.body.like),
  favoritePost: (call) => mark(call, 'favorites', call.body.favorite),
  increaseViewCount: view,
})
