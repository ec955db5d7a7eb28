import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { shareMixin } from '@/mixins/share'
import { yaoNames } from '@/utils/methods/hexagram-lines'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { castTimeText } from '@/utils/records/cast-time'
import { withReadings } from '@/utils/sharing/share-readings'
import { figure } from './figure'

/** What people do with the hexagram. */
export const actions = defineComponent({
  mixins: [figure, shareMixin],
  methods: {
    caseOfChart(): CaseOfChart | null {
      if (!this.result) return null
      const { hexName, duanyuText } = this.result
      const { matter, mode, inner, outer, moving } = this
      const judgment = `${hexName} ${yaoNames[moving - 1]}：${duanyuText}`.trim()
      return {
        storageKey: 'yicuojinCaseList',
        caseDraft: { matter, judgment },
        baseData: {
          type: 'yicuojin_case',
          dateStr: castTimeText(this.paipanTime),
          mode,
          hexName,
          inner,
          outer,
          moving,
        },
      }
    },
    onAiAnalyze(): void {
      openAiChat('yicuojin')
    },
    getAiPanData(): JsonRecord | null {
      if (!this.result) return null
      const { matter, mode, inner, outer, moving } = this
      const { hexName, duanyuText } = this.result
      return { type: 'yicuojin', typeName: '一撮金', matter, mode, inner, outer, moving, hexName, duanyuText }
    },
    /** In words, for whoever opens a shared link. */
    shareState(): JsonRecord {
      return withReadings(
        {
          事项: this.matter,
          时间: castTimeText(this.paipanTime),
          主卦: this.result?.hexName,
          动爻: yaoNames[this.moving - 1],
          断语: this.result?.duanyuText,
        },
        '断语',
      )
    },
  },
})
