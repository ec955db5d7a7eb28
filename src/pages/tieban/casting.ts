import type { TiebanResultParams } from '@contracts/tieban'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { birthForm, usualBirth, type BirthMoment } from '@/mixins/birth-form'
import { castRecords } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
import { birthClockText } from '@/utils/dates/birth-clock'
import { tiebanHistoryKey, tiebanResultUrl } from '@/utils/methods/tieban'
import { flatCityList } from '@contracts/places/city-table'
import { genderSign } from '@/utils/people/genders'

/** Opens the chart of the birth that the form holds. Its page keeps the record, which tells the hexagram too. */
export const casting = defineComponent({
  mixins: [
    oneCast,
    birthForm({ summerTime: 'convert', city: flatCityList[0], firstBirth: usualBirth }),
    castRecords(tiebanHistoryKey),
  ],
  methods: {
    async cast(): Promise<void> {
      // Whoever tries again after a failure wants the chart too.
      await this.castOnce(() =>
        this.castTask(async (wait) => {
          const moment = await wait(this.findBirthMoment())
          if (!moment) return false
          pages.open(tiebanResultUrl(this.paramsOf(moment)), {
            fail: () => {
              this.isCasting = false
              feedback.toast('打开排盘页失败，请重试')
            },
          })
          return true
        }),
      )
    },
    paramsOf({ year, month, day, hour, minute, dstAdjusted, zoneAhead }: BirthMoment): TiebanResultParams {
      const { timeOption, selectedCity, dstNoAdjust, hourNote, assumedTime } = this
      return {
        gender: genderSign(this.gender),
        subject: this.customerName.trim(),
        birthTime: birthClockText([year, month, day, hour, minute]),
        timeOption,
        cityName: selectedCity?.name ?? '',
        cityLongitude: selectedCity?.longitude ?? null,
        zoneAhead: zoneAhead || undefined,
        dstNoAdjust,
        dstAdjusted,
        hourNote,
        assumedTime,
      }
    },
  },
})
