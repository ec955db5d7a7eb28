/** A place whose longitude corrects the clock to true solar time. Degrees, east and north positive. */
export interface CityEntry {
  name: string
  longitude: number
  latitude: number
}

export interface ProvinceCities {
  province: string
  /** The capital first. No name is in the table twice. */
  cities: readonly CityEntry[]
}

/** Reads "北京 116.41 39.91 天津 117.18 39.14". */
export function readPlaces(text: string): CityEntry[] {
  const words = text.split(' ')
  return words.flatMap((name, index) =>
    index % 3 ? [] : { name, longitude: Number(words[index + 1]), latitude: Number(words[index + 2]) },
  )
}

// Points of the city seats, mostly from GeoNames (geonames.org, CC BY 4.0).
const lines = `
北京市 北京 116.41 39.91
天津市 天津 117.18 39.14
上海市 上海 121.47 31.23
重庆市 重庆 106.55 29.56
河北省 石家庄 114.48 38.04 唐山 118.18 39.63 秦皇岛 119.59 39.93 邯郸 114.49 36.61 邢台 114.49 37.06 保定 115.46 38.87 张家口 114.87 40.78 承德 117.96 40.95 沧州 116.84 38.3 廊坊 116.69 39.51 衡水 115.7 37.73
山西省 太原 112.56 37.87 大同 113.3 40.08 阳泉 113.56 37.86 长治 113.11 36.18 晋城 112.83 35.5 朔州 112.42 39.32 晋中 112.75 37.68 运城 110.99 35.02 忻州 112.73 38.41 临汾 111.52 36.09 吕梁 111.14 37.52
内蒙古自治区 呼和浩特 111.65 40.81 包头 109.84 40.66 乌海 106.82 39.68 赤峰 118.96 42.27 通辽 122.27 43.61 鄂尔多斯 109.78 39.61 呼伦贝尔 119.77 49.21 巴彦淖尔 107.39 40.74 乌兰察布 113.13 40.99 兴安盟 122.04 46.08 锡林郭勒盟 116.05 43.93 阿拉善盟 105.73 38.85
辽宁省 沈阳 123.43 41.79 大连 121.61 38.91 鞍山 122.99 41.11 抚顺 123.94 41.89 本溪 123.77 41.29 丹东 124.35 40 锦州 121.13 41.1 营口 122.23 40.66 阜新 121.67 42.02 辽阳 123.24 41.27 盘锦 122.07 41.12 铁岭 123.84 42.29 朝阳 120.46 41.57 葫芦岛 120.84 40.71
吉林省 长春 125.32 43.88 吉林 126.56 43.85 四平 124.35 43.17 辽源 125.14 42.89 通化 125.93 41.72 白山 126.42 41.94 松原 124.83 45.13 白城 122.83 45.62 延边 129.51 42.89
黑龙江省 哈尔滨 126.65 45.75 齐齐哈尔 123.96 47.34 鸡西 130.96 45.29 鹤岗 130.29 47.35 双鸭山 131.13 46.68 大庆 125 46.58 伊春 128.84 47.73 佳木斯 130.31 46.8 七台河 131 45.77 牡丹江 129.63 44.55 黑河 127.53 50.25 绥化 126.97 46.65 大兴安岭 124.12 50.42
江苏省 南京 118.78 32.06 无锡 120.29 31.57 徐州 117.28 34.2 常州 119.95 31.77 苏州 120.6 31.3 南通 120.87 32.03 连云港 119.22 34.6 淮安 119.02 33.61 盐城 120.16 33.36 扬州 119.41 32.39 镇江 119.46 32.21 泰州 119.92 32.46 宿迁 118.3 33.95
浙江省 杭州 120.16 30.29 宁波 121.55 29.88 温州 120.7 27.99 嘉兴 120.75 30.75 湖州 120.09 30.87 绍兴 120.58 30.03 金华 119.64 29.11 衢州 118.87 28.94 舟山 122.21 29.99 台州 121.43 28.66 丽水 119.91 28.46
安徽省 合肥 117.28 31.86 芜湖 118.37 31.34 蚌埠 117.39 32.92 淮南 117 32.63 马鞍山 118.51 31.69 淮北 116.79 33.97 铜陵 117.81 30.95 安庆 117.05 30.51 黄山 118.34 29.71 滁州 118.3 32.32 阜阳 115.82 32.9 宿州 116.98 33.64 六安 116.52 31.74 亳州 115.77 33.88 池州 117.48 30.66 宣城 118.76 30.95
福建省 福州 119.31 26.06 厦门 118.08 24.48 莆田 119.01 25.44 三明 117.62 26.25 泉州 118.59 24.91 漳州 117.66 24.51 南平 118.17 26.64 龙岩 117.02 25.07 宁德 119.52 26.66
江西省 南昌 115.85 28.68 景德镇 117.21 29.29 萍乡 113.85 27.62 九江 116 29.7 新余 114.93 27.8 鹰潭 117.07 28.26 赣州 114.93 25.85 吉安 114.98 27.12 宜春 114.4 27.83 抚州 116.33 27.96 上饶 117.94 28.45
山东省 济南 117 36.67 青岛 120.38 36.06 淄博 118.05 36.81 枣庄 117.32 34.81 东营 118.49 37.46 烟台 121.45 37.46 潍坊 119.16 36.71 济宁 116.59 35.41 泰安 117.12 36.19 威海 122.11 37.51 日照 119.53 35.41 临沂 118.34 35.06 德州 116.37 37.45 聊城 116 36.45 滨州 118.02 37.37 菏泽 115.47 35.24
河南省 郑州 113.65 34.76 开封 114.31 34.8 洛阳 112.45 34.62 平顶山 113.19 33.77 安阳 114.38 36.1 鹤壁 114.3 35.75 新乡 113.8 35.19 焦作 113.23 35.24 濮阳 115.02 35.76 许昌 113.86 34.03 漯河 114.04 33.56 三门峡 111.18 34.77 南阳 112.53 32.99 商丘 115.66 34.41 信阳 114.09 32.15 周口 114.63 33.63 驻马店 114.03 32.98 济源 112.58 35.09
湖北省 武汉 114.27 30.58 黄石 115.05 30.25 十堰 110.78 32.65 宜昌 111.28 30.71 襄阳 112.14 32.04 鄂州 114.89 30.4 荆门 112.2 31.03 孝感 113.92 30.93 荆州 112.19 30.35 黄冈 114.87 30.45 咸宁 114.32 29.84 随州 113.36 31.71 恩施 109.48 30.3 仙桃 113.45 30.36 潜江 112.9 30.4 天门 113.17 30.66 神农架 110.68 31.74
湖南省 长沙 112.97 28.2 株洲 113.15 27.83 湘潭 112.9 27.85 衡阳 112.57 26.89 邵阳 111.46 27.24 岳阳 113.13 29.36 常德 111.7 29.03 张家界 110.48 29.13 益阳 112.33 28.59 郴州 113.03 25.8 永州 111.61 26.42 怀化 110 27.56 娄底 111.99 27.73 湘西 109.74 28.31
广东省 广州 113.27 23.13 韶关 113.58 24.8 深圳 114.07 22.55 珠海 113.57 22.28 汕头 116.71 23.37 佛山 113.12 23.02 江门 113.08 22.58 湛江 110.39 21.23 茂名 110.91 21.67 肇庆 112.46 23.05 惠州 114.42 23.11 梅州 116.12 24.29 汕尾 115.35 22.78 河源 114.68 23.73 阳江 111.96 21.86 清远 113.03 23.7 东莞 113.75 23.02 中山 113.39 22.52 潮州 116.62 23.65 揭阳 116.37 23.54 云浮 112.04 22.93
广西壮族自治区 南宁 108.32 22.82 柳州 109.41 24.32 桂林 110.3 25.28 梧州 111.29 23.48 北海 109.12 21.48 防城港 108.36 21.77 钦州 108.65 21.98 贵港 109.59 23.12 玉林 110.18 22.66 百色 106.63 23.89 贺州 111.57 24.4 河池 108.08 24.69 来宾 109.22 23.75 崇左 107.37 22.38
海南省 海口 110.34 20.05 三亚 109.5 18.24 三沙 112.34 16.83 儋州 109.58 19.52 五指山 109.52 18.78 琼海 110.46 19.24 文昌 110.8 19.54 万宁 110.38 18.8 东方 108.65 19.1
四川省 成都 104.07 30.67 自贡 104.78 29.34 攀枝花 101.71 26.59 泸州 105.43 28.89 德阳 104.38 31.13 绵阳 104.68 31.47 广元 105.82 32.44 遂宁 105.59 30.53 内江 105.06 29.58 乐山 103.77 29.55 南充 106.08 30.8 眉山 103.84 30.04 宜宾 104.64 28.75 广安 106.64 30.47 达州 107.46 31.21 雅安 103 29.99 巴中 106.74 31.87 资阳 104.65 30.12 阿坝 102.22 31.9 甘孜 101.96 30.05 凉山 102.27 27.88
贵州省 贵阳 106.72 26.58 六盘水 104.83 26.59 遵义 106.91 27.69 安顺 105.93 26.25 毕节 105.29 27.3 铜仁 109.19 27.73 黔西南 104.91 25.09 黔东南 107.98 26.59 黔南 107.52 26.25
云南省 昆明 102.72 25.04 曲靖 103.8 25.49 玉溪 102.55 24.35 保山 99.16 25.12 昭通 103.72 27.34 丽江 100.22 26.87 普洱 100.97 22.83 临沧 100.09 23.88 楚雄 101.55 25.04 红河 103.38 23.36 文山 104.25 23.36 西双版纳 100.8 22.01 大理 100.21 25.58 德宏 98.58 24.43 怒江 98.85 25.85 迪庆 99.7 27.82
西藏自治区 拉萨 91.1 29.65 日喀则 88.88 29.25 昌都 97.18 31.13 林芝 94.36 29.65 山南 91.77 29.24 那曲 92.05 31.48 阿里 80.11 32.5
陕西省 西安 108.93 34.26 铜川 108.95 34.9 宝鸡 107.24 34.37 咸阳 108.71 34.33 渭南 109.51 34.5 延安 109.49 36.6 汉中 107.02 33.08 榆林 109.73 38.29 安康 109.02 32.68 商洛 109.93 33.87
甘肃省 兰州 103.84 36.06 嘉峪关 98.29 39.77 金昌 102.19 38.5 白银 104.17 36.55 天水 105.72 34.58 武威 102.63 37.93 张掖 100.45 38.93 平凉 106.69 35.54 酒泉 98.52 39.74 庆阳 107.64 35.71 定西 104.62 35.57 陇南 104.92 33.4 临夏 103.21 35.6 甘南 102.91 34.98
青海省 西宁 101.76 36.63 海东 102.4 36.48 海北 100.9 36.95 黄南 102.02 35.52 海南州 100.62 36.29 果洛 100.24 34.47 玉树 97.01 33.01 海西 97.37 37.38
宁夏回族自治区 银川 106.27 38.47 石嘴山 106.38 38.98 吴忠 106.2 37.99 固原 106.28 36.01 中卫 105.19 37.51
新疆维吾尔自治区 乌鲁木齐 87.6 43.8 克拉玛依 84.89 45.58 吐鲁番 89.18 42.95 哈密 93.51 42.82 昌吉 87.3 44.01 博尔塔拉 82.07 44.91 巴音郭楞 86.15 41.76 阿克苏 80.28 41.18 克孜勒苏 76.17 39.71 喀什 75.99 39.47 和田 79.92 37.11 伊犁 81.35 43.9 塔城 82.96 46.75 阿勒泰 88.14 47.84
香港特别行政区 香港 114.17 22.28
澳门特别行政区 澳门 113.55 22.2
`

