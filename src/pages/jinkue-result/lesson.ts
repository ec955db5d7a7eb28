import type { MinuteDate, Pillars } from '@contracts/calendar'
import {
  keshiPosition,
  type JinkueLesson,
  type JinkueLessonRequest,
  type KeshiPosition,
} from '@contracts/jinkue'
import { defineComponent } from 'vue'
import { calendarRequestMixin } from '@/mixins/calendar-request'
import { privateState } from '@/mixins/private-state'
import { cnlunarSource } from '@/services/dates/calendar'
import { computeJinkueLesson } from '@/services/methods/jinkue'
import { clockAt, timestampOf } from '@/utils/dates/birth-clock'
import { addMinutes, addShichen, momentText } from '@/utils/dates/dates'
import { cast, type Cast } from './cast'

/** The moment that was asked for last: of two quick steps the second goes on from the first, though neither is drawn. */
const aimOf = privateState(() => ({ timestamp: 0 }))

function momentAt(timestamp: number): MinuteDate {
  const [year, month, day, hour, minute] = clockAt(timestamp)
  return { year, month, day, hour, minute }
}

/** The hour's branch goes along with the hour; one that was pointed at or counted stays. */
export function earthOf(
  { difen, difenMode }: Pick<Cast, 'difen' | 'difenMode'>,
  hourBranch: string,
): Pick<Cast, 'difen' | 'difenMode'> {
  const branch = !difen || difenMode === 'shizhi' ? hourBranch : difen
  const isOpen = !difenMode || difenMode === 'random'
  return { difen: branch, difenMode: isOpen ? (branch === hourBranch ? 'shizhi' : 'select') : difenMode }
}

const calendarAt = ({ year, month, day, hour, minute }: MinuteDate) =>
  cnlunarSource.getCalendarInfo(year, month, day, hour, minute)

const earthModes: Record<string, string> = { number: '报数', shizhi: '时支', fangwei: '方位' }

const pillarSigns = ({ year, month, day, hour }: Pillars) => ({
  yearGan: year[0]!,
  yearZhi: year[1]!,
  monthGan: month[0]!,
  monthZhi: month[1]!,
  dayGan: day[0]!,
  dayZhi: day[1]!,
  hourGan: hour[0]!,
  hourZhi: hour[1]!,
})

const nowhere = keshiPosition(null)

const emptyLesson = () => ({
  dateDisplay: '',
  jieqiDisplay: '',
  yearGan: '',
  yearZhi: '',
  monthGan: '',
  monthZhi: '',
  dayGan: '',
  dayZhi: '',
  hourGan: '',
  hourZhi: '',
  lunarMonth: 0,
  yuejiang: '',
  rikong: '',
  xunshou: '',
  sidaKongwang: '',
  renyuan: nowhere,
  guishen: nowhere,
  jiangshen: nowhere,
  /** The position of the earth's branch. */
  difenDisplay: nowhere,
  /** "guishen" or "jiangshen": where the reading starts. */
  yongYaoKey: '',
  yongYaoSummary: '',
  motionSummary: '',
  siweiGuanxi: [] as JinkueLesson['siweiGuanxi'],
  yingqi: [] as JinkueLesson['yingqi'],
  shenshaNatureView: {} as JinkueLesson['shenshaNatureView'],
  dunfaViews: {} as JinkueLesson['dunfaViews'],
  jinkuePublicDetails: {} as JinkueLesson['publicDetails'],
})

/** The lesson on the page, member by member as the server answers it. */
export const lesson = defineComponent({
  mixins: [calendarRequestMixin, cast],
  data: () => ({ ...emptyLesson(), keshiReady: false }),
  computed: {
    castMoment(): MinuteDate {
      return momentAt(this.timestamp + this.clockShift)
    },
    difenModeText(): string {
      return earthModes[this.difenMode] ?? '选择'
    },
    huanjiangModeText(): string {
      return this.huanjiangMode === 'jiaojie' ? '交节' : '中气'
    },
    pillarsText(): string {
      const { yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, hourGan, hourZhi } = this
      return [yearGan + yearZhi, monthGan + monthZhi, dayGan + dayZhi, hourGan + hourZhi].join(' ')
    },
    yongYaoDisplay(): string {
      return { guishen: '神', jiangshen: '将' }[this.yongYaoKey] ?? ''
    },
    usedPosition(): KeshiPosition | undefined {
      return [this.guishen, this.jiangshen].find(({ isYong }) => isYong)
    },
  },
  methods: {
    /** Until the answer is here, the lesson before stays with its moment; so it does after a failure. */
    async fetchKeshi(timestamp: number): Promise<void> {
      await this.calendarTask('fetchKeshi', async (wait) => {
        // In here, since a retry repeats only this.
        aimOf(this).timestamp = timestamp
        try {
          const moment = momentAt(timestamp + this.clockShift)
          const { ganZhi, lunar } = await wait(calendarAt(moment))
          const lunarMonth = lunar.month
          // Year and month follow the solar terms, which begin everywhere at once.
          const { sunAhead } = this
          const terms = sunAhead ? (await wait(calendarAt(addMinutes(moment, -sunAhead)))).ganZhi : ganZhi
          const signs = pillarSigns({ ...ganZhi, year: terms.year, month: terms.month })
          const earth = earthOf(this, signs.hourZhi)
          const { huanjiangMode, guirenMode, guishenType } = this
          const request: JinkueLessonRequest = {
            action: 'computeKeshi',
            view: 'page-v3',
            ...moment,
            sunAhead,
            ...signs,
            lunarMonth,
            difen: earth.difen,
            huanjiangMode,
            guirenMode,
            guishenType,
          }
          const answer = await wait(computeJinkueLesson(request))
          const isFirst = !this.keshiReady
          const isOther = !isFirst && timestamp !== this.timestamp
          this.setCast({ timestamp, ...earth })
          const dateDisplay = `${momentText(moment)} (${lunar.monthCn}${lunar.dayCn})`
          this.showLesson(answer, { ...signs, lunarMonth, dateDisplay })
          if (isOther) this.leaveRecord()
          this.onLesson(isFirst)
        } catch (error) {
          if (aimOf(this).timestamp === timestamp) aimOf(this).timestamp = this.timestamp
          throw error
        }
      })
    },
    showLesson(answer: JinkueLesson, calendar: object): void {
      const { yongYao, publicDetails: jinkuePublicDetails } = answer
      const used = { yongYaoKey: yongYao.key, yongYaoSummary: yongYao.summary }
      const own = Object.entries({ ...answer, ...calendar, ...used, jinkuePublicDetails }).filter(
        ([name]) => name in this.$data,
      )
      // Nothing of an answer is changed in place, and the step methods alone have a thousand members.
      for (const [, member] of own) Object.freeze(member)
      Object.assign(this, Object.fromEntries(own), { keshiReady: true })
    },
    /** For the parts that go on from a new lesson. */
    onLesson(_isFirst: boolean): void {},
    onHour(step: -1 | 1): void {
      const { year, month, day, hour, minute } = addShichen(
        momentAt(aimOf(this).timestamp + this.clockShift),
        step,
      )
      void this.fetchKeshi(timestampOf([year, month, day, hour, minute]) - this.clockShift)
    },
  },
})
