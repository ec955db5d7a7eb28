import type { JinkueDunfaAssist, JinkueDunfaView } from '@contracts/jinkue'
import { defineComponent } from 'vue'
import { lateAnswers } from '@/mixins/late-answers'
import { pageFailureText } from '@/services/charts/failure-text'
import { fetchStepVerdicts } from '@/services/methods/jinkue'
import { lesson } from './lesson'

const methods = [
  { key: 'renyuan', label: '人元再遁' },
  { key: 'sangan', label: '三干再遁' },
  { key: 'shuangjiang', label: '双将法' },
  { key: 'yishen', label: '移神法' },
  { key: 'huanjiang', label: '换将法' },
  { key: 'tianqi', label: '测天气' },
]

/** The same cast goes on to one of these before it begins again. */
const mostIterations = 11

/** Further lessons from the same cast, for those who ask in the same hour and from the same side. */
export const stepMethods = defineComponent({
  mixins: [lesson, lateAnswers],
  data: () => ({
    activeDunfa: '',
    dunfaIteration: 1,
    serverDuanyu: [] as JinkueDunfaAssist['matchedDuanyu'],
    dunfaLoading: false,
    dunfaError: '',
  }),
  computed: {
    /** A method that no book explains has no view, and no button. */
    dunfaMethods(): { key: string; label: string }[] {
      return methods.filter(({ key }) => this.dunfaViews[key])
    },
    /** Always one of the lesson on the page, also after a step to another hour. */
    dunfaView(): JinkueDunfaView | undefined {
      return this.dunfaViews[this.activeDunfa]?.[this.dunfaIteration]
    },
  },
  methods: {
    doDunfa(method: string): void {
      if (method === this.activeDunfa) return this.closeDunfa()
      Object.assign(this, { activeDunfa: method, dunfaIteration: 1 })
      void this.fetchDunfaVerdicts()
    },
    doDunfaNext(): void {
      this.dunfaIteration = (this.dunfaIteration % mostIterations) + 1
      void this.fetchDunfaVerdicts()
    },
    closeDunfa(): void {
      this.activeDunfa = ''
      void this.fetchDunfaVerdicts()
    },
    /** What books say of the step; the step itself is there already. */
    async fetchDunfaVerdicts(): Promise<void> {
      const isWanted = this.expectAnswer('dunfa')
      Object.assign(this, { serverDuanyu: [], dunfaError: '', dunfaLoading: Boolean(this.dunfaView) })
      if (!this.dunfaView) return
      try {
        const { matchedDuanyu } = await fetchStepVerdicts(this.dunfaView.assist)
        if (isWanted()) this.serverDuanyu = matchedDuanyu
      } catch (error) {
        if (isWanted()) this.dunfaError = pageFailureText(error, '遁法扩展资料加载失败，可点击重试')
      } finally {
        if (isWanted()) this.dunfaLoading = false
      }
    },
  },
})
