import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import type { CastRecordsPage } from '@/components/chart/cast-record-list.vue'
import { castRecords, type CastRecord } from '@/mixins/cast-records'
import { clockMinute } from '@/mixins/clock-minute'
import { ownRecord } from '@/mixins/own-record'
import { privateState } from '@/mixins/private-state'
import { tiangangChartMixin, xunwuChartMixin } from '@/mixins/remote-chart'
import { isSameId } from '@/utils/cases/case-matching'
import { formatDateTimeMinute, momentText } from '@/utils/dates/dates'
import { finishTyping } from '@/utils/records/history-storage'
import { cast } from './cast'

export const palmTabs = {
  minggong: '命宫占',
  xiaoliuren: '小六壬',
  tiangang: '天罡占',
  xunwu: '寻物诀',
} as const
export type PalmTab = keyof typeof palmTabs

export const isPalmTab = (tab: unknown): tab is PalmTab =>
  typeof tab === 'string' && Object.hasOwn(palmTabs, tab)

const keyOf = (tab: PalmTab) => `${tab}History` as const
const keys = (Object.keys(palmTabs) as PalmTab[]).map(keyOf)

/** Which record, case and chat a tab has, while another one is open. */
interface OwnThings {
  historyRecordId: string | number
  savedCaseId: number | string | null
  aiChatHistory: unknown[]
}

const nothing = (): OwnThings => ({ historyRecordId: '', savedCaseId: null, aiChatHistory: [] })

const stateOf = privateState(() => ({
  things: new Map<PalmTab, OwnThings>(),
  /** Tabs that the user opened and whose cast isn't recorded yet. What the clock casts is nobody's. */
  unrecorded: new Set<PalmTab>(),
  /** The page was opened to read an old record again. */
  isReturning: false,
  /** Within the minute of the cast, for a moment that no address brought. */
  ownTs: 0,
  /** Tabs that somebody cast in, and didn't only look at from the home page. */
  wanted: new Set<PalmTab>(),
}))

