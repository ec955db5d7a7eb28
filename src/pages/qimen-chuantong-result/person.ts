import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import type { QimenCast } from '@/mixins/qimen/cast'
import { plates } from '@/mixins/qimen/plates'
import { readCastTime } from '@/utils/dates/cast-time'

/** Whoever asks. */
export const person = defineComponent({
  mixins: leansOn(plates),
  data: () => ({
    /** 年命: null when nobody said. */
    birthYear: null as number | null,
    birthYearGanzhi: '',
  }),
  methods: {
    /** The moment of somebody's birth fills the form of his life plate. */
    takePerson({ birthYear, birthYearGanzhi, fromGroup, matter, gender, ...cast }: QimenCast): void {
      Object.assign(this, { birthYear, birthYearGanzhi })
      if (!fromGroup) return
      this.mingpanForm = { memberName: matter, gender, ...readCastTime({ ...cast }) }
    },
  },
})
