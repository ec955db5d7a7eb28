import { readJinkueLesson } from '@contracts/jinkue'
import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import type { PartState } from '@/mixins/part-state'
import { plateLayers } from './plate-layers'
import { plates } from './plates'

const choice = defineComponent({
  mixins: leansOn(plates),
  data: () => ({
    showChuanren: false,
    /** 地分 of the main plate's lesson. */
    chuanrenDifen: '',
    showDifenPicker: false,
  }),
  watch: {
    showChuanren(isOpen: boolean) {
      this.orderPanel('chuanren', isOpen)
    },
  },
  methods: {
    doChuanren(): void {
      if (this.showChuanren) {
        this.showChuanren = false
        return
      }
      this.chuanrenDifen = this.chartInfo.hourZhi || '子'
      this.showDifenPicker = true
    },
    onDifenSelect(branch: string): void {
      this.chuanrenDifen = branch
    },
    onConfirmDifenPicker(): void {
      this.showDifenPicker = false
      this.showChuanren = true
    },
    onCancelDifenPicker(): void {
      this.showDifenPicker = false
    },
  },
})

/** 穿金: the 金口诀 lesson of each plate. Those beside the main one have their own hour's branch for 地分. */
export const lessons = defineComponent({
  mixins: [
    choice,
    plateLayers({
      name: 'chuanren',
      type: 'jinkue',
      request({ showChuanren, chuanrenDifen }: PartState<typeof choice>, { chartInfo, moment }, key) {
        if (!showChuanren) return null
        const { yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, hourGan, hourZhi } = chartInfo
        return {
          action: 'computeKeshi',
          yearGan,
          yearZhi,
          monthGan,
          monthZhi,
          dayGan,
          dayZhi,
          hourGan,
          hourZhi,
          year: moment.year,
          month: moment.month,
          day: moment.day,
          hour: moment.hour,
          minute: moment.minute,
          lunarMonth: 0,
          difen: key === 'main' ? chuanrenDifen : hourZhi,
        }
      },
      read: readJinkueLesson,
    }),
  ],
})
