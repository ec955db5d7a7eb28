import { splitSurname } from '@contracts/naming/surnames'
import { readTuting } from '@contracts/tuting'
import { defineComponent } from 'vue'
import type { DateTimePick } from '@/utils/dates/date-time-pick'
import { birthForm, usualBirth } from '@/mixins/birth-form'
import { castRecords } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
import { computeChart } from '@/services/charts/chart-compute'
import { clockText, currentDateParts, dateText, formatDateTimeMinute, isoDate } from '@/utils/dates/dates'
import { castTimeOfBirth } from '@/services/dates/date-normalize'
import { castTimeQuery } from '@/utils/dates/cast-time'
import { tutingHistoryKey, tutingRequestOf } from '@/utils/methods/tuting'
import type { BornPerson } from '@/utils/people/birth'

/** Whose year is asked about, and which one. Only what the server can compute is kept and opened. */
export const casting = defineComponent({
  mixins: [
    birthForm({ summerTime: 'convert', firstBirth: usualBirth }),
    castRecords(tutingHistoryKey),
    oneCast,
  ],
  data: () => ({
    matter: '',
    surname: '',
    queryDate: isoDate(currentDateParts()),
    /** The same as it was picked, such as a lunar date. */
    queryDisplay: dateText(currentDateParts()),
  }),
  onHide() {
    // Whoever left the form meanwhile no longer asks.
    this.dropAnswers('chart')
  },
  methods: {
    onQueryDate({ dateStr, displayText }: DateTimePick): void {
      Object.assign(this, { queryDate: dateStr, queryDisplay: displayText })
    },
    onPerson(member: BornPerson): void {
      // The surname is one of the craft's own, which a foreign name doesn't have.
      this.surname = /^\p{Script=Han}/u.test(member.name) ? splitSurname(member.name) : ''
      this.onMemberSelected(member)
    },
    async startDivination(): Promise<void> {
      const { queryDate } = this
      const [matter, surname, hourNote] = [this.matter.trim(), this.surname.trim(), this.hourNote]
      await this.castOnce(async (isWanted) => {
        const birth = (await this.findBirthMoment())!
        const { sunAhead } = castTimeQuery(castTimeOfBirth(birth))
        const born = { birthDate: isoDate(birth), birthTime: clockText(birth), sunAhead }
        const question = { surname, ...born, queryDate }
        const { entry } = await computeChart('tuting', tutingRequestOf(question), { read: readTuting })
        if (!isWanted()) return false
        const record = {
          id: Date.now(),
          matter,
          ...question,
          dst: birth.dstAdjusted ? '1' : undefined,
          hourNote,
          assumedTime: this.assumedTime,
          title: entry.title,
          heading: entry.heading,
          createTime: formatDateTimeMinute(),
        }
        return this.openRecord(this.keepRecord(tutingHistoryKey, record))
      }, '当前日期参数无法计算')
    },
  },
})
