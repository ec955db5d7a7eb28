import type { Post } from '@contracts/community/post'
import { minChinese, countHanChars, type PublishPrefill } from '@/utils/cases/publish-prefill'
import { blocksOfText, htmlOfBlocks, postBlocks, textOfBlocks } from '@/utils/community/post-blocks'

export interface PostForm {
  category: string
  title: string
  htmlContent: string
  /** Addresses of uploaded pictures. */
  images: string[]
  isPaid: boolean
  /** Yuan. */
  price: number | null
  /** The chart method of a case, "" for other posts. */
  caseTool: string
}

export const emptyForm = (): PostForm => ({
  category: 'bazi',
  title: '',
  htmlContent: '',
  images: [],
  isPaid: true,
  price: null,
  caseTool: '',
})

export const formOfPost = (post: Post): PostForm => ({
  category: post.category,
  title: post.title,
  // Posts from before there were pictures between the lines have no HTML.
  htmlContent: post.htmlContent || htmlOfBlocks(blocksOfText(post.content)),
  images: post.images,
  isPaid: post.isPaid,
  price: post.price || null,
  caseTool: post.caseTool,
})

export const formOfCase = ({ title, content, category, tool }: PublishPrefill): PostForm => ({
  ...emptyForm(),
  title: title || '',
  htmlContent: htmlOfBlocks(blocksOfText(content)),
  category: category || 'bazi',
  caseTool: tool || '',
})

export const textOfForm = ({ htmlContent }: PostForm, serverUrl: string): string =>
  textOfBlocks(postBlocks(htmlContent, serverUrl)).trim()

/** What keeps the post from being sent, in words for its author; "" when nothing does. */
export function obstacle({ title, isPaid, price }: PostForm, content: string, isAgreed: boolean): string {
  if (!isAgreed) return '请先阅读并同意用户协议和隐私政策'
  if (!title.trim() || !content) return '请先填写标题与内容'
  const count = countHanChars(content)
  if (count < minChinese) return `案例内容需至少${minChinese}个汉字，当前${count}字`
  if (isPaid && !(price && price > 0)) return '请设置有效价格'
  return ''
}
