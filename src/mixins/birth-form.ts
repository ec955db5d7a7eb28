import type { LunarDay, MinuteDate, ReverseLookupMatch } from '@contracts/calendar'
import { defineComponent } from 'vue'
import type { DateTimePick } from '@/utils/dates/date-time-pick'
import { feedback } from '@/host/feedback'
import { cnlunarSource } from '@/services/dates/calendar'
import { convertSummerTimeToStandard, readBySun, summerTimeDone } from '@/services/dates/date-normalize'
import type { TrueSolarInfo } from '@/utils/dates/cast-time'
import { addDays, addMinutes, currentMinuteParts, momentText } from '@/utils/dates/dates'
import type { CalendarType } from '@/utils/dates/lunar-wheels'
import {
  assumedTimeNote,
  assumedTimeText,
  birthGapNote,
  hintOfAssumedTime,
  momentOfMember,
} from '@/utils/people/birth-moment'
import { hadMainlandSummers, type CityEntry } from '@contracts/places/city-table'
import type { MemberPick, TypedPerson } from '@/utils/people/people'
import type { LinkedBirth } from '@/utils/people/linked-birth'
import { findMemberPlace } from '@/utils/people/member-place'
import { beginCalendarRequest, calendarRequestMixin } from './calendar-request'
import { privateState } from './private-state'

type Place = Pick<CityEntry, 'name' | 'longitude'>

export interface BirthFormOptions {
  /**
   * The clocks of the summers from 1986 to 1991 were an hour ahead. "convert" puts them back, "hint" leaves that to the
   * user, "keep" doesn't speak of it.
   */
  summerTime: 'convert' | 'hint' | 'keep'
  /** The place to begin with; null for none. */
  city?: Place | null
  /** What stands in the form at first; now, when nothing is given. */
  firstBirth?: MinuteDate
}

/** Nearer to most births than today is. */
export const usualBirth: MinuteDate = { year: 1990, month: 1, day: 1, hour: 12, minute: 0 }

/** "early" keeps the day until midnight; under the others it changes at 23:00. */
export type TimeOption = 'beijing' | 'true' | 'early'

/** The time for which a birth is cast. */
export interface BirthMoment extends MinuteDate {
  /** The clock was an hour ahead for the summer. */
  isSummerTime: boolean
  /** And was put back. */
  dstAdjusted: boolean
  trueSolarInfo: TrueSolarInfo | null
}

/** A clock time, and how it is to be understood. */
interface ClockReading {
  moment: MinuteDate
  summerTime: BirthFormOptions['summerTime']
  /** For true solar time. */
  city: Place | null
}

async function readClock({ moment, summerTime, city }: ClockReading): Promise<BirthMoment> {
  const { year, month, day, hour, minute } = moment
  const standard =
    summerTime === 'keep' ? null : await convertSummerTimeToStandard(year, month, day, hour, minute)
  const isSummerTime = standard?.adjusted ?? false
  const dstAdjusted = isSummerTime && summerTime === 'convert'
  const clock = dstAdjusted ? standard! : moment
  const { trueSolarInfo, ...read } = city ? await readBySun(clock, city) : { ...clock, trueSolarInfo: null }
  return {
    year: read.year,
    month: read.month,
    day: read.day,
    hour: read.hour,
    minute: read.minute,
    isSummerTime,
    dstAdjusted,
    trueSolarInfo,
  }
}

/** What is still being read of the person picked last. */
const readingsOf = privateState(() => ({ member: Promise.resolve() as Promise<unknown> }))

/**
 * Who was born, when by the clock, and where; and from there to the moment that is cast, which the form always shows.
 * `BirthForm` draws it.
 */
