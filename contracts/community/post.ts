import type { OnceMade, Paging } from '../call-fields.ts'
import { asRecord, flag, isRecord, list, number, text, texts, type JsonRecord } from '../read.ts'

/** What a post is about, in the order of the buttons. */
export const postCategories = {
  bazi: '四柱八字',
  yinqimen: '阴盘奇门',
  yangqimen: '阳盘奇门',
  ziwei: '紫微斗数',
  daliuren: '大六壬',
  jinkouque: '金口诀',
  meihua: '梅花易数',
  liuyao: '六爻预测',
  xiaoliuren: '小六壬',
  zhanbu: '易占神数',
} as const

export type PostStatus = 'pending' | 'published' | 'rejected'

/** 0 as id and "已注销用户" as name once the account is gone. */
export interface AuthorAnswer {
  id: number
  nickName: string
  avatarUrl: string
}

/** A post in a list, as the server writes it. It has no text: that may have to be paid for. */
export interface PostAnswer {
  id: number
  title: string
  images: string[]
  category: string
  /** Yuan. */
  price: number
  is_paid: boolean
  is_case: boolean
  /** The chart method of a case, "" for other posts. */
  case_tool: string
  view_count: number
  like_count: number
  comment_count: number
  favorite_count: number
  sales_count: number
  created_at: string
  author: AuthorAnswer
}

interface ReviewedPost extends PostAnswer {
  status: PostStatus
  reject_reason: string
  /** Yuan, for an earlier version that is still published. Null when there is none. */
  live_price: number | null
}

/** One's own post, in its newest version. */
export interface OwnPostAnswer extends ReviewedPost {
  /** Its beginning. */
  content: string
}

export interface UserPostAnswer extends PostAnswer {
  userInfo: AuthorAnswer
  purchaseCount: number
}

export interface UserPostsAnswer {
  list: UserPostAnswer[]
  /** Absent for whoever has neither published nor said anything. */
  userInfo?: AuthorAnswer
}

export interface PostPageAnswer {
  /** `content` and `html_content` are "" for whoever hasn't paid. */
  post: ReviewedPost & { content: string; html_content: string }
  hasPurchased: boolean
  isLiked: boolean
  isFavorited: boolean
  isAdmin: boolean
}

export interface CommentAnswer {
  id: number
  content: string
  created_at: string
  /** The comment that this one answers, null for most. */
  parent_id: number | null
  /** Who is answered, "" for nobody. */
  reply_to: string
  author: AuthorAnswer
}

export interface CommentsAnswer {
  list: CommentAnswer[]
  /** All that the post has; the list may be a part of them. */
  total: number
}

export interface PurchasedPostRow {
  Post: { id: number; title: string; content: string; price: number; author: AuthorAnswer }
  /** Yuan. */
  price_paid: number
  created_at: string
}

export type ReportReason = keyof typeof reportReasons

/** Why somebody reports a post or a comment, in the order of the choice. */
export const reportReasons = {
  advertising: '广告或引流',
  fraud: '欺诈或虚假信息',
  offence: '辱骂或骚扰',
  illegal: '违法或不良内容',
  theft: '抄袭或侵权',
  other: '其他',
} as const

/** A post as its form sends it. */
export interface PostFields {
  title: string
  /** The words of the article. */
  content: string
  htmlContent: string
  images: string[]
  category: string
  /** Yuan; null or 0 when everybody may read it. */
  price: number | null
}

/** What only a saved case has; `PostAnswer` tells what it holds. */
export interface CaseFields {
  isCase: 1
  caseTool: string
}

interface OfPost {
  postId: number | string
}

export interface PostCalls {
  getCaseMarket: Paging
  getHotPosts: { period: string }
  getMyPosts: Paging
  getMyPurchasedPosts: object
  getUserPosts: { userId: string }
  /** One of the two ids. */
  createReport: { postId?: number; commentId?: number; reason: ReportReason; detail: string }
  createPost: PostFields & OnceMade & Partial<CaseFields>
  getPostDetail: OfPost
  updatePost: PostFields & OfPost
  deletePost: OfPost
  /** The newest comments, or the newest before one. */
  getComments: OfPost & { beforeId?: number }
  addComment: OfPost & OnceMade & { content: string; parentId: number | null }
  likePost: OfPost & { like: boolean }
  favoritePost: OfPost & { favorite: boolean }
  increaseViewCount: OfPost
}

// What pages get. Each reader takes rows as the server writes them, and as the client's calls have spelt them anew.

export interface PostAuthor {
  id: number
  nickName: string
  avatarUrl: string
}

