import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { pageChat } from '@/mixins/page-chat'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { setByPath } from '@/utils/set-by-path'
import { finding } from './finding'

/** More of them say nothing new to a model. */
const mostDays = 20

/** The AI page lies above this one: it takes the found days from here, and brings the chat back after each answer. */
export const aiHandOff = defineComponent({
  mixins: [finding, pageChat],
  computed: {
    /** The next client may ask for the same days. */
    talkOf(): string {
      return String(this.searchedAt)
    },
  },
  watch: {
    /** Other days, another conversation. */
    results() {
      this.aiChatHistory = []
    },
  },
  methods: {
    onAiAnalyze(): void {
      openAiChat('zeri')
    },
    getAiPanData(): JsonRecord | null {
      if (!this.searchDone || !this.results.length) return null
      const { resultsTitle: title, aiInput: input, results } = this
      // Twelve hours of each day would push the later days out.
      const days = results.slice(0, mostDays).map(({ shichenList, ...day }) => ({
        ...day,
        jiShi: shichenList.flatMap(({ name, isJi, chongPerson }) => (isJi && !chongPerson ? name : [])),
      }))
      return { type: 'zeri', typeName: '择日', title, input, days }
    },
    setData(patch: JsonRecord): void {
      setByPath(this, patch)
    },
  },
})
