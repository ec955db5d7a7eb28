import { readIndustryGroups, type IndustryGroups } from '@contracts/naming/proposals'
import { splitSurname } from '@contracts/naming/surnames'
import { defineComponent } from 'vue'
import { askFor, type Missing } from '@/components/form/ask-for'
import { pages } from '@/host/pages'
import { birthForm, type BirthMoment } from '@/mixins/birth-form'
import { castRecords } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
import { computeChart, type ChartOptions } from '@/services/charts/chart-compute'
import { reportBug } from '@/utils/app/crash-reporter'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { castTimeOfBirth } from '@/services/dates/date-normalize'
import { castStampQuery } from '@/utils/dates/cast-time'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import {
  babyCategoryOf,
  categoryLabelOf,
  isBabyCategory,
  isBusinessCategory,
  namingCategories,
} from '@/utils/methods/naming'
import type { BornPerson } from '@/utils/people/birth'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { genderNumber, type Gender } from '@/utils/people/genders'

const historyKey = 'qumingHistory'

/** The same question again renews its record, with its chat. */
const questionFields =
  `timestamp gender category industry brandTone originalName stageNameStyle customerName`.split(' ')

/** A run of proposals. */
interface QumingHistoryRecord extends HistoryRecord {
  surname: string
  category: string
  categoryLabel: string
  gender: number
  birthTimeStr: string
  /** Why its hour isn't sure. */
  hourNote: string
  assumedTime?: string
  /** In standard time; see utils/dates/birth-clock. */
  timestamp: number
  birthClock: string
  industry: string
  brandTone: string
  /** Of a picked person. */
  customerName: string
  createTime: string
  /** Of stage names. */
  originalName?: string
  stageNameStyle?: string
}

const clockFields = (moment: BirthMoment) => {
  const { castClock: birthClock, ...stamp } = castStampQuery(castTimeOfBirth(moment))
  return { ...stamp, birthClock }
}

/** For whom and for what a name is sought, or whose name is judged. */
export const casting = defineComponent({
  mixins: [oneCast, birthForm({ summerTime: 'convert' }), castRecords(historyKey)],
  data: () => ({
    activeMode: 'naming' as 'naming' | 'analysis',
    surname: '',
    category: 'baby-boy',
    originalName: '',
    stageNameStyle: 'literary',
    industry: '',
    brandTone: '大气',
    industryGroups: {} as IndustryGroups,
    analysisName: '',
    analysisGender: 'male' as Gender,
  }),
  computed: {
    isBaby(): boolean {
      return isBabyCategory(this.category)
    },
    isStageName(): boolean {
      return this.category === 'stage-name'
    },
    isBusiness(): boolean {
      return isBusinessCategory(this.category)
    },
  },
  onLoad() {
    // Whoever wants a baby's name doesn't need them.
    void this.loadIndustries({ silent: true })
  },
  methods: {
    async loadIndustries(options: ChartOptions = {}): Promise<void> {
      if (Object.keys(this.industryGroups).length) return
      try {
        this.industryGroups = await computeChart(
          'naming',
          { action: 'meta' },
          { loading: false, ...options, read: readIndustryGroups },
        )
      } catch (error) {
        reportBug(error)
      }
    },
    onSurname(surname: string): void {
      this.surname = surname
      // Somebody else is meant now.
      if (!this.customerName.startsWith(surname)) this.customerName = ''
    },
    onCategory(category: string): void {
      this.category = category
      this.gender = namingCategories.find(({ id }) => id === category)?.gender ?? this.gender
    },
    onGender(gender: Gender): void {
      this.gender = gender
      if (this.isBaby) this.category = babyCategoryOf(gender)
    },
    onPersonPicked(member: BornPerson): void {
      const { customerName, gender } = this
      this.onMemberSelected(member)
      if (this.activeMode === 'analysis') {
        // Both forms share the birth alone.
        this.fillBirthForm({ customerName, gender })
        if (member.name) this.analysisName = member.name
        this.analysisGender = member.gender
        return
      }
      if (member.name) this.surname = splitSurname(member.name)
      this.onGender(member.gender)
      if (this.isStageName && member.name.length > 1) this.originalName = member.name
    },
    /** What keeps a name from being sought yet. */
    missing(): Missing | undefined {
      if (!this.surname.trim()) return ['客户姓氏', '请输入姓氏']
      if (this.isBusiness && !this.industry) return ['行业类型', '请选择行业类型']
      if (this.isStageName && this.originalName.trim().length < 2) return ['原名', '请输入您的现有姓名']
      return undefined
    },
    async startNaming(): Promise<void> {
      const missing = this.missing()
      if (missing) return askFor(this, ...missing)
      await this.openWith((moment) =>
        this.openRecord(this.keepRecord(historyKey, this.recordOf(moment), questionFields)),
      )
    },
    async startAnalysis(): Promise<void> {
      const name = this.analysisName.trim()
      if (name.length < 2) return askFor(this, '姓名', '请输入完整姓名')
      await this.openWith((moment) => {
        const { analysisGender: gender, assumedTime } = this
        const query = { name, ...clockFields(moment), gender, assumedTime }
        pages.open(pageUrlWithQuery('name-analysis/name-analysis', query))
        return true
      })
    },
    /** `open` answers whether a page opens. */
    async openWith(open: (moment: BirthMoment) => boolean): Promise<void> {
      await this.castOnce(() =>
        this.castTask(async (wait) => {
          const moment = await wait(this.findBirthMoment())
          return moment !== null && open(moment)
        }),
      )
    },
    recordOf(moment: BirthMoment): QumingHistoryRecord {
      const { category, gender, industry, brandTone, customerName, originalName, stageNameStyle } = this
      return {
        id: Date.now(),
        surname: this.surname.trim(),
        category,
        categoryLabel: categoryLabelOf(category),
        gender: genderNumber(gender),
        birthTimeStr: this.birthTime,
        hourNote: this.hourNote,
        assumedTime: this.assumedTime,
        ...clockFields(moment),
        industry,
        brandTone,
        customerName,
        ...(this.isStageName ? { originalName: originalName.trim(), stageNameStyle } : {}),
        createTime: formatDateTimeMinute(),
      }
    },
  },
})
