import { defineComponent } from 'vue'
import type { MethodLink } from '@/components/chart/method-links.vue'
import { pages } from '@/host/pages'
import { birthClockOf } from '@/utils/dates/birth-clock'
import { castTimeOf, castTimeQuery, isSundial, type TrueSolarInfo } from '@/utils/dates/cast-time'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { birthFormUrl } from '@/utils/people/linked-birth'
import { birth, unnamed } from './birth'
import { birthRecord } from './birth-record'
import { pillarsOf } from './pillars'
import { request } from './request'
import { genderNumber, genderTitle } from '@/utils/people/genders'

/** Goes on with the same person in another method. Those without a birth ask anew. */
export const otherMethods = defineComponent({
  mixins: [birth, request, birthRecord],
  computed: {
    methodLinks(): MethodLink[] {
      return [
        { icon: 'qimen', label: '奇门遁甲', url: this.qimenUrl },
        { icon: 'liuren', label: '大六壬', url: '/pages/liuren/liuren' },
        { icon: 'liuyao', label: '六爻', url: '/pages/liuyao/liuyao' },
        { icon: 'meihua', label: '梅花易数', url: '/pages/meihua/meihua' },
        { icon: 'ziwei', label: '紫微斗数', url: this.ziweiUrl },
      ]
    },
  },
  methods: {
    qimenUrl(): string {
      const clock = birthClockOf(this.timestamp, this.birthClock)
      const pillars = pillarsOf(this.basic)
      return pageUrlWithQuery('qimen-result/qimen-result', {
        ...castTimeQuery(castTimeOf(clock, this.sunAhead, this.zoneAhead)),
        gender: genderTitle(this.gender),
        matter: '命理分析',
        fromBazi: 1,
        assumedTime: this.assumedTime,
        yearGZ: pillars.year,
        monthGZ: pillars.month,
        dayGZ: pillars.day,
        hourGZ: pillars.hour,
      })
    },
    ziweiUrl(): string {
      const { name, gender, sunAhead, zoneAhead, sect, unknownHour, assumedTime } = this
      const sun = this.findOwnRecord()?.trueSolarInfo as TrueSolarInfo | null | undefined
      return birthFormUrl('ziwei/ziwei', {
        name: name === unnamed ? '' : name,
        gender,
        role: this.personRole,
        clock: castTimeOf(birthClockOf(this.timestamp, this.birthClock), sunAhead, zoneAhead),
        city: isSundial(this) && sun ? { name: sun.city, longitude: sun.longitude } : null,
        isDayUntilMidnight: sect === 2,
        assumedTime: unknownHour ? '12:00' : assumedTime,
      })
    },
    goToMatch(): void {
      const { timestamp, gender, name, birthClock, sunAhead, assumedTime } = this
      const person = {
        timestampA: timestamp,
        genderA: genderNumber(gender),
        nameA: name === unnamed ? undefined : name,
        birthClockA: birthClock,
        sunAheadA: sunAhead || undefined,
        assumedTimeA: assumedTime,
        roleA: this.personRole || undefined,
      }
      pages.open(pageUrlWithQuery('bazi-match/bazi-match', person))
    },
  },
})
