import { readPostDetail, type PostDetail } from '@contracts/community/post'
import { requireAnswer } from '@/services/api/ask-server'
import type { ComputeError } from '@/services/api/compute-api'
import { failureText } from '@/services/charts/failure-text'

/** `isGone`: the server has no such post for this reader, and asking again won't help. */
export type FoundPost = { detail: PostDetail } | { problem: string; isGone: boolean }

/** Never rejects. */
export async function fetchPost(postId: string): Promise<FoundPost> {
  try {
    return { detail: await requireAnswer('community', 'getPostDetail', readPostDetail, { postId }) }
  } catch (error) {
    return { problem: failureText(error), isGone: (error as ComputeError).statusCode === 404 }
  }
}