export interface Post {
  id: number
  title: string
  images: string[]
  category: string
  price: number
  isPaid: boolean
  isCase: boolean
  caseTool: string
  viewCount: number
  likeCount: number
  commentCount: number
  favoriteCount: number
  salesCount: number
  createTime: string
  author: PostAuthor
  /** "" in lists, and for whoever hasn't paid. Lists of one's own have its beginning. */
  content: string
  htmlContent: string
  /** Of one's own posts; "published" for those of others. */
  status: PostStatus
  rejectReason: string
  /** Yuan, for an earlier version that is still published. Null when there is none. */
  livePrice: number | null
}

export interface PostComment {
  id: number
  content: string
  createTime: string
  /** "" when nobody is answered. */
  replyTo: string
  author: PostAuthor
}

/** What `community:getPostDetail` answers. */
export interface PostDetail {
  post: Post
  comments: PostComment[]
  hasPurchased: boolean
  isAuthor: boolean
  isFavorited: boolean
  isLiked: boolean
  isAdmin: boolean
}

export interface PurchasedPost {
  id: number
  title: string
  content: string
  authorName: string
  /** Yuan, as paid. */
  price: number
  createTime: string
}

export function readAuthor(value: unknown): PostAuthor {
  const raw = isRecord(value) ? value : {}
  return {
    id: number(raw, 'id', 0),
    nickName: text(raw, 'nickName', ''),
    avatarUrl: text(raw, 'avatarUrl', ''),
  }
}

const postStatus = (raw: JsonRecord): PostStatus => {
  const status = text(raw, 'status', 'published')
  return status === 'rejected' || status === 'published' ? status : 'pending'
}

/** A refused change takes nothing from readers. */
export const shownStatus = ({ status, livePrice }: Pick<Post, 'status' | 'livePrice'>): PostStatus =>
  status === 'rejected' && livePrice !== null ? 'published' : status

function readPost(value: unknown): Post {
  const raw = asRecord(value, 'post')
  return {
    id: number(raw, 'id'),
    title: text(raw, 'title', ''),
    images: texts(raw, 'images', []),
    category: text(raw, 'category', ''),
    price: number(raw, 'price', 0),
    isPaid: flag(raw, 'is_paid', false),
    isCase: flag(raw, 'is_case', false),
    caseTool: text(raw, 'case_tool', ''),
    viewCount: number(raw, 'view_count', 0),
    likeCount: number(raw, 'like_count', 0),
    commentCount: number(raw, 'comment_count', 0),
    favoriteCount: number(raw, 'favorite_count', 0),
    salesCount: number(raw, 'sales_count', 0),
    createTime: text(raw, 'created_at', ''),
    author: readAuthor(raw.author),
    content: text(raw, 'content', ''),
    htmlContent: text(raw, 'html_content', ''),
    status: postStatus(raw),
    rejectReason: text(raw, 'reject_reason', ''),
    livePrice: typeof raw.live_price === 'number' ? raw.live_price : null,
  }
}

/** Lists come as {list}. */
export const readPosts = (answer: unknown): Post[] => list(asRecord(answer), 'list').map(readPost)

/** Of one person. His name is "" when nobody knows him. */
export const readUserPosts = (answer: unknown): { posts: Post[]; author: PostAuthor } => ({
  posts: readPosts(answer),
  author: readAuthor(asRecord(answer).userInfo),
})

function readPostComment(value: unknown): PostComment {
  const raw = asRecord(value, 'comment')
  return {
    id: number(raw, 'id'),
    content: text(raw, 'content', ''),
    createTime: text(raw, 'created_at', ''),
    replyTo: text(raw, 'reply_to', ''),
    author: readAuthor(raw.author),
  }
}

export function readPostComments(answer: unknown): { list: PostComment[]; total: number } {
  const raw = asRecord(answer)
  const comments = list(raw, 'list').map(readPostComment)
  return { list: comments, total: number(raw, 'total', comments.length) }
}

/** Reads what the client's detail call has put together from the post and its comments. */
export function readPostDetail(answer: unknown): PostDetail {
  const raw = asRecord(answer)
  return {
    post: readPost(raw.post),
    comments: list(raw, 'comments', []).map(readPostComment),
    hasPurchased: flag(raw, 'hasPurchased', false),
    isAuthor: flag(raw, 'isAuthor', false),
    isFavorited: flag(raw, 'isFavorited', false),
    isLiked: flag(raw, 'isLiked', false),
    isAdmin: flag(raw, 'isAdmin', false),
  }
}

export const readPurchasedPosts = (answer: unknown): PurchasedPost[] =>
  list(asRecord(answer), 'list').map((each) => {
    const row = asRecord(each)
    const post = asRecord(row.Post, 'Post')
    return {
      id: number(post, 'id'),
      title: text(post, 'title', ''),
      content: text(post, 'content', ''),
      authorName: readAuthor(post.author).nickName,
      price: number(row, 'price_paid', 0),
      createTime: text(row, 'created_at', ''),
    }
  })
