import type { CastTime } from '@contracts/calendar'
import type { LiurenResult } from '@contracts/liuren'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { ownRecord } from '@/mixins/own-record'
import { privateState } from '@/mixins/private-state'
import { aheadIn, type TrueSolarInfo } from '@/utils/dates/cast-time'
import { readResultParams, renewResultParams } from '@/utils/charts/result-params'
import { formatDateTimeMinute, momentText } from '@/utils/dates/dates'
import {
  emptyCast,
  liurenHistoryKey,
  liurenParams,
  liurenParamsKey,
  readLiurenCast,
  type LiurenCast,
} from '@/utils/methods/liuren-cast'
import { randomText } from '@/utils/random-text'
import {
  createQuestionUpdater,
  findCastRecord,
  freeId,
  getHistoryRecords,
  keepHistoryRecord,
  updateHistoryRecord,
  type HistoryRecord,
} from '@/utils/records/history-storage'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'

/** Older versions left settings out of `params`, and some records hold the moment as fields. */
function castOf({ params, ...fields }: HistoryRecord): LiurenCast | null {
  const from = typeof params === 'string' ? Object.fromEntries(new URLSearchParams(params)) : {}
  return readLiurenCast({ ...fields, ...from })
}

/** The matter stands last. */
const withoutMatter = (cast: LiurenCast) => liurenParams(cast).replace(/&matter=.*/, '')

/** Of the same moment, by the same rules. */
function isSameLesson(cast: LiurenCast, record: HistoryRecord): boolean {
  const kept = castOf(record)
  return kept !== null && withoutMatter(kept) === withoutMatter(cast)
}

const isSameCast = (cast: LiurenCast, record: HistoryRecord) =>
  String(record.matter ?? '') === cast.matter && isSameLesson(cast, record)

const sessionOf = privateState(captureSession)

/** What the casting page handed over, until it is known which record the cast has. */
const handOverOf = privateState(() => ({ paramsKey: '', params: {} as JsonRecord }))

/** The cast itself, while another hour is tried for it. */
const castOnPage = privateState(() => ({
  cast: null as LiurenCast | null,
  writeQuestion: createQuestionUpdater(liurenHistoryKey),
}))

/** What was cast, and the user's record of it. */
export const record = defineComponent({
  mixins: [
    ownRecord<LiurenCast & { castKey: string }>({
      key: liurenHistoryKey,
      isOwn: (page, record) => record.castKey === page.castKey && isSameLesson(page, record),
    }),
  ],
  data: () => ({
    ...emptyCast(),
    /** The cast's, from its first lesson on. */
    castKey: '',
    /** By which city's sun the moment was read. */
    trueSolarInfo: null as TrueSolarInfo | null,
  }),
  computed: {
    moment(): CastTime {
      const { year, month, day, hour, minute, sunAhead, zoneAhead } = this
      return { year, month, day, hour, minute, sunAhead, zoneAhead }
    },
  },
  methods: {
    /** False without a moment. */
    readCast(query: PageQuery): boolean {
      const given = Object.fromEntries(
        Object.entries(query).map(([name, value]) => [name, decodeQuery(value)]),
      )
      const paramsKey = given.paramsKey ?? ''
      const params = readResultParams(liurenParamsKey, paramsKey)
      const cast = readLiurenCast(params ? { ...params, m: given.m } : given)
      if (!cast) return false
      Object.assign(this, cast, { trueSolarInfo: params?.trueSolarInfo ?? null })
      if (params) Object.assign(handOverOf(this), { paramsKey, params })
      sessionOf(this)
      if (params?.historyRecordId) this.takeRecord(params.historyRecordId)
      const own = this.findKnownRecord()
      // The address still says what was typed before the cast.
      if (own)
        Object.assign(this, {
          matter: own.matter ?? '',
          trueSolarInfo: own.trueSolarInfo ?? null,
          // Older ones have it in their `trueSolarInfo` alone.
          ...aheadIn({ ...(castOf(own) ?? cast) }),
        })
      return true
    },
    /** Somebody else has signed in since the page opened. */
    isOfOther(): boolean {
      return !isSessionCurrent(sessionOf(this))
    },
    isAt(moment: CastTime): boolean {
      return momentText(this.moment) === momentText(moment)
    },
    /**
     * Another lesson stands on the page. The first is the cast, which finds its record or gets one; hours that are tried
     * for it get none, or they would bury the question in the list.
     */
    keepLesson(result: LiurenResult): void {
      if (this.isOfOther()) return
      if (castOnPage(this).cast) return this.leaveRecord()
      const known = this.findKnownRecord()
      // Named, but not in the list: it was deleted, or is somebody else's, and a reload must not bring it back.
      const isGone = !known && this.historyRecordId !== ''
      const own =
        known && isSameLesson(this, known)
          ? known
          : (getHistoryRecords(liurenHistoryKey).find((each) => isSameCast(this, each)) ??
            (isGone ? null : this.saveCast(result)))
      castOnPage(this).cast = castOf({ params: liurenParams(this) })
      this.takeRecord(own?.id)
      if (!own) return
      // Older versions kept casts without a key.
      this.castKey = String(own.castKey || randomText(8))
      if (!own.castKey)
        updateHistoryRecord(liurenHistoryKey, ({ id }) => id === own.id, { castKey: this.castKey })
      const { paramsKey, params } = handOverOf(this)
      if (paramsKey)
        renewResultParams(liurenParamsKey, paramsKey, { ...params, historyRecordId: this.historyRecordId })
    },
    /** What a record says of the lesson on the page. */
    lessonOf(result: LiurenResult) {
      const { chuChuan, zhongChuan, moChuan } = result.sanChuan
      const sanChuan = [chuChuan, zhongChuan, moChuan].filter(Boolean).join('→')
      return { sanChuan, result, matter: this.matter, params: liurenParams(this) }
    },
    /** Hours that are tried have no record, until a case is kept of one. */
    recordLesson(result: LiurenResult): void {
      if (!this.findOwnRecord())
        this.recordLike(findCastRecord(liurenHistoryKey, this.castKey), this.lessonOf(result))
    },
    saveCast(result: LiurenResult): HistoryRecord | null {
      return keepHistoryRecord(liurenHistoryKey, {
        id: freeId(getHistoryRecords(liurenHistoryKey)),
        castKey: randomText(8),
        time: new Date().toISOString(),
        createTime: formatDateTimeMinute(),
        ...this.lessonOf(result),
        ...(this.trueSolarInfo ? { trueSolarInfo: this.trueSolarInfo } : {}),
      })
    },
    /** Case and chat are of one lesson. The question is that of the cast, whichever hour is tried for it. */
    keepMatter(matter: string): void {
      this.matter = matter
      const { cast, writeQuestion } = castOnPage(this)
      if (this.findKnownRecord()?.isStep) this.keepWords(matter, 'matter', { params: liurenParams(this) })
      else if (cast && this.castKey)
        writeQuestion(this.castKey, matter, { params: liurenParams({ ...cast, matter }) })
    },
  },
})
