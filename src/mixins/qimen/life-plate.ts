import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import { keepMingpanRecord, type MingpanForm } from '@/utils/methods/qimen-births'
import { plates } from './plates'

/** 命盘: the chart of a birth beside that of the matter. It keeps its moment while the main chart steps on. */
export const lifePlate = defineComponent({
  mixins: leansOn(plates),
  data: () => ({ showMingpanModal: false }),
  computed: {
    isMingpanCasting(): boolean {
      return 'generateMingpan' in this.guishenPending
    },
  },
  methods: {
    /** The button: asks for a birth, or closes the plate. */
    doMingpan(): void {
      if (this.showMingpan) this.closeMingpan()
      else this.showMingpanModal = true
    },
    closeMingpan(): void {
      this.cancelGuishenJob('generateMingpan')
      Object.assign(this, { showMingpan: false, mingpanData: null })
    },
    closeMingpanModal(): void {
      this.showMingpanModal = false
    },
    /** The form closes once its plate stands. */
    async onMingpanCast(form: MingpanForm): Promise<void> {
      this.mingpanForm = form
      await this.generateMingpan((dateStr) => {
        const { panType, schoolType, jiGong, anGan, feiGongMode, qiJu } = this
        keepMingpanRecord(form, dateStr, { panType, schoolType, jiGong, anGan, feiGongMode, qiJu })
        this.showMingpan = true
        this.showMingpanModal = false
        void this.scrollToPlate('ming')
      })
    },
    /** With a chart that had it open. It was kept when it was cast, and may have been deleted since. */
    reopenMingpan(): void {
      this.showMingpan = true
      void this.generateMingpan()
    },
    generateMingpan(onBuilt?: (dateStr: string) => void): Promise<unknown> {
      const { memberName: name, gender, hourNote, assumedTime, ...moment } = this.mingpanForm
      return this.buildPlate('generateMingpan', {
        request: this.plateRequest(moment),
        show: (plate) => {
          this.mingpanData = plate && { ...plate, name, gender, hourNote, assumedTime }
          if (plate) onBuilt?.(plate.dateStr)
        },
        failure: '命盘排盘失败',
      })
    },
  },
})
