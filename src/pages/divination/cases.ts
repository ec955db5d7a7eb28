import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { events } from '@/host/events'
import { feedback } from '@/host/feedback'
import { ownRecord } from '@/mixins/own-record'
import { startCaseSave, type CaseSaved } from '@/utils/cases/case-flow'
import { readCases, writeCases, type CaseRecord } from '@/utils/cases/case-registry'
import { askToDeleteCase } from '@/utils/cases/delete-case'
import { keepNewestCases, usedIn } from '@/utils/cases/keep-newest'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import { canonicalJson } from '@/utils/json'
import { freeId, saveHistoryRecord, sortRecordsNewestFirst } from '@/utils/records/history-storage'
import { caseKeyOf, oracleNames, type OracleType } from './oracles'
import { reading } from './reading'

/** Plain casts that a method keeps. What somebody wrote about one stays beyond them. */
const mostCasts = 50

const noWords = () => ({ matter: '', judgment: '', feedback: '' })

const isEqualCast = (stored: CaseRecord, cast: { displayText: string; resultData: JsonRecord }): boolean =>
  stored.displayText === cast.displayText &&
  canonicalJson(stored.resultData) === canonicalJson(cast.resultData)

/** Every result is a case from the start; the user may add his words to it, and comes back to it by the list. */
export const cases = defineComponent({
  mixins: [reading, ownRecord({ key: '', isOwn: () => false })],
  data: () => ({
    type: 'shenmiao',
    showHistoryList: false,
    historyList: [] as CaseRecord[],
    /** Of the reopened case. */
    caseForm: noWords(),
    /** When the shown result was cast, and what it is called in the list. */
    castTimestamp: 0,
    displayText: '',
  }),
  created() {
    events.on('case-flow:saved', this.onCaseRenumbered)
  },
  beforeUnmount() {
    events.off('case-flow:saved', this.onCaseRenumbered)
  },
  onShow() {
    this.loadHistory()
  },
  methods: {
    setType(type: string): void {
      this.type = type
      this.historyStorageKey = caseKeyOf(type)
    },
    /** The shown result belongs to this case, with its chat; to none without one. */
    linkCase(record: CaseRecord | null): void {
      this.takeRecord(record?.id)
      this.savedCaseId = record?.id ?? null
      this.castTimestamp = Number(record?.timestamp) || 0
      this.displayText = String(record?.displayText ?? '')
      const { matter = '', judgment = '', feedback: outcome = '' } = record ?? {}
      this.caseForm = { matter, judgment, feedback: outcome }
    },
    /** The server may keep a saved case under another id. */
    onCaseRenumbered({ storageKey, id, previousId }: CaseSaved): void {
      if (storageKey !== this.historyStorageKey || String(previousId) !== String(this.savedCaseId)) return
      this.savedCaseId = id
      this.historyRecordId = String(id)
    },
    /** Answers when it was cast, by which the history finds the case again. `openedAt`: in the page's address. */
    autoSaveDivinationCase(
      type: OracleType,
      displayText: string,
      resultData: JsonRecord,
      openedAt = 0,
    ): number {
      const key = caseKeyOf(type)
      const stored = readCases(key)
      const time = formatDateTimeMinute()
      const isUsed = usedIn(key)
      const ofMinute = stored.filter(
        (each) => each.createTime === time && isEqualCast(each, { displayText, resultData }),
      )
      // Opening a page again, or tapping twice, is no other cast. But the next client of the minute may have the same
      // result, and what somebody has written to it or asked about it belongs to him alone.
      const equal =
        ofMinute.find((each) => openedAt && each.openedAt === openedAt) ??
        ofMinute.find((each) => !isUsed(each))
      if (equal) {
        this.linkCase(equal)
        return Number(equal.timestamp)
      }
      const timestamp = freeId(stored)
      const record: CaseRecord = {
        id: String(timestamp),
        timestamp,
        resultType: type,
        resultData,
        displayText,
        ...(openedAt && { openedAt }),
        ...noWords(),
        createTime: time,
        updateTime: time,
      }
      const isKept = writeCases(key, keepNewestCases(key, [record, ...stored], mostCasts))
      if (!isKept) feedback.toast('排盘结果已生成，历史记录保存失败')
      this.linkCase(isKept ? record : null)
      Object.assign(this, { castTimestamp: timestamp, displayText })
      this.loadHistory()
      return timestamp
    },
    /** `matter`: what was typed. Other phones have the history, but not the cases. */
    saveToHistory(
      type: string,
      number: number,
      text: string,
      dizhi: string,
      time: number,
      matter?: string,
    ): void {
      const record = { id: time, type, number, text, dizhi, time, ...(matter ? { matter } : {}) }
      saveHistoryRecord('divination_history', record, mostCasts)
    },
    loadHistory(): void {
      this.historyList = sortRecordsNewestFirst(readCases(this.historyStorageKey))
    },
    toggleHistory(): void {
      this.showHistoryList = !this.showHistoryList
    },
    async deleteHistoryRecord({ id }: Pick<CaseRecord, 'id'>): Promise<boolean> {
      if (!(await askToDeleteCase(this.historyStorageKey, id))) return false
      if (String(id) === String(this.savedCaseId)) {
        // Its result still stands on the page, and may be saved once more.
        const { castTimestamp, displayText } = this
        this.linkCase(null)
        Object.assign(this, { castTimestamp, displayText })
      }
      this.loadHistory()
      return true
    },
    saveCase(type: OracleType, resultData: JsonRecord): void {
      const { displayText, caseForm } = this
      const { matter, judgment, feedback: outcome } = caseForm
      startCaseSave(
        {
          tool: type,
          typeName: oracleNames[type],
          storageKey: caseKeyOf(type),
          savedCaseId: this.savedCaseId,
          caseDraft: { matter: matter || displayText, judgment, feedback: outcome },
          baseData: {
            timestamp: this.castTimestamp || Date.now(),
            resultType: type,
            resultData,
            displayText,
          },
        },
        (id) => {
          this.savedCaseId = id
          this.historyRecordId = String(id)
        },
      )
    },
  },
})
