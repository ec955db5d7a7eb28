import type { CastTime, MinuteDate } from '@contracts/calendar'
import { defineComponent } from 'vue'
import { momentToCast, readBySun, summerTimeDone } from '@/services/dates/date-normalize'
import {
  isSundial,
  onClock,
  onDeviceClock,
  standardTimeOf,
  type TrueSolarInfo,
} from '@/utils/dates/cast-time'
import { currentMinuteParts, momentText } from '@/utils/dates/dates'
import { birthCastNote, momentOf, type BornPerson } from '@/utils/people/birth'
import { reportBug, standIn } from '@/utils/app/crash-reporter'
import { findMemberPlace } from '@/services/people/member-place'
import type { CityEntry } from '@contracts/places/city-table'
import { autoTimeRefreshMixin } from './auto-time-refresh'
import { privateState } from './private-state'

/** The time for which a question is cast: the clock's, or the sun's at a city. */
export interface CastMoment extends CastTime {
  trueSolarInfo: TrueSolarInfo | null
}

/** What a form or a link brings. */
type ChosenMoment = MinuteDate & Partial<CastTime>

/** For the city of a person who was picked. The newest wish counts. */
const citySearchOf = privateState(() => ({ number: 0, done: Promise.resolve() as Promise<unknown> }))

/** A birth whose clock is still to be read by the summer and the zone of its place. */
const birthOn = privateState(() => ({ person: null as BornPerson | null }))

const clockNow = (): CastTime => onDeviceClock(currentMinuteParts())

/**
 * The moment of a casting page: it follows the clock until somebody chooses one. `CastMomentField` shows it and lets him
 * choose. Questions are cast by the clock as it stands, in summer too; that of a birth is put back.
 */
export const castMoment = defineComponent({
  mixins: [autoTimeRefreshMixin],
  data: () => ({
    /** Clock time; a link may bring what a sundial showed. */
    castAt: clockNow(),
    /** Whose moment that is, when nobody chose it himself. */
    castAtNote: '',
    /** Nobody told the hour of that birth. */
    isHourAssumed: false,
    isBySun: false,
    /** For the sun time. None is preset: a wrong one would go unnoticed. */
    castCity: null as Pick<CityEntry, 'name' | 'longitude'> | null,
    /** Counts the casts that failed for want of a city: with each the list of cities opens. */
    castCityAsked: 0,
  }),
  computed: {
    castAtText(): string {
      return momentText(this.castAt)
    },
  },
  methods: {
    autoTimeRefresh(): void {
      this.castAt = clockNow()
    },
    /**
     * Also takes the birth of a person, or what a link carries; without a `sunAhead` the device's clock is meant. The note
     * stands below the moment, until another comes.
     */
    onCastAt(
      { year, month, day, hour, minute, sunAhead, zoneAhead }: ChosenMoment,
      note = '',
      isHourAssumed = false,
    ): void {
      this.pauseAutoTimeRefresh()
      birthOn(this).person = null
      const clock = { year, month, day, hour, minute }
      this.castAt = sunAhead === undefined ? onDeviceClock(clock) : { ...clock, sunAhead, zoneAhead }
      Object.assign(this, { castAtNote: note, isHourAssumed })
    },
    /** Takes a person's birth. Without one, that of whoever was picked before doesn't stay under the new name either. */
    onCastBirthOf(person: BornPerson, firstYear = 0): void {
      const birth = momentOf(person)
      if (birth && birth.year >= firstYear) {
        this.onCastAt({ ...birth, sunAhead: 0 }, birthCastNote(person), !person.clock)
        birthOn(this).person = person
        // The cast asks again.
        void this.readBirthClock().catch(reportBug)
      } else if (this.castAtNote) this.castNow()
    },
    async readBirthClock(): Promise<void> {
      const { person } = birthOn(this)
      if (!person) return
      const { dstAdjusted, ahead, zoneAhead, ...clock } = await momentToCast(person, momentOf(person)!)
      // Another moment was chosen meanwhile.
      if (birthOn(this).person !== person) return
      const note = dstAdjusted ? `${this.castAtNote}，${summerTimeDone(ahead)}` : this.castAtNote
      this.onCastAt(onClock(clock, zoneAhead), note, !person.clock)
    },
    castNow(): void {
      birthOn(this).person = null
      Object.assign(this, { castAtNote: '', isHourAssumed: false })
      this.resumeAutoTimeRefresh()
    },
    castBySun(isBySun: boolean): void {
      this.isBySun = isBySun
    },
    /** Where a person was born: of use only while the sun's time is on. */
    onCastCityOf(person: BornPerson): void {
      const search = citySearchOf(this)
      const number = (search.number += 1)
      this.castCity = null
      search.done = findMemberPlace(person)
        .catch(standIn(null))
        .then((place) => {
          if (place && number === search.number)
            this.castCity = { name: place.name, longitude: place.longitude }
        })
    },
    onCastCity({ name, longitude }: CityEntry): void {
      citySearchOf(this).number += 1
      this.castCity = { name, longitude }
    },
    /**
     * Null when the sun's time is wanted and no city is chosen: then their list opens, and nothing is to be cast.
     * `correct` reads the clock of a birth by the summer and the zone of its place.
     */
    async findCastMoment(
      correct?: (clock: MinuteDate) => Promise<MinuteDate & { zoneAhead: number }>,
    ): Promise<CastMoment | null> {
      await Promise.all([citySearchOf(this).done, this.readBirthClock()])
      // The minute may have changed since the clock was last looked at.
      if (!this.autoTimePaused) this.autoTimeRefresh()
      const { isBySun, castCity } = this
      if (isBySun && !castCity) {
        this.castCityAsked += 1
        return null
      }
      const { castAt } = this
      const birth = correct && !isSundial(castAt) ? await correct(castAt) : null
      const time = birth ? onClock(birth, birth.zoneAhead) : castAt
      if (!isBySun) return { ...time, trueSolarInfo: null }
      const sun = await readBySun(standardTimeOf(time), castCity!)
      return { ...sun, sunAhead: sun.trueSolarInfo.timeDiff }
    },
  },
})
