import { readFileSync } from 'node:fs'
import type {
  AstrologyPlace,
  AstrologyPlacesAnswer,
  AstrologyPlacesRequest,
} from '../../../contracts/astrology.ts'
import {
  flatCityList,
  placeDistance,
  provinceCityTable,
  timezoneOfProvince,
  withoutAreas,
  withoutRank,
} from '../../../contracts/places/city-table.ts'
import { alsoAtHome, americanStates, isAtHomeAfterTown, partsAbroad, shortCountries } from './areas-abroad.ts'
import { regionTable } from '../../../contracts/places/region-table.ts'

/** Finds places by name: the districts of China, and towns abroad. */

interface KnownPlace extends AstrologyPlace {
  /** By each of them it is found, in plain letters. */
  names: string[]
  /** Province and city, or the country: people type "佛山南海" too. */
  areas: string[]
  /** Of a town abroad: what its country is called. */
  countries?: string[]
}

/** "São Paulo", "Xi'an" and "佛山 南海" as somebody types them in a hurry. */
function plain(text: string): string {
  // Nearly all names are this simple, and there are thousands.
  if (/^[\u4e00-\u9fff]*$/.test(text)) return text
  const letters = /^[\x20-\x7e]*$/.test(text) ? text : text.normalize('NFD').replace(/\p{M}/gu, '')
  return letters.replace(/[\s·・,，.'’‘`\-/]/g, '').toLowerCase()
}

const rowsOf = (file: string): string[] =>
  readFileSync(new URL(file, import.meta.url), 'utf8')
    .trimEnd()
    .split('\n')
    .filter((row) => !row.startsWith('#'))

/** Names in pinyin. */
type Sounds = Map<string, string>

// ---- China ----

/** Names under which the world knows them. */
const westernNames: Record<string, string[]> = {
  北京: ['Peking'],
  广州: ['Canton'],
  香港: ['Hong Kong'],
  澳门: ['Macau', 'Macao'],
  台北: ['Taipei'],
  高雄: ['Kaohsiung'],
  台中: ['Taichung'],
  新竹: ['Hsinchu'],
  基隆: ['Keelung'],
  拉萨: ['Lhasa'],
  乌鲁木齐: ['Urumqi'],
  呼和浩特: ['Hohhot'],
  哈尔滨: ['Harbin'],
  喀什: ['Kashgar'],
  日喀则: ['Shigatse'],
  齐齐哈尔: ['Qiqihar'],
  鄂尔多斯: ['Ordos'],
  吐鲁番: ['Turpan'],
  呼伦贝尔: ['Hulunbuir'],
}

function homePlaces(sounds: Sounds): { cities: KnownPlace[]; districts: KnownPlace[] } {
  const placeOf = (
    name: string,
    [province, city]: [province: string, city: string],
    point: { latitude: number; longitude: number },
  ): KnownPlace => {
    const parts = [...new Set([province, city, name])].filter(Boolean)
    const stem = withoutRank(name)
    const sound = sounds.get(stem) ?? ''
    const [own, ...around] = [...parts].reverse()
    return {
      label: [own, [...around].reverse().join(' ')].filter(Boolean).join(' · '),
      placeLabel: parts.join(' '),
      latitude: point.latitude,
      longitude: point.longitude,
      timezone: timezoneOfProvince(province),
      names: [name, stem, sound, sound.replace('ü', 'v'), ...(westernNames[stem] ?? [])].map(plain),
      areas: [province, city].filter(Boolean),
    }
  }
  const cities = provinceCityTable.flatMap(({ province, cities }) =>
    cities.map((city) => {
      const place = placeOf(city.name, [province, ''], city)
      // 北京 is its own province.
      if (cities.length === 1)
        return {
          ...place,
          label: province,
          placeLabel: province,
          names: [...place.names, province],
          areas: [],
        }
      const whole = regionTable.find(({ p }) => p === province)!.c.find(({ c }) => c.startsWith(city.name))
      return whole ? { ...place, names: [...place.names, whole.c] } : place
    }),
  )
  const isAmongCities = (name: string) => flatCityList.some((each) => name.startsWith(each.name))
  const districts = regionTable.flatMap(({ p: province, c: cities }) =>
    cities.flatMap(({ c: city, d: districts }) =>
      districts
        // A city without districts has one of its own name, and most stand among the cities already.
        .filter(([name]) => name !== city || !isAmongCities(city))
        .map(([name, longitude, latitude]) =>
          placeOf(name, [province, /城区$/.test(city) ? '' : city], { longitude, latitude }),
        ),
    ),
  )
  return { cities, districts }
}

// ---- Abroad ----

function townsAbroad(sounds: Sounds): KnownPlace[] {
  const countryNames = new Intl.DisplayNames('zh-CN', { type: 'region' })
  const countries = new Map<string, string>()
  const taken = new Set<string>()
  return [...rowsOf('towns-abroad.txt'), ...partsAbroad].flatMap((row) => {
    const [chinese, english, region, latitude, longitude, timezone] = row.split('|') as [
      ...[string, string, string],
      ...[string, string, string],
    ]
    const [country, state = ''] = region.split('-') as [string, string?]
    const names = chinese.split('/').filter(Boolean)
    const shown = names[0] ?? english
    const where = countries.get(country) ?? countryNames.of(country) ?? country
    countries.set(country, where)
    const called = [where, ...(shortCountries[country] ?? [])]
    // Of several towns the largest has the plain name.
    const label = [`${shown} · ${where}`, `${shown}（${english}${state && `, ${state}`}）· ${where}`].find(
      (each) => !taken.has(each),
    )
    if (!label) return []
    taken.add(label)
    return {
      label,
      placeLabel: label,
      latitude: Number(latitude),
      longitude: Number(longitude),
      timezone,
      names: [...names, english, sounds.get(shown) ?? ''].filter(Boolean).map(plain),
      areas: [...called, ...(americanStates.get(state) ?? [])],
      countries: called,
    }
  })
}

// ---- Searching ----

const commonNames =
  `北京市 上海市 广州 深圳 成都 重庆市 杭州 武汉 西安 香港特别行政区 台北市 新加坡 东京 伦敦 纽约 旧金山 洛杉矶
  多伦多 温哥华 悉尼`.split(/\s+/)

/** Towns abroad that are as well known as a Chinese city. */
const wellKnown = 400

let known: { places: KnownPlace[]; common: KnownPlace[] } | undefined

/** In the order in which equal finds are listed. */
function knownPlaces() {
  if (known) return known
  const sounds: Sounds = new Map(rowsOf('place-sounds.txt').map((row) => row.split(' ') as [string, string]))
  const { cities, districts } = homePlaces(sounds)
  const towns = townsAbroad(sounds)
  const places = [...cities, ...towns.slice(0, wellKnown), ...districts, ...towns.slice(wellKnown)]
  const common = commonNames.map((name) => places.find(({ label }) => label.split(' ·')[0] === name)!)
  return (known = { places, common })
}

/**
 * The time zone of a place that people worded themselves, where it lies abroad. Of a suburb that no list knows, that of
 * the country or state before its name.
 */
export function zoneAbroad(text: string): string | undefined {
  const wanted = plain(text)
  const { places } = knownPlaces()
  const [found = townBefore(places, wanted)] = nearest(places, wanted)
  if (found) return found.countries && found.timezone
  const around = places
    .filter(({ countries }) => countries?.some((country) => wanted.startsWith(country)))
    .map(({ areas, timezone }) => ({ timezone, rest: withoutAreas(wanted, areas).length }))
  return around.sort((one, other) => one.rest - other.rest)[0]?.timezone
}

/**
 * 纽约 of 纽约法拉盛 and 济州 of 济州岛: the town abroad that a text begins with. Two characters say so only of a town that
 * everybody knows: 东京城镇 and 汉城街道 lie in China.
 */
function townBefore(places: KnownPlace[], wanted: string): KnownPlace | undefined {
  const towns = places.filter(({ countries }) => countries)
  const lengths = towns.map(({ names, areas }, at) => {
    const rest = withoutAreas(wanted, areas)
    const isMeant = (name: string) => {
      // 新加坡 is a country as well, and its own town.
      const text = [rest, wanted].find((each) => each.startsWith(name))
      if (!text || !/^[\u4e00-\u9fff]{2,}$/.test(name)) return false
      const after = text.slice(name.length)
      if (text === wanted && isAtHomeAfterTown(after)) return false
      if (text !== wanted || name.length > 2 || after.startsWith('岛')) return true
      return at < wellKnown && !alsoAtHome.has(name) && !/^(城|.?[镇乡村街路])/.test(after)
    }
    return Math.max(0, ...names.filter(isMeant).map((name) => name.length))
  })
  const longest = Math.max(...lengths)
  return longest ? towns[lengths.indexOf(longest)] : undefined
}

const nearest = (places: KnownPlace[], wanted: string): KnownPlace[] =>
  places
    .flatMap((place) => {
      const ofNames = placeDistance(wanted, place.names, place.areas)
      // 加纳 is a country, and only a part of 亚美利加纳.
      const distance = ofNames && place.countries && place.areas.includes(wanted) ? 0.5 : ofNames
      return distance === undefined ? [] : { place, distance }
    })
    .sort((a, b) => a.distance - b.distance)
    .map(({ place }) => place)

export function findPlaces({ query, limit }: AstrologyPlacesRequest): AstrologyPlacesAnswer {
  const wanted = plain(query)
  const { places, common } = knownPlaces()
  const near = wanted ? nearest(places, wanted) : common
  const found = near.length ? near : [townBefore(places, wanted) ?? []].flat()
  return {
    places: found.slice(0, limit).map(({ label, placeLabel, latitude, longitude, timezone }) => ({
      label,
      placeLabel,
      latitude,
      longitude,
      timezone,
    })),
    total: found.length,
  }
}
