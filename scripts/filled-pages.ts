/** Result pages that show nothing without a cast, each with the query of one, so that pictures of them can be compared. */

const matter = '今年下半年要不要辞掉现在的工作去深圳跟老同学一起开公司，家里人能不能同意呢请看看'
const moment = { year: 2026, month: 12, day: 31, hour: 15, minute: 20 }
const timestamp = Date.parse('2026-12-31T15:20+08:00')

const casts: Record<string, Record<string, string | number>> = {
  'qimen-result/qimen-result': { ...moment, matter },
  'qimen-chuantong-result/qimen-chuantong-result': { ...moment, matter },
  'liuren-result/liuren-result': { ...moment, matter },
  'jinkue-result/jinkue-result': { timestamp, difen: '申', matter },
  'liuyao-result/liuyao-result': {
    data: JSON.stringify({
      yaoList: ['⚋', '⚋', '⚋', '⚊', '⚋', '⚊'],
      yaoMark: ['', '', '', '', '', '○'],
      ...{ dateInfo: moment, occupy: matter, gender: 'male', method: '时间卦' },
    }),
  },
  'meihua-result/meihua-result': { timestamp, upperGua: 3, lowerGua: 6, dongYao: 2, matter },
  'bazi-result/bazi-result': {
    timestamp: 641954000000,
    gender: 1,
    name: '林',
    birthClock: '1990-05-06 08:30',
  },
  'yapai-result/yapai-result': { c1: 3, c2: 4, c3: 1, k1: 2, k2: 1, k3: 4, q: matter },
  'yicuojin-result/yicuojin-result': { inner: 3, outer: 6, moving: 2, matter },
  'yuzhishu-result/yuzhishu-result': {
    ...{ first: 1, second: 3, line: 2, method: 'manual', matter },
    ...{ castDate: '2026-12-31', castTime: '15:20' },
  },
  'tuting-result/tuting-result': { surname: '林', birthDate: '1990-05-06', queryDate: '2026-12-31', matter },
  'lingqijing-result/lingqijing-result': {
    ...{ method: 'manual', upper: 2, middle: 3, lower: 1, matter },
    ...{ castDate: '2026-12-31', castTime: '15:20' },
  },
}

/** The route with a cast, if it wants one. */
export function filled(route: string): string {
  const cast = casts[route.replace(/^pages\//, '')]
  if (!cast) return route
  const query = Object.entries(cast).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  return `${route}?${query.join('&')}`
}
