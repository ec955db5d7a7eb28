import type { CastTime, HourDate, MomentInfo } from '@contracts/calendar'
import type { PalmGender, QiazhiPalaceResult, XiaoliurenAnswer, XiaoliurenPalace } from '@contracts/qiazhi'
import { defineComponent } from 'vue'
import { beginCalendarRequest, calendarRequestMixin } from '@/mixins/calendar-request'
import { castMoment } from '@/mixins/cast-moment'
import { privateState } from '@/mixins/private-state'
import { calendarSource, requestMomentInfo } from '@/services/dates/calendar'
import { loadQiazhiMeta, requestQiazhi } from '@/services/methods/qiazhi'
import { reportBug } from '@/utils/app/crash-reporter'
import { clockText, dateText, lunarDayText, momentText } from '@/utils/dates/dates'

const askedOf = privateState(() => ({
  moment: '',
  /** The user waits for it. When only the clock asked, a failure is no matter: the next minute asks again. */
  isWanted: true,
}))

type Lunar = Awaited<ReturnType<typeof calendarSource.getLunarMonthDay>>

const lunarText = ({ lunarMonth, lunarDay, isLeap }: Lunar) => lunarDayText(lunarMonth, lunarDay, isLeap)

/** Every request names the minute besides its own numbers, which older servers count from. */
const fourTimes = (date: CastTime, yearBranch: string, lunar: Lunar, gender: PalmGender) =>
  requestQiazhi('sishi', {
    date,
    gender,
    yearBranch,
    lunarMonth: lunar.lunarMonth,
    lunarDay: lunar.lunarDay,
    hour: date.hour,
    minute: date.minute,
  })

/** Enrichment of some servers lies over the cast itself. */
const sixRenOf = (lunar: Lunar, answer: XiaoliurenAnswer) => ({
  month: lunar.lunarMonth,
  day: lunar.lunarDay,
  hour: answer.hourShiChen,
  gongwei: answer.bodyPalaceName,
  tianGongName: answer.bodyPalaceName,
  duanyu: answer.bodyDuanyu,
  riJiaShiDuanyu: answer.rijiashiDuanyu,
  liushenDuanyu: answer.liushenDuanyu,
  liuqinDuanyu: answer.liuqinDuanyu,
  monthGong: answer.daochuanKeshi?.monthGong ?? '',
  dayGong: answer.daochuanKeshi?.dayGong ?? answer.dayPalaceName,
  hourGong: answer.daochuanKeshi?.hourGong ?? answer.bodyPalaceName,
  hourName: answer.hourName,
  ...answer.enrichment,
})

/** All that the page reads from a moment, so that it changes in one picture. */
async function readMoment(castAt: CastTime, gender: PalmGender) {
  const { zoneAhead = 0, ...date } = castAt
  const { year, month, day, hour, minute, sunAhead } = date
  const [lunar, momentInfo] = await Promise.all([
    calendarSource.getLunarMonthDay(year, month, day, hour),
    requestMomentInfo(date),
  ])
  const { lunarMonth, lunarDay } = lunar
  const [result, sishiResult, six] = await Promise.all([
    requestQiazhi('minggong', { date, lunarMonth, hour, minute }),
    fourTimes(date, momentInfo.sizhu.year[1] ?? '子', lunar, gender),
    requestQiazhi('xiaoliuren', { date, lunarMonth, lunarDay, hour, view: 'client-v2' }),
  ])
  return {
    solarYear: year,
    solarMonth: month,
    solarDay: day,
    currentHour: hour,
    currentMinute: minute,
    sunAhead,
    zoneAhead,
    currentDisplay: `${dateText(date)} ${clockText(date)}`,
    lunarMonth,
    lunarDay,
    lunarDisplay: lunarText(lunar),
    momentInfo,
    sizhu: momentInfo.sizhu,
    result,
    sishiResult,
    // A server that declines this one cast leaves its tab without a ring.
    xlrPaipan: six && sixRenOf(lunar, six),
    xlrGongwei: six?.gongwei ?? [],
  }
}

/** The page's one moment and what the palm says of it. The chat page reads these fields by name. */
export const cast = defineComponent({
  mixins: [castMoment, calendarRequestMixin],
  data: () => ({
    solarYear: 0,
    solarMonth: 0,
    solarDay: 0,
    currentHour: 0,
    currentMinute: 0,
    sunAhead: 0,
    zoneAhead: 0,
    /** "2024年3月5日 08:05" */
    currentDisplay: '',
    lunarDisplay: '',
    lunarMonth: 1,
    lunarDay: 1,
    sizhu: { year: '--', month: '--', day: '--', hour: '--' },
    momentInfo: null as MomentInfo | null,
    /** How each branch is lit. */
    fortuneLevel: {} as Record<string, string>,
    result: null as QiazhiPalaceResult | null,
    sishiGender: 'male' as PalmGender,
    sishiResult: null as QiazhiPalaceResult | null,
    xlrPaipan: null as ReturnType<typeof sixRenOf> | null,
    xlrGongwei: [] as XiaoliurenPalace[],
  }),
  computed: {
    /** The moment on the page; `castAt` runs ahead of it while answers are on their way. */
    shownDate(): CastTime {
      return { ...this.headerDateParts, minute: this.currentMinute, sunAhead: this.sunAhead }
    },
    headerDateParts(): HourDate {
      const { solarYear: year, solarMonth: month, solarDay: day, currentHour: hour } = this
      return { year, month, day, hour }
    },
  },
  watch: {
    castAtText: 'castPalm',
  },
  methods: {
    /** A refresh says nothing while it runs, and leaves what is being read until the new reading is there. */
    async castPalm(): Promise<void> {
      const date = this.castAt
      const asked = askedOf(this)
      if (asked.moment === momentText(date)) return
      asked.moment = momentText(date)
      void loadQiazhiMeta().then(
        ({ fortuneLevel }) => (this.fortuneLevel = fortuneLevel),
        // The plates stay in one colour.
        reportBug,
      )
      await this.calendarTask(
        'init',
        async (wait) => {
          try {
            Object.assign(this, await wait(readMoment(date, this.sishiGender)))
            asked.isWanted = false
          } catch (error) {
            if (asked.isWanted) throw error
          }
        },
        { silent: this.result !== null },
      )
    },
    /** The page stays with its moment, also if a later one is on its way already. */
    keepMoment(): void {
      this.pauseAutoTimeRefresh()
      beginCalendarRequest(this, 'init')
      askedOf(this).moment = momentText(this.shownDate)
      this.castAt = { ...this.shownDate, zoneAhead: this.zoneAhead }
    },
    /** The next cast is the user's wish, also if it is of the same minute. */
    wantCast(): void {
      Object.assign(askedOf(this), { moment: '', isWanted: true })
    },
    setGender(gender: PalmGender): void {
      this.sishiGender = gender
      this.wantCast()
      void this.castPalm()
    },
  },
})
