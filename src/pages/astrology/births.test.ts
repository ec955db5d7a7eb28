import { expect, test } from 'vitest'
import { picked } from '../../../tests/support/picked'
import { findPlaces } from '../../../server/methods/astrology/places.ts'
import { clockAhead } from '../../../server/calendar/birth-clock.ts'
import {
  emptyBirth,
  hoursLater,
  isValidAstrologyDateTime,
  placeOfMember,
  starBirthOf,
  typedPersonOf,
} from './births'

test.each([
  ['1900-01-01T00:00', true],
  ['2100-12-31T23:59', true],
  ['1899-12-31T23:59', false],
  ['1990-02-29T10:00', false],
  ['1990-06-15T24:00', false],
  ['1990-6-15T10:00', false],
  ['T', false],
])('%s is a moment for a chart: %s', (text, isValid) => expect(isValidAstrologyDateTime(text)).toBe(isValid))

test('an hour on goes over the end of a year, and not beyond the last one', () => {
  expect(hoursLater({ date: '1999-12-31', time: '23:20' }, 1)).toEqual({ date: '2000-01-01', time: '00:20' })
  expect(hoursLater({ date: '2100-12-31', time: '23:30' }, 1)).toBeNull()
})

const member = {
  calendarType: 'lunar' as const,
  birthYear: 1990,
  birthMonth: 6,
  birthDay: 5,
  birthHour: 0,
  birthMinute: 3,
  birthPlace: '广东省 佛山市',
}

/** Points of an atlas, to a tenth of a degree. */
test.each([
  ['广东省 佛山市', 23, 113.1, 'Asia/Shanghai'],
  ['广东省佛山市', 23, 113.1, 'Asia/Shanghai'],
  ['四川省 凉山彝族自治州 西昌市', 27.9, 102.3, 'Asia/Shanghai'],
  ['新疆维吾尔自治区 喀什地区 喀什市', 39.5, 76, 'Asia/Shanghai'],
  ['台湾省 台北市 台北市', 25, 121.5, 'Asia/Taipei'],
  ['香港特别行政区 九龙 油尖旺区', 22.3, 114.2, 'Asia/Hong_Kong'],
  ['澳门特别行政区 离岛 嘉模堂区', 22.2, 113.6, 'Asia/Macau'],
])('somebody born in %s brings his place along', async (birthPlace, latitude, longitude, timezone) => {
  const { place } = await placeOfMember(picked({ ...member, birthPlace }))
  expect(place).toMatchObject({ timezone, placeLabel: birthPlace })
  expect(Math.abs(place!.latitude - latitude)).toBeLessThan(0.15)
  expect(Math.abs(place!.longitude - longitude)).toBeLessThan(0.15)
})

test('what a record doesn’t know stays open', async () => {
  const gaps = { birthYear: 1850, birthHour: null, birthPlace: '美国 旧金山', birthLongitude: -122.4 }
  const person = picked({ ...member, ...gaps })
  expect(starBirthOf(person)).toMatchObject({ date: '', time: '', place: null })
  expect(await placeOfMember(person)).toEqual({ place: null, told: '美国 旧金山' })
})

/** Minutes ahead of Beijing's winter clock. */
test.each([
  ['纽约', '美国纽约', -780],
  ['新加坡', '新加坡', 0],
  // There is one in 广西, too.
  ['马来西亚北海', '马来西亚北海', 0],
  ['东京', '日本东京', 60],
  ['佛山', '广东省 佛山', 0],
])('somebody born in %s is added to one’s people as born in %s', (query, place, zone) => {
  const [found] = findPlaces({ query, limit: 1 }).places
  const person = { ...emptyBirth(), date: '1995-07-01', time: '09:20', place: found! }
  expect(typedPersonOf(person)).toMatchObject({ place, clock: { hour: 9, minute: 20 } })
  expect(clockAhead({ year: 1995, month: 7, day: 1, hour: 9, minute: 20 }, place).zone).toBe(zone)
})

test('noon that stands in for a time nobody told is added to nobody', () => {
  const person = { ...emptyBirth(), date: '1995-07-01', time: '12:00', isTimeAssumed: true }
  expect(typedPersonOf(person).clock).toBeNull()
})