/** The four tabs and what the user keeps of each: its casts, its words, its case and its chat. */
export const records = defineComponent({
  mixins: [
    cast,
    clockMinute,
    tiangangChartMixin,
    xunwuChartMixin,
    castRecords(...keys),
    ownRecord<{ currentDisplay: string }>({
      key: keys[0]!,
      otherKeys: keys.slice(1),
      isOwn: (page, record) => record.dateStr === page.currentDisplay,
    }),
  ],
  data: () => ({
    activeTab: 'minggong' as PalmTab,
    matterInputs: { ...palmTabs } as Record<PalmTab, string>,
    /** -1 until somebody says what he lost. */
    xwObjectIndex: -1,
  }),
  computed: {
    /** The clock has gone on while the page stays with its cast. */
    isPast(): boolean {
      return this.autoTimePaused && momentText(this.clockNow) !== this.castAtText
    },
    /** The casts of the open tab, for their list. */
    tabRecords(): CastRecordsPage {
      const { historyList, showHistoryList, toggleHistory, openRecord } = this
      const own = historyList.filter(({ storageKey }) => storageKey === keyOf(this.activeTab))
      return { historyList: own, showHistoryList, toggleHistory, openRecord, deleteRecord: this.deleteCast }
    },
  },
  watch: {
    /** Another moment: records, cases and chats of the last one aren't its own. */
    currentDisplay(_now: string, before: string) {
      if (before) {
        stateOf(this).things.clear()
        this.matterInputs = { ...palmTabs }
        this.leaveRecord()
      }
      // The plates of the other two tabs are still those of the last moment.
      if (this.activeTab === 'minggong' || this.activeTab === 'xiaoliuren') this.recordCast()
    },
    tiangangChart: 'recordCast',
    xunwuChart: 'recordCast',
    historyRecordId: 'keepAddress',
    activeTab: 'keepAddress',
  },
  methods: {
    /** `isCast`: the user casts by it. It isn't when he reads an old record again. */
    openTab(tab: PalmTab, isCast = true): void {
      const { things, unrecorded, wanted } = stateOf(this)
      if (!isCast) stateOf(this).isReturning = true
      if (tab !== this.activeTab) {
        finishTyping(this.historyStorageKey)
        const { historyRecordId, savedCaseId, aiChatHistory } = this
        // A record that the page's address names may be of the tab that opens now.
        if (this.historyStorageKey === keyOf(this.activeTab))
          things.set(this.activeTab, { historyRecordId, savedCaseId, aiChatHistory })
        this.activeTab = tab
        // The page's address may have named a record of this very tab.
        if (this.historyStorageKey !== keyOf(tab))
          Object.assign(this, things.get(tab) ?? nothing(), { historyStorageKey: keyOf(tab) })
      }
      if (isCast && this.historyRecordId === '') unrecorded.add(tab)
      // The first one may come with the visit.
      if (this.currentDisplay) wanted.add(tab)
      this.recordCast()
    },
    /** What a tab's record says of its cast; null while that isn't there. */
    outcomeOf(tab: PalmTab): object | null {
      const { result, xlrPaipan, tiangangChart, xunwuChart } = this
      if (tab === 'minggong')
        return (
          result && {
            result: result.minggong,
            displayTitle: `命宫${result.minggong} · ${result.fortuneDetail.name}`,
            color: result.color,
          }
        )
      if (tab === 'xiaoliuren')
        return (
          xlrPaipan && {
            gongwei: xlrPaipan.gongwei,
            result: xlrPaipan.gongwei,
            displayTitle: `落宫${xlrPaipan.gongwei}`,
          }
        )
      if (tab === 'tiangang') {
        const result = tiangangChart?.tiangangResult
        return result && !this.tiangangLoading ? { result, displayTitle: `天罡${result}` } : null
      }
      if (!xunwuChart || this.xunwuLoading) return null
      const object = xunwuChart.objectOptions[this.xwObjectIndex]?.label
      return object ? { object, result: xunwuChart.hourBranch, displayTitle: `寻${object}` } : null
    },
    recordCast(): void {
      const { activeTab: tab, currentDisplay: dateStr, sunAhead, zoneAhead } = this
      const { unrecorded, isReturning, wanted } = stateOf(this)
      const outcome = dateStr && unrecorded.has(tab) ? this.outcomeOf(tab) : null
      if (!outcome) return
      unrecorded.delete(tab)
      const matter = this.matterInputs[tab].trim()
      const { ts, isGiven } = this.visitedAt()
      // The home page names the very moment of the visit. Other charts hand over their minute, which others may share.
      const openedAt = ts % 60_000 ? String(ts) : ''
      const record = {
        id: Date.now(),
        type: tab,
        typeName: palmTabs[tab],
        dateStr,
        createTime: formatDateTimeMinute(),
        openedAt,
        ...(!openedAt || !isGiven || wanted.has(tab) ? { isWanted: true } : {}),
        ...(sunAhead ? { sunAhead, zoneAhead } : {}),
        ...(matter && matter !== palmTabs[tab] ? { matter } : {}),
        ...outcome,
      }
      // Within the minute another question is another cast. Later on a reload finds its own, and whoever reads an old
      // record finds what was asked in the other tabs.
      const ownField = this.isPast && openedAt ? 'openedAt' : 'matter'
      const equalFields = ['dateStr', 'result', 'object', ...(this.isPast && isReturning ? [] : [ownField])]
      this.takeRecord(this.keepRecord(keyOf(tab), record, equalFields).id)
      this.takeWords()
    },
    /** The moment on the page in ms, those of this visit within its minute. `isGiven`: the address brought it. */
    visitedAt(): { ts: number; isGiven: boolean } {
      const { solarYear, solarMonth, solarDay, currentHour, currentMinute } = this
      const minute = new Date(solarYear, solarMonth - 1, solarDay, currentHour, currentMinute).getTime()
      const isOfMinute = (ts: number) => ts >= minute && ts < minute + 60_000
      const state = stateOf(this)
      const given = Number(pages.of(this)?.options.ts)
      if (isOfMinute(given)) return { ts: given, isGiven: given !== state.ownTs }
      if (!isOfMinute(state.ownTs)) state.ownTs = minute + (Date.now() % 60_000 || 1)
      return { ts: state.ownTs, isGiven: false }
    },
    /** A reload opens the same cast with its words, not the present minute. */
    keepAddress(): void {
      const { activeTab: tab, historyStorageKey, historyRecordId, sunAhead, zoneAhead } = this
      if (historyRecordId === '' || historyStorageKey !== keyOf(tab) || !this.currentDisplay) return
      const { ts } = this.visitedAt()
      pages.readdress(pages.of(this), {
        tab,
        ts,
        historyStorageKey,
        historyRecordId,
        sunAhead,
        zoneAhead: zoneAhead || '',
      })
    },
    /** What is written about the shown cast after that begins a new record. */
    async deleteCast(record: CastRecord, called: string): Promise<boolean> {
      const isGone = await this.deleteRecord(record, called)
      if (isGone && isSameId(record.id, this.historyRecordId)) this.takeRecord('')
      return isGone
    },
    /** Whoever writes about a cast of the clock makes it his own: it stays, and is recorded. */
    ownCast(): void {
      this.keepMoment()
      if (this.historyRecordId !== '') return
      stateOf(this).unrecorded.add(this.activeTab)
      this.recordCast()
    },
    /** The next question, at the present moment. */
    castAgain(): void {
      stateOf(this).unrecorded.add(this.activeTab)
      stateOf(this).wanted.add(this.activeTab)
      stateOf(this).isReturning = false
      this.wantCast()
      this.castNow()
    },
    onMatterInput(matter: string): void {
      this.matterInputs[this.activeTab] = matter
      this.ownCast()
      this.keepWords(matter)
    },
    /** What was asked when a saved cast was made. */
    takeWords(): void {
      const matter = this.findKnownRecord()?.matter
      if (typeof matter === 'string' && matter) this.matterInputs[this.activeTab] = matter
    },
  },
})
