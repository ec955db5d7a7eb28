import type { DadingshuRequest } from '@contracts/dadingshu'
import { flatCityList } from '@contracts/places/city-table'
import { defineComponent } from 'vue'
import { birthForm } from '@/mixins/birth-form'
import { castRecords } from '@/mixins/cast-records'
import { dadingshuHistoryKey, dadingshuStoreKey } from '@/services/methods/dadingshu'
import { clockText, formatDateTimeMinute, isoDate } from '@/utils/dates/dates'
import { randomText } from '@/utils/random-text'
import { safeSet } from '@/utils/storage/safe-storage'

/** Keeps the birth that the form holds, and opens its chart. */
export const casting = defineComponent({
  mixins: [birthForm({ summerTime: 'hint', city: flatCityList[0] }), castRecords(dadingshuHistoryKey)],
  methods: {
    async startPaipan(): Promise<void> {
      await this.castTask(async (wait) => {
        const moment = await wait(this.findBirthMoment())
        if (!moment) return
        const request: DadingshuRequest = {
          subject: this.customerName.trim(),
          gender: this.gender === 2 ? '女' : '男',
          birthTime: `${isoDate(moment)} ${clockText(moment)}`,
        }
        safeSet(dadingshuStoreKey, request)
        const record = {
          id: `${Date.now()}_${randomText(6)}`,
          ...request,
          hourNote: this.hourNote,
          assumedTime: this.assumedTime,
          createTime: formatDateTimeMinute(),
        }
        this.openRecord(this.keepRecord(dadingshuHistoryKey, record, ['birthTime', 'gender']))
      })
    },
  },
})
