import type { CastTime, MinuteDate } from '@contracts/calendar'
import { readXiaoqimenInput } from '@contracts/qimen/xiaoqimen'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { askFor } from '@/components/form/ask-for'
import { branches } from '@/utils/methods/pillar-choice'
import { feedback } from '@/host/feedback'
import { calendarRequestMixin } from '@/mixins/calendar-request'
import { castMoment, type CastMoment } from '@/mixins/cast-moment'
import { castRecords, type CastRecord } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
import { privateState } from '@/mixins/private-state'
import { qimenYears } from '@/mixins/qimen/years'
import type { ComputeError } from '@/services/api/compute-api'
import { fetchChartView } from '@/services/charts/chart-cache'
import { computeChart } from '@/services/charts/chart-compute'
import { failureText } from '@/services/charts/failure-text'
import { pillarsOfCast } from '@/services/dates/calendar'
import { momentToCast, summerTimeDone } from '@/services/dates/date-normalize'
import { boardRequestOf, fetchQimenChart } from '@/services/methods/qimen'
import { requestQimenInputMeta } from '@/services/methods/qimen-input'
import { isBug, reportBug } from '@/utils/app/crash-reporter'
import { castTimeQuery, onClock, readCastTime } from '@/utils/dates/cast-time'
import { clockText, formatDateTimeMinute, momentText } from '@/utils/dates/dates'
import { qimenHistoryKeyOf, readPlateSettings, taigongLevels } from '@/utils/methods/qimen-cast'
import { momentOf, noteOf, type BornPerson } from '@/utils/people/birth'
import { questionBeside } from '@/utils/people/people'
import { tellPicked } from '@/utils/people/tell-picked'
import { lastYear } from '@contracts/calendar'
import { genderTitle, type Gender } from '@/utils/people/genders'

/** 排盘方式: the two plates, two schools that find their ju by themselves, and two methods with boards of their own. */
export type QimenMethod = 'zhuanpan' | 'feipan' | 'maoshan' | 'mingfa' | 'taigong' | 'feigong'

export const typeNames: Record<QimenMethod, string> = {
  zhuanpan: '转盘奇门',
  feipan: '飞盘奇门',
  maoshan: '茅山奇门',
  mingfa: '鸣法奇门',
  taigong: '太公奇门',
  feigong: '小奇门',
}

/**
 * By what two casts are the same one. With the matter: whoever hasn't said his yet is not the client who asked before
 * him.
 */
const equalFields = [
  ...['year', 'month', 'day', 'hour', 'minute', 'matter', 'gender', 'consultMode', 'birthYear'],
  ...['panType', 'qiJu', 'customJu', 'jiGong', 'anGan', 'feiGongMode'],
]

const maxMatter = 50

/** Whoever was picked last, until the clock of his birth is read by the summer and the zone of its place. */
const unreadBirth = privateState(() => ({ person: null as BornPerson | null }))

