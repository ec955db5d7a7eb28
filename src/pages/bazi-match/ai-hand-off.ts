import type { JsonRecord } from '@contracts/read'
import { relationText } from '@contracts/relation'
import { defineComponent } from 'vue'
import { pageChat } from '@/mixins/page-chat'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { setByPath } from '@/utils/set-by-path'
import { matching } from './matching'
import { genderSign } from '@/utils/people/genders'

/** The AI page lies above this one: it takes both births from here, and brings the chat back after each answer. */
export const aiHandOff = defineComponent({
  mixins: [matching, pageChat],
  methods: {
    onAiAnalyze(): void {
      openAiChat('bazi-match')
    },
    getAiPanData(): JsonRecord | null {
      const { nameA, nameB, fullA, fullB, birthTimeA, birthTimeB, matchName } = this
      const { oldResult, newResult, finalResult } = this
      if (!fullA || !fullB) return null
      return {
        type: 'bazi-match',
        typeName: '八字合婚',
        title: `${nameA} · ${nameB}`,
        persons: [
          { side: '甲方', gender: genderSign(this.genderA), birthTime: birthTimeA, bazi: fullA },
          { side: '乙方', gender: genderSign(this.genderB), birthTime: birthTimeB, bazi: fullB },
        ],
        matchName: [relationText(oldResult?.relation ?? null), matchName].filter(Boolean).join('，'),
        finalResult,
        oldResult,
        newResult,
      }
    },
    setData(patch: JsonRecord): void {
      setByPath(this, patch)
    },
  },
})
