import type { YapaiRequest, YapaiRoundResult } from '@contracts/yapai'
import { defineComponent } from 'vue'
import { askFor } from '@/components/form/ask-for'
import { feedback } from '@/host/feedback'
import { countYapai } from '@/services/methods/yapai'
import { draws } from './draws'

/** The two ways to three results without dominoes: three numbers, or one long one that is cut. */
export const numbers = defineComponent({
  mixins: [draws],
  data: () => ({
    method: 'domino' as 'domino' | 'flex1' | 'flex2',
    flexInput1: null as number | null,
    flexInput2: null as number | null,
    flexInput3: null as number | null,
    flexLongInput: '',
    flexSplit1: null as number | null,
    flexSplit2: null as number | null,
  }),
  watch: {
    method: 'startOver',
    // Counted anew with one tap.
    asked() {
      if (this.method !== 'domino') this.startOver()
    },
    flexInput1: 'startOver',
    flexInput2: 'startOver',
    flexInput3: 'startOver',
    flexLongInput: 'startOver',
    flexSplit1: 'startOver',
    flexSplit2: 'startOver',
  },
  methods: {
    async onMethod(method: 'domino' | 'flex1' | 'flex2'): Promise<void> {
      const isLost = this.method === 'domino' && this.drawn > 0
      const question = { title: '换起课方式', content: `已经抽的${this.drawn}次会作废`, confirmText: '换' }
      if (isLost && !(await feedback.modal(question)).confirm) return
      this.method = method
    },
    async calculateFlex1(): Promise<void> {
      if (!this.hasQuestion()) return
      const { flexInput1: n1, flexInput2: n2, flexInput3: n3 } = this
      // An empty field stood for 1 once, which is the best level of all: a sign that nobody drew.
      if (!n1 || !n2 || !n3) return askFor(this, n1 ? (n2 ? '第三数' : '第二数') : '第一数', '请报出三个数字')
      await this.flexOnServer({ action: 'flex1', n1, n2, n3, view: 'flex-v1' })
    },
    async calculateFlex2(): Promise<void> {
      if (!this.hasQuestion()) return
      const longNum = this.flexLongInput
      const s1 = this.flexSplit1 || 2
      const s2 = this.flexSplit2 || 5
      if (s1 >= s2) return feedback.toast('第二分割位要在第一分割位之后')
      if (longNum.length <= s2) return feedback.toast(`请输入超过${s2}位的数字串`)
      await this.flexOnServer({ action: 'flex2', longNum, s1, s2, view: 'flex-v1' })
    },
    flexOnServer(request: Extract<YapaiRequest, { view: 'flex-v1' }>): Promise<boolean> {
      const use = (results: YapaiRoundResult[]) => Object.assign(this, { results, round: 3 })
      return this.take(() => countYapai(request), use, '起课失败，请检查网络')
    },
  },
})
