import type { DadingshuRequest } from '@contracts/dadingshu'
import { flatCityList } from '@contracts/places/city-table'
import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import { birthForm } from '@/mixins/birth-form'
import { castRecords } from '@/mixins/cast-records'
import { dadingshuHistoryKey, dadingshuStoreKey } from '@/services/methods/dadingshu'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { clockText, isoDate } from '@/utils/dates/dates'
import { safeSet } from '@/utils/storage/safe-storage'
import { genderSign } from '@/utils/people/genders'

/** Opens the chart of the birth that the form holds. */
export const casting = defineComponent({
  mixins: [birthForm({ summerTime: 'hint', city: flatCityList[0] }), castRecords(dadingshuHistoryKey)],
  methods: {
    async startPaipan(): Promise<void> {
      await this.castTask(async (wait) => {
        const moment = await wait(this.findBirthMoment())
        if (!moment) return
        const request: DadingshuRequest = {
          subject: this.customerName.trim(),
          gender: genderSign(this.gender),
          birthTime: `${isoDate(moment)} ${clockText(moment)}`,
        }
        // Its page keeps the record, once there is a chart.
        const { hourNote, assumedTime } = this
        safeSet(dadingshuStoreKey, { ...request, hourNote })
        pages.open(pageUrlWithQuery('dadingshu-result/dadingshu-result', { ...request, assumedTime }))
      })
    },
  },
})
