/**
 * Pages that show nothing by themselves, each with the query of a cast or of one of the samples, so that pictures of them
 * can be compared.
 */

export const matter = '今年下半年要不要辞掉现在的工作去深圳跟老同学一起开公司，家里人能不能同意呢请看看'
const moment = { year: 2026, month: 12, day: 31, hour: 15, minute: 20 }
const timestamp = Date.parse('2026-12-31T15:20+08:00')

const couple = {
  fullA: {
    name: '林晓雯',
    gender: '女',
    year: 1990,
    month: 6,
    day: 15,
    hour: 12,
    minute: 0,
    yearGan: '庚',
    yearZhi: '午',
    monthGan: '壬',
    monthZhi: '午',
    dayGan: '辛',
    dayZhi: '亥',
    timeGan: '甲',
    timeZhi: '午',
    hourGan: '甲',
    hourZhi: '午',
    lunarYear: 1990,
    lunarMonth: 5,
    lunarDay: 23,
    isLeap: false,
  },
  fullB: {
    name: '陈志远',
    gender: '男',
    year: 1988,
    month: 11,
    day: 3,
    hour: 6,
    minute: 45,
    yearGan: '戊',
    yearZhi: '辰',
    monthGan: '壬',
    monthZhi: '戌',
    dayGan: '壬',
    dayZhi: '戌',
    timeGan: '癸',
    timeZhi: '卯',
    hourGan: '癸',
    hourZhi: '卯',
    lunarYear: 1988,
    lunarMonth: 9,
    lunarDay: 24,
    isLeap: false,
  },
}

const casts: Record<string, Record<string, string | number>> = {
  'qimen-result/qimen-result': { ...moment, matter },
  'qimen-chuantong-result/qimen-chuantong-result': { ...moment, matter },
  'liuren-result/liuren-result': { ...moment, matter },
  'jinkue-result/jinkue-result': { timestamp, difen: '申', matter },
  'liuyao-result/liuyao-result': {
    data: JSON.stringify({
      yaoList: ['⚋', '⚋', '⚋', '⚊', '⚋', '⚊'],
      yaoMark: ['', '', '', '', '', '○'],
      dateInfo: moment,
      occupy: matter,
      gender: 'male',
      method: '时间卦',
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
    first: 1,
    second: 3,
    line: 2,
    method: 'manual',
    matter,
    castDate: '2026-12-31',
    castTime: '15:20',
  },
  'tuting-result/tuting-result': { surname: '林', birthDate: '1990-05-06', queryDate: '2026-12-31', matter },
  'bazi-match/bazi-match-result': {
    fullA: JSON.stringify(couple.fullA),
    birthTimeA: '1990年6月15日 12:00',
    genderA: 2,
    fullB: JSON.stringify(couple.fullB),
    birthTimeB: '1988年11月3日 06:45',
    genderB: 1,
  },
  'ziwei-result/ziwei-result': {
    data: JSON.stringify({ clientName: '林晓雯', sex: '女', birthDate: '1990-06-15', hourZhi: '午' }),
  },
  'ziwei-hepan/ziwei-hepan': {
    a: JSON.stringify({ name: '林晓雯', gender: '女', solarDate: '1990-06-15', timeIndex: 6 }),
  },
  'tieban-result/tieban-result': { birth: '1990-06-15 12:00', gender: '女', subject: '林晓雯' },
  'heluo-lisu-result/heluo-lisu-result': {
    yearGZ: '庚午',
    monthGZ: '壬午',
    dayGZ: '辛亥',
    hourGZ: '甲午',
    gender: '女',
  },
  'sukuyo-result/sukuyo-result': { date: '1990-06-15', name: '林晓雯' },
  'sukuyo-match-result/sukuyo-match-result': {
    dateA: '1990-06-15',
    nameA: '林晓雯',
    dateB: '1988-11-03',
    nameB: '陈志远',
  },
  'quming-result/quming-result': {
    timestamp: 641954000000,
    birthClock: '1990-05-06 08:30',
    gender: 2,
    surname: '林',
    name: '林',
    category: 'baby-girl',
  },
  'mbti-result/mbti-result': { type: 'INTJ' },
  'mbti-match/mbti-match': { a: 'INTJ', nameA: '林晓雯', b: 'ENFP' },
  'lingqijing-result/lingqijing-result': {
    method: 'manual',
    upper: 2,
    middle: 3,
    lower: 1,
    matter,
    castDate: '2026-12-31',
    castTime: '15:20',
  },
  'geomancy-result/geomancy-result': { seed: 'G-12', matter, castDate: '2026-12-31', castTime: '15:20' },
  'course-detail/course-detail': { id: 1 },
  'course-session/session-detail': { id: 1 },
  'course-player/course-player': { courseId: 1, lessonIndex: 0 },
  'lecturer/lecturer-detail': { id: 1 },
  'book-detail/book-detail': { id: 1 },
  'post-detail/post-detail': { id: 1 },
  // The account that draws the pictures comes before the one that the samples belong to.
  'user-posts/user-posts': { userId: 2 },
  'order/order': { mode: 'list' },
}

const people = [
  ['林晓雯', 2, '妻子', 1990, 6, 15, 12, '广东省 佛山市'],
  ['陈志远', 1, '丈夫', 1988, 11, 3, 6, '广东省 广州市'],
  ['欧阳建国', 1, '父亲', 1955, 9, 28, 0, '湖南省 长沙市'],
  ['司徒美玲Stephanie', 2, '朋友', 1979, 12, 31, 23, '香港特别行政区'],
  ['赵敏', 2, '', 1992, 5, 20, null, ''],
] as const

/** Gives the account of the pictures a group of people, so that forms and lists have somebody to show. */
export async function addPeople(serverUrl: string, token: unknown): Promise<void> {
  const post = async (path: string, body: object) => {
    const headers = { authorization: `Bearer ${String(token)}`, 'content-type': 'application/json' }
    const url = new URL(`/api/group/groups${path}`, serverUrl)
    return (await fetch(url, { method: 'POST', headers, body: JSON.stringify(body) })).json()
  }
  const groupId = (await post('', { name: '家人', icon: '🏠' })).data.id
  for (const [name, gender, role, birthYear, birthMonth, birthDay, birthHour, birthPlace] of people)
    await post(`/${groupId}/members`, {
      id: groupId,
      groupId,
      name,
      gender,
      role,
      birthPlace,
      calendarType: 'solar',
      birthYear,
      birthMonth,
      birthDay,
      birthHour,
      birthMinute: birthHour === null ? null : 20,
    })
}

/** The route with a cast, if it wants one. */
export function filled(route: string): string {
  const cast = casts[route.replace(/^pages\//, '')]
  if (!cast) return route
  const query = Object.entries(cast).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  return `${route}?${query.join('&')}`
}