/** Whoever asks, what about, when and by which method; keeps the cast and opens its board. */
export const casting = defineComponent({
  mixins: [
    oneCast,
    calendarRequestMixin,
    castMoment,
    qimenYears,
    castRecords(
      'qimenChuantongHistory',
      'taigongQimenHistory',
      'feigongXiaoqimenHistory',
      'mingfaQimenHistory',
      'maoshanQimenHistory',
    ),
  ],
  data: () => ({
    panMethod: 'zhuanpan' as QimenMethod,
    matter: '',
    pickedName: '',
    gender: 'male' as Gender,
    consultMode: '远测' as '面测' | '远测',
    /** 出生年命, as typed. */
    birthYearText: '',

    jiGong: 'kun',
    qiJu: 'zhirun',
    /** Chosen with 自选局. */
    customJu: '',
    feiGongMode: '阳顺阴逆',
    anGan: 'zhishi',

    /** 太公奇门: 命运层级 */
    tgLevel: 'hour-ke',
    /** Why the server casts none. */
    tgInputError: '',
    /** 小奇门: "shichen" for the hour's own branch, "dizhi" for a chosen one. */
    fgMethod: 'shichen',
    fgSelectedDizhi: '子',
    /** Why the server casts none. */
    fgInputError: '',

    /** The birth of the person who was taken over last. */
    memberBirth: '',
    /** What the form says of it. */
    memberNote: '',
    /** The 年命 that came with a person: it stays when he asks about now. */
    memberYearText: '',
  }),
  computed: {
    /** 转盘 and 飞盘: their ju can be found in several ways, and they ask who wants to know. */
    isPlain(): boolean {
      return this.panMethod === 'zhuanpan' || this.panMethod === 'feipan'
    },
    /** All others go by the clock. */
    canFollowSun(): boolean {
      return this.isPlain || this.panMethod === 'maoshan'
    },
    /** Null for what isn't a year of the list, or not yet. */
    birthYear(): number | null {
      const year = Number(this.birthYearText)
      return /^\d{4}$/.test(this.birthYearText) && year >= 1900 && year <= lastYear ? year : null
    },
    birthYearGanzhi(): string {
      return this.qimenYearOptions.find(({ year }) => year === this.birthYear)?.ganzhi ?? ''
    },
    /** The moment is still the one in which that person was born. */
    fromGroup(): boolean {
      return this.memberBirth !== '' && this.castAtText === this.memberBirth
    },
  },
  watch: {
    // The server lacks the rules of some schools. Whoever picks one learns it before he fills in its form.
    panMethod(method: QimenMethod) {
      if (method === 'taigong') void this.askTaigong(this.castAt)
      if (method === 'feigong') void this.askSmall(this.castAt)
    },
  },
  methods: {
    onMatter(matter: string): void {
      if (matter.length > maxMatter) feedback.toast(`事项最多${maxMatter}个字`)
      this.matter = matter.slice(0, maxMatter)
    },
    onQiJu(qiJu: string): void {
      this.qiJu = qiJu
      if (qiJu !== 'custom') this.customJu = ''
    },
    /** Whoever confirms without a ju wants that of the moment, as the sheet promises him. */
    onCustomJu(ju: string): void {
      this.customJu = ju
      if (!ju) this.qiJu = 'zhirun'
    },
    onMemberSelected(person: BornPerson): void {
      const { name, gender } = person
      const birthYear = person.date ? String(person.date.year) : ''
      // Somebody else was picked before: nothing of his birth may stay under the new name.
      if (this.fromGroup || this.birthYearText === this.memberYearText) this.birthYearText = ''
      if (this.fromGroup) this.castNow()
      this.matter = questionBeside(this.matter, this.pickedName, name)
      this.pickedName = name
      this.gender = gender
      if (birthYear) this.birthYearText = birthYear
      this.memberYearText = birthYear
      const birth = momentOf(person)
      if (birth) {
        this.onCastAt({ ...birth, sunAhead: 0 }, '', !person.clock)
        this.memberBirth = momentText(birth)
        this.memberNote = noteOf(person) || `按${name}的出生时间排盘`
        unreadBirth(this).person = person
        // The cast asks again.
        void this.readMemberBirth().catch(reportBug)
      }
      this.onCastCityOf(person)
      tellPicked(name)
    },
    /**
     * As in the person's other charts: a summer clock loses its hour, and whoever was born before 立春 has the 年命 of
     * the year before.
     */
    async readMemberBirth(): Promise<void> {
      const { person } = unreadBirth(this)
      if (!person || !this.fromGroup) return
      const birth = momentOf(person)!
      const { dstAdjusted, ahead, zoneAhead, ...clock } = await momentToCast(person, birth)
      const pillars = await pillarsOfCast(onClock(clock, zoneAhead))
      // Another moment was chosen meanwhile, or the cast has asked too.
      if (unreadBirth(this).person !== person || !this.fromGroup) return
      unreadBirth(this).person = null
      const { year } = birth
      const isOfYearBefore = pillars.year[1] !== branches[(year - 4) % 12]
      if (isOfYearBefore && this.birthYearText === String(year))
        this.memberYearText = this.birthYearText = String(year - 1)
      if (!dstAdjusted && !zoneAhead) return
      this.onCastAt(onClock(clock, zoneAhead), '', !person.clock)
      this.memberBirth = momentText(clock)
      if (dstAdjusted) this.memberNote += `，${summerTimeDone(ahead)}`
    },
    async doPaipan(): Promise<void> {
      if (this.isPlain && this.qiJu === 'custom' && !this.customJu)
        return askFor(this, '选择局数', '请选择局数')
      await this.castOnce(() =>
        this.castTask(async (wait) => {
          const moment = await wait(this.findMoment())
          if (!moment) return false
          if (this.panMethod === 'taigong') return this.openTaigong(moment)
          if (this.panMethod === 'feigong') return this.openSmall(moment)
          // They failed when the page was opened. Without them the board would leave out the 年命 that he typed.
          if (this.isPlain && this.birthYear && !this.birthYearGanzhi) {
            const { yearOptions } = await wait(requestQimenInputMeta(new Date().getFullYear()))
            Object.assign(this, { qimenYearOptions: yearOptions, qimenMetaError: '' })
          }
          const record = this.recordOf(moment, this.panMethod)
          return this.openCast(
            this.keepRecord(qimenHistoryKeyOf(readPlateSettings(record)), record, equalFields),
          )
        }),
      )
    },
    async findMoment(): Promise<CastMoment | null> {
      await this.readMemberBirth()
      if (this.canFollowSun) return this.findCastMoment()
      if (!this.autoTimePaused) this.autoTimeRefresh()
      return { ...this.castAt, trueSolarInfo: null }
    },
    /**
     * With all that makes the board, and nothing that the form doesn't show for the method, save the sex of a person who
     * was picked: his luck cycles run by it.
     */
    recordOf(
      { trueSolarInfo, ...moment }: CastMoment,
      panMethod: Exclude<QimenMethod, 'taigong' | 'feigong'>,
    ) {
      const { gender, consultMode, jiGong, anGan, qiJu, customJu, birthYear } = this
      const isFlying = panMethod === 'feipan' || panMethod === 'mingfa'
      const settings = {
        zhuanpan: { type: 'chuantong', jiGong, anGan, qiJu, customJu },
        feipan: { type: 'chuantong', jiGong, anGan, qiJu, customJu, feiGongMode: this.feiGongMode },
        maoshan: { type: 'maoshan', schoolType: 'maoshan', jiGong, anGan, qiJu: 'custom', customJu: '' },
        mingfa: { type: 'mingfa', schoolType: 'mingfa', jiGong: 'kun', anGan: 'zhishi', qiJu: 'mingfa' },
      }[panMethod]
      const sex = { gender: genderTitle(gender) }
      const birth = birthYear ? { birthYear, birthYearGanzhi: this.birthYearGanzhi } : {}
      return {
        ...this.recordBase(moment),
        ...settings,
        panType: isFlying ? 'feipan' : 'zhuanpan',
        trueSolarInfo,
        timeType: trueSolarInfo ? 'solar' : 'local',
        ...(this.isPlain ? { ...sex, consultMode, ...birth } : this.fromGroup && sex),
        fromGroup: this.fromGroup,
        ...(this.fromGroup &&
          this.isHourAssumed && {
            hourNote: this.memberNote,
            assumedTime: clockText(this.castAt),
          }),
      }
    },
    recordBase(moment: CastTime) {
      return {
        id: Date.now(),
        type: this.panMethod,
        typeName: typeNames[this.panMethod],
        matter: this.matter.trim(),
        ...castTimeQuery(moment),
        dateStr: momentText(moment),
        createTime: formatDateTimeMinute(),
      }
    },
    async openTaigong(moment: CastTime): Promise<boolean> {
      if (!(await this.askTaigong(moment))) return false
      const { gender, tgLevel: level } = this
      const asked = { gender: genderTitle(gender), level, levelName: taigongLevels[level] }
      const record = { ...this.recordBase(moment), ...asked }
      const fields = ['year', 'month', 'day', 'hour', 'minute', 'matter', 'gender', 'level']
      return this.openRecord(this.keepRecord('taigongQimenHistory', record, fields))
    },
    /** False when the server refuses it: its record could never be opened. Without a network the result page retries. */
    async askTaigong({ year, month, day, hour, minute }: MinuteDate): Promise<boolean> {
      const asked = { date: [year, month, day, hour, minute], level: this.tgLevel }
      this.tgInputError = await fetchChartView('taigong-view', asked).then(
        () => '',
        (error: ComputeError) => (error.business || isBug(error) ? failureText(error) : ''),
      )
      return !this.tgInputError
    },
    async openSmall(moment: CastTime): Promise<boolean> {
      const params = await this.askSmall(moment)
      if (!params) return false
      const record = { ...this.recordBase(moment), ...params }
      return this.openRecord(this.keepRecord('feigongXiaoqimenHistory', record))
    },
    /** Nothing is kept that can't be drawn: null when the server doesn't cast this board. */
    async askSmall({ year, month, day, hour, minute }: MinuteDate): Promise<JsonRecord | null> {
      const { fgMethod: method, fgSelectedDizhi: selectedDizhi, birthYear, gender } = this
      const currentYear = new Date().getFullYear()
      const asked = {
        action: 'input',
        dateParts: { year, month, day, hour, minute },
        method,
        selectedDizhi,
        birthYear: birthYear ?? currentYear - 30,
        gender,
        currentYear,
      }
      try {
        const params = await computeChart('feigong-xiaoqimen', asked, {
          silent: true,
          read: readXiaoqimenInput,
        })
        this.fgInputError = ''
        return params
      } catch (error) {
        this.fgInputError = failureText(error, '起盘需要联网，请检查网络后重试')
        return null
      }
    },
    /** The record may be an earlier one of the same cast, with the matter that it has. */
    openCast(record: CastRecord): boolean {
      const settings = { ...readPlateSettings(record), qiJu: String(record.qiJu) }
      const customJu = String(record.customJu ?? '')
      // On its way while the page is made, which asks for the same.
      const options = { silent: true, loading: false }
      fetchQimenChart(boardRequestOf(settings, readCastTime(record), { customJu }), options).catch(reportBug)
      return this.openRecord(record)
    },
  },
})
