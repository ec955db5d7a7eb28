import type { Profile } from '@contracts/account/account'
import { defineComponent } from 'vue'
import { toStandardTime } from '@/services/dates/date-normalize'
import { standIn } from '@/utils/app/crash-reporter'
import { birthText } from '@/utils/dates/birth-text'
import { lateAnswers } from './late-answers'

/** For pages that tell a user his own birth: with the double hour of his charts, also where a summer's clock was ahead. */
export const ownBirth = defineComponent({
  mixins: [lateAnswers],
  data: () => ({ ownBirthText: '' }),
  methods: {
    async tellOwnBirth(profile: Profile): Promise<void> {
      const isWanted = this.expectAnswer('ownBirth')
      this.ownBirthText = birthText(profile)
      const { birthYear: year, birthMonth: month, birthDay: day, birthHour: hour, birthMinute } = profile
      if (!year || !month || !day || hour === null) return
      const clock = { year, month, day, hour, minute: birthMinute ?? 0 }
      const place = [profile.province, profile.city, profile.district].filter(Boolean).join(' ')
      const standard = await toStandardTime(clock, place).catch(standIn(clock))
      if (isWanted()) this.ownBirthText = birthText(profile, standard.hour)
    },
  },
})
