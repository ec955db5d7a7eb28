import type { GeomancyReading } from '@contracts/geomancy'
import { defineComponent } from 'vue'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { ownRecord } from '@/mixins/own-record'
import { remoteResult } from '@/mixins/remote-result'
import { geomancyHistoryKey, requestGeomancyReading, type GeomancyCast } from '@/services/methods/geomancy'
import { aheadKept } from '@/utils/dates/cast-time'

interface Cast {
  asked: GeomancyCast
  /** "2024-03-05" and "08:05" */
  castDate: string
  castTime: string
  /** By how much that clock is ahead. */
  ahead: ReturnType<typeof aheadKept>
}

export function readCast(query: PageQuery): Cast {
  const given = (name: string, otherwise = '') => decodeQuery(query[name] ?? '') || otherwise
  return {
    asked: {
      matter: given('matter'),
      topicKey: given('topicKey', 'general'),
      method: given('method') === 'manual' ? 'manual' : 'random',
      seed: given('seed'),
      motherKeys: given('motherKeys')
        .split(',')
        .map((key) => key.trim())
        .filter(Boolean),
    },
    castDate: given('castDate'),
    castTime: given('castTime', '12:00'),
    ahead: aheadKept(query),
  }
}

const chartRecord = ownRecord<Cast>({
  key: geomancyHistoryKey,
  isOwn: ({ asked, castDate, castTime }, record) =>
    record.method === asked.method &&
    record.castDate === castDate &&
    record.castTime === castTime &&
    (asked.method === 'random'
      ? record.seed === asked.seed
      : String(record.motherKeys) === String(asked.motherKeys)),
})

const cast = defineComponent({
  mixins: [chartRecord],
  data: () => readCast({}),
  onLoad(query) {
    Object.assign(this, readCast(query))
    const own = this.findOwnRecord()
    // The address still says what was asked at first.
    if (typeof own?.matter === 'string') this.asked.matter = own.matter
  },
})

const reading = remoteResult<GeomancyReading, InstanceType<typeof cast> & { matter: string }>(
  ({ asked, matter, castDate, castTime }) =>
    requestGeomancyReading({ ...asked, matter }, { date: castDate, time: castTime }),
)

/** The chart on the page: from its seed or its four mothers, always the same one. */
export const chart = defineComponent({
  mixins: [cast, reading],
  computed: {
    matter(): string {
      return this.result?.meta.matter ?? this.asked.matter
    },
    castDateStr(): string {
      return `${this.castDate} ${this.castTime}`
    },
  },
  methods: {
    onMatterInput(matter: string): void {
      if (!this.result) return
      this.keepWords(matter)
      const { meta } = this.result
      void this.askAnew({
        ...this.result,
        meta: { ...meta, matter },
        verdict: { label: '', summary: '' },
        modernSections: [],
      })
    },
  },
})
