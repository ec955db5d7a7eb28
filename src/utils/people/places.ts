import {
  isNamedAbroad,
  flatCityList,
  matchCityByName,
  provinceCityTable,
  shortProvinceName,
  withoutRank,
  type CityEntry,
} from '@contracts/places/city-table'
import { regionTable } from '@contracts/places/region-table'
import { withPresentName } from './former-names'

/**
 * From names of places to coordinates. A page that only shows cities takes them from
 * '@contracts/places/city-table': the districts of this module are some thirty kilobytes to load.
 */

export { provinceCityTable, regionTable, shortProvinceName }

export interface FoundPlace extends CityEntry {
  /** The full name. */
  province: string
  level?: 'city' | 'district'
}

const textOf = (value: unknown): string => String(value ?? '').trim()

export const normalizeRegionName = (name: unknown): string =>
  textOf(name).replace(/(特别行政区|自治区|自治州|地区|省|市|盟|县|区)$/, '')

export const districtStem = (name: string): string => name.replace(/(新区|区|县|市)$/, '')

export const compactPlaceText = (value: unknown): string =>
  textOf(value)
    .replace(/[\s,，/（）()]/g, '')
    .replace(/^中国(?=.)/, '')

/** Whether two normalized names may mean the same place. */
export const namesFit = (a: string, b: string): boolean =>
  a === b || (a !== '' && b !== '' && (a.includes(b) || b.includes(a)))

/** Takes normalized names. Several districts of one name are told apart by their province and city. */
export function findDistrictCoordinates(province: string, city: string, district: string): FoundPlace | null {
  if (!district) return null
  const matches: { place: FoundPlace; isInProvince: boolean; isInCity: boolean }[] = []
  for (const { p, c: cities } of regionTable)
    for (const { c, d: districts } of cities)
      for (const [name, longitude, latitude] of districts)
        if (normalizeRegionName(name) === district)
          matches.push({
            place: { name, longitude, latitude, province: p, level: 'district' },
            isInProvince: !province || namesFit(province, normalizeRegionName(p)),
            isInCity: !city || namesFit(city, normalizeRegionName(c)),
          })
  const nearby = matches.filter(({ isInProvince }) => isInProvince)
  const only = matches.length === 1 ? matches[0] : undefined
  // One that the city doesn't have is gone, and its namesake elsewhere is another place.
  const match = province || city ? nearby.find(({ isInCity }) => isInCity) : only
  return match?.place ?? null
}

/** Each name may be empty. Without a district it is the city's own point, without a city the capital's. */
export function resolveRegionCoordinates(
  province: unknown,
  city: unknown,
  district?: unknown,
): FoundPlace | null {
  const [wantedProvince, wantedCity] = [normalizeRegionName(province), normalizeRegionName(city)]
  const found = findDistrictCoordinates(wantedProvince, wantedCity, normalizeRegionName(district))
  if (found || (!wantedProvince && !wantedCity)) return found
  for (const { province: name, cities } of provinceCityTable) {
    if (wantedProvince && !namesFit(wantedProvince, normalizeRegionName(name))) continue
    const entry = wantedCity
      ? cities.find((each) => namesFit(wantedCity, normalizeRegionName(each.name)))
      : cities[0]
    if (entry) return { ...entry, province: name, level: 'city' }
  }
  // The province was wrong.
  for (const { province: name, cities } of provinceCityTable) {
    const entry = cities.find((each) => normalizeRegionName(each.name) === wantedCity)
    if (entry) return { ...entry, province: name }
  }
  return null
}

/** A province and nothing else, under either of its names. */
const isProvince = (text: string): boolean =>
  regionTable.some(({ p }) => text === p || text === shortProvinceName(p))

/**
 * The place of a person's record, whose text is the user's own or a province, city and district with blanks between.
 * Without a match the record's own longitude counts, and a province alone is its capital.
 */
export function resolveMemberBirthPlace(person: {
  place: string
  longitude: number | null
}): { name: string; longitude: number; latitude?: number; province?: string } | null {
  const birthPlace = textOf(person.place)
  const [province = '', city, district] = birthPlace.split(/\s+/)
  const picked = city ? resolveRegionCoordinates(province, city, district) : null
  const found = picked?.level === 'district' ? picked : (parsePlaceText(birthPlace) ?? picked)
  const { longitude } = person
  if (!found && longitude !== null) return { name: birthPlace || '出生地', longitude }
  const place = found ?? (isProvince(birthPlace) ? resolveRegionCoordinates(birthPlace, '') : null)
  return (
    place && {
      name: place.name,
      longitude: place.longitude,
      latitude: place.latitude,
      province: place.province,
    }
  )
}

