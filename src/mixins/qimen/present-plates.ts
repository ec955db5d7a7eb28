import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import type { QimenPlate } from '@/services/methods/qimen'
import { onDeviceClock } from '@/utils/dates/cast-time'
import { currentMinuteParts } from '@/utils/dates/dates'
import { formatDateStr } from './head'
import { plates, type QimenSidePlate } from './plates'

/** Nobody is meant by the present. */
const ofNow = (plate: QimenPlate | null, note: string): QimenSidePlate | null =>
  plate && { ...plate, dateStr: `${formatDateStr(plate.moment)} (${note})`, name: '', gender: '' }

/** 时盘 and 刻盘: the chart of the moment in which the button is tapped. */
export const presentPlates = defineComponent({
  mixins: leansOn(plates),
  methods: {
    doShiPanToggle(): void {
      if (this.showShiPan) return this.closeShiPan()
      this.doShiPanCore()
      void this.scrollToPlate('shi')
    },
    doShiPanCore(): void {
      this.showShiPan = true
      void this.buildPlate('doShiPanCore', {
        request: this.presentRequest('时盘'),
        show: (plate) => (this.shiPanData = ofNow(plate, '当前时间')),
        failure: '时盘生成失败',
      })
    },
    closeShiPan(): void {
      this.cancelGuishenJob('doShiPanCore')
      Object.assign(this, { showShiPan: false, shiPanData: null })
    },
    doKePan(): void {
      if (this.showKePan) return this.closeKePan()
      this.showKePan = true
      void this.buildPlate('doKePan', {
        request: this.presentRequest('刻盘'),
        show: (plate) => (this.kePanData = ofNow(plate, '当前刻盘')),
        failure: '刻盘生成失败',
      })
      void this.scrollToPlate('ke')
    },
    closeKePan(): void {
      this.cancelGuishenJob('doKePan')
      Object.assign(this, { showKePan: false, kePanData: null })
    },
    presentRequest(panMode: string) {
      return this.plateRequest(onDeviceClock(currentMinuteParts()), { panMode })
    },
  },
})