export const provinceCityTable: readonly ProvinceCities[] = lines
  .trim()
  .split('\n')
  .map((line) => {
    const [province = ''] = line.split(' ', 1)
    return { province, cities: readPlaces(line.slice(province.length + 1)) }
  })

/** All cities in the order of the table, 北京 first. */
export const flatCityList: readonly CityEntry[] = provinceCityTable.flatMap(({ cities }) => cities)

/** "广西" for "广西壮族自治区". */
export const shortProvinceName = (name: string): string =>
  name.replace(/(壮族自治区|回族自治区|维吾尔自治区|自治区|特别行政区|省|市)$/, '')

/** 朝阳 for 朝阳区; 沙县 keeps its ending. Safari before 16.4 knows no lookbehind: one shuts out the whole file. */
export const withoutRank = (name: string): string => name.replace(/^(..+?)(自治县|新区|[市县区旗])$/, '$1')

/** "义乌市" of "浙江省义乌市": the areas around a place may stand before its name, with their endings or without. */
export const withoutAreas = (typed: string, areas: readonly string[]): string =>
  areas.reduce((rest, area) => {
    // All its forms begin alike, and thousands of places are asked for each letter typed.
    if (!rest.startsWith(area.slice(0, 2))) return rest
    const named = [area, shortProvinceName(area), withoutRank(area)].find(
      // 吉林市 isn't a 市 in 吉林.
      (form) => form && rest.startsWith(form) && !/^[省市]/.test(rest.slice(form.length)),
    )
    return named ? rest.slice(named.length) : rest
  }, typed)

