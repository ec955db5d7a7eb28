import type { LunarDay, MinuteDate, ReverseLookupMatch } from '@contracts/calendar'
import type { CityEntry } from '@contracts/places/city-table'
import { defineComponent } from 'vue'
import type { DateTimePick } from '@/utils/dates/date-time-pick'
import { feedback } from '@/host/feedback'
import { cnlunarSource } from '@/services/dates/calendar'
import {
  momentToCast,
  summerTimeDone,
  toStandardTime,
  type BirthMoment,
} from '@/services/dates/date-normalize'
import { addDays, clockText, currentMinuteParts, momentText } from '@/utils/dates/dates'
import type { CalendarType } from '@/utils/dates/lunar-wheels'
import {
  assumedTimeText,
  memberOf,
  momentOf,
  noBirth,
  noteOf,
  noteOfAssumed,
  type Birth,
  type BornPerson,
} from '@/utils/people/birth'
import type { Gender } from '@/utils/people/genders'
import type { LinkedBirth } from '@/utils/people/linked-birth'
import { findMemberPlace } from '@/services/people/member-place'
import { tellPicked } from '@/utils/people/tell-picked'
import { beginCalendarRequest, calendarRequestMixin } from './calendar-request'
import { privateState } from './private-state'

export type { BirthMoment }

type Place = Pick<CityEntry, 'name' | 'longitude'>

export interface BirthFormOptions {
  /**
   * In some summers clocks were an hour ahead. "convert" puts them back, "hint" leaves that to the user.
   */
  summerTime: 'convert' | 'hint'
  /** The place to begin with; null for none. */
  city?: Place | null
  /** What stands in the form at first; now, when nothing is given. */
  firstBirth?: MinuteDate
}

/** Nearer to most births than today is. */
export const usualBirth: MinuteDate = { year: 1990, month: 1, day: 1, hour: 12, minute: 0 }

/** "early" keeps the day until midnight; under the others it changes at 23:00. */
export type TimeOption = 'beijing' | 'true' | 'early'

