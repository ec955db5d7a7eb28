import { readPostDetail, type PostDetail } from '@contracts/community/post'
import { answerTo } from '@/services/api/answer-to'
import { apiClient } from '@/services/api/cloud-adapter'
import type { ComputeError } from '@/services/api/compute-api'
import { failureText } from '@/services/charts/failure-text'

/** `isGone`: the server has no such post for this reader, and asking again won't help. */
export type FoundPost = { detail: PostDetail } | { problem: string; isGone: boolean }

const ask = (postId: string) =>
  apiClient.callFunction({ name: 'community', data: { action: 'getPostDetail', data: { postId } } })

/** Never rejects. */
export async function fetchPost(postId: string): Promise<FoundPost> {
  try {
    return { detail: await answerTo(() => ask(postId), readPostDetail) }
  } catch (error) {
    return { problem: failureText(error), isGone: (error as ComputeError).statusCode === 404 }
  }
}
