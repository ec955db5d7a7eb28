import { timezoneOfProvince } from '@contracts/places/city-table'

/** What `RegionPicker` hands back. */
export interface RegionPick {
  province: string
  city: string
  /** "" for a city without districts; the coordinates are null then. */
  district: string
  longitude: number | null
  latitude: number | null
}

/** A place made ready for a chart. */
export interface PickedPlace {
  latitude: number
  longitude: number
  /** Such as "Asia/Shanghai". */
  timezone: string
  placeLabel: string
}

/** For a pick with coordinates. */
export function placeFromRegionPick(pick: RegionPick & { longitude: number; latitude: number }): PickedPlace {
  const city = pick.city.endsWith('城区') ? '' : pick.city
  return {
    latitude: pick.latitude,
    longitude: pick.longitude,
    timezone: timezoneOfProvince(pick.province),
    // A city without districts has one of its own name.
    placeLabel: [...new Set([pick.province, city, pick.district])].filter(Boolean).join(' '),
  }
}
