import { timezoneOfProvince } from '@contracts/places/city-table'

/** What `RegionPicker` hands back. */
export interface RegionPick {
  province: string
  city: string
  /** A city without districts has one of its own name. */
  district: string
  longitude: number
  latitude: number
}

/** A place made ready for a chart. */
export interface PickedPlace {
  latitude: number
  longitude: number
  /** Such as "Asia/Shanghai". */
  timezone: string
  placeLabel: string
}

export function placeFromRegionPick(pick: RegionPick): PickedPlace {
  const city = pick.city.endsWith('城区') ? '' : pick.city
  return {
    latitude: pick.latitude,
    longitude: pick.longitude,
    timezone: timezoneOfProvince(pick.province),
    placeLabel: [...new Set([pick.province, city, pick.district])].filter(Boolean).join(' '),
  }
}

/** "美国纽约" for "纽约 · 美国": in other forms a text that begins with its country lies there, whatever the town is called. */
export function wordedPlace(label: string): string {
  const [town = '', country = ''] = label.replace(/（.*）/, '').split(/\s*·\s*/)
  return town === country ? town : country + town
}
