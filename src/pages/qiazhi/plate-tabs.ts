import { defineComponent } from 'vue'
import type { TiangangRequest } from '@contracts/tiangang'
import type { XunwuTabRequest } from '@contracts/xunwu'
import { updateHistoryRecord } from '@/utils/records/history-storage'
import { isPalmTab, records, type PalmTab } from './records'

interface Loading {
  noCache?: boolean
  /** What is being read stays until the new chart is there. */
  steady?: boolean
}

/** 天罡占 and 寻物诀: the charts of the page's own moment. */
export const plateTabs = defineComponent({
  mixins: [records],
  data: () => ({ isObjectChosen: false }),
  watch: {
    currentDisplay() {
      // Charts of a tab that isn't open would wait there with the wrong moment.
      if (this.activeTab !== 'tiangang') this.tiangangChart = null
      if (this.activeTab !== 'xunwu') this.xunwuChart = null
      this.loadTab({ steady: true })
    },
    xunwuChart() {
      this.keepObject()
    },
    activeTab(_tab: PalmTab, before: PalmTab) {
      if (before === 'tiangang') this.cancelTiangangChart()
      if (before === 'xunwu') this.cancelXunwuChart()
      this.loadTab({})
    },
  },
  methods: {
    onTab(tab: string): void {
      if (isPalmTab(tab)) this.openTab(tab)
    },
    loadTab(options: Loading): void {
      if (!this.currentDisplay) return
      if (this.activeTab === 'tiangang') void this.calcTiangang(options)
      if (this.activeTab === 'xunwu') void this.calcXunwu(options)
    },
    async calcTiangang(options: Loading): Promise<void> {
      const { headerDateParts: dateParts, shownDate: date } = this
      const request: TiangangRequest = { action: 'chart', variant: 'qiazhi', dateParts, date }
      await this.loadTiangangChart(request, options)
    },
    async calcXunwu(options: Loading): Promise<void> {
      const { headerDateParts: dateParts, shownDate: date, xwObjectIndex: objectIndex } = this
      const request: XunwuTabRequest = {
        action: 'chart',
        table: 'qiazhi',
        date,
        objectIndex,
        dateParts,
        headerDateParts: dateParts,
        tiangangDateParts: dateParts,
      }
      await this.loadXunwuChart(request, options)
    },
    onObject(index: number): void {
      if (index === this.xwObjectIndex) return
      this.xwObjectIndex = index
      this.isObjectChosen = true
      void this.calcXunwu({ steady: true })
    },
    /** A record that was opened again brings its thing; else the record is told what is looked for now. */
    keepObject(): void {
      const record = this.activeTab === 'xunwu' ? this.findKnownRecord() : undefined
      const labels = this.xunwuChart?.objectOptions.map(({ label }) => label) ?? []
      const object = labels[this.xwObjectIndex]
      if (!record || record.object === object) return
      const kept = this.isObjectChosen ? -1 : labels.indexOf(String(record.object))
      if (kept >= 0) {
        this.xwObjectIndex = kept
        return void this.calcXunwu({ steady: true })
      }
      if (!object) return
      updateHistoryRecord(this.historyStorageKey, ({ id }) => String(id) === String(record.id), {
        object,
        displayTitle: `寻${object}`,
      })
      this.loadHistory()
    },
    retryRemoteTab(): void {
      this.loadTab({ noCache: true })
    },
  },
})
