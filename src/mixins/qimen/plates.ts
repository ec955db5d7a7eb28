import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import { leansOn } from '@/mixins/leans-on'
import { qimenPlateMixin } from '@/mixins/qimen/plate'
import type { QimenPlate } from '@/services/methods/qimen'
import { emptyMingpanForm } from '@/utils/methods/qimen-births'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { rings } from './rings'

/** A plate beside the main one, with its own rings. It shows those that the page's switches turn on. */
export interface QimenSidePlate extends QimenPlate {
  name: string
  /** "男" or "女"; empty where nobody is meant. */
  gender: string
  hourNote?: string
  assumedTime?: string
}

/** What opens below the bar, plates and readings. */
export type QimenPanel =
  | 'mingpan'
  | 'liunian'
  | 'shipan'
  | 'kepan'
  | 'sxpan'
  | 'hecan'
  | 'yangua'
  | 'chuanren'

/** The plates beside the main one: their layers and readings look for them here. */
export const plates = defineComponent({
  mixins: [...leansOn(rings), qimenPlateMixin],
  data: () => ({
    /** What is open, the newest last. */
    panelOrder: [] as QimenPanel[],
    /** 命盘 */
    showMingpan: false,
    mingpanData: null as QimenSidePlate | null,
    /** The birth that it is cast for. */
    mingpanForm: emptyMingpanForm(),
    /** 时盘 and 刻盘 of the present */
    showShiPan: false,
    shiPanData: null as QimenSidePlate | null,
    showKePan: false,
    kePanData: null as QimenSidePlate | null,
    /** 合参盘, with the record that it was cast from */
    showHecanPan: false,
    hecanPanData: null as QimenSidePlate | null,
    hecanSelectedCase: null as HistoryRecord | null,
  }),
  watch: {
    showMingpan(isOpen: boolean) {
      this.orderPanel('mingpan', isOpen)
    },
    showShiPan(isOpen: boolean) {
      this.orderPanel('shipan', isOpen)
    },
    showKePan(isOpen: boolean) {
      this.orderPanel('kepan', isOpen)
    },
    showHecanPan(isOpen: boolean) {
      this.orderPanel('hecan', isOpen)
    },
  },
  methods: {
    /** A panel that the kept order of a chart names already stays in its place. */
    orderPanel(panel: QimenPanel, isOpen: boolean): void {
      if (!isOpen) this.panelOrder = this.panelOrder.filter((each) => each !== panel)
      else if (!this.panelOrder.includes(panel)) this.panelOrder = [...this.panelOrder, panel]
    },
    /** A plate opens out of sight, and is as high as most screens. */
    async scrollToPlate(name: string): Promise<void> {
      await this.$nextTick()
      pages.scrollTo({ selector: `.plate-${name}`, smooth: true }, pages.of(this))
    },
  },
})
