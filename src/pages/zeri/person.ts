import type { DayDate, LunarDay, MinuteDate } from '@contracts/calendar'
import { defineComponent } from 'vue'
import type { DateTimePick } from '@/utils/dates/date-time-pick'
import { clockText, dateText, isoDate } from '@/utils/dates/dates'
import { birthOf, momentOf, noBirth, noon, type Birth, type BornPerson } from '@/utils/people/birth'
import type { Gender } from '@/utils/people/genders'

/** As it was picked: a lunar date stays one. */
const dayText = (date: DayDate | null, lunar: LunarDay | null): string => {
  if (lunar) return `农历${lunar.lunarYear}年${lunar.lunarMonthCn}${lunar.lunarDayCn}`
  return date ? dateText(date) : ''
}

/** For whom days are chosen, and the one he or she marries. */
export const person = defineComponent({
  data: () => ({
    /** With the rest of a person who was picked. */
    born: noBirth() as Birth | BornPerson,
    /** The day, when it was chosen in the lunar calendar. */
    lunarBirthday: null as LunarDay | null,
    gender: 'male' as Gender,
    spouseDate: null as DayDate | null,
    spouseLunarDate: null as LunarDay | null,
    showDatePickerModal: false,
    dateTarget: 'birth' as 'birth' | 'spouse',
  }),
  computed: {
    typedPerson(): Partial<BornPerson> {
      return { ...this.born, gender: this.gender }
    },
    hasPerson(): boolean {
      return this.born.date !== null
    },
    birthDateText(): string {
      const { date, clock } = this.born
      return dayText(date, this.lunarBirthday) + (date && clock ? ` ${clockText(clock)}` : '')
    },
    spouseDateText(): string {
      return dayText(this.spouseDate, this.spouseLunarDate)
    },
    /** What the clock showed; null when only the date is known. */
    birthClock(): MinuteDate | null {
      return this.born.clock && momentOf(this.born)
    },
    /** What the picker begins with. */
    pickerDate(): string {
      const date = this.dateTarget === 'birth' ? this.born.date : this.spouseDate
      return date ? isoDate(date) : ''
    },
    pickerTime(): string {
      return clockText((this.dateTarget === 'birth' && this.born.clock) || noon)
    },
  },
  methods: {
    openDatePicker(target: 'birth' | 'spouse') {
      this.dateTarget = target
      this.showDatePickerModal = true
    },
    confirmDatePicker({ year, month, day, hour, minute, isDateAlone, lunar }: DateTimePick) {
      this.showDatePickerModal = false
      const date = { year, month, day }
      if (this.dateTarget === 'spouse')
        return Object.assign(this, { spouseDate: date, spouseLunarDate: lunar })
      const clock = isDateAlone ? null : { hour, minute }
      // The place stays, since the form has no row for it; the name is that of whoever was born on the other day.
      this.born = { ...birthOf(this.born), date, clock, calendar: lunar ? 'lunar' : 'solar' }
      this.lunarBirthday = lunar
    },
    clearPerson() {
      Object.assign(this, { born: noBirth(), lunarBirthday: null })
    },
    /** Nothing of the person before stays: what the form doesn't show would be searched with unnoticed. */
    onMemberSelected(member: BornPerson) {
      this.clearPerson()
      this.gender = member.gender
      if (member.date) this.born = member
    },
  },
})
