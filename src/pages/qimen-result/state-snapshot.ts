import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import { privateState } from '@/mixins/private-state'
import { updateHistoryRecord } from '@/utils/records/history-storage'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { plates, type QimenPanel } from '@/mixins/qimen/plates'
import { forgetState, keepState, readKeptState } from './kept-states'
import type { QimenResultPage } from './page-state'

/** Of what opens again. */
const reopenedPanels: QimenPanel[] = ['mingpan', 'shipan', 'sxpan', 'yangua', 'chuanren']

interface Reopened {
  /** The page's switch: on when there is something to reopen. */
  flag: keyof QimenResultPage
  /** What the user entered for it. Whatever the server answered is asked for anew. */
  inputs?: (keyof QimenResultPage)[]
  /** Opens it again, for what takes more than the switch. Runs once the main chart stands. */
  open?: (page: QimenResultPage) => unknown
}

/** What opens again with its chart, in this order. */
const reopened: Reopened[] = [
  { flag: 'showLiurenGuishen' },
  { flag: 'showZibaiFeixing' },
  { flag: 'showShierMinggong' },
  { flag: 'showChangSheng' },
  { flag: 'showGanzhiHistory' },
  {
    flag: 'hasRelations',
    inputs: ['mainLiuqinSource', 'mingLiuqinSource', 'liuqinSettings'],
    // The sources are all that there is to open.
    open: () => {},
  },
  { flag: 'showYanGua' },
  { flag: 'showChuanren', inputs: ['chuanrenDifen'] },
  { flag: 'showSxPan', inputs: ['sxBuilding'] },
  { flag: 'showDayun' },
  { flag: 'showMingpan', inputs: ['mingpanForm'], open: (page) => page.reopenMingpan() },
  { flag: 'showShiPan', open: (page) => page.doShiPanCore() },
]

const sessionOf = privateState(captureSession)

/** Remembers which layers and plates were open on a chart. */
export const stateSnapshot = defineComponent({
  mixins: leansOn(plates),
  computed: {
    openState(): string {
      return JSON.stringify(this.buildStateSnapshot())
    },
  },
  watch: {
    // At once: the page may show another hour by the time it is left.
    openState: 'autoSaveSnapshot',
  },
  onHide() {
    this.autoSaveSnapshot()
  },
  onUnload() {
    this.autoSaveSnapshot()
  },
  methods: {
    /** Two casts of one minute each have a key of their own, which their records name. */
    snapshotKey(): string {
      const named = this.findKnownRecord()?.snapshotKey
      if (named) return String(named)
      const { year, month, day, hour, minute } = this.moment
      const own = this.historyRecordId === '' ? [] : [this.historyRecordId]
      return ['qimenSnapshot', year, month, day, hour, minute, ...own].join('_')
    },
    buildStateSnapshot(): JsonRecord {
      const page = this as unknown as QimenResultPage
      const open = reopened.filter(({ flag }) => page[flag] === true)
      const state = open.flatMap(({ flag, inputs = [] }) =>
        [flag, ...inputs].map((name) => [name, page[name]]),
      )
      const panelOrder = this.panelOrder.filter((panel) => reopenedPanels.includes(panel))
      return { ...Object.fromEntries(state), ...(panelOrder.length > 1 && { panelOrder }) }
    },
    autoSaveSnapshot(): void {
      if (!this.hasChart || !isSessionCurrent(sessionOf(this))) return
      const state = this.buildStateSnapshot()
      const key = this.snapshotKey()
      if (!Object.keys(state).length) return forgetState(key)
      const id = this.historyRecordId
      if (!keepState(key, state, id === '' ? '' : this.historyStorageKey) || id === '') return
      const known = this.findKnownRecord()
      if (known && known.snapshotKey !== key)
        updateHistoryRecord(this.historyStorageKey, (each) => String(each.id) === String(id), {
          hasSnapshot: true,
          snapshotKey: key,
        })
    },
    /** `chartReady` settles with the main chart, or with the first try that failed. */
    async restoreStateSnapshot(key: string, chartReady: Promise<unknown>): Promise<void> {
      sessionOf(this)
      const state = readKeptState(key || this.snapshotKey())
      if (!state) return
      const page = this as unknown as QimenResultPage
      const open = reopened.filter(({ flag }) => state[flag] === true)
      // Each panel then takes its former place.
      const order = Array.isArray(state.panelOrder) ? state.panelOrder : []
      this.panelOrder = reopenedPanels
        .filter((panel) => order.includes(panel))
        .sort((one, other) => order.indexOf(one) - order.indexOf(other))
      for (const { flag, inputs = [], open: reopen } of open) {
        for (const name of inputs) if (name in state) Object.assign(page, { [name]: state[name] })
        if (!reopen) Object.assign(page, { [flag]: true })
      }
      await chartReady
      if (!this.hasChart) await new Promise((resolve) => this.$watch('hasChart', resolve, { once: true }))
      for (const { open: reopen } of open) reopen?.(page)
    },
  },
})
