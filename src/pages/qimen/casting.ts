import type { MinuteDate, ReverseLookupMatch } from '@contracts/calendar'
import type { QimenChartRequest } from '@contracts/qimen/chart'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { calendarRequestMixin } from '@/mixins/calendar-request'
import { castMoment, type CastMoment } from '@/mixins/cast-moment'
import { castRecords, type CastRecord } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
import { toStandardTime } from '@/services/dates/date-normalize'
import { fetchQimenChart } from '@/services/methods/qimen'
import { reportBug } from '@/utils/app/crash-reporter'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { storeResultParams } from '@/utils/charts/result-params'
import { castTimeQuery, readCastTime } from '@/utils/dates/cast-time'
import { clockText, dateText, formatDateTimeMinute, momentText } from '@/utils/dates/dates'
import { qimenHistoryKey, qimenParamsKey } from '@/utils/methods/qimen-cast'
import { momentOf, noteOf, type BornPerson } from '@/utils/people/birth'
import { questionBeside } from '@/utils/people/people'
import { tellPicked } from '@/utils/people/tell-picked'
import { genderTitle, type Gender } from '@/utils/people/genders'

export type PanMode = '时盘' | '命盘' | '刻盘' | '山向奇门'

/** By what two casts of one moment are the same one, with the matter, which the list compares by itself. */
const equalFields = ['year', 'month', 'day', 'hour', 'minute', 'panMode', 'customJu', 'gender']

/** Whoever asks, what about, and for which moment; keeps the cast and opens its board. */
export const casting = defineComponent({
  mixins: [oneCast, calendarRequestMixin, castMoment, castRecords(qimenHistoryKey)],
  data: () => ({
    panMode: '时盘' as PanMode,
    /** On a life plate the person's name. */
    matter: '',
    pickedName: '',
    gender: 'male' as Gender,
    consultMode: '面测' as '面测' | '远测',
    /** "阳遁一局" to "阴遁九局"; empty for the ju of the moment. */
    customJu: '',
    /** His birth, while the form still holds it. */
    memberBirth: '',
    /** What was assumed about it. */
    birthHint: '',
    /** Where that was, as his record words it. */
    birthPlace: '',
    /** By how many minutes the clocks of that summer were ahead. */
    summerAhead: 0,
    /** And the birth was written down in standard time all the same. */
    dstNoAdjust: false,
  }),
  computed: {
    isBirth(): boolean {
      return this.panMode === '命盘'
    },
    placeOfBirth(): string {
      return this.castAtText === this.memberBirth ? this.birthPlace : ''
    },
    birthKey(): string {
      return this.isBirth ? this.castAtText : ''
    },
  },
  watch: {
    birthKey: 'checkSummerTime',
    castAtText(text: string) {
      if (this.autoTimePaused && text !== this.memberBirth) this.birthHint = ''
    },
  },
  methods: {
    checkSummerTime(): void {
      this.summerAhead = 0
      this.dstNoAdjust = false
      if (!this.isBirth || this.isHourAssumed) return
      const task = this.calendarTask(
        'summerTime',
        async (wait) => {
          this.summerAhead = (await wait(toStandardTime(this.castAt, this.placeOfBirth))).ahead
        },
        { silent: true },
      )
      void task
    },
    onPanModeChange(mode: PanMode): void {
      // A question isn't cast for the hour in which its asker was born.
      const isQuestion = mode === '时盘' || mode === '刻盘'
      if (isQuestion) this.dropMemberBirth()
      this.panMode = mode
    },
    dropMemberBirth(): void {
      if (this.memberBirth && this.castAtText === this.memberBirth) this.castNow()
    },
    onMemberSelected(person: BornPerson): void {
      const { name, gender } = person
      if (this.panMode !== '山向奇门') this.panMode = '命盘'
      this.matter = questionBeside(this.matter, this.pickedName, name)
      this.pickedName = name
      this.gender = gender
      // Nothing of whoever was picked before may stay under the new name.
      this.dropMemberBirth()
      const birth = momentOf(person)
      if (birth) {
        this.onCastAt({ ...birth, sunAhead: 0 }, '', !person.clock)
        Object.assign(this, { memberBirth: momentText(birth), birthPlace: person.place })
      }
      this.birthHint = noteOf(person)
      this.onCastCityOf(person)
      tellPicked(name)
    },
    /** The moment carries the pillars as it stands. Any correction could take it out of its double hour. */
    async onPillarsFound(match: ReverseLookupMatch): Promise<void> {
      this.onCastAt({ ...match, sunAhead: 0 })
      this.castBySun(false)
      await this.$nextTick()
      this.dstNoAdjust = true
    },
    /** Only a told hour was that of a clock, which may have been ahead. */
    async standardOf(clock: MinuteDate): Promise<MinuteDate & { zoneAhead: number }> {
      const { zoneAhead, ...standard } = await toStandardTime(clock, this.placeOfBirth)
      return { ...(this.isHourAssumed || this.dstNoAdjust ? clock : standard), zoneAhead }
    },
    async doPaipan(): Promise<void> {
      await this.castOnce(() =>
        this.castTask(async (wait) => {
          const moment = await wait(this.findCastMoment(this.isBirth ? this.standardOf : undefined))
          if (!moment) return false
          this.openCast(this.keepRecord(qimenHistoryKey, this.recordOf(moment), equalFields))
          return true
        }),
      )
    },
    recordOf({ trueSolarInfo, ...moment }: CastMoment): Omit<CastRecord, 'storageKey'> {
      const { matter, gender, consultMode, panMode, customJu } = this
      return {
        id: Date.now(),
        type: 'qimen',
        typeName: '阴盘奇门',
        matter: matter.trim(),
        ...castTimeQuery(moment),
        trueSolarInfo,
        gender: genderTitle(gender),
        panMode,
        customJu,
        qiJu: 'zhirun',
        consultMode,
        ...(this.isBirth && this.isHourAssumed && this.hourFields()),
        dateStr: `${dateText(moment)} ${moment.hour}时`,
        createTime: formatDateTimeMinute(),
      }
    },
    /** Without a time of its own the moment is that of noon. */
    hourFields(): { hourNote: string; assumedTime: string } {
      return { hourNote: this.birthHint || this.castAtNote, assumedTime: clockText(this.castAt) }
    },
    /** The record may be an earlier one of the same cast, with the matter that it has. */
    openCast(record: CastRecord): void {
      const { id, matter, gender, panMode, customJu, qiJu, consultMode } = record
      const chart = { ...castTimeQuery(readCastTime(record)), panMode, customJu, qiJu } as QimenChartRequest
      // On its way while the page is made, which asks for the same.
      fetchQimenChart(chart, { silent: true, loading: false }).catch(reportBug)
      const paramsKey = storeResultParams(qimenParamsKey, {
        ...chart,
        matter,
        gender,
        consultMode,
        trueSolarInfo: record.trueSolarInfo,
      })
      // A full device has no record of it.
      const reference = id === undefined ? {} : { historyRecordId: id, historyStorageKey: qimenHistoryKey }
      pages.open(pageUrlWithQuery('qimen-result/qimen-result', { paramsKey, ...reference }), {
        fail: () => {
          this.isCasting = false
          feedback.toast('暂时无法打开，请稍后再试')
        },
      })
    },
  },
})
