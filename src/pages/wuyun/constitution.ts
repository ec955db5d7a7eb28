import type { DayDate } from '@contracts/calendar'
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
import { birthOf, birthOfTexts, type BornPerson } from '@/utils/people/birth'
import type { MemberPick } from '@/utils/people/people'
import { currentQi } from './current-qi'
import { fortuneRecord } from './fortune-record'

/** Somebody's constitution by his birth, and how today's qi suits it. */
export const constitution = defineComponent({
  mixins: [currentQi],
  data: () => ({
    /** 0: none yet. */
    birthYear: 0,
    birthMonth: 0,
    birthDay: 0,
    /** -1: not known. */
    birthHour: -1,
    birthMinute: 0,
    birthDateText: '',
    memberName: '',
    innateResult: null as WuyunInnate | null,
    compareResult: null as WuyunComparison | null,
    isInferring: false,
  }),
  computed: {
    birthDate(): string {
      const { birthYear: year, birthMonth: month, birthDay: day } = this
      return year ? isoDate({ year, month, day }) : ''
    },
    birthClock(): string {
      const { birthHour: hour, birthMinute: minute } = this
      return hour < 0 ? '' : clockText({ hour, minute })
    },
    typedPerson(): Partial<BornPerson> {
      return { name: this.memberName, ...birthOfTexts(this.birthDate, this.birthClock) }
    },
  },
  methods: {
    /** Results belong to one birth: they go with it, also those still on their way. */
    setBirth(date: DayDate | null, clock: { hour: number; minute: number } | null): void {
      this.dropAnswers('constitution')
      Object.assign(this, {
        birthYear: date?.year ?? 0,
        birthMonth: date?.month ?? 0,
        birthDay: date?.day ?? 0,
        birthHour: clock?.hour ?? -1,
        birthMinute: clock?.minute ?? 0,
        birthDateText: date ? dateText(date) + (clock ? ` ${clockText(clock)}` : '') : '',
        innateResult: null,
        compareResult: null,
        isInferring: false,
      })
    },
    confirmDate(pick: DateTimePick): void {
      // Another day is another person's, unless somebody says otherwise.
      if (isoDate(pick) !== this.birthDate) this.memberName = ''
      this.setBirth(pick, pick.isDateAlone ? null : pick)
    },
    onMemberSelected(member: MemberPick): void {
      const { date, clock } = birthOf(member)
      this.setBirth(date, clock)
      this.memberName = member.name
      if (!date) return feedback.toast(`${member.name}没有记录出生日期`)
      feedback.toast({ title: `已选择 ${member.name}`, durationMs: 1500 })
      void this.calcConstitution()
    },
    async calcConstitution(): Promise<void> {
      const { birthYear, birthMonth, birthDay } = this
      if (!birthYear) return askFor(this, '出生', '请先选择出生日期')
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
