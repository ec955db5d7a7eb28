import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { shareMixin } from '@/mixins/share'
import { snapshotMixin } from '@/mixins/snapshot'
import { yuzhishuResultUrl } from '@/utils/methods/yuzhishu'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { withReadings } from '@/utils/sharing/share-readings'
import { reading } from './reading'

/** What people do with the reading. */
export const actions = defineComponent({
  mixins: [reading, shareMixin, snapshotMixin],
  onShareAppMessage() {
    const title = this.result ? `预知术 - ${this.result.entry.title}` : '预知术'
    // Whoever opens it has no such record.
    return { title, path: yuzhishuResultUrl({ ...this.record, id: '', historyId: '' }) }
  },
  methods: {
    caseOfChart(): CaseOfChart | null {
      if (!this.result) return null
      const { entry, cast, source } = this.result
      const { matter, method, dateStr, historyRecordId } = this
      return {
        storageKey: 'yuzhishuCaseList',
        caseDraft: { matter, judgment: entry.interpretation || entry.exposition },
        baseData: {
          type: 'yuzhishu_case',
          title: entry.title,
          ...cast,
          method,
          dateStr,
          ...(historyRecordId === '' ? {} : { historyRecordId }),
          entryIndex: entry.index,
          sourceHash: source.sha256,
        },
      }
    },
    onAiAnalyze(): void {
      openAiChat('yuzhishu')
    },
    getAiPanData(): JsonRecord | null {
      if (!this.result) return null
      const { cast, first, second, hexagram, entry, source } = this.result
      const { matter, dateStr, method } = this
      return {
        type: 'yuzhishu',
        typeName: '预知术',
        title: entry.title,
        matter,
        dateStr,
        method,
        cast,
        first,
        second,
        hexagram,
        entry,
        source: { title: source.name, sha256: source.sha256 },
      }
    },
    /** In words, for whoever opens a shared link. */
    shareState(): JsonRecord {
      if (!this.result) return {}
      const { first, second, entry } = this.result
      return withReadings(
        {
          事项: this.matter,
          时间: this.dateStr,
          卦名: entry.title,
          取数: `上${first.name}下${second.name}，第${entry.line}爻`,
          诗: entry.poem,
          演: entry.exposition,
          解签: entry.interpretation,
        },
        '解签',
        '诗',
        '演',
      )
    },
  },
})
