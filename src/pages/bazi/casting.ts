import { defineComponent } from 'vue'
import { birthClockText, timestampOf } from '@/utils/dates/birth-clock'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import type { ClockParts } from '@contracts/bazi/chart'
import { birthForm, type BirthMoment } from '@/mixins/birth-form'
import { castRecords } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
import { castTimeOfBirth } from '@/services/dates/date-normalize'
import { castTimeQuery, type TrueSolarInfo } from '@/utils/dates/cast-time'
import { flatCityList } from '@contracts/places/city-table'
import { readLinkedBirth } from '@/utils/people/linked-birth'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { genderNumber } from '@/utils/people/genders'

const historyKey = 'baziHistory'

/** A birth that was cast. */
export interface BaziHistoryRecord extends HistoryRecord {
  name: string
  gender: number
  /** As it was entered, before any correction. */
  birthTime: string
  birthPlace: string
  /** See utils/dates/birth-clock. */
  timestamp: number
  birthClock: string
  /** Why its hour isn't sure. */
  hourNote: string
  assumedTime?: string
  /** What he is to the user. */
  role: string
  sect: number
  trueSolarInfo: TrueSolarInfo | null
  dstAdjusted: boolean
  /** Told as such, in a summer whose clocks were an hour ahead. */
  isStandardTime: boolean
  /** See `CastTime`. */
  sunAhead?: number
  zoneAhead?: number
  createTime: string
}

/** Keeps the birth that the form holds, and opens its chart. */
export const casting = defineComponent({
  mixins: [oneCast, birthForm({ summerTime: 'convert', city: flatCityList[0] }), castRecords(historyKey)],
  onLoad(query) {
    const birth = readLinkedBirth(query)
    if (!birth) return
    this.takeLinkedBirth(birth)
    if (birth.isDayUntilMidnight && !birth.city) this.fillBirthForm({ timeOption: 'early' })
  },
  methods: {
    async cast(): Promise<void> {
      await this.castOnce(() =>
        this.castTask(async (wait) => {
          const moment = await wait(this.findBirthMoment())
          if (!moment) return false
          const equalFields = ['timestamp', 'gender', 'sect']
          return this.openRecord(this.keepRecord(historyKey, this.recordOf(moment), equalFields))
        }),
      )
    },
    recordOf(moment: BirthMoment): BaziHistoryRecord {
      const { year, month, day, hour, minute } = moment
      const clock: ClockParts = [year, month, day, hour, minute]
      const { sunAhead, zoneAhead } = castTimeQuery(castTimeOfBirth(moment))
      return {
        id: Date.now(),
        name: this.customerName.trim(),
        gender: genderNumber(this.gender),
        birthTime: this.birthTime,
        hourNote: this.hourNote,
        assumedTime: this.assumedTime,
        role: this.role,
        birthPlace: this.birthPlace || (this.selectedCity?.name ?? ''),
        timestamp: timestampOf(clock),
        birthClock: birthClockText(clock),
        sect: this.timeOption === 'early' ? 2 : 1,
        trueSolarInfo: moment.trueSolarInfo,
        dstAdjusted: moment.dstAdjusted,
        isStandardTime: moment.ahead > 0 && !moment.dstAdjusted,
        sunAhead,
        zoneAhead,
        createTime: formatDateTimeMinute(),
      }
    },
  },
})
