import { readPostComments, type PostComment } from '@contracts/community/post'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import type { PageQuery } from '@/host/pages'
import { unsavedWork } from '@/mixins/unsaved-work'
import { askServer, tellServer } from '@/services/api/ask-server'
import { newFormKey } from '@/utils/random-text'
import { typedSince } from '@/utils/typed-since'
import { dropDraft, findDraft, keepDraft } from '@/utils/storage/form-drafts'
import { captureSession } from '@/utils/storage/safe-storage'
import { article } from './article'

interface CommentDraft {
  commentText: string
  replyTo: PostComment | null
  commentKey: string
}

const draftTarget = (postId: string) => `comment:${postId}`

/** The newest comments behind those that were shown, unless more have come between than one answer holds. */
function withNewest(known: PostComment[], newest: PostComment[]): PostComment[] {
  const first = newest[0]?.id ?? Infinity
  return known.some(({ id }) => id >= first) ? [...known.filter(({ id }) => id < first), ...newest] : newest
}

/** What readers say, and what this one is about to say. That outlives the back key and a closed app. */
export const discussion = defineComponent({
  mixins: [article, unsavedWork],
  data: () => ({
    commentText: '',
    /** The comment that is being answered. */
    replyTo: null as PostComment | null,
    isSending: false,
    isLoadingComments: false,
    haveCommentsFailed: false,
    /** A comment that is sent again after a lost answer stays one comment. */
    commentKey: newFormKey(),
  }),
  computed: {
    /** Long conversations come from their end. None at all means that they didn't come with the post. */
    hasEarlierComments(): boolean {
      const { comments = [], post } = this.detail ?? {}
      return comments.length < (post?.commentCount ?? 0)
    },
    commentDraft(): CommentDraft {
      const { commentText, replyTo, commentKey } = this
      return { commentText, replyTo, commentKey }
    },
  },
  watch: {
    commentDraft(form: CommentDraft) {
      const [target, { account }] = [draftTarget(this.postId), captureSession()]
      if (form.commentText.trim()) keepDraft(target, account, { start: '', form })
      else dropDraft(target, account)
    },
  },
  onLoad({ id = '' }: PageQuery) {
    Object.assign(this, findDraft<CommentDraft>(draftTarget(id), captureSession().account)?.form)
  },
  methods: {
    hasUnsavedWork(): boolean {
      return this.commentText.trim() !== ''
    },
    onWorkGivenUp() {
      dropDraft(draftTarget(this.postId), captureSession().account)
    },
    onReplyComment(comment: PostComment) {
      if (this.requireLogin()) this.replyTo = comment
    },
    onCancelReply() {
      this.replyTo = null
    },
    async onSendComment() {
      const { postId, commentText: content, replyTo, commentKey: formKey } = this
      if (!this.requireLogin() || this.isSending) return
      if (!content.trim()) return feedback.toast('请输入评论内容')
      this.isSending = true
      const refusal = await tellServer(
        'community',
        'addComment',
        { postId, content, parentId: replyTo?.id ?? null, formKey },
        '评论失败',
      )
      this.isSending = false
      if (refusal) return feedback.toast(refusal)
      feedback.toast({ title: '评论成功', icon: 'success' })
      Object.assign(this, { commentText: typedSince(content, this.commentText), commentKey: newFormKey() })
      if (this.replyTo === replyTo) this.replyTo = null
      this.detail!.post.commentCount += 1
      await this.loadComments()
    },
    /** The newest, or those before one. */
    async loadComments(beforeId?: number) {
      const isWanted = this.expectAnswer('comments')
      this.isLoadingComments = true
      const which = { postId: this.postId, beforeId }
      const found = await askServer('community', 'getComments', readPostComments, which)
      if (!isWanted() || !this.detail) return
      this.isLoadingComments = false
      this.haveCommentsFailed = !found
      if (!found) return
      const { comments, post } = this.detail
      this.detail.comments = beforeId ? [...found.list, ...comments] : withNewest(comments, found.list)
      post.commentCount = found.total
    },
    loadEarlierComments() {
      if (!this.isLoadingComments) void this.loadComments(this.detail?.comments[0]?.id)
    },
  },
})
