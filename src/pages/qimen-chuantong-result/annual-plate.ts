import {
  readAnnualPlate,
  type AnnualPlateAnswer,
  type AnnualPlateRequest,
} from '@contracts/qimen/annual-plate'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { leansOn } from '@/mixins/leans-on'
import { lifePlate } from '@/mixins/qimen/life-plate'
import { computeChart } from '@/services/charts/chart-compute'
import { failureText } from '@/services/charts/failure-text'
import { fetchQimenPlate, type QimenPlate } from '@/services/methods/qimen'
import { readCastTime } from '@/utils/dates/cast-time'

interface AnnualPlate extends QimenPlate, Pick<AnnualPlateAnswer, 'targetYear' | 'age' | 'facts'> {
  name: string
}

/** 流年局: one year in the life of the person whose birth the life plate was cast for. */
export const annualPlate = defineComponent({
  mixins: leansOn(lifePlate),
  data: () => ({
    showLiunian: false,
    liunianData: null as AnnualPlate | null,
    /** Asked for before anybody's birth was known: it follows the life plate. */
    isLiunianAwaited: false,
  }),
  watch: {
    showLiunian(isOpen: boolean) {
      this.orderPanel('liunian', isOpen)
    },
    mingpanData(plate: QimenPlate | null) {
      if (!plate || !this.isLiunianAwaited) return
      this.isLiunianAwaited = false
      void this.generateLiunian()
    },
    showMingpanModal(isOpen: boolean) {
      // Closed without a birth: the next life plate is cast for its own sake.
      if (!isOpen && !this.isMingpanCasting && !this.mingpanData) this.isLiunianAwaited = false
    },
  },
  methods: {
    doLiunian(): void {
      if (this.showLiunian) this.closeLiunian()
      else void this.generateLiunian()
    },
    closeLiunian(): void {
      this.cancelGuishenJob('generateLiunian')
      Object.assign(this, { showLiunian: false, liunianData: null })
    },
    shiftLiunianYear(years: number): void {
      if (this.liunianData) void this.generateLiunian(this.liunianData.targetYear + years)
    },
    askBirth(): void {
      this.isLiunianAwaited = true
      this.showMingpanModal = true
      feedback.toast('先录入命主出生时间')
    },
    /** What is shown stays until the new plate is there. */
    async generateLiunian(targetYear = new Date().getFullYear()): Promise<void> {
      const { memberName: name, gender } = this.mingpanForm
      const birth = readCastTime({ ...this.mingpanForm })
      const hasBirth = !!birth.year
      const { panType, qiJu, jiGong, anGan, feiGongMode } = this
      const request: AnnualPlateRequest = {
        // Without a birth any moment will do: the server may refuse, and nobody should fill in a form for that.
        action: 'chart',
        birth: hasBirth ? birth : this.moment,
        targetYear,
        gender,
        withChart: false,
        panType: panType || 'zhuanpan',
        options: { qiJu, jiGong, anGan, feiGongMode },
      }
      const key = JSON.stringify(request)
      await this.runGuishenJob(
        'generateLiunian',
        async (isCurrent, options) => {
          try {
            const annual = await computeChart('qimen-nianju', request, { ...options, read: readAnnualPlate })
            if (!hasBirth) return isCurrent() ? this.askBirth() : undefined
            const plate = await fetchQimenPlate(this.plateRequest({ ...annual.at, sunAhead: 0 }), options)
            if (!isCurrent()) return
            const { gods, facts, age } = annual
            const palaces = plate.palaces.map((each) => ({ ...each, god: gods[each.id] ?? each.god }))
            const dateStr = `起局 ${plate.dateStr}`
            this.liunianData = { ...plate, palaces, dateStr, name, facts, age, targetYear: annual.targetYear }
            this.showLiunian = true
            void this.scrollToPlate('annual')
          } catch (error) {
            if (isCurrent()) feedback.toast(failureText(error, '流年局排盘失败'))
          }
        },
        { key: () => key, ownStatus: true },
      )
    },
  },
})
