import type { CastTime } from '@contracts/calendar'
import { emptyLiurenView, readLiurenView } from '@contracts/liuren'
import type { SanshiRequest } from '@contracts/sanshi'
import { defineComponent } from 'vue'
import type { PartState } from '@/mixins/part-state'
import { qimenLayer } from '@/mixins/qimen/layer'
import { qimenPlateMixin } from '@/mixins/qimen/plate'
import type { QimenPlate } from '@/services/methods/qimen'
import { readCastTime } from '@/utils/dates/cast-time'

type SanshiCast = SanshiRequest & Pick<CastTime, 'zoneAhead'>

const cast = defineComponent({ data: () => ({ currentParams: null as SanshiCast | null }) })

/** The boards on which the answer rests, each by the usual rules of its method. */
export const boards = defineComponent({
  mixins: [
    cast,
    qimenPlateMixin,
    qimenLayer({
      name: 'lesson',
      type: 'liuren-view',
      request({ currentParams }: PartState<typeof cast>) {
        if (!currentParams) return null
        const { year, month, day, hour, minute, sunAhead, question: matter } = currentParams
        return { date: [year, month, day, hour, minute], sunAhead, matter }
      },
      read: readLiurenView,
      empty: emptyLiurenView,
      ownStatus: true,
    }),
  ],
  data: () => ({ plate: null as QimenPlate | null }),
  methods: {
    takeCast(params: SanshiCast): void {
      this.currentParams = params
      void this.buildPlate('plate', {
        request: { ...readCastTime({ ...params }), panType: 'zhuanpan', qiJu: 'zhirun' },
        show: (plate) => (this.plate = plate),
        failure: '奇门盘没有排出来，请检查网络后重试',
      })
    },
  },
})
