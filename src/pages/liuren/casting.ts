import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import { calendarRequestMixin } from '@/mixins/calendar-request'
import { castMoment } from '@/mixins/cast-moment'
import { castRecords } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
import { storeResultParams } from '@/utils/charts/result-params'
import {
  liurenHistoryKey,
  liurenParamsKey,
  type LiurenCast,
  type LiurenResultParams,
} from '@/utils/methods/liuren-cast'

/** What was cast goes over by a key, since the address can't carry all of it. */
function resultUrl(params: LiurenResultParams): string {
  const paramsKey = encodeURIComponent(storeResultParams(liurenParamsKey, params))
  const m = params.panMode === 'yinpan' ? 'y' : 'n'
  return `/pages/liuren-result/liuren-result?paramsKey=${paramsKey}&m=${m}`
}

/** A question with its moment and the rules of a school. The result page keeps the cast, once it has a chart. */
export const casting = defineComponent({
  mixins: [oneCast, castMoment, castRecords(liurenHistoryKey), calendarRequestMixin],
  data: () => ({
    matter: '',
    panMode: 'normal' as LiurenCast['panMode'],
    /** 0: not told, and then there is no 年命. */
    selectedBirthYear: 0,
    gender: 'male' as LiurenCast['gender'],
    huanJiangType: 'zhongqi' as LiurenCast['huanJiangType'],
    guirenQiufa: 'jiawugeng' as LiurenCast['guirenQiufa'],
    guishenType: 'maoyou' as LiurenCast['guishenType'],
    shehaiType: 'mengzhongji' as LiurenCast['shehaiType'],
    /** 活时, a number that the asker names or that is drawn. It goes along with the cast; no chart reads it yet. */
    huoshiType: '' as LiurenResultParams['huoshiType'],
    selectedBaoshuNumber: 1 as number | null,
  }),
  methods: {
    async startPaipan(): Promise<void> {
      await this.castOnce(() =>
        this.castTask(async (wait) => {
          const moment = await wait(this.findCastMoment())
          if (!moment) return false
          const { matter, panMode, gender, selectedBirthYear: birthYear } = this
          const { huanJiangType, guirenQiufa, guishenType, shehaiType } = this
          const rules = { huanJiangType, guirenQiufa, guishenType, shehaiType }
          const live = { huoshiType: this.huoshiType, baoshuNumber: this.selectedBaoshuNumber ?? 1 }
          const cast = { ...moment, matter: matter.trim(), panMode, gender, birthYear, ...rules }
          pages.open(resultUrl({ ...cast, ...live }))
          return true
        }),
      )
    },
  },
})
