import { emptyMinggong, readQimenMinggong } from '@contracts/qimen/layers'
import { defineComponent } from 'vue'
import { ringsOf, type BoardRing } from '@/utils/methods/qimen-rings'
import { feedback } from '@/host/feedback'
import { leansOn } from '@/mixins/leans-on'
import type { PartState } from '@/mixins/part-state'
import { privateState } from '@/mixins/private-state'
import { qimenLayer } from '@/mixins/qimen/layer'
import { mountainLayer, sanbanLayer } from '@/mixins/qimen/mountain'
import { daysInMonth } from '@/utils/dates/dates'
import { plates } from './plates'

interface Building {
  degree: number
  buildYear: number
}

/** The degree as typed, or null for what is none. */
function readFacing(typed: string): number | null {
  const degree = Number.parseFloat(typed)
  return degree >= 0 && degree <= 360 ? degree : null
}

/** So that only what somebody has finished typing is asked. */
const previewDelayMs = 200

const timerOf = privateState(() => ({ typing: undefined as ReturnType<typeof setTimeout> | undefined }))

const building = defineComponent({
  mixins: leansOn(plates),
  data: () => ({
    showSxPan: false,
    /** The building of the plate on the page. */
    sxBuilding: null as Building | null,

    showSxModal: false,
    sxDegreeText: '',
    sxSelectedYear: 2010,
    /** What the dialog shows a preview of. */
    sxDraft: null as Building | null,
  }),
  watch: {
    showSxPan(isOpen: boolean) {
      this.orderPanel('sxpan', isOpen)
    },
    showSxModal: 'previewBuilding',
    sxDegreeText: 'previewBuilding',
    sxSelectedYear: 'previewBuilding',
  },
  methods: {
    onOpenSxModal(): void {
      if (this.showSxPan) this.showSxPan = false
      else this.showSxModal = true
    },
    onSxCancel(): void {
      this.showSxModal = false
    },
    onSxDegreeInput(typed: string): void {
      this.sxDegreeText = typed
    },
    onSxYear(year: number): void {
      this.sxSelectedYear = year
    },
    previewBuilding(): void {
      const timers = timerOf(this)
      clearTimeout(timers.typing)
      const degree = readFacing(this.sxDegreeText)
      if (!this.showSxModal || degree === null) {
        this.sxDraft = null
        return
      }
      timers.typing = setTimeout(() => {
        this.sxDraft = { degree, buildYear: this.sxSelectedYear }
      }, previewDelayMs)
    },
    onSxConfirm(): void {
      const degree = readFacing(this.sxDegreeText)
      if (degree === null) return feedback.toast('请输入有效的度数(0~360)')
      this.sxBuilding = { degree, buildYear: this.sxSelectedYear }
      this.showSxPan = true
      this.showSxModal = false
    },
  },
})

type Page = PartState<typeof building>

const besidePlate = ({ panType }: Page) => (panType ? 'traditional' : 'main')

const sxPlates = defineComponent({
  mixins: [
    building,
    mountainLayer({
      name: 'sxPlate',
      variant: besidePlate,
      building: ({ showSxPan, sxBuilding }: Page) => (showSxPan ? sxBuilding : null),
    }),
    mountainLayer({ name: 'sxPreview', variant: besidePlate, building: ({ sxDraft }: Page) => sxDraft }),
  ],
})

/** 山向盘: the plate of a building beside that of the matter, with its rings and its 三般卦. */
export const mountainPlate = defineComponent({
  mixins: [
    sxPlates,
    qimenLayer({
      name: 'sxShierMinggong',
      type: 'qimen-minggong',
      request: ({ showShierMinggong, sxPlate, moment }: PartState<typeof sxPlates>) => {
        if (!showShierMinggong || !sxPlate) return null
        const { buildYear: year } = sxPlate
        const { month, hour } = moment
        // A chart of 29 February beside a building of a common year.
        const day = Math.min(moment.day, daysInMonth(year, month))
        return { action: 'display', date: [year, month, day, hour] }
      },
      read: readQimenMinggong,
      empty: emptyMinggong,
    }),
    sanbanLayer({
      name: 'sxSanban',
      variant: 'main',
      mountain: ({ sxPlate }: PartState<typeof sxPlates>) =>
        sxPlate && { mountain: sxPlate.xiangName, layer: 'ren' },
    }),
  ],
  computed: {
    /** The nobles are those of the day on which somebody asks. The month's generals have no part in a building. */
    sxRings(): BoardRing[] {
      const { showShierMinggong, showLiurenGuishen, liurenGuishen, yuejiangDisplay } = this
      return ringsOf(
        { liurenGuishen, yuejiangDisplay, shierMinggong: this.sxShierMinggong },
        { showShierMinggong, showLiurenGuishen, showZibaiFeixing: false },
      )
    },
  },
})
