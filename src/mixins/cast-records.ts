import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { openSavedRecord } from '@/utils/charts/record-reopen'
import { asSavedRecord } from '@/utils/records/saved-records'
import type { CaseKey } from '@/utils/cases/case-registry'
import { historyEntryOfKey, type HistoryKey } from '@/utils/records/history-registry'
import {
  getHistoryRecords,
  keepHistoryRecord,
  removeHistoryRecord,
  removeHistoryRecords,
  sortRecordsNewestFirst,
  type HistoryRecord,
} from '@/utils/records/history-storage'
import { currentAccountId } from '@/utils/storage/safe-storage'
import { recordChanges } from './record-changes'

/** A cast, and the list in which it stands. */
export interface CastRecord extends HistoryRecord {
  /** Some pages list their cases in the same way. */
  storageKey: HistoryKey | CaseKey
}

/**
 * What a casting page keeps and shows of earlier casts, from one list or from several joined. `CastRecordList` draws
 * them; a cast is kept and opened by
 *
 *   this.openRecord(this.keepRecord('baziHistory', record, ['timestamp', 'gender', 'sect']))
 */
export const castRecords = (...keys: HistoryKey[]) =>
  defineComponent({
    mixins: [recordChanges],
    data: () => ({
      /** Newest first. */
      historyList: [] as CastRecord[],
      /** All of them in place of the newest few. */
      showHistoryList: false,
    }),
    onShow() {
      this.loadHistory()
    },
    methods: {
      onRecordsChanged(): void {
        this.loadHistory()
      },
      loadHistory(): void {
        const lists = keys.map((storageKey) =>
          getHistoryRecords(storageKey).map((record) => ({ ...record, storageKey })),
        )
        this.historyList = lists.length === 1 ? lists[0]! : sortRecordsNewestFirst(lists.flat())
      },
      toggleHistory(): void {
        this.showHistoryList = !this.showHistoryList
      },
      /**
       * Answers the cast as it stands in the list. One that is equal in the fields and has the same name, or matter, is
       * renewed: it keeps its id, its AI chat and its case. Without fields each cast is a record of its own.
       */
      keepRecord(
        storageKey: HistoryKey,
        record: HistoryRecord,
        equalFields: readonly string[] = [],
      ): CastRecord {
        const kept = keepHistoryRecord(storageKey, record, equalFields)
        this.loadHistory()
        // A full device still shows the chart, which then belongs to no record.
        return { ...(kept ?? { ...record, id: undefined }), storageKey }
      },
      /** True when its chart opens. */
      openRecord(record: CastRecord): boolean {
        return openSavedRecord(asSavedRecord(historyEntryOfKey(record.storageKey)!, record))
      },
      /** Asks first. True when the cast is gone. */
      async deleteRecord(record: CastRecord, called = '排盘记录'): Promise<boolean> {
        const question = { title: '确认删除', content: `确定要删除这条${called}吗？` }
        return this.removeWhenSure(question, () => {
          const { storageKey, ...stored } = record
          return removeHistoryRecord(storageKey, stored)
        })
      },
      /** Asks first. True when the list is empty. */
      async clearHistory(storageKey: HistoryKey): Promise<boolean> {
        const typeName = historyEntryOfKey(storageKey)?.typeName ?? ''
        const question = { title: '清空记录', content: `确定清空所有${typeName}排盘记录吗？` }
        return this.removeWhenSure(question, () => removeHistoryRecords(storageKey, () => true))
      },
      async removeWhenSure(
        question: { title: string; content: string },
        remove: () => HistoryRecord[] | null,
      ): Promise<boolean> {
        const account = currentAccountId()
        const { confirm } = await feedback.modal(question)
        // Somebody else's list may have a record with this id too.
        if (!confirm || currentAccountId() !== account) return false
        const removed = remove()
        this.loadHistory()
        feedback.toast(removed ? { title: '已删除', icon: 'success' } : '删除失败，请稍后重试')
        return removed !== null
      },
    },
  })
