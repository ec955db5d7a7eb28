import type { JsonRecord } from '@contracts/read'
import { defineComponent, type ComponentInternalInstance } from 'vue'
import { decodeQuery, pages } from '@/host/pages'
import { findCaseForHistoryRecord, historyRefFromPageOptions, isSameId } from '@/utils/cases/case-matching'
import { readCases } from '@/utils/cases/case-registry'
import { isGiven } from '@/utils/cases/chart-identity'
import { findKnownCast } from '@/utils/cases/chart-of-case'
import { caseListsOfCasts } from '@/utils/cases/record-lists'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import { historyEntryOfKey, type HistoryKey } from '@/utils/records/history-registry'
import { noteOfAssumed } from '@/utils/people/birth'
import { assumedTimeOf } from '@contracts/records/assumed-time'
import {
  createMatterUpdater,
  findHistoryRecords,
  finishTyping,
  freeId,
  getHistoryRecords,
  keepHistoryRecord,
  type HistoryRecord,
} from '@/utils/records/history-storage'
import { setByPath } from '@/utils/set-by-path'
import { currentAccountId } from '@/utils/storage/safe-storage'
import { chartCase } from './chart-case'
import { pageChat } from './page-chat'
import { privateState } from './private-state'

interface OwnRecordOptions<Page> {
  /** Of the method's history list. */
  key: HistoryKey | ''
  /** Further lists whose records open on this page. The page's address says which one. */
  otherKeys?: HistoryKey[]
  /** Whether a record is of the chart on the page, by moment and settings: asked while no record's id is known. */
  isOwn: (page: Page, record: HistoryRecord) => boolean
}

const stateOf = privateState(() => ({
  /** Whose record it is: another account may have one with the same id. */
  account: currentAccountId(),
  writers: new Map<string, ReturnType<typeof createMatterUpdater>>(),
}))

const isAccountSame = (page: { $: ComponentInternalInstance }) => stateOf(page).account === currentAccountId()

/**
 * Which of the user's records a result page shows. What he types there, his case and his AI chat go by its id, which
 * comes with the page's address, by `takeRecord` after a save, or else from the only record that `isOwn` accepts.
 *
 * A page that steps on to another chart calls `leaveRecord` once it holds that chart's moment.
 */
export const ownRecord = <Page>({ key, otherKeys = [], isOwn }: OwnRecordOptions<Page>) =>
  defineComponent({
    mixins: [pageChat, chartCase],
    data: () => ({
      // The case and AI pages read these two by name, and a renumbering by the server changes the second.
      historyStorageKey: key as string,
      historyRecordId: '' as string | number,
      /** Why the birth hour isn't sure, in the words of the form that assumed one; "" when it was told. */
      hourNote: '',
      /** The time that was taken then, "12:00". */
      assumedTime: undefined as string | undefined,
      /** What the person of the chart is to the user. */
      personRole: '',
    }),
    onLoad(query) {
      stateOf(this)
      // From another method's chart of the same birth.
      this.hourNote = noteOfAssumed(decodeQuery(query.assumedTime))
      this.assumedTime = this.hourNote ? decodeQuery(query.assumedTime) : undefined
      this.personRole = decodeQuery(query.role)
      for (const each of [key, ...otherKeys]) {
        const reference = historyRefFromPageOptions(pages.of(this), null, each)
        if (!reference) continue
        this.historyStorageKey = each
        this.takeRecord(reference.id)
      }
    },
    onHide() {
      // A phone may end the app as soon as it is out of sight.
      finishTyping(this.historyStorageKey)
    },
    onUnload() {
      finishTyping(this.historyStorageKey)
    },
    methods: {
      /** The page shows this record from now on, with its case and its chat. */
      takeRecord(id: unknown): void {
        // What was said while the page had no record belongs to the first that it gets.
        if (this.historyRecordId !== '' || !isGiven(id))
          Object.assign(this, { savedCaseId: null, aiChatHistory: [] })
        this.historyRecordId = isGiven(id) ? String(id) : ''
        const record = this.findKnownRecord()
        this.hourNote = String(record?.hourNote ?? '')
        this.assumedTime = record && assumedTimeOf(record)
        this.personRole = String(record?.role ?? '')
        if (!record) return
        const type = historyEntryOfKey(this.historyStorageKey)?.type ?? ''
        const saved = findCaseForHistoryRecord(record, caseListsOfCasts(type).flatMap(readCases))
        if (saved) this.savedCaseId = saved.id
        if (Array.isArray(record.aiChatHistory) && record.aiChatHistory.length)
          this.aiChatHistory = record.aiChatHistory
      },
      findKnownRecord(): HistoryRecord | undefined {
        if (this.historyRecordId === '' || !isAccountSame(this)) return undefined
        return findKnownCast(this.historyStorageKey, this.historyRecordId)
      },
      /** As it stands in the list. Undefined when there is none, or when several could be meant. */
      findOwnRecord(): HistoryRecord | undefined {
        if (this.historyRecordId !== '' || !isAccountSame(this)) return this.findKnownRecord()
        const [record, other] = findHistoryRecords(this.historyStorageKey, (each) =>
          isOwn(this as Page, each),
        )
        if (!record || other) return undefined
        this.takeRecord(record.id)
        return record
      },
      /**
       * Puts what is typed on the page into a field of its record, once typing pauses. `more` are fields that hold the
       * text too.
       */
      keepWords(text: string, field = 'matter', more?: JsonRecord): void {
        if (this.historyRecordId === '') this.findOwnRecord()
        if (this.historyRecordId === '' || !isAccountSame(this)) return
        const { writers } = stateOf(this)
        const key = `${this.historyStorageKey} ${field}`
        // Compared when the text is written: until then the server may have given the record another id.
        const isShown = ({ id }: HistoryRecord) => isSameId(id, this.historyRecordId)
        if (!writers.has(key)) writers.set(key, createMatterUpdater(this.historyStorageKey, isShown, field))
        writers.get(key)!(text, more)
      },
      /** Another chart stands on the page: lets go of the record, its case and its chat, and looks for the new chart's. */
      leaveRecord(): void {
        finishTyping(this.historyStorageKey)
        const options = pages.of(this)?.options
        // The case and AI pages go by the page's address first.
        if (options?.historyRecordId) options.historyRecordId = ''
        this.takeRecord('')
        this.findOwnRecord()
      },
      /**
       * Gives the chart on the page a record of its own, like that of the cast from which the user has stepped to it. What
       * he asks about the cast goes on to the first one.
       */
      recordLike(first: HistoryRecord | undefined, changes: JsonRecord): void {
        const entry = historyEntryOfKey(this.historyStorageKey)
        if (!first || !entry || !isAccountSame(this)) return
        const own = ['aiChatHistory', 'hasAiAnalysis', 'hasCase', '_accountMergeOrigin']
        const kept = keepHistoryRecord(entry.key, {
          ...Object.fromEntries(Object.entries(first).filter(([name]) => !own.includes(name))),
          ...changes,
          id: freeId(getHistoryRecords(entry.key)),
          createTime: formatDateTimeMinute(),
          isStep: true,
        })
        if (kept) this.takeRecord(kept.id)
      },
      /** By which the AI page gives back the chat. */
      setData(patch: JsonRecord): void {
        setByPath(this, patch)
      },
    },
  })
