import type { MinuteDate } from '@contracts/calendar'
import { defineComponent } from 'vue'
import type { DateTimePick } from '@/utils/dates/date-time-pick'
import { clockText, dateText, isoDate, readDate } from '@/utils/dates/dates'
import { birthOfTexts, type BornPerson } from '@/utils/people/birth'
import { entryOfHour, unknownHour } from './birth-hour'
import { type Gender } from '@/utils/people/genders'

/** As the form shows what was picked. */
function pickText(pick: DateTimePick, withTime: boolean): string {
  const { lunar } = pick
  const date = lunar ? `农历${lunar.lunarYear}年${lunar.lunarMonthCn}${lunar.lunarDayCn}` : dateText(pick)
  return withTime ? `${date} ${clockText(pick)}` : date
}

/** For whom days are chosen, and the one he or she marries. */
export const person = defineComponent({
  data: () => ({
    /** Solar, "1990-03-05", or empty. */
    birthDate: '',
    birthDateText: '',
    /** Null when it isn't known. */
    birthHour: null as number | null,
    birthMinute: 0,
    /** Its clocks may have been ahead for the summer. */
    birthPlace: '',
    gender: 'male' as Gender,
    spouseDate: '',
    spouseDateText: '',
    showDatePickerModal: false,
    dateTarget: 'birth' as 'birth' | 'spouse',
  }),
  computed: {
    typedPerson(): Partial<BornPerson> {
      const { gender, birthPlace: place, birthDate, birthHour: hour, birthMinute: minute } = this
      const time = hour === null ? '' : clockText({ hour, minute })
      return { gender, place, ...birthOfTexts(birthDate, time) }
    },
    hasPerson(): boolean {
      return this.birthDate !== ''
    },
    /** What the clock showed; null when only the date is known. */
    birthClock(): MinuteDate | null {
      const date = readDate(this.birthDate)
      const { birthHour: hour, birthMinute: minute } = this
      return date && hour !== null ? { ...date, hour, minute } : null
    },
    birthHourIndex(): number {
      return this.birthHour === null ? unknownHour : entryOfHour(this.birthHour)
    },
    /** What the picker begins with. */
    pickerTime(): string {
      const { dateTarget, birthHour, birthMinute } = this
      return dateTarget === 'birth' && birthHour !== null
        ? clockText({ hour: birthHour, minute: birthMinute })
        : '12:00'
    },
  },
  methods: {
    openDatePicker(target: 'birth' | 'spouse') {
      this.dateTarget = target
      this.showDatePickerModal = true
    },
    confirmDatePicker(pick: DateTimePick) {
      this.showDatePickerModal = false
      if (this.dateTarget === 'spouse') {
        this.spouseDate = pick.dateStr
        this.spouseDateText = pickText(pick, false)
        return
      }
      this.birthDate = pick.dateStr
      this.birthDateText = pickText(pick, !pick.isDateAlone)
      this.birthHour = pick.isDateAlone ? null : pick.hour
      this.birthMinute = pick.isDateAlone ? 0 : pick.minute
    },
    clearPerson() {
      Object.assign(this, { birthDate: '', birthDateText: '', birthHour: null, birthMinute: 0 })
      this.birthPlace = ''
    },
    /** Nothing of the person before stays: what the form doesn't show would be searched with unnoticed. */
    onMemberSelected({ gender, date, clock, place }: BornPerson) {
      this.clearPerson()
      this.gender = gender
      if (!date) return
      Object.assign(this, { birthDate: isoDate(date), birthPlace: place })
      this.birthDateText = dateText(date)
      if (!clock) return
      this.birthHour = clock.hour
      this.birthMinute = clock.minute
      this.birthDateText += ` ${clockText(clock)}`
    },
  },
})
