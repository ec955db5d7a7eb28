import type { JinkuePositionKey } from '@contracts/jinkue'
import { defineComponent } from 'vue'
import { failureText } from '@/services/charts/failure-text'
import { askJinkuePage } from '@/services/methods/jinkue'
import { reading } from './reading'

const shortOnly = '扩展知识库暂不可用，当前显示本课基础释义'

/** What a spirit or a motion means where it stands. */
export const signDetails = defineComponent({
  mixins: [reading],
  data: () => ({ showShenshaModal: false, shenshaModalTitle: '', shenshaModalLines: [] as string[] }),
  methods: {
    async openJinkuePageDetail(
      kind: 'motion' | 'shensha',
      name: string,
      position: JinkuePositionKey,
    ): Promise<void> {
      const isWanted = this.expectAnswer('detail')
      const preview = this.jinkuePublicDetails[kind]?.[position]?.[name]
      Object.assign(this, {
        showShenshaModal: true,
        shenshaModalTitle: preview?.title || name,
        shenshaModalLines: preview?.lines ?? ['资料加载中…'],
      })
      try {
        const { value, knowledgeAvailable } = await askJinkuePage('details', { data: this.jinkuePageData })
        const detail = value[kind]?.[position]?.[name]
        if (!detail) throw new Error('该课位资料不完整，请重试')
        if (!isWanted()) return
        this.shenshaModalTitle = detail.title || name
        this.shenshaModalLines = knowledgeAvailable ? detail.lines : [...detail.lines, shortOnly]
      } catch (error) {
        if (isWanted() && !preview) this.shenshaModalLines = [failureText(error, '资料加载失败，请重试')]
      }
    },
    onCloseShenshaModal(): void {
      this.dropAnswers('detail')
      this.showShenshaModal = false
    },
  },
})
