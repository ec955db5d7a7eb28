import type { MinuteDate } from '@contracts/calendar'
import { isRecord, type JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { askFor, type Missing } from '@/components/form/ask-for'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { autoTimeRefreshMixin } from '@/mixins/auto-time-refresh'
import { castRecords, type CastRecord } from '@/mixins/cast-records'
import { lateAnswers } from '@/mixins/late-answers'
import { apiClient } from '@/services/api/cloud-adapter'
import { pageFailureText } from '@/services/charts/failure-text'
import { fetchInputFields, pickerSolarToLunar } from '@/services/dates/calendar'
import { momentToCast } from '@/services/dates/date-normalize'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import type { DateTimePick } from '@/utils/dates/date-time-pick'
import { clockText, currentMinuteParts, formatDateTimeMinute } from '@/utils/dates/dates'
import {
  assumedTimeText,
  momentOf,
  noBirth,
  noon,
  noteOf,
  shortMomentText,
  type BornPerson,
  type Birth,
} from '@/utils/people/birth'
import { questionBeside } from '@/utils/people/people'
import type { HistoryRecord } from '@/utils/records/history-storage'
import {
  describeParams,
  inputsOf,
  isLunarParams,
  noInputs,
  paramsOf,
  shenshuHistoryKey,
  shenshuMethods,
  type LunarParams,
  type ShenshuMethod,
} from './inputs'
import { genderNumber, readGender, type Gender } from '@/utils/people/genders'

/** The year is the lunar one: in January that is still the year before. */
async function readLunar({ year, month, day, hour }: MinuteDate): Promise<LunarParams> {
  const lunar = await pickerSolarToLunar(year, month, day)
  if (!lunar) throw new Error('农历资料未就绪')
  const { yearZhi, shichen } = await fetchInputFields(lunar.lunarYear, hour)
  return { yearZhi, lunarMonth: lunar.lunarMonth, lunarDay: lunar.lunarDay, hour: shichen }
}

/** A date that an earlier cast kept: it is known only as the method counts it. */
interface KeptDate {
  params: LunarParams
  text: string
  birthYear: number
}

/** The question and what the seven methods ask for. The server makes the hexagram. */
export const casting = defineComponent({
  mixins: [autoTimeRefreshMixin, castRecords(shenshuHistoryKey), lateAnswers],
  data: () => ({
    matter: '',
    pickedName: '',
    gender: 'male' as Gender,
    activeMethod: 'baoshu' as ShenshuMethod,
    form: noInputs(),
    now: currentMinuteParts(),
    /** For 天时卦; null for now. */
    askedAt: null as MinuteDate | null,
    /** For 人时卦. */
    born: noBirth() as Birth,
    birthHint: '',
    keptDate: null as KeptDate | null,
    loading: false,
  }),
  computed: {
    birth(): MinuteDate | null {
      return momentOf(this.born)
    },
    /** Of the method that counts from a date; null while there is no birth. */
    countedFrom(): MinuteDate | null {
      return this.activeMethod === 'renshi' ? this.birth : (this.askedAt ?? this.now)
    },
    currentDateStr(): string {
      return this.keptDate?.text ?? (this.countedFrom ? shortMomentText(this.countedFrom) : '')
    },
    currentTimeStr(): string {
      return clockText(this.now)
    },
  },
  onHide() {
    this.endCast()
  },
  methods: {
    autoTimeRefresh(): void {
      this.now = currentMinuteParts()
    },
    endCast(): void {
      this.dropAnswers('cast')
      this.loading = false
    },
    chooseMethod(method: ShenshuMethod): void {
      this.endCast()
      this.activeMethod = method
      this.keptDate = null
    },
    onDatePicked({ year, month, day, hour, minute, isDateAlone, timeStr }: DateTimePick): void {
      this.keptDate = null
      if (this.activeMethod !== 'renshi') this.askedAt = { year, month, day, hour, minute }
      else {
        this.born = { ...noBirth(), date: { year, month, day }, clock: isDateAlone ? null : { hour, minute } }
        this.birthHint = isDateAlone ? assumedTimeText(timeStr) : ''
      }
    },
    /** A person's date is always solar. */
    onMemberSelected(person: BornPerson): void {
      const { name, gender } = person
      this.matter = questionBeside(this.matter, this.pickedName, name)
      Object.assign(this, { pickedName: name, gender })
      if (!person.date) {
        // That of whoever was picked before.
        Object.assign(this, { born: noBirth(), birthHint: '' })
        return feedback.toast(noteOf(person))
      }
      this.chooseMethod('renshi')
      Object.assign(this, { born: person, birthHint: noteOf(person) })
      feedback.toast(`已选择 ${name}，切换人时卦`)
    },
    async findParams(): Promise<JsonRecord | Missing> {
      const { activeMethod, countedFrom, keptDate } = this
      if (activeMethod !== 'renshi' && activeMethod !== 'tianshi')
        return paramsOf(activeMethod, this.form, currentMinuteParts())
      if (keptDate) return keptDate.params
      if (!countedFrom) return ['出生时间', '请选择出生日期']
      return readLunar(activeMethod === 'renshi' ? await momentToCast(this.born, countedFrom) : countedFrom)
    },
    async doQiGua(): Promise<void> {
      if (this.loading) return
      this.loading = true
      this.now = currentMinuteParts()
      const isWanted = this.expectAnswer('cast')
      const { activeMethod: method, gender } = this
      const matter = this.matter.trim()
      const isOfBirth = method === 'renshi'
      const birthYear = isOfBirth ? (this.keptDate?.birthYear ?? this.birth?.year ?? 0) : 0
      // An earlier cast has brought no clock, but its note, if it had one.
      const hourNote = isOfBirth && !this.born.clock ? this.birthHint : ''
      const hour = { hourNote, ...(hourNote && { assumedTime: clockText(noon) }) }
      try {
        const params = await this.findParams()
        if (!isWanted()) return
        if (!isRecord(params)) return askFor(this, ...params)
        const answer = await apiClient.request({ url: '/api/shenshu/qigua', data: { method, params } })
        // 409: somebody else is signed in now.
        if (!isWanted() || answer.code === 409) return
        if (!answer.success || !isRecord(answer.data))
          return feedback.toast(String(answer.error || '起卦失败'))
        const question = { method, matter, gender: genderNumber(gender), birthYear }
        const { id } = this.keepRecord(shenshuHistoryKey, this.recordOf({ ...question, ...hour, params }))
        const data = { ...question, guaResult: answer.data, recordId: id }
        const reference =
          id === undefined ? {} : { historyStorageKey: shenshuHistoryKey, historyRecordId: id }
        pages.open(pageUrlWithQuery('shenshu/shenshu-result', { data, ...reference }))
      } catch (error) {
        if (isWanted()) feedback.toast(pageFailureText(error, '起卦失败，请重试'))
      } finally {
        if (isWanted()) this.loading = false
      }
    },
    recordOf(cast: { method: ShenshuMethod; params: JsonRecord } & JsonRecord): HistoryRecord {
      const createTime = formatDateTimeMinute()
      return {
        id: Date.now(),
        type: 'shenshu',
        typeName: '生肖神数',
        methodLabel: shenshuMethods.find(({ key }) => key === cast.method)!.label,
        ...cast,
        dateStr: describeParams(cast.params, createTime.slice(0, 10)),
        createTime,
      }
    },
    /** Its question and inputs return into the form, in place of all that stood there. */
    loadHistoryRecord({
      method,
      params,
      matter,
      gender,
      dateStr,
      birthYear,
      hourNote,
    }: HistoryRecord): boolean {
      if (!isRecord(params)) return false
      this.chooseMethod(shenshuMethods.find(({ key }) => key === method)?.key ?? 'baoshu')
      Object.assign(this, { matter: String(matter ?? ''), gender: readGender(gender) })
      Object.assign(this, { form: inputsOf(params), born: noBirth(), askedAt: null })
      this.birthHint = String(hourNote ?? '')
      if (isLunarParams(params))
        this.keptDate = { params, text: String(dateStr ?? ''), birthYear: Number(birthYear) || 0 }
      feedback.toast('已载入记录')
      return true
    },
    openRecord(record: CastRecord): boolean {
      return this.loadHistoryRecord(record)
    },
  },
})
