import type { LingqijingResult } from '@contracts/lingqijing'
import { defineComponent } from 'vue'
import { castMoment, type CastMoment } from '@/mixins/cast-moment'
import { castRecords } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
import { castLingqijing, lingqijingHistoryKey, type LingqijingCast } from '@/services/methods/lingqijing'
import { clockText, isoDate } from '@/utils/dates/dates'
import { randomText } from '@/utils/random-text'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { aheadToKeep } from '@/utils/dates/cast-time'

const newSeed = () => `LQJ-${Date.now().toString(36)}-${randomText(6)}`

/** Throws the twelve pieces for a question, keeps the cast and opens it. */
export const casting = defineComponent({
  mixins: [castMoment, castRecords(lingqijingHistoryKey), oneCast],
  data: () => ({
    matter: '',
    method: 'random' as LingqijingCast['method'],
    /** How many pieces lie face up, when the user threw them himself. */
    manualUpper: 1,
    manualMiddle: 1,
    manualLower: 1,
    /** Kept only to repeat a request that failed: another question is another throw. */
    seed: '',
  }),
  watch: {
    matter: 'forgetSeed',
    method: 'forgetSeed',
  },
  methods: {
    forgetSeed(): void {
      this.seed = ''
    },
    async startDivination(): Promise<void> {
      const { method, manualUpper: upper, manualMiddle: middle, manualLower: lower } = this
      const matter = this.matter.trim()
      const seed = method === 'random' ? (this.seed ||= newSeed()) : ''
      await this.castOnce(async (isWanted) => {
        const moment = (await this.findCastMoment())!
        const figure = await castLingqijing({ method, seed, upper, middle, lower })
        // Whoever left the form meanwhile no longer asks.
        if (!isWanted()) return false
        this.forgetSeed()
        return this.openRecord(
          this.keepRecord(lingqijingHistoryKey, recordOf(figure, matter, method, moment)),
        )
      }, '当前参数无法起局')
    },
  },
})

/** The seed or the counts are all that is needed to see the figure again. */
function recordOf(
  { gua, cast, meta }: LingqijingResult,
  matter: string,
  method: LingqijingCast['method'],
  moment: CastMoment,
): HistoryRecord {
  const { upper, middle, lower, patternCode } = cast
  return {
    id: Date.now(),
    matter,
    method,
    castDate: isoDate(moment),
    castTime: clockText(moment),
    ...aheadToKeep(moment),
    seed: method === 'random' ? meta.seed : '',
    upper,
    middle,
    lower,
    patternCode,
    title: `${gua.name} · ${gua.symbol}`,
  }
}
