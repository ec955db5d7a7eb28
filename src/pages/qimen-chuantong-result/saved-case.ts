import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { leansOn } from '@/mixins/leans-on'
import { head } from '@/mixins/qimen/head'
import { findSavedCase } from '@/utils/cases/case-flow'
import { plateNameOf } from './plate-names'
import { genderTitle } from '@/utils/people/genders'

const caseKey = 'qimenChuantongCaseList'

/** The case of the chart on the page. */
export const savedCase = defineComponent({
  mixins: leansOn(head),
  data: () => ({ caseForm: { matter: '', judgment: '', feedback: '' } }),
  watch: {
    // It changes with each chart, once all stands that a case is known by.
    dateStr() {
      this.loadSavedCase()
    },
  },
  methods: {
    /** Two clients may ask within one minute, and one moment may be cast on both plates. */
    caseBase(): JsonRecord {
      const { dateStr, gender, panType, schoolType, qiJu, customJu, jiGong, anGan, feiGongMode } = this
      return {
        type: 'qimen_chuantong_case',
        historyRecordId: this.findOwnRecord()?.id,
        dateStr,
        ...this.moment,
        gender: genderTitle(gender),
        panType,
        schoolType,
        qiJu,
        customJu,
        jiGong,
        anGan,
        feiGongMode,
        chartInfo: this.chartInfo,
      }
    },
    loadSavedCase(): void {
      const found = this.hasChart ? findSavedCase(caseKey, this.caseBase()) : null
      const { matter = '', judgment = '', feedback = '' } = found ?? {}
      this.savedCaseId = found?.id ?? null
      this.caseForm = { matter, judgment, feedback }
      // What was typed on this page since then is newer.
      this.matter ||= matter
    },
    caseOfChart(): CaseOfChart {
      return {
        typeName: `${plateNameOf(this)}奇门`,
        storageKey: caseKey,
        caseDraft: { ...this.caseForm, matter: this.matter || this.caseForm.matter },
        baseData: this.caseBase(),
      }
    },
  },
})
