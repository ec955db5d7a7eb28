import type { PostCalls } from '@contracts/community/post'
import { isRecord, type JsonRecord } from '@contracts/read'
import { avatarImagePath } from '@/utils/account/avatar'
import { storedUserId } from '@/utils/storage/safe-storage'
import { pathSegment } from './api-base'
import { fillEndpointPath } from './endpoint-path'
import { answerOf, callServerAPI, type ApiResult } from './rest-client'
import { countIn, flagIn, idIn, textIn } from './spellings'

/**
 * Posts and their comments. The server spells some fields in snake case, older answers in camel case; pages get one
 * spelling, and whatever else the server sent stays.
 */

export interface PostAuthor {
  id: string | number
  nickName: string
  avatarUrl: string
  isTeacher: boolean
}

export interface CommunityPost extends JsonRecord {
  _id: string | number
  id: string | number
  htmlContent: string
  isPaid: boolean
  viewCount: number
  likeCount: number
  commentCount: number
  favoriteCount: number
  isLiked: boolean
  createTime: string
  author: PostAuthor
}

export interface PostComment extends JsonRecord {
  _id: string | number
  id: string | number
  createTime: string
  author: PostAuthor
}

export interface PostDetail {
  post: CommunityPost
  comments: PostComment[]
  hasPurchased: boolean
  isAuthor: boolean
  isFavorited: boolean
  isLiked: boolean
  isAdmin: boolean
  currentOpenid: string
}

export function normalizeAuthor(value: unknown): PostAuthor {
  const author = isRecord(value) ? value : {}
  return {
    id: idIn(author, 'id', '_id'),
    nickName: textIn(author, 'nickName', 'nick_name'),
    avatarUrl: avatarImagePath(textIn(author, 'avatarUrl', 'avatar_url')),
    isTeacher: flagIn(author, 'isTeacher', 'is_teacher'),
  }
}

export function normalizeComment(value: unknown): PostComment {
  const comment = isRecord(value) ? value : {}
  return {
    ...comment,
    _id: idIn(comment, '_id', 'id'),
    id: idIn(comment, 'id', '_id'),
    createTime: textIn(comment, 'createTime', 'created_at'),
    author: normalizeAuthor(comment.author),
  }
}

/** Takes a post, or an object that holds it as `post`. */
export function normalizePost(value: unknown): CommunityPost {
  const outer = isRecord(value) ? value : {}
  const post = isRecord(outer.post) ? outer.post : outer
  return {
    ...normalizeComment(post),
    htmlContent: textIn(post, 'htmlContent', 'html_content'),
    isPaid: flagIn(post, 'isPaid', 'is_paid'),
    viewCount: countIn(post, 'viewCount', 'view_count'),
    likeCount: countIn(post, 'likeCount', 'like_count'),
    commentCount: countIn(post, 'commentCount', 'comment_count'),
    favoriteCount: countIn(post, 'favoriteCount', 'favorite_count'),
    isLiked: flagIn(post, 'isLiked', 'is_liked', 'liked'),
  }
}

/** Lists come bare or as {list}. */
export function mapAnswerList<T>(data: unknown, shape: (entry: unknown) => T): unknown {
  if (Array.isArray(data)) return data.map(shape)
  return isRecord(data) && Array.isArray(data.list) ? { ...data, list: data.list.map(shape) } : data
}

const listOf = (data: unknown): unknown[] => {
  if (Array.isArray(data)) return data
  return isRecord(data) && Array.isArray(data.list) ? data.list : []
}

const postPath = (params: JsonRecord) => fillEndpointPath('/community/posts/{postId}', params)

export async function fetchPostDetail(params: JsonRecord): Promise<ApiResult> {
  const path = postPath(params)
  const [detail, comments] = await Promise.all([
    callServerAPI(path, {}, 'GET'),
    callServerAPI(`${path}/comments`, {}, 'GET'),
  ])
  if (detail.result.code !== 0) return detail
  const data = isRecord(detail.result.data) ? detail.result.data : {}
  const post = normalizePost(data)
  const userId = Number(storedUserId())
  const found: PostDetail = {
    post,
    comments: comments.result.code === 0 ? listOf(comments.result.data).map(normalizeComment) : [],
    hasPurchased: Boolean(data.hasPurchased),
    isAuthor: userId > 0 && userId === Number(post.author.id || data.user_id),
    isFavorited: Boolean(data.isFavorited),
    isLiked: Boolean(data.isLiked),
    isAdmin: Boolean(data.isAdmin),
    currentOpenid: textIn(data, 'currentOpenid'),
  }
  return answerOf(0, 'success', found)
}

/** The newest ones; with `beforeId` those that came before that comment. */
export async function fetchPostComments(params: JsonRecord): Promise<ApiResult> {
  const from = params.beforeId ? `?beforeId=${pathSegment(params.beforeId)}` : ''
  const answer = await callServerAPI(`${postPath(params)}/comments${from}`, {}, 'GET')
  if (answer.result.code !== 0) return answer
  const { data } = answer.result
  const list = listOf(data).map(normalizeComment)
  return answerOf(0, 'success', Array.isArray(data) ? list : { ...(data as object), list })
}

export const addPostComment = (params: JsonRecord): Promise<ApiResult> =>
  callServerAPI(`${postPath(params)}/comments`, {
    content: params.content,
    parentId: params.parentId || params.replyTo || null,
    replyToUserId: params.replyToUserId || null,
    formKey: params.formKey,
  } satisfies Record<Exclude<keyof PostCalls['addComment'], 'postId'> | 'replyToUserId', unknown>)
