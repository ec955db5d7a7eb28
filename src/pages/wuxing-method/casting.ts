import { defineComponent } from 'vue'
import { autoTimeRefreshMixin } from '@/mixins/auto-time-refresh'
import { castRecords } from '@/mixins/cast-records'
import { clockText, currentMinuteParts, formatDateTimeMinute } from '@/utils/dates/dates'
import { wuxingHistoryKey, wuxingMethodName, type WuxingCast } from '@/utils/methods/wuxing'

/** From 1 to the given number. */
const anyOf = (count: number) => String(Math.floor(Math.random() * count) + 1)

const newCast = (): WuxingCast => ({
  methodType: 'current',
  numberFirst: anyOf(12),
  numberSecond: anyOf(5),
  timeMinute: clockText(currentMinuteParts()),
})

/** A question and how its lesson is raised. Each cast is a record of its own. */
export const casting = defineComponent({
  mixins: [autoTimeRefreshMixin, castRecords(wuxingHistoryKey)],
  data: () => ({ ...newCast(), matter: '', currentDateTime: formatDateTimeMinute() }),
  methods: {
    autoTimeRefresh(): void {
      this.currentDateTime = formatDateTimeMinute()
    },
    startPaipan(): void {
      const now = new Date()
      const { methodType, numberFirst, numberSecond, timeMinute } = this
      const cast = { methodType, numberFirst, numberSecond, timeMinute }
      const [dateStr, createTime] = formatDateTimeMinute(now).split(' ')
      const record = { id: now.getTime(), ts: now.getTime(), ...cast, matter: this.matter.trim() }
      this.openRecord(
        this.keepRecord(wuxingHistoryKey, {
          ...record,
          dateStr,
          createTime,
          methodName: wuxingMethodName(cast),
        }),
      )
    },
  },
})
