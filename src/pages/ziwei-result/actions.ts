import type { JsonRecord } from '@contracts/read'
import { isSundial } from '@/utils/dates/cast-time'
import { bornOn } from '@contracts/ziwei/chart'
import type { ZiweiHepanPerson } from '@contracts/ziwei/hepan'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import type { MethodLink } from '@/components/chart/method-links.vue'
import { shareMixin } from '@/mixins/share'
import { snapshotMixin } from '@/mixins/snapshot'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { bookToShare, ziweiPanData, ziweiWords } from '@/utils/methods/ziwei'
import { birthFormUrl } from '@/utils/people/linked-birth'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { qimenPlate } from './qimen-plate'
import { readings } from './readings'
import { readGender, genderSign } from '@/utils/people/genders'

/** What people do with the chart. */
export const actions = defineComponent({
  mixins: [readings, qimenPlate, shareMixin, snapshotMixin],
  data: () => ({ shareSnapshotTarget: '.ziwei-page' }),
  computed: {
    methodLinks(): MethodLink[] {
      return [
        { icon: 'bazi', label: '四柱八字', url: this.baziUrl },
        { icon: 'qimen', label: '阴盘奇门', url: '/pages/qimen/qimen' },
        { icon: 'qimen-chuantong', label: '传统奇门', url: '/pages/qimen-chuantong/qimen-chuantong' },
        { icon: 'rings', label: '紫微合盘', url: this.hepanUrl },
      ]
    },
  },
  onShareAppMessage() {
    return { title: `${this.clientName || '匿名'}的紫微命盘`, path: '/pages/ziwei/ziwei' }
  },
  methods: {
    caseOfChart(): CaseOfChart {
      this.recordHour()
      const { clientName, sex, birthDate, hourZhi, center, calculationProfile } = this
      const { input } = this.chartSnapshot!
      return {
        storageKey: 'ziweiCaseList',
        caseDraft: { matter: clientName && `${clientName}命盘` },
        baseData: {
          type: 'ziwei_case',
          name: clientName,
          sex,
          birthDate,
          hourZhi,
          // Two hours of one day are two charts, and only numbers tell them apart.
          hourIndex: input.hourIndex,
          input,
          calculationProfile,
          dateStr: birthDate,
          lunarDate: center.lunarDate ?? '',
          soulPalace: center.soul ?? '',
          bodyPalace: center.body ?? '',
        },
      }
    },
    baziUrl(): string {
      const clock = this.mingPanBirth
      if (!clock) return '/pages/bazi/bazi'
      const { longitude, locationName } = this.chartSnapshot!.input.originalInput ?? {}
      return birthFormUrl('bazi/bazi', {
        name: this.clientName,
        gender: readGender(this.sex),
        role: this.personRole,
        clock,
        city: isSundial(clock)
          ? { name: String(locationName || '出生地'), longitude: Number(longitude) }
          : null,
        isDayUntilMidnight: this.chartSnapshot!.config.dayDivide === 'current',
        assumedTime: this.assumedTime,
      })
    },
    hepanUrl(): string {
      const { input, config } = this.chartSnapshot!
      const { solarDate, birthDate, timeIndex, hourIndex, fixLeap, astroType, originalInput } = input
      const day = solarDate || birthDate
      const hour = timeIndex ?? hourIndex ?? 0
      const person: ZiweiHepanPerson & { role?: string } = {
        name: this.clientName,
        gender: genderSign(this.sex),
        role: this.personRole || undefined,
        solarDate: originalInput ? bornOn(day, this.calculationProfile) : day,
        timeIndex: hour,
        configOptions: config,
        input: originalInput ?? {
          birthDate: day,
          timeIndex: hour,
          fixLeap,
          astroType: astroType || 'heaven',
        },
      }
      return pageUrlWithQuery('ziwei-hepan/ziwei-hepan', { a: person })
    },
    onAiAnalyze(): void {
      this.recordHour()
      openAiChat('ziwei')
    },
    /** In words, for whoever opens a link without a picture. */
    shareState(): JsonRecord {
      return { ...ziweiWords(this), interpretations: bookToShare(this.mingshuChapters) }
    },
    getAiPanData(): JsonRecord {
      return ziweiPanData(this, this.mingshuChapters)
    },
  },
})
