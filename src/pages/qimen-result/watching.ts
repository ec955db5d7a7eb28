import { defineComponent } from 'vue'
import type WatchRoom from '@/components/sharing/watch-room.vue'
import { leansOn } from '@/mixins/leans-on'
import { chart } from '@/mixins/qimen/chart'

/** 同看室: who else looks at the same chart. */
export const watching = defineComponent({
  mixins: leansOn(chart),
  data: () => ({
    /** This device included. */
    watchCount: 0,
  }),
  computed: {
    /** Two devices with the same text see the same board. Empty while there is none. */
    watchSig(): string {
      const { panType, yinYangDun, juNum, zhiFu, zhiShi } = this.chartInfo
      const { yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, hourGan, hourZhi, keGan, keZhi } =
        this.chartInfo
      if (!dayGan || !hourZhi || !juNum) return ''
      const pillars = [
        yearGan,
        yearZhi,
        monthGan,
        monthZhi,
        dayGan,
        dayZhi,
        hourGan,
        hourZhi,
        keGan,
        keZhi,
      ].join('')
      return [panType, this.panMode, pillars, yinYangDun + juNum, zhiFu, zhiShi].join('|')
    },
    watchOthers(): number {
      return Math.max(0, this.watchCount - 1)
    },
  },
  onShow() {
    this.watchRoom()?.resume()
  },
  onHide() {
    this.watchRoom()?.pause()
  },
  methods: {
    watchRoom(): InstanceType<typeof WatchRoom> | undefined {
      return this.$refs.watchRoom as InstanceType<typeof WatchRoom> | undefined
    },
    onWatchCount(count: number): void {
      this.watchCount = count
    },
    openWatchRoom(): void {
      this.watchRoom()?.openPanel()
    },
  },
})
