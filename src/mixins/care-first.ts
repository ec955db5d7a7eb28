import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { withReadings } from '@/utils/sharing/share-readings'
import type { CaseOfChart } from './chart-case'

/** What a page tells of its lot. */
interface LotPage {
  shareState?(): JsonRecord
  getAiPanData?(): JsonRecord | null
  caseOfChart?(): CaseOfChart | null
}

/** What was entered: by it the lot's record and chat are found, and nothing in it is good or bad. */
const entered = new Set(
  (
    'type typeName matter question occupy dateStr method seed castDate castTime codes inner outer moving cast ' +
    'surname birthDate birthTime queryDate'
  ).split(' '),
)
const shownOfLot = new Set(['typeName', '占法', '事项', '时间'])

const only = (words: JsonRecord, names: ReadonlySet<string>): JsonRecord =>
  Object.fromEntries(Object.entries(words).filter(([name]) => names.has(name)))

/**
 * For a page with a lot, whose text was written without the question: who needs help must not read there that all goes
 * well. The block `CareLine` finds that out, and keeps `care` by v-model; the page shows its lot while `isLotOpen`.
 */
export const careFirst = defineComponent({
  data: () => ({
    /** What stands in the lot's place; "" while that isn't known, and null when the lot may speak. */
    care: null as string | null,
  }),
  computed: {
    isLotOpen(): boolean {
      return this.care === null
    },
  },
  created() {
    // Whatever leaves the page says the same. A page's own methods win over those of a mixin: so they are wrapped here.
    const { shareState, getAiPanData, caseOfChart } = this as unknown as LotPage
    const wrapped: LotPage = {
      ...(shareState && {
        shareState: () => {
          const told = shareState()
          if (this.care === null) return told
          return withReadings({ ...only(told, shownOfLot), 结论: this.care }, '结论')
        },
      }),
      ...(getAiPanData && {
        getAiPanData: () => {
          const told = getAiPanData()
          if (this.care === null || !told) return told
          return { ...only(told, entered), answer: { verdict: this.care } }
        },
      }),
      ...(caseOfChart && {
        caseOfChart: () => {
          const told = caseOfChart()
          if (this.care === null || !told) return told
          return { ...told, caseDraft: { ...told.caseDraft, judgment: this.care } }
        },
      }),
    }
    Object.assign(this, wrapped)
  },
})
