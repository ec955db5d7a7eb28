import type { Post, PostDetail } from '@contracts/community/post'
import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import { lateAnswers } from '@/mixins/late-answers'
import { restBaseUrl } from '@/services/api/api-base'
import { tellServer } from '@/services/api/ask-server'
import { fetchPost } from '@/services/community/posts'
import { hasLoginToken, redirectToLogin } from '@/utils/account/login-gate'
import { blocksOfText, postBlocks, type PostBlock } from '@/utils/community/post-blocks'

/** Whom the server lets read the text. It sends none to others. */
export const canViewContent = ({ post, hasPurchased, isAuthor, isAdmin }: PostDetail): boolean =>
  isAdmin || !post.isPaid || isAuthor || hasPurchased

const blocksOf = ({ htmlContent, content }: Post): PostBlock[] =>
  htmlContent ? postBlocks(htmlContent, restBaseUrl()) : content ? blocksOfText(content) : []

/** The post as this reader gets it. */
export const article = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    postId: '',
    /** Null until the first answer is there; what stood stays when a later one fails, unless the post is gone. */
    detail: null as PostDetail | null,
    problem: '',
    isGone: false,
    isGuest: true,
  }),
  computed: {
    canView(): boolean {
      return this.detail !== null && canViewContent(this.detail)
    },
    /** Also empty right after a purchase, until the text has come. */
    blocks(): PostBlock[] {
      return this.detail && this.canView ? blocksOf(this.detail.post) : []
    },
  },
  methods: {
    async loadPostDetail(): Promise<void> {
      const isWanted = this.expectAnswer('post')
      const isFirst = this.detail === null
      this.problem = ''
      const found = await fetchPost(this.postId)
      if (!isWanted()) return
      if ('detail' in found) {
        this.detail = found.detail
        if (isFirst) void tellServer('community', 'increaseViewCount', { postId: this.postId }, '')
      } else {
        this.problem = found.problem
        this.isGone = found.isGone
        if (found.isGone) this.detail = null
      }
    },
    /** True when somebody is signed in; else he is asked to, and led back to this post. */
    requireLogin(): boolean {
      if (hasLoginToken()) return true
      const { route, options } = pages.of(this)!
      redirectToLogin('请先登录', `/${route}?id=${options.id}`)
      return false
    },
  },
})
