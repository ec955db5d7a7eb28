import { expect, test } from 'vitest'
import { flatCityList, matchCityByName, timezoneOfProvince } from '@contracts/places/city-table'
import { formerlyNamed } from './former-names'
import { placeFromRegionPick } from './picked-place'
import { parsePlaceText, regionTable, resolveMemberBirthPlace, resolveRegionCoordinates } from './places'

// As encyclopedias and almanacs give them.
const seats = [
  ['北京市', '北京城区', '海淀区', 116.3, 39.96],
  ['上海市', '上海城区', '崇明区', 121.4, 31.63],
  ['重庆市', '重庆郊县', '巫山县', 109.88, 31.07],
  ['新疆维吾尔自治区', '巴音郭楞蒙古自治州', '若羌县', 88.17, 39.02],
  ['新疆维吾尔自治区', '喀什地区', '塔什库尔干塔吉克自治县', 75.23, 37.77],
  ['西藏自治区', '林芝市', '墨脱县', 95.33, 29.33],
  ['黑龙江省', '大兴安岭地区', '漠河市', 122.54, 52.97],
  ['黑龙江省', '佳木斯市', '抚远市', 134.31, 48.36],
  ['内蒙古自治区', '阿拉善盟', '额济纳旗', 101.06, 41.95],
  ['四川省', '甘孜藏族自治州', '巴塘县', 99.11, 30.01],
  ['云南省', '西双版纳傣族自治州', '勐腊县', 101.56, 21.46],
  ['海南省', '东方市', '东方市', 108.65, 19.1],
  ['广东省', '深圳市', '南山区', 113.93, 22.53],
  ['浙江省', '杭州市', '淳安县', 119.04, 29.61],
  ['香港特别行政区', '新界', '沙田区', 114.19, 22.38],
] as const
test.each(seats)('%s %s %s lies where it does', (province, city, district, longitude, latitude) => {
  const row = regionTable.find(({ p }) => p === province)!.c.find(({ c }) => c === city)!
  const [, east, north] = row.d.find(([name]) => name === district)!
  expect(Math.abs(east - longitude)).toBeLessThan(0.08)
  expect(Math.abs(north - latitude)).toBeLessThan(0.08)
})

test('every city has its own point, and every row of the wheels somewhere to go', () => {
  expect(flatCityList).toHaveLength(349)
  expect(new Set(flatCityList.map(({ longitude, latitude }) => `${longitude},${latitude}`)).size).toBe(349)
  for (const { c: cities } of regionTable) for (const { d } of cities) expect(d[0]).toHaveLength(3)
})

test.each([
  [['广东', '', ''], '广州'],
  [['', '佛山市', ''], '佛山'],
  [['江苏', '州', ''], '徐州'],
  [['', '', ''], undefined],
  [['吉林省', '长春市', '朝阳区'], '朝阳区', 125.29],
  [['北京市', '', '朝阳'], '朝阳区', 116.44],
  [['', '', '朝阳区'], undefined],
  [['', '', '墨脱县'], '墨脱县'],
  [['火星', '佛山', ''], '佛山'],
])('%j is %s', (names, name, longitude?: number) => {
  const [province, city, district] = names as string[]
  const place = resolveRegionCoordinates(province, city, district)
  expect(place?.name).toBe(name)
  if (longitude) expect(place!.longitude).toBeCloseTo(longitude, 1)
})

