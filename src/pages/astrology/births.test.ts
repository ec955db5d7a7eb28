import { expect, test } from 'vitest'
import { picked } from '../../../tests/support/picked'
import { findPlaces } from '../../../server/methods/astrology/places.ts'
import { findSite } from '@/services/people/member-place'
import { birthOfTexts } from '@/utils/people/birth'
import { clockAhead } from '../../../server/calendar/birth-clock.ts'
import { hoursLater, starBirthOf, starMomentOf } from './births'

test('an hour on goes over the end of a year, and not beyond the last one', () => {
  const later = (date: string, time: string) => hoursLater(birthOfTexts(date, time), 1)
  expect(later('1999-12-31', '23:20')).toEqual(birthOfTexts('2000-01-01', '00:20'))
  expect(later('2100-12-31', '23:30')).toBeNull()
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
  const site = await findSite(picked({ ...member, birthPlace }))
  expect(site).toMatchObject({ timezone, placeLabel: birthPlace })
  expect(Math.abs(site!.latitude - latitude)).toBeLessThan(0.15)
  expect(Math.abs(site!.longitude - longitude)).toBeLessThan(0.15)
})

test('what a record doesn’t know stays open', async () => {
  const gaps = { birthYear: 1850, birthHour: null, birthPlace: '美国 旧金山', birthLongitude: -122.4 }
  const person = picked({ ...member, ...gaps })
  expect(starBirthOf(person)).toMatchObject({ date: null, clock: null })
  expect(await findSite(person)).toBeNull()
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
  expect(starMomentOf('1995-07-01', '09:20', found!).place).toBe(place)
  expect(clockAhead({ year: 1995, month: 7, day: 1, hour: 9, minute: 20 }, place).zone).toBe(zone)
})
