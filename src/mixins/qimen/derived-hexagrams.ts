import { readYanguaView, type QimenYanguaView } from '@contracts/qimen/hexagram'
import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import type { PartState } from '@/mixins/part-state'
import { qimenLayer } from '@/mixins/qimen/layer'
import { plateLayers } from './plate-layers'
import { plates } from './plates'

/** 符使卦, or the hexagram of the matter: 日时卦, 月时卦, 异月时. */
export type YanguaKind = 'fushi' | 'ri' | 'yue' | 'fan'

const choice = defineComponent({
  mixins: leansOn(plates),
  data: () => ({ showYanGua: false, yanguaKind: 'fushi' as YanguaKind }),
  watch: {
    showYanGua(isOpen: boolean) {
      this.orderPanel('yangua', isOpen)
    },
  },
  methods: {
    doYanGua(): void {
      this.showYanGua = !this.showYanGua
      this.yanguaKind = 'fushi'
    },
    chooseYangua(kind: YanguaKind): void {
      this.yanguaKind = kind
    },
  },
})

type Page = PartState<typeof choice>

const type = 'qimen-yangua-view'

/** 演卦: the hexagram of each plate. */
export const derivedHexagrams = defineComponent({
  mixins: [
    choice,
    plateLayers({
      name: 'fuShiGua',
      type,
      request({ showYanGua, yanguaKind, panType }: Page, { chartInfo }) {
        if (!showYanGua || yanguaKind !== 'fushi') return null
        return { action: 'fushi', chartInfo, variant: panType ? 'traditional' : 'main' }
      },
      read: readYanguaView,
    }),
    qimenLayer({
      name: 'youShenGuaData',
      type,
      request({ showYanGua, yanguaKind: kind, hasChart, chartInfo, palaces }: Page) {
        if (!showYanGua || kind === 'fushi' || !hasChart) return null
        const stems = palaces.map(({ id, yinGan, stemSky }) => ({ id, yinGan, stemSky }))
        return { action: 'youshen', kind, chartInfo, palaces: stems }
      },
      read: (answer): QimenYanguaView | null => readYanguaView(answer),
      empty: (): QimenYanguaView | null => null,
      ownStatus: true,
    }),
  ],
})
