import type { ZiweiBirthInput, ZiweiCastInput, ZiweiChartView } from '@contracts/ziwei/chart'
import { defineComponent } from 'vue'
import { birthForm } from '@/mixins/birth-form'
import { castRecords } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
import { fetchZiweiView } from '@/services/methods/ziwei'
import { isoDate } from '@/utils/dates/dates'
import {
  equalZiweiFields,
  keepCastChart,
  pruneZiweiPayloads,
  ziweiHistoryKey,
  ziweiRecordOf,
  type ZiweiChartPayload,
} from '@/utils/methods/ziwei-payloads'
import { genderBit, genderSign } from '@/utils/people/genders'
import { readLinkedBirth } from '@/utils/people/linked-birth'
import type { HistoryRecord } from '@/utils/records/history-storage'

/** Casts the birth that the form holds, keeps it, and opens its chart. */
export const casting = defineComponent({
  // The hour decides the whole chart, so whoever obeys the hint about summer time has corrected it himself.
  mixins: [oneCast, birthForm({ summerTime: 'hint' }), castRecords(ziweiHistoryKey)],
  data: () => ({
    algorithm: 'default' as ZiweiCastInput['algorithm'],
    /** The hour before midnight still counts to its day. */
    earlyLateZi: false,
  }),
  computed: {
    isDayUntilMidnight(): boolean {
      return this.earlyLateZi
    },
    /** A day that was chosen in the lunar calendar is sent as such. */
    birthInput(): ZiweiBirthInput {
      const { selectedMoment: moment, lunarBirthday: lunar } = this
      const solarDay = { birthDate: isoDate(moment), birthdayType: 'solar' as const, isLeapMonth: false }
      const lunarDay = lunar && {
        birthDate: isoDate({ year: lunar.lunarYear, month: lunar.lunarMonth, day: lunar.lunarDay }),
        birthdayType: 'lunar' as const,
        isLeapMonth: lunar.isLeapMonth,
      }
      return { ...(lunarDay ?? solarDay), birthHour: moment.hour, birthMinute: moment.minute }
    },
    castInput(): ZiweiCastInput {
      const { gender } = this
      const city = this.timeOption === 'true' ? this.selectedCity : null
      return {
        ...this.birthInput,
        gender,
        sex: genderBit(gender),
        clientName: this.customerName.trim(),
        birthTimeZone: 'Asia/Shanghai',
        trueSolarTime: city !== null,
        ...(city && { longitude: city.longitude, locationName: city.name }),
        fixLeap: true,
        language: 'zh-CN',
        algorithm: this.algorithm,
        dayDivide: this.earlyLateZi ? 'current' : 'forward',
      }
    },
  },
  watch: {
    /** With a record its chart leaves the device. */
    historyList(now: readonly HistoryRecord[], before: readonly HistoryRecord[]) {
      if (now.length < before.length) pruneZiweiPayloads({ keepUnsaved: 0 })
    },
  },
  onLoad(query) {
    const birth = readLinkedBirth(query)
    if (!birth) return
    this.takeLinkedBirth(birth)
    this.earlyLateZi = birth.isDayUntilMidnight
  },
  methods: {
    async startPaiPan(): Promise<void> {
      await this.castOnce(() =>
        this.castTask(async (wait) => {
          const moment = await wait(this.findBirthMoment())
          if (!moment) return false
          const { birthTime } = this
          const { zoneAhead } = moment
          const input = { ...this.castInput, ...(zoneAhead && { zoneAhead }) }
          const chart = await wait(fetchZiweiView({ mode: 'remote', input }))
          const payload = payloadOf(input, chart)
          const record = this.keepRecord(
            ziweiHistoryKey,
            {
              ...ziweiRecordOf(payload, birthTime),
              hourNote: this.hourNote,
              assumedTime: this.assumedTime,
              role: this.role,
            },
            equalZiweiFields,
          )
          keepCastChart(payload, record.id ?? Date.now())
          return this.openRecord(record)
        }),
      )
    },
  },
})

const payloadOf = (
  { clientName, sex, algorithm }: ZiweiCastInput,
  iztro: ZiweiChartView,
): ZiweiChartPayload => ({
  clientName,
  sex: genderSign(sex),
  birthDate: iztro.input.birthDate,
  hourZhi: iztro.input.hourZhi,
  algorithm,
  iztro,
})
