import type { ProfileFields } from '@contracts/account/calls'
import { hourToBranch, readProfile, type Profile } from '@contracts/account/account'
import { asRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { apiClient } from '@/services/api/cloud-adapter'
import { useUserStore } from '@/stores/user'
import { changedFields } from '@/utils/changed-fields'
import { genderNumber } from '@/utils/people/genders'
import { ownBirthOf } from '@/mixins/own-birth'
import type { Birth } from '@/utils/people/birth'

const together: (keyof Profile)[][] = [
  ['birthYear', 'birthMonth', 'birthDay'],
  ['birthHour', 'birthMinute'],
  ['province', 'city', 'district', 'birthLongitude'],
]

/** What PUT /user/profile takes. The server leaves alone what isn't there. */
export function saveBodyOf(changes: Partial<Profile>): ProfileFields {
  const { name, gender, birthHour, province, city, district, birthLongitude } = changes
  return {
    avatar: changes.avatar,
    nick_name: name?.trim(),
    gender: gender ? genderNumber(gender) : undefined,
    birth_year: changes.birthYear,
    birth_month: changes.birthMonth,
    birth_day: changes.birthDay,
    birth_hour: typeof birthHour === 'number' ? hourToBranch(birthHour) : birthHour,
    birth_hour_num: birthHour,
    birth_minute: changes.birthMinute,
    province,
    city,
    district,
    birth_longitude: birthLongitude,
    // The user himself among the people of his groups.
    sync_to_group: true,
  }
}

/** The user's own data: what the server has, and what was changed since. An answer that comes late leaves changes alone. */
export const profileForm = defineComponent({
  data: () => ({
    /** Until the server answers, what the device remembers. */
    stored: readProfile(useUserStore().userInfo ?? {}),
    changes: {} as Partial<Profile>,
  }),
  computed: {
    form(): Profile {
      return { ...this.stored, ...this.changes }
    },
    born(): Birth {
      return ownBirthOf(this.form)
    },
  },
  methods: {
    async loadProfile() {
      const { result } = await apiClient.callFunction({
        name: 'user',
        data: { action: 'getProfile', data: {} },
      })
      if (result.success) this.takeProfile(result.data)
    },
    /** The profile as the server has it now. */
    takeProfile(answer: unknown) {
      this.stored = readProfile(answer)
      useUserStore().setUserInfo(asRecord(answer))
    },
    change(changes: Partial<Profile>) {
      this.changes = { ...this.changes, ...changedFields(this.form, changes, together) }
    },
    changeBirth({ date, clock }: Pick<Birth, 'date' | 'clock'>) {
      this.change({
        birthYear: date?.year ?? null,
        birthMonth: date?.month ?? null,
        birthDay: date?.day ?? null,
        birthHour: clock?.hour ?? null,
        birthMinute: clock?.minute ?? null,
      })
    },
  },
})
