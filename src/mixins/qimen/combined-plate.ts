import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import { readCastTime } from '@/utils/dates/cast-time'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { plates } from './plates'
import { genderSign } from '@/utils/people/genders'

/** 合参盘: the chart of an earlier cast. In the traditional schools it stands on the page's own kind of plate. */
export const combinedPlate = defineComponent({
  mixins: leansOn(plates),
  data: () => ({ showHecanModal: false }),
  methods: {
    /** The button: looks for a cast, or closes the plate. */
    onToggleHecan(): void {
      if (this.showHecanPan) this.closeHecan()
      else this.showHecanModal = true
    },
    closeHecan(): void {
      this.cancelGuishenJob('onHecanSelectCase')
      Object.assign(this, { showHecanPan: false, hecanPanData: null, hecanSelectedCase: null })
    },
    closeHecanModal(): void {
      this.showHecanModal = false
    },
    onHecanSelectCase(record: HistoryRecord): void {
      const word = (name: string, otherwise = '') => String(record[name] || otherwise)
      Object.assign(this, { showHecanModal: false, showHecanPan: true, hecanSelectedCase: record })
      const asked = { customJu: word('customJu'), panMode: word('panMode', '时盘') }
      void this.buildPlate('onHecanSelectCase', {
        request: {
          ...this.plateRequest(readCastTime(record), asked),
          qiJu: word('qiJu', 'zhirun'),
          schoolType: '',
        },
        show: (plate) =>
          (this.hecanPanData = plate && {
            ...plate,
            name: word('matter'),
            gender: genderSign(record.gender),
          }),
        failure: '合参盘排盘失败',
      })
      void this.scrollToPlate('hecan')
    },
  },
})