/** What the moment to cast follows from. */
interface CastRequest {
  born: Birth
  moment: MinuteDate
  /** For true solar time. */
  city: Place | null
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
        gender: 'male' as Gender,
        /** Of a person who was picked, as long as his birth stands there. */
        role: '',
        born: noBirth(),
        /** Stands in for what nobody has told: now for the whole moment, noon for the hour. */
        standIn: moment,
        /** The birth as the form, the records and the chart show it. */
        birthTime: momentText(moment),
        /** What is to be said of it. */
        birthHint: '',
        /** The day, when it was chosen in the lunar calendar. */
        lunarBirthday: null as LunarDay | null,
        /** Null also when a person's place isn't in the tables. */
        selectedCity: city,
        /** Until the tables have told where that is. */
        isPlaceSought: false,
        /** Counts the casts that failed for want of a place: with each the form shows its row. */
        placeAsked: 0,
        timeOption: 'beijing' as TimeOption,
        /** What will be cast. Null until the calendar has answered. */
        shownMoment: null as BirthMoment | null,
        /** Its day. */
        shownLunar: null as LunarDay | null,
        /** The birth and the place of the person picked last, null where he has none, and what they took the place of. */
        lastPick: null as {
          birthTime: string | null
          birthPlace: string | null
          before: { form: object; born: Birth; city: Place | null }
        } | null,
      }
    },
    computed: {
      summerTime: () => summerTime,
      /** The solar date, and the time on the clock. */
      selectedMoment(): MinuteDate {
        const { born, standIn } = this
        return { ...standIn, ...born.date, ...born.clock }
      },
      calendarType(): CalendarType {
        return this.born.calendar
      },
      /** As the person's record words it; empty while nobody has said where. */
      birthPlace(): string {
        return this.born.place
      },
      /** It was written down as standard time, although the clocks of that summer were an hour ahead. */
      dstNoAdjust(): boolean {
        return this.born.clockIs !== 'shown'
      },
      /** Else the lunar day changes at 23:00, as the day pillar does. A page with a switch of its own says so here. */
      isDayUntilMidnight(): boolean {
        return this.timeOption === 'early'
      },
      isHourAssumed(): boolean {
        return this.born.date !== null && !this.born.clock
      },
      /** Goes along with the birth whose hour nobody told. */
      hourNote(): string {
        return this.isHourAssumed ? this.birthHint : ''
      },
      /** "12:00", where it was assumed. */
      assumedTime(): string | undefined {
        return this.isHourAssumed ? clockText(this.selectedMoment) : undefined
      },
      /** For whoever adds him to his people. */
      typedPerson(): BornPerson {
        const { customerName: name, gender, role, born, shownMoment } = this
        return memberOf({ ...born, name, gender, role }, shownMoment?.ahead)
      },
      castRequest(): CastRequest {
        const { born, selectedMoment: moment } = this
        const isLeftToUser = summerTime === 'hint' && born.clockIs === 'shown'
        return {
          born: isLeftToUser ? { ...born, clockIs: 'standard' } : born,
          moment,
          city: this.timeOption === 'true' ? this.selectedCity : null,
        }
      },
      /** "农历1990年四月十二" */
      shownLunarDate(): string {
        const { lunarYear, lunarMonthCn, lunarDayCn } = this.shownLunar ?? {}
        return lunarYear ? `农历${lunarYear}年${lunarMonthCn}${lunarDayCn}` : ''
      },
      /** Why nothing can be cast by the sun. */
      placeError(): string {
        if (this.timeOption !== 'true' || this.selectedCity || this.isPlaceSought) return ''
        return this.birthPlace
          ? `未找到“${this.birthPlace}”，请选择附近城市；海外出生选“北京时间”，填当地时间`
          : '真太阳时需先选择出生城市'
      },
    },
    watch: {
      castRequest: {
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
            const { castRequest } = this
            try {
              const moment = await wait(this.castFor(castRequest))
              const isNextDay = moment.hour === 23 && !this.isDayUntilMidnight
              const { year, month, day } = isNextDay ? addDays(moment, 1) : moment
              const lunar = await wait(cnlunarSource.solarToLunar(year, month, day))
              this.shownMoment = moment
              this.shownLunar = lunar
            } catch (error) {
              // What stands there belongs to another birth.
              if (castRequest === this.castRequest) this.shownMoment = null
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
        if (!this.placeError) return this.castFor(this.castRequest)
        this.placeAsked += 1
        return null
      },
      castFor: ({ born, moment, city }: CastRequest): Promise<BirthMoment> =>
        momentToCast(born, moment, city),
      fillBirthForm({
        dstNoAdjust,
        ...changes
      }: Partial<{
        customerName: string
        gender: Gender
        timeOption: TimeOption
        dstNoAdjust: boolean
      }>): void {
        Object.assign(this, changes)
        if (dstNoAdjust !== undefined) this.born.clockIs = dstNoAdjust ? 'standard' : 'shown'
      },
      setMoment({ year, month, day, hour, minute }: MinuteDate, birthTime: string, isHourKnown = true): void {
        const clock = { hour, minute }
        const told = {
          date: { year, month, day },
          clock: isHourKnown ? clock : null,
          clockIs: 'shown' as const,
          zoneAhead: 0,
        }
        this.born = { ...this.born, ...told }
        this.standIn = { ...this.standIn, ...clock }
        this.role = ''
        this.birthTime = birthTime
        this.lunarBirthday = null
        this.birthHint = ''
      },
      /** From another method's chart. Its time stands as that chart has it. */
      takeLinkedBirth({ name, gender, role, clock, zoneAhead, city, assumedTime }: LinkedBirth): void {
        this.setMoment(clock, momentText(clock), !assumedTime)
        this.birthHint = noteOfAssumed(assumedTime)
        this.fillBirthForm({ customerName: name, gender, dstNoAdjust: true })
        this.role = role
        this.born.zoneAhead = zoneAhead
        if (!city) return
        Object.assign(this, { selectedCity: city, timeOption: 'true' })
        Object.assign(this.born, { place: city.name, clockIs: 'sun' })
      },
      onMomentPicked(pick: DateTimePick): void {
        this.setMoment(pick, pick.displayText, !pick.isDateAlone)
        this.born.calendar = pick.calendarType
        this.lunarBirthday = pick.lunar
        if (pick.isDateAlone) this.birthHint = assumedTimeText(pick.timeStr)
      },
      onCityPicked({ name, longitude }: CityEntry): void {
        beginCalendarRequest(this, 'memberPlace')
        this.isPlaceSought = false
        this.selectedCity = { name, longitude }
        Object.assign(this.born, { place: name, longitude })
      },
      /** Nothing of whoever was picked before may stay under the next name. What was chosen by hand does. */
      dropLastPick(): void {
        const { lastPick, born } = this
        if (!lastPick) return
        const { form, born: before, city } = lastPick.before
        const { place, longitude, ...birth } = before
        if (lastPick.birthTime === this.birthTime) Object.assign(this, form, { born: { ...born, ...birth } })
        if (lastPick.birthPlace !== this.birthPlace) return
        this.selectedCity = city
        Object.assign(this.born, { place, longitude })
      },
      onMemberSelected(member: BornPerson): void {
        this.dropLastPick()
        const { born: before, standIn, birthTime, lunarBirthday, role, selectedCity: city } = this
        const { name, gender, role: newRole, ...born } = member
        if (name) this.customerName = name
        this.gender = gender
        const moment = momentOf(born)
        if (moment) {
          this.setMoment(moment, momentText(moment), born.clock !== null)
          this.born.calendar = born.calendar
          this.role = newRole
        }
        this.birthHint = noteOf({ name, ...born })
        if (born.place) Object.assign(this.born, { place: born.place, longitude: born.longitude })
        this.lastPick = {
          birthTime: moment && this.birthTime,
          birthPlace: born.place || null,
          before: { form: { standIn, birthTime, lunarBirthday, role }, born: before, city },
        }
        readingsOf(this).member = Promise.all([
          born.place && this.findPlaceOf(member),
          born.clock && summerTime === 'hint' && this.putClockBack(moment!),
        ])
        tellPicked(name)
      },
      /** Until the place and the hour of a person who was picked are in the form. */
      async memberRead(): Promise<void> {
        await readingsOf(this).member
      },
      async findPlaceOf(member: BornPerson): Promise<void> {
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
      async putClockBack(clock: MinuteDate): Promise<void> {
        const { birthTime: told, birthPlace, role } = this
        await this.calendarTask(
          'memberHour',
          async (wait) => {
            const { adjusted, ahead, ...standard } = await wait(toStandardTime(clock, birthPlace))
            if (!adjusted || this.birthTime !== told) return
            this.setMoment(standard, momentText(standard))
            this.birthHint = summerTimeDone(ahead)
            this.fillBirthForm({ dstNoAdjust: true })
            this.role = role
            if (this.lastPick) this.lastPick.birthTime = this.birthTime
          },
          { silent: true },
        )
      },
      /** The moment carries the pillars as it stands. Any correction could take it out of its double hour. */
      onPillarsFound(match: ReverseLookupMatch): void {
        this.setMoment(match, momentText(match))
        this.fillBirthForm({ dstNoAdjust: true })
        // The lookup lets the day change at 23:00.
        if (this.timeOption === 'true' || match.hour === 23) this.timeOption = 'beijing'
        feedback.toast({ title: '已填充日期', icon: 'success' })
      },
    },
  })
