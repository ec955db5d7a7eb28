import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { birth } from './birth'
import { birthRecord } from './birth-record'
import { pillarsOf } from './pillars'
import { request } from './request'
import { genderNumber } from '@/utils/people/genders'

/** Keeps the chart as a case, with the user's own words. */
export const savedCase = defineComponent({
  mixins: [birth, birthRecord, request],
  methods: {
    caseOfChart(): CaseOfChart {
      const { name, gender, birthTime, timestamp, birthClock, sect, unknownHour, dstAdjusted } = this
      const { year, month, day, hour } = pillarsOf(this.basic)
      return {
        storageKey: 'baziCaseList',
        caseDraft: { matter: name },
        baseData: {
          type: 'bazi_case',
          timestamp,
          birthClock,
          // The same chart opens from the case when the cast is gone.
          sunAhead: this.sunAhead || undefined,
          zoneAhead: this.zoneAhead || undefined,
          assumedTime: this.assumedTime,
          role: this.personRole || undefined,
          gender: genderNumber(gender),
          sect,
          unknownHour,
          dstAdjusted,
          name,
          birthTime,
          dateStr: birthTime,
          yearGZ: year,
          monthGZ: month,
          dayGZ: day,
          hourGZ: hour,
        },
      }
    },
  },
})
