import type { LiuyaoDisplay } from '@contracts/liuyao'
import { isRecord, record, type JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { ownRecord } from '@/mixins/own-record'
import { privateState } from '@/mixins/private-state'
import { createQuestionUpdater, findCastRecord, type HistoryRecord } from '@/utils/records/history-storage'

export const historyKey = 'liuyao_history'

const momentNames = ['year', 'month', 'day', 'hour'] as const

/**
 * One cast keeps its key through all hour steps, and two casts of one minute have two: only with the hour it tells which
 * chart is meant. Records of older versions have no key, but lines.
 */
function identityOf(payload: JsonRecord): string {
  const date = record(payload, 'dateInfo', {})
  const lines = [payload.yaoList, payload.yaoMark].map((each) => String(each).replaceAll('—', '⚊'))
  return JSON.stringify([payload.castKey ?? '', ...momentNames.map((name) => Number(date[name])), ...lines])
}

const chartRecord = ownRecord<Pick<LiuyaoDisplay, 'rawData'>>({
  key: historyKey,
  isOwn: ({ rawData }, record) =>
    rawData !== null && isRecord(record.rawData) && identityOf(record.rawData) === identityOf(rawData),
})

const castKeyOf = (payload: unknown): string =>
  isRecord(payload) && typeof payload.castKey === 'string' ? payload.castKey : ''

const castKeyIn = ({ rawData }: HistoryRecord): string => castKeyOf(rawData)

/** The record of the cast itself, whichever hour the payload is of. */
export const findCast = (payload: JsonRecord | null): HistoryRecord | undefined =>
  findCastRecord(historyKey, castKeyOf(payload), castKeyIn)

const updaterOf = privateState(() => createQuestionUpdater(historyKey, castKeyIn, 'occupy'))

/** The cast in the user's history that the page shows. */
export const ownCast = defineComponent({
  mixins: [chartRecord],
  methods: {
    /** Case and chat are of one chart. The question is that of the cast, also while another hour is tried. */
    keepMatter(occupy: string, payload: JsonRecord | null): void {
      const castKey = castKeyOf(payload)
      if (castKey && !this.findKnownRecord()?.isStep) updaterOf(this)(castKey, occupy)
      else this.keepWords(occupy, 'occupy')
    },
  },
})
