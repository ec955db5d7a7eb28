import { emptyGuishen, emptyMinggong, readQimenGuishen, readQimenMinggong } from '@contracts/qimen/layers'
import { defineComponent } from 'vue'
import { ringsOf, type BoardRing } from '@/utils/methods/qimen-rings'
import { leansOn } from '@/mixins/leans-on'
import { qimenLayer } from '@/mixins/qimen/layer'
import type { PartState } from '@/mixins/part-state'
import { head } from './head'

const switches = defineComponent({
  mixins: leansOn(head),
  data: () => ({
    /** 贵神 */
    showLiurenGuishen: false,
    /** 月将 and 建除 */
    showZibaiFeixing: false,
    /** The twelve houses */
    showShierMinggong: false,
    /** 长生 */
    showChangSheng: false,
  }),
  methods: {
    onToggleLiurenGuishen(): void {
      this.showLiurenGuishen = !this.showLiurenGuishen
    },
    onToggleZibaiFeixing(): void {
      this.showZibaiFeixing = !this.showZibaiFeixing
    },
    onToggleShierMinggong(): void {
      this.showShierMinggong = !this.showShierMinggong
    },
    onToggleChangSheng(): void {
      this.showChangSheng = !this.showChangSheng
    },
  },
})

type Page = PartState<typeof switches>

/** The rings around the main board. They follow the chart by themselves. */
export const rings = defineComponent({
  mixins: [
    switches,
    qimenLayer({
      name: 'liurenGuishen',
      type: 'qimen-guishen',
      request: ({ showLiurenGuishen, hasChart, chartInfo: { dayGan }, currentHour: hour }: Page) =>
        showLiurenGuishen && hasChart ? { action: 'display', dayGan, hour } : null,
      read: readQimenGuishen,
      empty: emptyGuishen,
    }),
    qimenLayer({
      name: 'shierMinggong',
      type: 'qimen-minggong',
      request: ({ showShierMinggong, hasChart, moment: { year, month, day, hour } }: Page) =>
        showShierMinggong && hasChart ? { action: 'display', date: [year, month, day, hour] } : null,
      read: readQimenMinggong,
      empty: emptyMinggong,
    }),
  ],
  computed: {
    boardRings(): BoardRing[] {
      return ringsOf(this, this)
    },
  },
})