test.each([
  ['广东省佛山市', '佛山'],
  ['广东 佛山', '佛山'],
  ['广东，佛山', '佛山'],
  ['佛山', '佛山'],
  ['佛山市南海区', '南海区'],
  ['北京', '北京'],
  ['北京城区', '北京'],
  ['北京市朝阳', '朝阳区'],
  ['香港特别行政区', '香港'],
  ['吉林省吉林市', '吉林'],
  ['广东省', undefined],
  ['海南', undefined],
  ['佛山火星区', '佛山'],
  // Gone, and elsewhere there is still one of that name.
  ['成都东城区', '成都'],
  ['河北省保定市新市区', '保定'],
  ['杭州下城区', '杭州'],
  ['香港九龙', '九龙城区'],
  ['台北市中山区', '台北市'],
  ['高雄市左营区', '高雄市'],
  ['青岛市北区', '市北区'],
  ['中国北京', '北京'],
  ['中山路', undefined],
  ['昆山', '昆山市'],
  // As the sheet of cities calls it.
  ['苏州（昆山）', '昆山市'],
  ['浙江义乌', '义乌市'],
  ['上海浦东', '浦东新区'],
  ['台北', '台北市'],
  ['湖南省长沙县', '长沙县'],
  ['重庆石柱县', '石柱土家族自治县'],
  ['云南省大理白族自治州', '大理'],
  ['湖北恩施土家族苗族自治州利川市', '利川市'],
  ['鼓楼区', undefined],
  // Not a district of the tables, a hospital, and no place at all.
  ['四川省成都市高新区', '成都'],
  ['北京协和医院', '北京'],
  ['东方红村', undefined],
  ['', undefined],
])('the text "%s" means %s', (text, name) => expect(parsePlaceText(text)?.name).toBe(name))

test.each([
  ['内蒙古呼伦贝尔', null, '呼伦贝尔', 119.8],
  ['浙江杭州', null, '杭州', 120.2],
  ['广东省  佛山市', null, '佛山', 113.1],
  ['广东 佛山市南海区', null, '南海区', 113.1],
  ['浙江 义乌', null, '义乌市', 120.1],
  ['云南瑞丽', 102.7, '瑞丽市', 97.9],
  // 乌海 has a district of this name.
  ['海南', null, '海口', 110.3],
  ['广东', 113.5, '广东', 113.5],
  ['xyz', 113.5, 'xyz', 113.5],
  [' ', 113.5, '出生地', 113.5],
  ['江苏某地', null, undefined, undefined],
])('whoever was born in "%s" (%s) was born in %s', (told, known, name, longitude) => {
  const place = resolveMemberBirthPlace({ place: told, longitude: known })
  expect(place?.name).toBe(name)
  if (longitude) expect(Math.abs(place!.longitude - longitude)).toBeLessThan(0.1)
})

test.each([
  ['台北', 'Asia/Taipei'],
  ['台湾省 台北市 台北市', 'Asia/Taipei'],
  ['台州', 'Asia/Shanghai'],
  ['香港', 'Asia/Hong_Kong'],
  ['浙江', 'Asia/Shanghai'],
])('the clocks of %s are those of %s', (place, zone) => expect(timezoneOfProvince(place)).toBe(zone))

test('a picked region gets its time zone and a label without repetitions', () => {
  const point = { longitude: 113.55, latitude: 22.2 }
  const labelled = (province: string, city: string, district: string) =>
    placeFromRegionPick({ province, city, district, ...point })
  expect(labelled('澳门特别行政区', '澳门半岛', '大堂区')).toEqual({
    ...point,
    timezone: 'Asia/Macau',
    placeLabel: '澳门特别行政区 澳门半岛 大堂区',
  })
  expect(labelled('北京市', '北京城区', '东城区').placeLabel).toBe('北京市 东城区')
  expect(labelled('广东省', '东莞市', '东莞市')).toMatchObject({
    timezone: 'Asia/Shanghai',
    placeLabel: '广东省 东莞市',
  })
})

test.each([
  ['四平市', '四平'],
  ['吉林省四平市', '四平'],
  ['吉林', '吉林'],
  ['北京市朝阳区', '北京'],
  ['我出生在苏州', '苏州'],
  ['火星', undefined],
  ['', undefined],
])('the city of "%s" is %s', (text, name) => expect(matchCityByName(text)?.name).toBe(name))

test.each([
  ['襄樊', '襄阳'],
  ['湖北省襄樊市', '襄阳'],
  ['万县', '万州区'],
  ['崇文区', '东城区'],
  ['济南市', '济南'],
])('whoever was born in %s was born in %s', (typed, name) => expect(parsePlaceText(typed)!.name).toBe(name))

test('each place with another name today is found', () => {
  for (const former of formerlyNamed) expect(parsePlaceText(former), former).not.toBeNull()
})