/** The table of cities has them without these. */
const cityEndings = ['市', '州', '地区', '盟']

/** 0 for the very name, 1 for its beginning, 2 for a part of it, 3 for another name. */
function nameDistance(typed: string, name: string): number {
  const at = name.indexOf(typed)
  if (at >= 0) return at ? 2 : Number(name.length > typed.length)
  return typed.startsWith(name) && cityEndings.includes(typed.slice(name.length)) ? 0 : 3
}

/**
 * How far a typed text is from a place: as for its names, and 3 for what lies around it. Undefined when it has nothing to
 * do with the place.
 */
export function placeDistance(
  typed: string,
  names: readonly string[],
  areas: readonly string[],
): number | undefined {
  const rest = withoutAreas(typed, areas)
  let nearest = 3
  for (const name of names) {
    nearest = Math.min(nearest, nameDistance(typed, name))
    if (rest && rest !== typed) nearest = Math.min(nearest, nameDistance(rest, name))
  }
  // Two letters stand within thousands of words.
  const isFar = nearest === 3 || (nearest === 2 && /^[a-z]{1,3}$/.test(typed))
  return isFar ? (rest ? undefined : 3) : nearest
}

const islandZones = [
  // People name the town alone, too.
  [
    /^(台[湾北中南东]|新北市|桃园|高雄|基隆|新竹|嘉义|苗栗|彰化|南投|云林|屏东|宜兰|花莲|澎湖)/,
    'Asia/Taipei',
  ],
  [/^(香港|九龙|新界)/, 'Asia/Hong_Kong'],
  [/^澳门/, 'Asia/Macau'],
] as const

