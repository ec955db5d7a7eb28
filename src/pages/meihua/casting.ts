import {
  readMeihuaCast,
  readMeihuaNameCast,
  type MeihuaCast,
  type MeihuaInputRequest,
} from '@contracts/meihua'
import { defineComponent } from 'vue'
import { askFor } from '@/components/form/ask-for'
import { castMoment } from '@/mixins/cast-moment'
import { castRecords } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
import { computeChart } from '@/services/charts/chart-compute'
import { castStampQuery } from '@/utils/dates/cast-time'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import { trigramNames } from '@/utils/methods/hexagram-lines'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { method, methodOptions } from './method'

const historyKey = 'meihuaHistory'

/** A cast as it stands in the list. */
export interface MeihuaHistoryRecord extends HistoryRecord, MeihuaCast {
  matter: string
  /** With the name, when that was cast: "姓名起卦(王小明)". */
  methodName: string
  methodIndex: number
  /** The moment of the cast, in ms. */
  timestamp: number
  /** Its clock time. */
  castClock: string
  /** Upper and lower trigram, as in "乾坤". */
  guaName: string
  createTime: string
}

/** Finds the hexagram, keeps it and opens it. */
export const casting = defineComponent({
  mixins: [oneCast, castMoment, castRecords(historyKey), method],
  data: () => ({
    matter: '',
  }),
  methods: {
    async startPaipan(): Promise<void> {
      const moment = await this.findCastMoment()
      if (!moment) return
      const input = this.readInput(moment)
      if (Array.isArray(input)) return askFor(this, ...input)
      const entered = {
        matter: this.matter.trim(),
        methodName: methodOptions[this.methodIndex]! + ('name' in input ? `(${input.name})` : ''),
        methodIndex: this.methodIndex,
        ...castStampQuery(moment),
      }
      await this.castOnce(async (isWanted) => {
        const cast = await requestCast(input)
        // Whoever left the page meanwhile no longer asks.
        if (!isWanted()) return false
        const guaName = trigramNames[cast.upperGua - 1]! + trigramNames[cast.lowerGua - 1]!
        const record: MeihuaHistoryRecord = {
          id: Date.now(),
          ...entered,
          ...cast,
          guaName,
          createTime: formatDateTimeMinute(),
        }
        return this.openRecord(this.keepRecord(historyKey, record))
      }, '起卦失败，请重试')
    },
  },
})

async function requestCast(input: MeihuaInputRequest): Promise<MeihuaCast> {
  if (input.action !== 'name') return computeChart('meihua-input', input, { read: readMeihuaCast })
  const { missing, upperGua, lowerGua, dongYao } = await computeChart('meihua-input', input, {
    read: readMeihuaNameCast,
  })
  if (missing.length) throw new Error(`「${missing.join('、')}」笔画未收录，暂不支持`)
  return { upperGua, lowerGua, dongYao }
}
