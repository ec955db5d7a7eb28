import { hourToBranch, type Profile } from '@contracts/account/account'
import { defineComponent } from 'vue'
import { toStandardTime } from '@/services/dates/date-normalize'
import { standIn } from '@/utils/app/crash-reporter'
import { dateText } from '@/utils/dates/dates'
import { momentOf, noBirth, shortMomentText, type Birth } from '@/utils/people/birth'
import { lateAnswers } from './late-answers'

/** What an account tells of its owner's birth. */
export function ownBirthOf(profile: Profile): Birth {
  const { birthYear: year, birthMonth: month, birthDay: day, birthHour: hour } = profile
  return {
    ...noBirth(),
    date: year && month && day ? { year, month, day } : null,
    clock: hour === null ? null : { hour, minute: profile.birthMinute ?? 0 },
    place: [profile.province, profile.city, profile.district].filter(Boolean).join(' '),
    longitude: profile.birthLongitude,
  }
}

/** "1990年5月3日 08:30（辰时）", the date alone when the hour isn't known, "" without a date. */
export function ownBirthText(born: Birth, standardHour = born.clock?.hour): string {
  const moment = momentOf(born)
  if (!moment) return ''
  if (standardHour === undefined) return dateText(moment)
  return `${shortMomentText(moment)}（${hourToBranch(standardHour)}时）`
}

/** For pages that tell a user his own birth: with the double hour of his charts, also where a summer's clock was ahead. */
export const ownBirth = defineComponent({
  mixins: [lateAnswers],
  data: () => ({ ownBirthText: '' }),
  methods: {
    async tellOwnBirth(profile: Profile): Promise<void> {
      const isWanted = this.expectAnswer('ownBirth')
      const born = ownBirthOf(profile)
      this.ownBirthText = ownBirthText(born)
      const clock = momentOf(born)
      if (!clock || !born.clock) return
      const standard = await toStandardTime(clock, born.place).catch(standIn(clock))
      if (isWanted()) this.ownBirthText = ownBirthText(born, standard.hour)
    },
  },
})
