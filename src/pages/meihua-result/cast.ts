import type { CastTime } from '@contracts/calendar'
import type { MeihuaCast } from '@contracts/meihua'
import { defineComponent } from 'vue'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { ownRecord } from '@/mixins/own-record'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { parseTimestamp } from '@/utils/charts/route-params'
import { clockAt, clockShiftOf } from '@/utils/dates/birth-clock'
import { aheadIn, castStampQuery, castTimeOf, onDeviceClock } from '@/utils/dates/cast-time'
import { currentMinuteParts } from '@/utils/dates/dates'

export interface CastOnPage extends MeihuaCast {
  /** The moment of the cast in ms, by which its record is known. */
  timestamp: number
  /** Added to it, the device's clock shows the time of the cast: see `clockShiftOf`. */
  clockShift: number
  /** See `CastTime`. */
  sunAhead: number
  zoneAhead: number
  matter: string
  /** How the hexagram was found. */
  methodName: string
}

const within = (value: string | undefined, last: number): number => {
  const read = Number(value)
  return Number.isInteger(read) && read >= 1 && read <= last ? read : 0
}

/** Null without a hexagram: any other one in its place would be a wrong answer. */
export function readCast(query: PageQuery): CastOnPage | null {
  const upperGua = within(query.upperGua, 8)
  const lowerGua = within(query.lowerGua, 8)
  const dongYao = within(query.dongYao, 6)
  if (!upperGua || !lowerGua || !dongYao) return null
  const timestamp = parseTimestamp(query.timestamp) ?? Date.now()
  return {
    timestamp,
    clockShift: clockShiftOf(timestamp, decodeQuery(query.castClock)),
    ...aheadIn(query.timestamp ? query : { ...onDeviceClock(currentMinuteParts()) }),
    upperGua,
    lowerGua,
    dongYao,
    matter: decodeQuery(query.matter),
    methodName: decodeQuery(query.methodName) || '时间起卦',
  }
}

export const timeOnPage = ({ timestamp, clockShift, sunAhead, zoneAhead }: CastOnPage): CastTime =>
  castTimeOf(clockAt(timestamp + clockShift), sunAhead, zoneAhead)

/** For a link to the same chart. Matter and method stay with the user. */
export function castUrl(cast: CastOnPage): string {
  const { timestamp, upperGua, lowerGua, dongYao } = cast
  return pageUrlWithQuery('meihua-result/meihua-result', {
    ...castStampQuery(timeOnPage(cast)),
    timestamp,
    upperGua,
    lowerGua,
    dongYao,
  })
}

const numbers = ['timestamp', 'upperGua', 'lowerGua', 'dongYao'] as const

/** What was cast, and the user's record of it. */
export const cast = defineComponent({
  mixins: [
    ownRecord<CastOnPage>({
      key: 'meihuaHistory',
      isOwn: (page, record) => numbers.every((name) => Number(record[name]) === page[name]),
    }),
  ],
  data: (): CastOnPage => ({
    timestamp: 0,
    clockShift: 0,
    sunAhead: 0,
    zoneAhead: 0,
    upperGua: 1,
    lowerGua: 1,
    dongYao: 1,
    matter: '',
    methodName: '',
  }),
  methods: {
    setCast(cast: CastOnPage): void {
      Object.assign(this, cast)
      const own = this.findOwnRecord()
      // The address still says what was typed before the cast.
      if (own) this.matter = String(own.matter ?? '')
    },
  },
})