export const birthForm = ({ summerTime, city = null, firstBirth }: BirthFormOptions) =>
  defineComponent({
    mixins: [calendarRequestMixin],
    data() {
      const moment: MinuteDate = { ...(firstBirth ?? currentMinuteParts()) }
      return {
        customerName: '',
        /** 1 male, 2 female. */
        gender: 1 as 1 | 2,
        /** The solar date, and the time on the clock. */
        selectedMoment: moment,
        /** Nobody is born now: until then the form only shows a moment. */
        isBirthGiven: false,
        /** The same as the form, the records and the chart show it. */
        birthTime: momentText(moment),
        /** What was assumed about it. */
        birthHint: '',
        calendarType: 'solar' as CalendarType,
        /** The day, when it was chosen in the lunar calendar. */
        lunarBirthday: null as LunarDay | null,
        /** Null also when a person's place isn't in the tables. */
        selectedCity: city,
        /** As the person's record words it; empty while nobody has said where. */
        birthPlace: '',
        /** Until the tables have told where that is. */
        isPlaceSought: false,
        timeOption: 'beijing' as TimeOption,
        /** It was written down as standard time, although the clocks of that summer were an hour ahead. */
        dstNoAdjust: false,
        /** What will be cast. Null until the calendar has answered. */
        shownMoment: null as BirthMoment | null,
        /** "农历1990年四月十二" */
        shownLunarDate: '',
        /** The birth and the place of the person picked last, null where he has none, and what they took the place of. */
        lastPick: null as {
          birthTime: string | null
          birthPlace: string | null
          before: { birth: object; place: object }
        } | null,
      }
    },
    computed: {
      /** Without a place it was probably the mainland. */
      summerTime(): BirthFormOptions['summerTime'] {
        return hadMainlandSummers(this.birthPlace) ? summerTime : 'keep'
      },
      /** Else the lunar day changes at 23:00, as the day pillar does. A page with a switch of its own says so here. */
      isDayUntilMidnight(): boolean {
        return this.timeOption === 'early'
      },
      /** The hint, where it owns up to a time that nobody told: it goes along with the birth. */
      hourNote(): string {
        return assumedTimeNote(this.birthHint)
      },
      /** For whoever adds him to his people: with the clock of his day, and no hour that was only assumed. */
      typedPerson(): TypedPerson {
        const { customerName: name, gender, calendarType, birthPlace, selectedMoment: moment } = this
        const isAhead = this.dstNoAdjust && this.shownMoment?.isSummerTime
        return {
          name,
          gender,
          calendarType,
          birthPlace,
          birth: this.isBirthGiven ? addMinutes(moment, isAhead ? 60 : 0) : null,
          isHourKnown: !this.hourNote,
        }
      },
      clockReading(): ClockReading {
        return {
          moment: this.selectedMoment,
          summerTime: this.summerTime === 'convert' && this.dstNoAdjust ? 'hint' : this.summerTime,
          city: this.timeOption === 'true' ? this.selectedCity : null,
        }
      },
      /** Why nothing can be cast by the sun. */
      placeError(): string {
        if (this.timeOption !== 'true' || this.selectedCity || this.isPlaceSought) return ''
        return this.birthPlace
          ? `未找到“${this.birthPlace}”的经度，请选择附近城市`
          : '真太阳时需先选择出生城市'
      },
    },
    watch: {
      clockReading: {
        immediate: true,
        handler() {
          void this.showMoment()
        },
      },
    },
    onShow() {
      // A cast that went through on the second try has left nothing here.
      if (!this.shownMoment) void this.showMoment()
    },
    methods: {
      /** Silently: typing goes on meanwhile, and the cast waits for its own answer. */
      async showMoment(): Promise<void> {
        await this.calendarTask(
          'moment',
          async (wait) => {
            const { clockReading } = this
            try {
              const moment = await wait(readClock(clockReading))
              const isNextDay = moment.hour === 23 && !this.isDayUntilMidnight
              const { year, month, day } = isNextDay ? addDays(moment, 1) : moment
              const lunar = await wait(cnlunarSource.solarToLunar(year, month, day))
              this.shownMoment = moment
              this.shownLunarDate = lunar
                ? `农历${lunar.lunarYear}年${lunar.lunarMonthCn}${lunar.lunarDayCn}`
                : ''
            } catch (error) {
              // What stands there belongs to another birth.
              if (clockReading === this.clockReading) this.shownMoment = null
              throw error
            }
          },
          { silent: true },
        )
      },
      /**
       * Null when the sun's time is wanted and no city is known: the form says so. Inside a `calendarTask`, since the
       * calendar answers; what is on the screen costs no second request.
       */
      async findBirthMoment(): Promise<BirthMoment | null> {
        await this.memberRead()
        return this.placeError ? null : readClock(this.clockReading)
      },
      fillBirthForm(
        changes: Partial<{
          customerName: string
          gender: 1 | 2
          timeOption: TimeOption
          dstNoAdjust: boolean
        }>,
      ): void {
        Object.assign(this, changes)
      },
      setMoment({ year, month, day, hour, minute }: MinuteDate, birthTime: string): void {
        this.selectedMoment = { year, month, day, hour, minute }
        this.isBirthGiven = true
        this.birthTime = birthTime
        this.lunarBirthday = null
        this.birthHint = ''
        this.dstNoAdjust = false
      },
      /** From another method's chart. Its time stands as that chart has it. */
      takeLinkedBirth({ name, gender, clock, city, assumedTime }: LinkedBirth): void {
        this.setMoment(clock, momentText(clock))
        this.birthHint = hintOfAssumedTime(assumedTime)
        this.fillBirthForm({ customerName: name, gender, dstNoAdjust: true })
        if (!city) return
        Object.assign(this, { selectedCity: city, birthPlace: city.name, timeOption: 'true' })
      },
      onMomentPicked(pick: DateTimePick): void {
        this.calendarType = pick.calendarType
        this.setMoment(pick, pick.displayText)
        this.lunarBirthday = pick.lunar
        if (pick.isTimeKept) this.birthHint = assumedTimeText(pick.timeStr)
      },
      onCityPicked({ name, longitude }: CityEntry): void {
        beginCalendarRequest(this, 'memberPlace')
        this.isPlaceSought = false
        this.selectedCity = { name, longitude }
        this.birthPlace = name
      },
      /** Nothing of whoever was picked before may stay under the next name. What was chosen by hand does. */
      dropLastPick(): void {
        const { lastPick } = this
        if (lastPick?.birthTime === this.birthTime) Object.assign(this, lastPick.before.birth)
        if (lastPick?.birthPlace === this.birthPlace) Object.assign(this, lastPick.before.place)
      },
      onMemberSelected(member: MemberPick): void {
        this.dropLastPick()
        const { selectedMoment, isBirthGiven, birthTime, calendarType, lunarBirthday, dstNoAdjust } = this
        const before = {
          birth: { selectedMoment, isBirthGiven, birthTime, calendarType, lunarBirthday, dstNoAdjust },
          place: { selectedCity: this.selectedCity, birthPlace: this.birthPlace },
        }
        const { name, birthPlace } = member
        if (name) this.customerName = name
        if (member.gender) this.gender = member.gender
        if (member.calendarType) this.calendarType = member.calendarType
        const moment = momentOfMember(member)
        if (moment) this.setMoment(moment, momentText(moment))
        this.birthHint = birthGapNote(member)
        const hasPlace = Boolean(birthPlace) || member.birthLongitude !== null
        if (hasPlace) this.birthPlace = birthPlace || '出生地'
        this.lastPick = {
          birthTime: moment && this.birthTime,
          birthPlace: hasPlace ? this.birthPlace : null,
          before,
        }
        readingsOf(this).member = Promise.all([
          hasPlace && this.findPlaceOf(member),
          moment && summerTime === 'hint' && this.putClockBack(member, moment),
        ])
        feedback.toast(`已选择 ${name}`)
      },
      /** Until the place and the hour of a person who was picked are in the form. */
      async memberRead(): Promise<void> {
        await readingsOf(this).member
      },
      async findPlaceOf(member: MemberPick): Promise<void> {
        this.selectedCity = null
        this.isPlaceSought = true
        await this.calendarTask(
          'memberPlace',
          async (wait) => {
            try {
              const place = await wait(findMemberPlace(member))
              this.selectedCity = place && { name: place.name, longitude: place.longitude }
            } finally {
              this.isPlaceSought = false
            }
          },
          { silent: true },
        )
      },
      /** Where the user himself has to mind the summer's hour: a person's clock is known, so that his chart is one. */
      async putClockBack({ birthHour, birthPlace }: MemberPick, clock: MinuteDate): Promise<void> {
        if (!hadMainlandSummers(birthPlace)) return
        if (birthHour === null) return this.fillBirthForm({ dstNoAdjust: true })
        const told = this.birthTime
        await this.calendarTask(
          'memberHour',
          async (wait) => {
            const { year, month, day, hour, minute } = clock
            const { adjusted, ...standard } = await wait(
              convertSummerTimeToStandard(year, month, day, hour, minute),
            )
            if (!adjusted || this.birthTime !== told) return
            this.setMoment(standard, momentText(standard))
            this.birthHint = summerTimeDone
            this.dstNoAdjust = true
            if (this.lastPick) this.lastPick.birthTime = this.birthTime
          },
          { silent: true },
        )
      },
      /** The moment carries the pillars as it stands. Any correction could take it out of its double hour. */
      onPillarsFound(match: ReverseLookupMatch): void {
        this.setMoment(match, momentText(match))
        this.dstNoAdjust = true
        // The lookup lets the day change at 23:00.
        if (this.timeOption === 'true' || match.hour === 23) this.timeOption = 'beijing'
        feedback.toast({ title: '已填充日期', icon: 'success' })
      },
    },
  })
