import { defineComponent } from 'vue'
import type { CastRecordsPage } from '@/components/chart/cast-record-list.vue'
import type { CastRecord } from '@/mixins/cast-records'
import { readCases } from '@/utils/cases/case-registry'
import { askToDeleteCase } from '@/utils/cases/delete-case'
import { openSavedRecord } from '@/utils/charts/record-reopen'
import { tiebanCaseKey } from '@/utils/methods/tieban'
import { sortRecordsNewestFirst } from '@/utils/records/history-storage'
import { casting } from './casting'

/** The charts that the user wrote about. They open again, also when their cast was cleared away. */
export const savedCases = defineComponent({
  mixins: [casting],
  data: () => ({ showCases: false }),
  computed: {
    cases(): CastRecordsPage {
      // Read anew whenever the casts are: another login has other cases too.
      void this.historyList
      return {
        historyList: sortRecordsNewestFirst(readCases(tiebanCaseKey)).map((each) => ({
          ...each,
          storageKey: tiebanCaseKey,
        })),
        showHistoryList: this.showCases,
        toggleHistory: () => (this.showCases = !this.showCases),
        openRecord: this.openCase,
        deleteRecord: this.deleteCase,
      }
    },
  },
  methods: {
    openCase(saved: CastRecord): boolean {
      const cast = this.historyList.find(({ id }) => String(id) === String(saved.historyRecordId))
      return cast ? this.openRecord(cast) : openSavedRecord({ ...saved, type: 'tieban', id: undefined })
    },
    async deleteCase({ id }: CastRecord): Promise<boolean> {
      const isGone = await askToDeleteCase(tiebanCaseKey, id!)
      this.loadHistory()
      return isGone
    },
  },
})
