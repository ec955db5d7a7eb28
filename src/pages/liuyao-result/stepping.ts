import type { CastTime } from '@contracts/calendar'
import { integer, isRecord, record, texts, type JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { privateState } from '@/mixins/private-state'
import { pageFailureText } from '@/services/charts/failure-text'
import { castLiuyao, fetchLiuyaoMoment, type LiuyaoWay } from '@/services/methods/liuyao'
import { onClock } from '@/utils/dates/cast-time'
import { addShichen } from '@/utils/dates/dates'
import { chart } from './chart'
import { fetchLiuyaoView } from './display'
import { ownCast } from './own-cast'
import { sentLines } from './payload'

/** When a payload was cast. Old ones have their minute outside the date. Null when something is missing. */
export function momentOf(payload: JsonRecord | null): CastTime | null {
  if (!payload || !isRecord(payload.dateInfo)) return null
  const date = payload.dateInfo
  const [year, month, day, hour] = ['year', 'month', 'day', 'hour'].map((name) => integer(date, name, -1))
  if ([year, month, day, hour].some((part) => part! < 0)) return null
  const minute = integer(date, 'minute', integer(payload, 'currentMinute', 0))
  const clock = { year: year!, month: month!, day: day!, hour: hour!, minute }
  return onClock(clock, integer(date, 'sunAhead', 0))
}

/** A moment or numbers are cast anew; lines that were thrown or set stay, and only the day around them changes. */
export function wayOf(payload: JsonRecord): LiuyaoWay {
  if (payload.originalMethod === 'time') return { method: 'time', nums: null }
  const given = record(payload, 'originalNums', {})
  const nums = ['num1', 'num2', 'num3'].map((name) => integer(given, name, NaN))
  if (payload.originalMethod === 'manual' && nums.every(Number.isInteger)) return { method: 'manual', nums }
  const [yaoList, yaoMark] = [texts(payload, 'yaoList', []), texts(payload, 'yaoMark', [])]
  return { yaoData: { yaoList: sentLines(yaoList), yaoMark: yaoMark as ('○' | '×' | '')[] } }
}

const aimOf = privateState(() => ({ moment: null as CastTime | null }))

/** Tries the double hours around the cast. */
export const stepping = defineComponent({
  mixins: [chart, ownCast],
  data: () => ({ isStepping: false }),
  methods: {
    /** Quick taps add up. What is on the page changes only when all of the new chart is there. */
    async shiftHour(step: -1 | 1): Promise<void> {
      const { rawData } = this
      const aim = aimOf(this)
      const from = aim.moment ?? momentOf(rawData)
      if (!rawData || !from) return feedback.toast('原始时间缺失，请重新起卦')
      const isWanted = this.expectAnswer('step')
      aim.moment = addShichen(from, step)
      this.isStepping = true
      try {
        const moment = await fetchLiuyaoMoment(aim.moment)
        const cast = await castLiuyao(moment, wayOf(rawData), { silent: true })
        const view = await fetchLiuyaoView({ ...rawData, ...cast, ...moment, occupy: this.occupy })
        if (!isWanted()) return
        // What was typed since then isn't in the answer.
        const { occupy } = this
        this.showChart(view)
        this.occupy = occupy
        this.leaveRecord()
      } catch (error) {
        if (!isWanted()) return
        feedback.toast(pageFailureText(error, '时间切换失败，请重试'))
      }
      aim.moment = null
      this.isStepping = false
    },
  },
})
