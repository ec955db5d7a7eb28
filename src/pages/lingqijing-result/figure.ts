import type { LingqijingResult } from '@contracts/lingqijing'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { lateAnswers } from '@/mixins/late-answers'
import { ownRecord } from '@/mixins/own-record'
import { pageFailureText } from '@/services/charts/failure-text'
import { castLingqijing, lingqijingHistoryKey, type LingqijingCast } from '@/services/methods/lingqijing'
import { aheadKept } from '@/utils/dates/cast-time'

/** What the casting page knew of the question. */
interface Meta {
  matter: string
  /** "2024-03-05" and "08:05", or both "" */
  castDate: string
  castTime: string
}

/** By how much its clock is ahead. */
type Ahead = ReturnType<typeof aheadKept>

interface Figure {
  meta: Meta
  ahead: Ahead
  castParams: LingqijingCast
}

const nothing: Figure = {
  meta: { matter: '', castDate: '', castTime: '' },
  ahead: aheadKept({}),
  castParams: { method: 'random', seed: '', upper: 0, middle: 0, lower: 0 },
}

/** Null when the address names pieces that can't lie so. */
export function readFigure(query: PageQuery): Figure | null {
  const given = (name: string) => decodeQuery(query[name] ?? '')
  const meta = { matter: given('matter'), castDate: given('castDate'), castTime: given('castTime') }
  const ahead = aheadKept(query)
  if (given('method') !== 'manual')
    return { meta, ahead, castParams: { ...nothing.castParams, seed: given('seed').trim() } }
  const counts = ['upper', 'middle', 'lower'].map((part) => Number(given(part)))
  if (!counts.every((count) => [0, 1, 2, 3, 4].includes(count))) return null
  const [upper = 0, middle = 0, lower = 0] = counts
  return { meta, ahead, castParams: { method: 'manual', seed: '', upper, middle, lower } }
}

const sameThrow = (cast: LingqijingCast, record: JsonRecord): boolean =>
  cast.method === 'random'
    ? cast.seed !== '' && record.seed === cast.seed
    : (['method', 'upper', 'middle', 'lower'] as const).every((name) => record[name] === cast[name])

const figureRecord = ownRecord<Figure>({
  key: lingqijingHistoryKey,
  isOwn: ({ meta, castParams }, record) =>
    sameThrow(castParams, record) && record.castDate === meta.castDate && record.castTime === meta.castTime,
})

/** Right after the cast the pieces are seen to fall. */
const freshMs = 5000

/** The figure on the page: from its seed or its counts, always the same one. */
export const figure = defineComponent({
  mixins: [figureRecord, lateAnswers],
  data: () => ({
    ...nothing,
    result: null as LingqijingResult | null,
    error: '',
    isFresh: false,
  }),
  methods: {
    setFigure({ meta, ahead, castParams }: Figure): void {
      Object.assign(this, { meta, ahead, castParams })
      const record = this.findOwnRecord()
      // What was typed since the page was opened is in the record, not in the address that a reload brings back.
      if (record) this.meta = { ...meta, matter: String(record.matter ?? '') }
      this.isFresh = castParams.method === 'random' && Date.now() - Number(record?.id) < freshMs
    },
    async loadResult(): Promise<void> {
      const isWanted = this.expectAnswer('figure')
      this.error = ''
      try {
        const result = await castLingqijing(this.castParams, { silent: true })
        if (!isWanted()) return
        this.result = result
        // An address without a seed draws one: from now on it belongs to the page and to what is shared of it.
        if (this.castParams.method === 'random')
          this.castParams = { ...this.castParams, seed: result.meta.seed }
      } catch (error) {
        if (isWanted()) this.error = pageFailureText(error, '签文没有打开，请检查网络')
      }
    },
    onMatterInput(matter: string): void {
      this.meta = { ...this.meta, matter }
      this.keepWords(matter)
    },
  },
})
