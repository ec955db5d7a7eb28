import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { shareMixin } from '@/mixins/share'
import { snapshotMixin } from '@/mixins/snapshot'
import { readingsToShare } from '@/utils/sharing/share-readings'
import { birth, birthUrl } from './birth'
import { judgement } from './judgement'
import { request } from './request'
import { genderNumber } from '@/utils/people/genders'

/** Pictures and links of the chart. What a case says of it stays with the user. */
export const sharing = defineComponent({
  mixins: [birth, request, judgement, shareMixin, snapshotMixin],
  onShareAppMessage() {
    return { title: `${this.name}的八字排盘`, path: birthUrl(this) }
  },
  methods: {
    shareState(): JsonRecord {
      const { name, gender, birthTime, basic, shiShen, naYin, frameReading: reading } = this
      return {
        name,
        gender: genderNumber(gender),
        birthTime,
        basic,
        shiShen,
        naYin,
        interpretations: readingsToShare(
          null,
          ['总论', reading?.summary.join('\n')],
          ['当前大运', reading?.currentYunLine],
        ),
      }
    },
  },
})
