import type { CastTime, MinuteDate } from '@contracts/calendar'
import { defineComponent } from 'vue'
import { readBySun } from '@/services/dates/date-normalize'
import { standardTimeOf, type TrueSolarInfo } from '@/utils/dates/cast-time'
import { currentMinuteParts, momentText } from '@/utils/dates/dates'
import { birthCastNote, birthOf, momentOf } from '@/utils/people/birth'
import { standIn } from '@/utils/app/crash-reporter'
import { findMemberPlace } from '@/services/people/member-place'
import type { MemberPick } from '@/utils/people/people'
import type { CityEntry } from '@contracts/places/city-table'
import { autoTimeRefreshMixin } from './auto-time-refresh'
import { privateState } from './private-state'

/** The time for which a question is cast: the clock's, or the sun's at a city. */
export interface CastMoment extends CastTime {
  trueSolarInfo: TrueSolarInfo | null
}

/** What a form or a link brings. */
type ChosenMoment = MinuteDate & Partial<CastTime> & { zoneAhead?: number }

/** For the city of a person who was picked. The newest wish counts. */
const citySearchOf = privateState(() => ({ number: 0, done: Promise.resolve() as Promise<unknown> }))

const clockNow = (): CastTime => ({ ...currentMinuteParts(), sunAhead: 0 })

/**
 * The moment of a casting page: it follows the clock until somebody chooses one. `CastMomentField` shows it and lets him
 * choose. Summer time plays no part here, that concerns births.
 */
export const castMoment = defineComponent({
  mixins: [autoTimeRefreshMixin],
  data: () => ({
    /** Clock time; a link may bring what a sundial showed. */
    castAt: clockNow(),
    /** Whose moment that is, when nobody chose it himself. */
    castAtNote: '',
    /** By how many minutes the clocks of a birthplace abroad are ahead of Beijing's. */
    castZoneAhead: 0,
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
    /** Also takes the birth of a person, or what a link carries. The note stands below the moment, until another comes. */
    onCastAt(
      { year, month, day, hour, minute, sunAhead = 0, zoneAhead = 0 }: ChosenMoment,
      note = '',
      isHourAssumed = false,
    ): void {
      this.pauseAutoTimeRefresh()
      this.castAt = { year, month, day, hour, minute, sunAhead }
      Object.assign(this, { castAtNote: note, isHourAssumed, castZoneAhead: zoneAhead })
    },
    /** Takes a person's birth. Without one, that of whoever was picked before doesn't stay under the new name either. */
    onCastBirthOf(member: MemberPick, firstYear = 0): void {
      const person = birthOf(member)
      const birth = momentOf(person)
      if (birth && birth.year >= firstYear) this.onCastAt(birth, birthCastNote(person), !person.clock)
      else if (this.castAtNote) this.castNow()
    },
    castNow(): void {
      Object.assign(this, { castAtNote: '', isHourAssumed: false, castZoneAhead: 0 })
      this.resumeAutoTimeRefresh()
    },
    castBySun(isBySun: boolean): void {
      this.isBySun = isBySun
    },
    /** Where a person was born: of use only while the sun's time is on. */
    onCastCityOf(member: MemberPick): void {
      const search = citySearchOf(this)
      const number = (search.number += 1)
      this.castCity = null
      search.done = findMemberPlace(member)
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
     * `correct` may put the clock right before the sun is asked.
     */
    async findCastMoment(correct?: (clock: MinuteDate) => Promise<ChosenMoment>): Promise<CastMoment | null> {
      await citySearchOf(this).done
      // The minute may have changed since the clock was last looked at.
      if (!this.autoTimePaused) this.autoTimeRefresh()
      const { isBySun, castCity } = this
      if (isBySun && !castCity) {
        this.castCityAsked += 1
        return null
      }
      const { castAt } = this
      const {
        year,
        month,
        day,
        hour,
        minute,
        zoneAhead = this.castZoneAhead,
      } = correct ? await correct(castAt) : (castAt as ChosenMoment)
      const clock = { year, month, day, hour, minute }
      if (!isBySun) return { ...clock, sunAhead: castAt.sunAhead, trueSolarInfo: null }
      const standard = standardTimeOf({ ...clock, sunAhead: castAt.sunAhead + zoneAhead })
      const sun = await readBySun(standard, castCity!)
      return { ...sun, sunAhead: sun.trueSolarInfo.timeDiff }
    },
  },
})