/** Takes the name of a province, or a text that begins with it. */
export const timezoneOfProvince = (province: string): string =>
  islandZones.find(([start]) => start.test(province))?.[1] ?? 'Asia/Shanghai'

/** Within a degree: its clocks had a summer time of their own before 1950. */
export const isNearShanghai = ({ longitude, latitude }: Omit<CityEntry, 'name'>): boolean =>
  Math.abs(longitude - 121.47) < 1 && Math.abs(latitude - 31.23) < 1

/** 德州 and 北海 lie in China, those of 美国德州 and 北海道 don't. */
export const isNamedAbroad = (place: string): boolean =>
  /^(北海道|美国|加拿大|墨西哥|巴西|阿根廷|英国|法国|德国|意大利|西班牙|葡萄牙|荷兰|瑞士|瑞典|挪威|丹麦|芬兰|俄罗斯|日本|韩国|南韩|泰国|越南|缅甸|老挝|柬埔寨|菲律宾|马来西亚|新加坡|印尼|印度|阿联酋|沙特|南非|澳大利亚|澳洲|新西兰)/.test(
    place,
  )

/** The city that a text such as "吉林省四平市" is about. Null when it names none. */
export function matchCityByName(text: string | null | undefined): CityEntry | null {
  const place = text?.trim() ?? ''
  const named = flatCityList.find(({ name }) => [place, place.replace(/[省市]$/, '')].includes(name))
  if (named || !place) return named ? { ...named } : null
  if (isNamedAbroad(place)) return null
  // Provinces and districts may be called like cities elsewhere: first those of the province that the text begins with.
  const home = provinceCityTable.find(({ province }) => place.startsWith(shortProvinceName(province)))
  const rest = home ? place.slice(shortProvinceName(home.province).length) : ''
  const longestIn = (within: string, cities: readonly CityEntry[] = []) =>
    cities
      .filter(({ name }) => within.includes(name))
      .reduce<CityEntry | null>(
        (best, each) => (best && best.name.length >= each.name.length ? best : each),
        null,
      )
  const found =
    home?.cities.length === 1
      ? home.cities[0]!
      : (longestIn(rest, home?.cities) ?? longestIn(place, flatCityList))
  return found && { ...found }
}
