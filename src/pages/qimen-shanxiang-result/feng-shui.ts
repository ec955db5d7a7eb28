import {
  fengshuiSwitches,
  readFengshui,
  type FengshuiSwitch,
  type QimenFengshui,
} from '@contracts/qimen/fengshui'
import { defineComponent } from 'vue'
import type { PalaceLabel } from '@/components/qimen/palace-cell.vue'
import type { PartState } from '@/mixins/part-state'
import { qimenLayer } from '@/mixins/qimen/layer'
import { officerRing, type BoardRing } from '@/utils/methods/qimen-rings'
import { house } from './house'

const switches = defineComponent({
  mixins: [house],
  data: () => ({
    /** 黄泉煞, 游年, 建除, 桃花, 文昌, 侍护卫 and 劫煞. */
    fsHq: false,
    fsYn: false,
    fsJc: false,
    fsTh: false,
    fsWc: false,
    fsShw: false,
    fsJs: false,
    /** 黄泉煞 is read for so many years after the build year. */
    hqYearOffset: 0,
  }),
  methods: {
    toggleFs(name: FengshuiSwitch): void {
      this[name] = !this[name]
      if (!this.fsHq) this.hqYearOffset = 0
    },
    onHqYear(offset: number): void {
      this.hqYearOffset = offset
    },
  },
})

const tones = { 吉: 'good', 凶: 'bad', 中: undefined } as const

/** What feng shui reads from the building, over its board and below it. */
export const fengShui = defineComponent({
  mixins: [
    switches,
    qimenLayer({
      name: 'fengshui',
      type: 'qimen-shanxiang-fengshui',
      request(page: PartState<typeof switches>) {
        if (!page.plate) return null
        const { hqYearOffset, nanMingGanzhi: nanBirthGanzhi, nvMingGanzhi: nvBirthGanzhi } = page
        return {
          action: 'display',
          degree: page.plate.degree,
          buildYear: page.plate.buildYear,
          hqYearOffset,
          nanBirthGanzhi,
          nvBirthGanzhi,
          ...(Object.fromEntries(fengshuiSwitches.map((name) => [name, page[name]])) as Record<
            FengshuiSwitch,
            boolean
          >),
        }
      },
      read: (answer): QimenFengshui | null => readFengshui(answer),
      empty: (): QimenFengshui | null => null,
      steady: true,
      ownStatus: true,
    }),
  ],
  computed: {
    officers(): BoardRing[] {
      const map = this.fsJc ? this.fengshui?.display.jianChuResult?.map : undefined
      return map ? [officerRing(map)] : []
    },
    /** Of each palace: its 游年 star, and what else the server says of it. */
    palaceLabels(): Record<number, PalaceLabel> {
      const { youNianResult, palaceFsMarks = {} } = this.fengshui?.display ?? {}
      const stars = (this.fsYn && youNianResult?.stars) || {}
      const ids = [...new Set([...Object.keys(stars), ...Object.keys(palaceFsMarks)])]
      return Object.fromEntries(
        ids.map((id) => {
          const words = [stars[id]?.star, ...(palaceFsMarks[id] ?? []).map(({ label }) => label)]
          return [id, { text: words.filter(Boolean).join(' '), tone: stars[id] && tones[stars[id].luck] }]
        }),
      )
    },
    /** Clockwise from the bottom of the board; null when nothing is to be drawn. */
    yellowSpringDeg(): number | null {
      const { huangquanOverlay } = this.fengshui?.display ?? {}
      return this.fsHq && huangquanOverlay?.hasHuangquan ? huangquanOverlay.rotationDeg : null
    },
  },
})