/** Reads a place from free text. Null when it names none, or several. */
export function parsePlaceText(value: unknown): FoundPlace | null {
  const text = compactPlaceText(value)
  if (isNamedAbroad(text)) return null
  return placeNamed(text) ?? placeNamed(withPresentName(text))
}

function placeNamed(text: string): FoundPlace | null {
  const found = new Map<string, FoundPlace>()
  const keep = (place: FoundPlace) => found.set(`${place.longitude},${place.latitude}`, place)
  for (const { province, cities } of provinceCityTable) {
    const provinceNames = ['', province, shortProvinceName(province)]
    for (const city of cities) {
      const cityNames = [`${city.name}市`, city.name]
      if (/^(北京|天津|上海|重庆)$/.test(city.name)) cityNames.unshift(`${city.name}城区`)
      for (const name of provinceNames.flatMap((each) => cityNames.map((cityName) => each + cityName))) {
        if (!text.startsWith(name)) continue
        const rest = text.slice(name.length)
        const place = resolveRegionCoordinates(province, city.name, rest)
        const isWhole =
          !rest || (place?.level === 'district' && districtStem(place.name) === districtStem(rest))
        if (place && isWhole) keep({ ...place, province })
      }
    }
    if (cities.length === 1 && provinceNames.slice(1).includes(text)) keep({ ...cities[0]!, province })
  }
  if (!found.size && !isProvince(text)) for (const place of findByOwnName(text)) keep(place)
  if (!found.size && !isProvince(text)) return cityAround(text)
  return found.size === 1 ? [...found.values()][0]! : null
}

const withProvince = (city: CityEntry): FoundPlace => ({
  ...city,
  province: provinceCityTable.find(({ cities }) => cities.some(({ name }) => name === city.name))!.province,
})

/** 成都 of 四川省成都市高新区 and 杭州 of 杭州下城区: there are streets, hospitals, and districts that are gone. */
function cityAround(text: string): FoundPlace | null {
  const inProvince = regionTable.find(({ p }) => text.startsWith(shortProvinceName(p)))
  // 东方红村 and 中山路 lie anywhere.
  const first = flatCityList.find(
    ({ name }) =>
      text.startsWith(name === '东方' ? '东方市' : name) &&
      !/^[东西南北中]?(路|街|大道)/.test(text.slice(name.length)),
  )
  if (first && !inProvince) return withProvince(first)
  // Taiwan's cities are in the table of districts alone.
  const rest = inProvince ? text.slice(shortProvinceName(inProvince.p).length).replace(/^省/, '') : text
  for (const { p: province, c: cities } of regionTable)
    for (const { c: city, d: districts } of province.startsWith('台湾') ? cities : [])
      if (rest.startsWith(withoutRank(city))) {
        const [, longitude, latitude] = districts[0]!
        return { name: city, longitude, latitude, province }
      }
  const city = (inProvince || /^..+?市./.test(text)) && matchCityByName(text)
  return city ? withProvince(city) : null
}

/** 石柱 and 石柱县 are 石柱土家族自治县. */
function isNamed(typed: string, name: string): boolean {
  const stem = withoutRank(typed)
  return (
    [name, withoutRank(name)].includes(typed) ||
    (stem.length > 1 && name.startsWith(stem) && /族自治[县旗]$/.test(name.slice(stem.length)))
  )
}

/** Counties whose city nobody named ("昆山", "浙江义乌"), and prefectures by their full names. */
function findByOwnName(text: string): FoundPlace[] {
  return regionTable.flatMap(({ p: province, c: cities }) =>
    cities.flatMap(({ c: city, d: districts }): FoundPlace[] => {
      const rests = ['', province, shortProvinceName(province)].flatMap((start) =>
        [start, start + city].flatMap((area) => (text.startsWith(area) ? text.slice(area.length) : [])),
      )
      const named = districts.filter(([name]) => rests.some((rest) => isNamed(rest, name)))
      if (!named.length && rests.includes(city)) {
        const seat = resolveRegionCoordinates(province, city)
        if (seat) return [seat]
        named.push(districts[0]!)
      }
      return named.map(([name, longitude, latitude]) => ({
        name,
        longitude,
        latitude,
        province,
        level: 'district',
      }))
    }),
  )
}
