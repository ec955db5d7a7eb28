import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import { startCaseSave, withHelp, type CaseSaveRequest } from '@/utils/cases/case-flow'
import { caseEntryOfKey } from '@/utils/cases/case-registry'

/** What a page says of its chart when it is saved as a case. */
export interface CaseOfChart extends Omit<CaseSaveRequest, 'savedCaseId' | 'tool' | 'typeName'> {
  /** Only where one list holds several kinds. */
  typeName?: string
}

interface ChartPage {
  /** Null while there is no chart. */
  caseOfChart?(): CaseOfChart | null
  /** Where the user can step to other charts: a case of one must find it again, so it gets a record. */
  recordShown?(): void
}

/** The button "保存案例" of a result page, which tells its case as `caseOfChart()`. */
export const chartCase = defineComponent({
  data: () => ({
    /** The case and AI pages read it by name. */
    savedCaseId: null as number | string | null,
  }),
  methods: {
    onSaveCase(): void {
      // Not a method of this mixin: several parts of a page bring it along, and the last one's would win.
      const page = this as ChartPage
      page.recordShown?.()
      const told = page.caseOfChart?.()
      if (!told) return
      const { type: tool, typeName } = caseEntryOfKey(told.storageKey)!
      const { savedCaseId } = this
      const caseDraft = withHelp(told.caseDraft, pages.of(this))
      startCaseSave({ tool, typeName, ...told, caseDraft, savedCaseId }, (id) => (this.savedCaseId = id))
    },
  },
})
