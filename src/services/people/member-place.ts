import { requestAstrology } from '@/services/methods/astrology'
import { standIn } from '@/utils/app/crash-reporter'
import { timezoneOfProvince } from '@contracts/places/city-table'
import type { Birth } from '@/utils/people/birth'
import type { PickedPlace } from '@/utils/people/picked-place'

export interface MemberPlace {
  name: string
  longitude: number
  /** Only of a place that the tables or the server know. */
  latitude?: number
  /** Not of one abroad. */
  province?: string
  /** Of a place abroad, such as "Asia/Tokyo". */
  timezone?: string
}

/** Where somebody was born. Null when nobody has said so, or in words that name no place. */
export async function findMemberPlace({
  place,
  longitude,
}: Pick<Birth, 'place' | 'longitude'>): Promise<MemberPlace | null> {
  if (!place && longitude === null) return null
  // The tables of all districts.
  const { resolveMemberBirthPlace } = await import('@/utils/people/places-on-demand')
  return resolveMemberBirthPlace({ place, longitude }) ?? (await findAbroad(place))
}

/** The server knows the towns of the world. Null for a place in China. */
export async function findAbroad(query: string): Promise<Required<Omit<MemberPlace, 'province'>> | null> {
  const found = await requestAstrology('places', { query, limit: 1 }).catch(standIn({ places: [] }))
  const [place] = found.places
  if (!place || place.timezone === 'Asia/Shanghai') return null
  const { longitude, latitude, timezone, placeLabel } = place
  const name = placeLabel.split(/ ·|（/)[0]!
  // A country alone would be cast for its largest city.
  return /\p{Script=Han}/u.test(query) && !query.includes(name)
    ? null
    : { name, longitude, latitude, timezone }
}

const longestPlace = 200

/** The tables of all districts. Null when they didn't come. */
export const loadPlaces = () => import('@/utils/people/places-on-demand').catch(standIn(null))

/**
 * Where on the globe somebody was born, for charts of the sky: null where nobody finds it, undefined when the tables
 * didn't come. It may come late: whoever is picked stands in the form before, and what is typed meanwhile stays.
 */
export async function findSite({ place, longitude: known }: Birth): Promise<PickedPlace | null | undefined> {
  const places = await loadPlaces()
  if (!places) return undefined
  const placeLabel = place.trim().slice(0, longestPlace)
  // A province alone has too many latitudes: the form asks for the city.
  const found = /\s/.test(placeLabel)
    ? places.resolveMemberBirthPlace({ place, longitude: known })
    : places.parsePlaceText(placeLabel)
  if (found?.latitude === undefined) {
    const abroad = placeLabel ? await findAbroad(placeLabel) : null
    if (!abroad) return null
    const { longitude, latitude, timezone } = abroad
    return { placeLabel, longitude, latitude, timezone }
  }
  const { longitude, latitude, province = placeLabel } = found
  return { placeLabel, longitude, latitude, timezone: timezoneOfProvince(province) }
}
