import type { JsonRecord } from '@contracts/read'
import { readWuyunConstitution, type WuyunComparison, type WuyunInnate } from '@contracts/wuyun'
import { defineComponent } from 'vue'
import { askFor } from '@/components/form/ask-for'
import type { DateTimePick } from '@/utils/dates/date-time-pick'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { computeChart } from '@/services/charts/chart-compute'
import { pageFailureText } from '@/services/charts/failure-text'
import { clockText, currentDateParts, dateText, isoDate } from '@/utils/dates/dates'
import { saveWuyunFortune } from '@/utils/methods/fortune-profile'
import { noBirth, type Birth, type BornPerson } from '@/utils/people/birth'
import { tellPicked } from '@/utils/people/tell-picked'
import { currentQi } from './current-qi'
import { fortuneRecord } from './fortune-record'

/** Somebody's constitution by his birth, and how today's qi suits it. */
export const constitution = defineComponent({
  mixins: [currentQi],
  data: () => ({
    /** With the rest of a person who was picked. */
    born: noBirth() as Birth | BornPerson,
    memberName: '',
    innateResult: null as WuyunInnate | null,
    compareResult: null as WuyunComparison | null,
    isInferring: false,
  }),
  computed: {
    birthDate(): string {
      return this.born.date ? isoDate(this.born.date) : ''
    },
    birthClock(): string {
      return this.born.clock ? clockText(this.born.clock) : ''
    },
    birthDateText(): string {
      const { date } = this.born
      return date ? `${dateText(date)} ${this.birthClock}`.trim() : ''
    },
    typedPerson(): Partial<BornPerson> {
      return { ...this.born, name: this.memberName }
    },
  },
  methods: {
    /** Results belong to one birth: they go with it, also those still on their way. */
    setBirth(born: Birth | BornPerson): void {
      this.dropAnswers('constitution')
      Object.assign(this, { born, innateResult: null, compareResult: null, isInferring: false })
    },
    confirmDate(pick: DateTimePick): void {
      // Another day is another person's, unless somebody says otherwise.
      if (isoDate(pick) !== this.birthDate) this.memberName = ''
      const { year, month, day, hour, minute, isDateAlone, calendarType: calendar } = pick
      const clock = isDateAlone ? null : { hour, minute }
      this.setBirth({ ...noBirth(), date: { year, month, day }, clock, calendar })
    },
    onMemberSelected(member: BornPerson): void {
      this.setBirth(member)
      this.memberName = member.name
      if (!this.born.date) return feedback.toast(`${member.name}没有记录出生日期`)
      tellPicked(member.name)
      void this.calcConstitution()
    },
    async calcConstitution(): Promise<void> {
      if (!this.born.date) return askFor(this, '出生', '请先选择出生日期')
      const { year: birthYear, month: birthMonth, day: birthDay } = this.born.date
      const isWanted = this.expectAnswer('constitution')
      this.isInferring = true
      const { year, month, day } = currentDateParts()
      try {
        const { innate, compare } = await computeChart(
          'wuyun',
          { action: 'constitution', birthYear, birthMonth, birthDay, year, month, day },
          { read: readWuyunConstitution },
        )
        if (!isWanted()) return
        this.innateResult = innate
        this.compareResult = compare
        this.onInferred()
      } catch (error) {
        if (isWanted()) feedback.toast(pageFailureText(error, '体质推算失败，请检查网络'))
      }
      if (isWanted()) this.isInferring = false
    },
    /** For the page, which brings the result before the eyes. */
    onInferred(): void {},
    saveToFortuneCard(): void {
      if (!this.compareResult) return feedback.toast('请先推算先天体质')
      const isSaved = saveWuyunFortune(fortuneRecord(this, this.compareResult))
      if (!isSaved) return feedback.toast('保存失败')
      feedback.toast({ title: '已保存到今日运势', icon: 'success' })
      pages.open('/pages/fortune/fortune')
    },
    /** With name and birth: what was said to one person must not appear under another. */
    getAiPanData(): JsonRecord {
      const { memberName, birthDateText, currentAnalysis, curFortuneStep, curQiStep, enhanced } = this
      const { innateResult, compareResult } = this
      return {
        name: memberName,
        birthDate: birthDateText,
        currentAnalysis,
        curFortuneStep,
        curQiStep,
        enhanced,
        innateResult,
        compareResult,
      }
    },
  },
})
