import type { JinkueLessonRequest } from '@contracts/jinkue'
import { defineComponent } from 'vue'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { ownRecord } from '@/mixins/own-record'
import { privateState } from '@/mixins/private-state'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { parseTimestamp } from '@/utils/charts/route-params'
import { birthClockText, clockAt, clockShiftOf } from '@/utils/dates/birth-clock'
import { aheadIn, onDeviceClock } from '@/utils/dates/cast-time'
import { currentMinuteParts } from '@/utils/dates/dates'
import { randomText } from '@/utils/random-text'
import { createQuestionUpdater, updateHistoryRecord } from '@/utils/records/history-storage'

type Rules = Required<Pick<JinkueLessonRequest, 'huanjiangMode' | 'guirenMode' | 'guishenType'>>

/** From what a lesson is cast, and for which question. */
export interface Cast extends Rules {
  /** Milliseconds, by which the record of the cast is known. */
  timestamp: number
  /** Added to it, the device's clock shows the time of the cast: see `clockShiftOf`. */
  clockShift: number
  /** By how many minutes that is ahead of standard time: it may be what a sundial showed. */
  sunAhead: number
  /** The same when a clock abroad showed it, see `CastTime`. */
  zoneAhead: number
  /** The earth's branch. */
  difen: string
  /** How it was found: "shizhi" (it is the hour's), "fangwei", "number" or "select"; "random" until the lesson says. */
  difenMode: string
  topic: string
  matter: string
  /** "male", "female" or "". */
  gender: string
}

const nothing: Cast = {
  timestamp: 0,
  clockShift: 0,
  sunAhead: 0,
  zoneAhead: 0,
  difen: '',
  difenMode: 'random',
  huanjiangMode: 'jiaojie',
  guirenMode: 'niuyang',
  guishenType: 'maoyou',
  topic: 'auto',
  matter: '',
  gender: '',
}

const known = <const Words extends string[]>(value: unknown, ...[first, ...others]: Words): Words[number] =>
  others.find((word) => word === value) ?? first!

const rulesOf = (from: Record<string, unknown>): Rules => ({
  huanjiangMode: known(from.huanjiangMode, 'jiaojie', 'zhongqi'),
  guirenMode: known(from.guirenMode, 'niuyang', 'jianniuyang'),
  guishenType: known(from.guishenType, 'maoyou', 'day', 'night'),
})

/** Without a moment the lesson is cast for now. Null when there is one that nobody can read. */
export function readCast(query: PageQuery): Cast | null {
  const timestamp = query.timestamp ? parseTimestamp(query.timestamp) : Date.now()
  if (timestamp === null) return null
  const given = Object.fromEntries(Object.entries(query).map(([name, value]) => [name, decodeQuery(value)]))
  const { castClock, difen = '', difenMode, topic, matter = '', gender = '' } = given
  return {
    ...rulesOf(given),
    timestamp,
    clockShift: clockShiftOf(timestamp, castClock),
    ...aheadIn(query.timestamp ? given : { ...onDeviceClock(currentMinuteParts()) }),
    difen: /^[子丑寅卯辰巳午未申酉戌亥]$/.test(difen) ? difen : '',
    difenMode: difenMode || nothing.difenMode,
    topic: topic || nothing.topic,
    matter,
    gender,
  }
}

/** The address that casts the same lesson again. Takes a page as well, whose members can be read but not spread. */
export function castUrl(cast: Cast): string {
  const { timestamp, clockShift, sunAhead, zoneAhead, difen, difenMode } = cast
  const { huanjiangMode, guirenMode, guishenType, matter, gender } = cast
  const castClock = birthClockText(clockAt(timestamp + clockShift))
  const ahead = { sunAhead: sunAhead || undefined, zoneAhead: zoneAhead || undefined }
  const place = { timestamp, castClock, ...ahead, difen, difenMode }
  const rules = { huanjiangMode, guirenMode, guishenType }
  return pageUrlWithQuery('jinkue-result/jinkue-result', { ...place, ...rules, matter, gender })
}

const historyKey = 'jinkueHistory'

/** The page's own cast, also while another hour is tried. "" when the user has no record of it. */
interface KnownCast extends Cast {
  castKey: string
  /** The moment is that of the sun at some city, not the clock's. */
  isBySun: boolean
}

/** Two questions may be asked in one minute: until the cast is known, only the matter tells them apart. */
const castRecord = ownRecord<KnownCast>({
  key: historyKey,
  isOwn(page, record) {
    const rules = rulesOf(record)
    const isSameLesson =
      Number(record.timestamp) === page.timestamp &&
      record.difen === page.difen &&
      (Object.keys(rules) as (keyof Rules)[]).every((rule) => rules[rule] === page[rule])
    if (!isSameLesson || page.castKey) return isSameLesson && record.castKey === page.castKey
    return !record.matter || record.matter === page.matter
  },
})

const updaterOf = privateState(() => createQuestionUpdater(historyKey))

export const cast = defineComponent({
  mixins: [castRecord],
  data: (): KnownCast => ({ ...nothing, castKey: '', isBySun: false }),
  methods: {
    setCast(changes: Partial<Cast>): void {
      Object.assign(this, changes)
    },
    /** What was typed since the page was opened is in the record, not in the address that a reload brings back. */
    takeWords(): void {
      const isNamed = this.historyRecordId !== ''
      const record = this.findOwnRecord()
      if (!record) return
      this.setCast({ matter: String(record.matter || (isNamed ? '' : this.matter)) })
      this.isBySun = Boolean(record.trueSolarInfo)
      this.setCast(aheadIn(record))
    },
    /** Case and chat are of one lesson. The question is that of the cast, whichever hour is tried for it. */
    keepMatter(matter: string): void {
      if (this.castKey && !this.findKnownRecord()?.isStep) updaterOf(this)(this.castKey, matter)
      else this.keepWords(matter)
    },
    /** By its signs a cast is known again in a list, and by its key while it is moved. */
    keepSigns(signs: Record<'renyuan' | 'guishen' | 'jiangshen', string>): void {
      const record = this.findOwnRecord()
      if (!record) return
      const castKey = String(record.castKey || randomText(8))
      this.castKey ||= castKey
      if (record.castKey && record.guishen === signs.guishen) return
      updateHistoryRecord(historyKey, ({ id }) => id === record.id, { ...signs, castKey })
    },
  },
})
