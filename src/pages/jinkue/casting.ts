import { defineComponent } from 'vue'
import { askFor } from '@/components/form/ask-for'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { calendarRequestMixin } from '@/mixins/calendar-request'
import type { CastMoment } from '@/mixins/cast-moment'
import { castRecords, type CastRecord } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
import { buildRecordReopenUrl } from '@/utils/charts/record-reopen'
import { castStampQuery } from '@/utils/dates/cast-time'
import { formatDateTimeMinute, hourBranch } from '@/utils/dates/dates'
import type { Gender } from '@/utils/people/genders'
import { earthBranch } from './earth-branch'

const historyKey = 'jinkueHistory'

/** Keeps the cast that the form describes, and opens its lesson. */
export const casting = defineComponent({
  mixins: [oneCast, calendarRequestMixin, earthBranch, castRecords(historyKey)],
  data: () => ({
    matter: '',
    gender: 'male' as Gender,
    huanjiangMode: 'jiaojie' as 'jiaojie' | 'zhongqi',
    guirenMode: 'niuyang' as 'niuyang' | 'jianniuyang',
    guishenType: 'maoyou' as 'maoyou' | 'day' | 'night',
  }),
  methods: {
    async startPaipan(): Promise<void> {
      if (!this.selectedDifen) return askFor(this, '地分', '请选择地分')
      await this.castOnce(() =>
        this.castTask(async (wait) => {
          const moment = await wait(this.findCastMoment())
          if (!moment) return false
          // Two questions of one minute are two casts.
          const record = this.keepRecord(historyKey, this.recordOf(moment))
          const url = buildRecordReopenUrl({ ...record, type: 'jinkue' })
          const fail = () => {
            this.isCasting = false
            feedback.toast('暂时无法打开，请稍后再试')
          }
          pages.open(url!, { fail })
          return true
        }),
      )
    },
    recordOf({ trueSolarInfo, ...moment }: CastMoment): Omit<CastRecord, 'storageKey'> {
      const { matter, gender, difenMode, huanjiangMode, guirenMode, guishenType } = this
      return {
        id: Date.now(),
        matter: matter.trim(),
        gender,
        ...castStampQuery(moment),
        // By the sun it may be another hour than the clock's.
        difen: difenMode === 'shizhi' ? hourBranch(moment.hour) : this.selectedDifen,
        difenMode,
        huanjiangMode,
        guirenMode,
        guishenType,
        trueSolarInfo,
        createTime: formatDateTimeMinute(),
      }
    },
  },
})
