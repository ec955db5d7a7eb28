import {
  readNameAnalysis,
  type NameAnalysisRequest,
  type NameAnalysisResult,
} from '@contracts/naming/analysis'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { askFor } from '@/components/form/ask-for'
import { feedback } from '@/host/feedback'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { birthForm } from '@/mixins/birth-form'
import { lateAnswers } from '@/mixins/late-answers'
import { pageChat } from '@/mixins/page-chat'
import { computeChart } from '@/services/charts/chart-compute'
import { failureText } from '@/services/charts/failure-text'
import { pillarsOfCast } from '@/services/dates/calendar'
import { castTimeOfBirth } from '@/services/dates/date-normalize'
import { askedTime } from '@/utils/dates/cast-time'
import { parseTimestamp } from '@/utils/charts/route-params'
import { birthClockOf, sunAheadIn } from '@/utils/dates/birth-clock'
import { basicOf } from '@/utils/methods/naming'
import { noteOfAssumed, shortMomentText, type BornPerson } from '@/utils/people/birth'
import { setByPath } from '@/utils/set-by-path'
import { genderSign, readGender } from '@/utils/people/genders'

const isWholeName = (name: string) => /^[\u4e00-\u9fa5]{2,6}$/.test(name)

/** Whose name was analysed, as its reading is headed and handed on. */
interface Asked {
  name: string
  gender: string
  birthTime: string
}

/** A birth in the page's address: as one moment, or in its parts. */
function momentInQuery(query: PageQuery) {
  const timestamp = parseTimestamp(query.timestamp)
  const parts = [query.birthYear, query.birthMonth, query.birthDay]
  if (timestamp === null && !parts.some(Boolean)) return null
  const [year, month, day, hour, minute] =
    timestamp === null ? [2000, 1, 1, 12, 0] : birthClockOf(timestamp, decodeQuery(query.birthClock))
  const whole = (text: string | undefined, otherwise: number) =>
    text && Number.isInteger(Number(text)) ? Number(text) : otherwise
  return {
    year: whole(query.birthYear, year),
    month: whole(query.birthMonth, month),
    day: whole(query.birthDay, day),
    hour: whole(query.birthHour, hour),
    minute: whole(query.birthMinute, minute),
  }
}

/** A name and a birth, and what is said of them. */
export const analysis = defineComponent({
  mixins: [birthForm({ summerTime: 'convert' }), lateAnswers, pageChat],
  data: () => ({
    fullName: '',
    isAnalysing: false,
    hasFailed: false,
    asked: null as Asked | null,
    result: null as NameAnalysisResult | null,
    activeTab: 'zodiac' as string,
  }),
  computed: {
    /** Equal as long as the same person is meant. */
    question(): string {
      const { fullName, gender, selectedMoment, dstNoAdjust } = this
      return JSON.stringify([fullName.trim(), gender, selectedMoment, dstNoAdjust])
    },
  },
  watch: {
    // What was said of one name must never stand under another. At once, since an answer may be on its way.
    question: {
      flush: 'sync',
      handler() {
        this.dropAnswers('analysis')
        Object.assign(this, { asked: null, result: null, isAnalysing: false, hasFailed: false })
        this.aiChatHistory = []
      },
    },
  },
  methods: {
    /** True when name and birth are both there. */
    readQuery(query: PageQuery): boolean {
      this.fullName = decodeQuery(query.fullName) || decodeQuery(query.name)
      const moment = momentInQuery(query)
      const hourNote = noteOfAssumed(decodeQuery(query.assumedTime))
      if (moment) this.setMoment(moment, shortMomentText(moment), !hourNote)
      else this.birthTime = ''
      this.birthHint = hourNote
      // By a clock abroad or a sundial, which an address doesn't name.
      this.born.zoneAhead = sunAheadIn(query)
      // The pages of 取名 hand on the corrected clock.
      const dstNoAdjust = Boolean(query.birthClock)
      this.fillBirthForm({ gender: readGender(query.gender), dstNoAdjust })
      return Boolean(this.fullName && moment)
    },
    onPersonPicked(member: BornPerson): void {
      this.onMemberSelected(member)
      if (isWholeName(member.name)) this.fullName = member.name
      else if (member.name)
        feedback.toast({ title: '该成员姓名包含英文字母，请输入完整中文姓名', durationMs: 2000 })
    },
    async startAnalysis(): Promise<void> {
      if (this.isAnalysing) return
      const name = this.fullName.trim()
      if (!isWholeName(name)) return askFor(this, '姓名', '请输入2-6个中文姓名')
      if (!this.birthTime) return askFor(this, '出生时间', '请选择出生时间')
      const asked = { name, gender: genderSign(this.gender), birthTime: this.birthTime }
      const isWanted = this.expectAnswer('analysis')
      Object.assign(this, { isAnalysing: true, hasFailed: false })
      try {
        const request = await this.buildRequest(name)
        const options = { loading: false, read: readNameAnalysis }
        const result = isWanted() && (await computeChart('nameAnalysis', request, options))
        if (!isWanted() || !result) return
        Object.assign(this, { asked, result, activeTab: 'zodiac' })
      } catch (error) {
        if (!isWanted()) return
        this.hasFailed = !this.result
        feedback.toast(failureText(error, '分析失败'))
      }
      this.isAnalysing = false
    },
    async buildRequest(fullName: string): Promise<NameAnalysisRequest> {
      const birth = castTimeOfBirth((await this.findBirthMoment())!)
      const { year, month, day } = birth
      const basic = basicOf(await pillarsOfCast(birth))
      return {
        action: 'analyze',
        fullName,
        basic,
        yearZhi: basic.yearZhi,
        gender: this.gender,
        birthMonth: month,
        birthDay: day,
        currentAge: new Date().getFullYear() - year,
        birth: askedTime(birth),
      }
    },
    getAiPanData(): JsonRecord | null {
      const { asked, result } = this
      return asked && result && { title: asked.name, ...asked, ...result }
    },
    /** By which the AI page gives back the chat. */
    setData(patch: JsonRecord): void {
      setByPath(this, patch)
    },
  },
})
