import { expect, test } from 'vitest'
import { findPlaces, zoneAbroad } from './places.ts'

const firstOf = (query: string) => findPlaces({ query, limit: 1 }).places[0]

/** Points from an atlas, within a tenth of a degree. */
const looked: [typed: string, label: string, latitude: number, longitude: number, timezone: string][] = [
  ['旧金', '旧金山 · 美国', 37.8, -122.4, 'America/Los_Angeles'],
  ['三藩', '旧金山 · 美国', 37.8, -122.4, 'America/Los_Angeles'],
  ['san f', '旧金山 · 美国', 37.8, -122.4, 'America/Los_Angeles'],
  ['niuy', '纽约 · 美国', 40.7, -74, 'America/New_York'],
  ['槟城', '槟城 · 马来西亚', 5.4, 100.3, 'Asia/Kuala_Lumpur'],
  ['伦敦', '伦敦 · 英国', 51.5, -0.1, 'Europe/London'],
  ['são paulo', '圣保罗 · 巴西', -23.5, -46.6, 'America/Sao_Paulo'],
  ['杭州市', '杭州 · 浙江省', 30.3, 120.2, 'Asia/Shanghai'],
  ['北京市', '北京市', 39.9, 116.4, 'Asia/Shanghai'],
  ['北京市朝阳区', '朝阳区 · 北京市', 39.9, 116.4, 'Asia/Shanghai'],
  ['广东省佛山市', '佛山 · 广东省', 23, 113.1, 'Asia/Shanghai'],
  ['浙江省义乌市', '义乌市 · 浙江省 金华市', 29.3, 120.1, 'Asia/Shanghai'],
  ['吉林', '吉林 · 吉林省', 43.9, 126.6, 'Asia/Shanghai'],
  ['吉林市', '吉林 · 吉林省', 43.9, 126.6, 'Asia/Shanghai'],
  ['凉山彝族自治州', '凉山 · 四川省', 27.9, 102.3, 'Asia/Shanghai'],
  ['西昌', '西昌市 · 四川省 凉山彝族自治州', 27.9, 102.3, 'Asia/Shanghai'],
  ['佛山南海', '南海区 · 广东省 佛山市', 23, 113.1, 'Asia/Shanghai'],
  ["Xi'an", '西安 · 陕西省', 34.3, 108.9, 'Asia/Shanghai'],
  ['hong k', '香港特别行政区', 22.3, 114.2, 'Asia/Hong_Kong'],
  // Of a suburb that no list knows, the town before it.
  ['纽约法拉盛', '纽约 · 美国', 40.7, -74, 'America/New_York'],
  ['新加坡竹脚医院', '新加坡 · 新加坡', 1.3, 103.8, 'Asia/Singapore'],
  ['韩国大田儒城', '大田 · 韩国', 36.3, 127.4, 'Asia/Seoul'],
  ['济州岛', '济州 · 韩国', 33.5, 126.5, 'Asia/Seoul'],
  ['塞班岛', '塞班 · 北马里亚纳群岛', 15.2, 145.7, 'Pacific/Saipan'],
  ['台北', '台北市 · 台湾省', 25, 121.5, 'Asia/Taipei'],
]
test.each(looked)('"%s" finds %s', (typed, label, latitude, longitude, timezone) => {
  const place = firstOf(typed)!
  expect(place).toMatchObject({ label, timezone })
  expect(Math.abs(place.latitude - latitude)).toBeLessThan(0.1)
  expect(Math.abs(place.longitude - longitude)).toBeLessThan(0.1)
})

test('a short list tells how many places there are in all, and every label is told apart', () => {
  const { places, total } = findPlaces({ query: '新', limit: 20 })
  expect(places).toHaveLength(20)
  expect(total).toBeGreaterThan(100)
  const all = findPlaces({ query: '朝阳', limit: 50 }).places.map(({ label }) => label)
  expect(new Set(all).size).toBe(all.length)
})

test('nothing typed gives common cities, and nonsense nothing', () => {
  expect(findPlaces({ query: ' ', limit: 20 }).places.map(({ label }) => label)).toContain('北京市')
  expect(findPlaces({ query: '乌有之乡', limit: 20 })).toEqual({ places: [], total: 0 })
})

test.each([
  ['印尼雅加达', 'Asia/Jakarta'],
  ['美国德州休斯顿', 'America/Chicago'],
  ['美国加州', 'America/Los_Angeles'],
  ['加纳', 'Africa/Accra'],
  ['伊拉克', 'Asia/Baghdad'],
  // No list knows these.
  ['日本北海道', 'Asia/Tokyo'],
  ['美国加州某某镇', 'America/Los_Angeles'],
  ['东京新宿', 'Asia/Tokyo'],
  ['李家村', undefined],
  ['法拉盛', 'America/New_York'],
  ['法拉盛医院', 'America/New_York'],
  ['意大利罗马花园路', 'Europe/Rome'],
  ['伦敦西区', 'Europe/London'],
  // Houses, shops and a lake in China.
  ['罗马花园', undefined],
  ['罗马假日小区', undefined],
  ['巴黎春天', undefined],
  ['汉城湖', undefined],
  ['威尼斯水城', undefined],
  // In 黑龙江, 西安 and 山东, whatever else is called so.
  ['东京城镇', undefined],
  ['汉城街道', undefined],
  ['泗水张庄', undefined],
  ['城南小学', undefined],
  ['宾州镇', undefined],
  ['德州', undefined],
])('somebody who says that he was born in %s lived by the clocks of %s', (place, zone) => {
  expect(zoneAbroad(place)).toBe(zone)
})
