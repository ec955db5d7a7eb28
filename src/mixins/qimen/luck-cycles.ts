import { readLuckCycles, type QimenDayunResult } from '@contracts/qimen/luck-cycles'
import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import type { PartState } from '@/mixins/part-state'
import { qimenLayer } from '@/mixins/qimen/layer'
import { luckRequest } from '@/services/methods/qimen'
import { plates } from './plates'

const switches = defineComponent({
  mixins: leansOn(plates),
  data: () => ({ showDayun: false }),
  watch: {
    /** The chart of a birth shows them from the start. */
    panMode(panMode: string) {
      if (panMode === '命盘') this.showDayun = true
    },
  },
})

type Page = PartState<typeof switches>

const none = (): QimenDayunResult | null => null

/** 大运 and their years, of the main chart and of the life plate. Choosing among them asks nothing of the server. */
export const luckCycles = defineComponent({
  mixins: [
    switches,
    qimenLayer({
      name: 'mainLuck',
      type: 'qimen-dayun',
      request: ({ showDayun, hasChart, moment, gender }: Page) =>
        showDayun && hasChart ? luckRequest(moment, gender) : null,
      read: readLuckCycles,
      empty: none,
      ownStatus: true,
    }),
    qimenLayer({
      name: 'mingpanLuck',
      type: 'qimen-dayun',
      request: ({ mingpanData }: Page) => mingpanData && luckRequest(mingpanData.moment, mingpanData.gender),
      read: readLuckCycles,
      empty: none,
      ownStatus: true,
    }),
  ],
  data: () => ({
    // Each cycle, and the year within it, by their places.
    currentDayunIndex: 0,
    currentLiunianIndex: 0,
    mingpanCurrentDayunIndex: 0,
    mingpanCurrentLiunianIndex: 0,
  }),
  computed: {
    // The AI page reads these four by name.
    dayunList(): QimenDayunResult['dayunList'] {
      return this.mainLuck?.dayunList ?? []
    },
    liunianList(): QimenDayunResult['liunianList'] {
      return this.mainLuck?.liunianByDayun[this.currentDayunIndex] ?? []
    },
    mingpanDayunList(): QimenDayunResult['dayunList'] {
      return this.mingpanLuck?.dayunList ?? []
    },
    mingpanLiunianList(): QimenDayunResult['liunianList'] {
      return this.mingpanLuck?.liunianByDayun[this.mingpanCurrentDayunIndex] ?? []
    },
  },
  watch: {
    mainLuck(luck: QimenDayunResult | null) {
      this.selectDayun(luck?.currentDayunIdx ?? 0)
    },
    mingpanLuck(luck: QimenDayunResult | null) {
      this.selectMingpanDayun(luck?.currentDayunIdx ?? 0)
    },
  },
  methods: {
    onToggleDayun(): void {
      this.showDayun = !this.showDayun
    },
    selectDayun(index: number): void {
      this.currentDayunIndex = index
      this.selectLiunian(this.mainLuck?.currentLnByDayun[index] ?? 0)
    },
    selectLiunian(index: number): void {
      this.currentLiunianIndex = index
    },
    selectMingpanDayun(index: number): void {
      this.mingpanCurrentDayunIndex = index
      this.selectMingpanLiunian(this.mingpanLuck?.currentLnByDayun[index] ?? 0)
    },
    selectMingpanLiunian(index: number): void {
      this.mingpanCurrentLiunianIndex = index
    },
  },
})
