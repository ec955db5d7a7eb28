import type { ResultFolder } from '../src/utils/app/route-table.ts'

/**
 * Pages that show nothing by themselves, each with the query of a cast or of one of the samples, so that pictures of them
 * can be compared.
 */

export const matter = '今年下半年要不要辞掉现在的工作去深圳跟老同学一起开公司，家里人能不能同意呢请看看'

/** How no page writes a date or a time: it is 2027年1月3日 08:05, whoever made the text. */
export const oddDate = /\d{4}([-/.])\d{1,2}\1\d{1,2}|[年月]0\d[月日]|\d时\d+分|日 *\d{1,2}时(?!辰)/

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

type Query = Record<string, string | number>

/** They say the same whatever was cast: nobody has their rules. */
type WithoutRule = 'canping-result' | 'harmonic-result' | 'suzhan-result' | 'tongshefa-result'

type ResultPages = {
  [Folder in Exclude<ResultFolder, WithoutRule> as `${Folder}/${Folder}`]: Query
}

const casts: ResultPages & Record<string, Query> = {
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
  'taigong-qimen-result/taigong-qimen-result': { ...moment, matter },
  'feigong-xiaoqimen-result/feigong-xiaoqimen-result': { paramsKey: 'shots' },
  'qimen-shanxiang-result/qimen-shanxiang-result': { paramsKey: 'shots' },
  'sanshi-result/sanshi-result': { paramsKey: 'shots' },
  'shenshu/shenshu-result': {
    data: JSON.stringify({
      method: 'baoshu',
      matter,
      gender: 1,
      guaResult: {
        type: '报数卦',
        xiantian: [3, 8, 5, 11],
        houtian: [11, 4, 8, 2],
        guaShi: { name: '首尾相生', yiyi: '有始有终', desc: '开头有人帮，收尾靠自己' },
        pillars: ['首', '二', '三', '尾'].map((pos, at) => ({
          pos,
          num: '3 8 5 11'.split(' ')[at],
          wuxing: '木土土土'[at],
          yinyang: '阳阴阳阳'[at],
          shengxiao: '虎羊龙狗'[at],
        })),
        relations: [
          { from: '首', to: '尾', fromNum: '3', toNum: '11', rel: '克', label: '首克尾', isShouwei: true },
        ],
      },
    }),
  },
  'dadingshu-result/dadingshu-result': { birthTime: '1990-06-15 12:00', gender: '女', subject: '林晓雯' },
  'tarot-result/tarot-result': {
    spreadId: 'three',
    spreadName: '三张牌',
    question: matter,
    cards: JSON.stringify([
      { id: 'sun', positionName: '过去' },
      { id: 'tower', positionName: '现在', isReversed: true },
      { id: 'cups-2', positionName: '未来' },
    ]),
  },
  'lenormand-result/lenormand-result': {
    spreadId: 'three',
    spreadName: '三张牌',
    question: matter,
    cards: JSON.stringify([{ id: 'rider' }, { id: 'house' }, { id: 'heart' }]),
  },
  'personality-result/personality-result': {
    data: JSON.stringify({ mbtiType: 'INTJ', scores: { E: 2, I: 5, S: 1, N: 6, T: 4, F: 3, J: 5, P: 2 } }),
  },
  'jieyou-result/jieyou-result': { id: 1 },
  'jieyou-pans/jieyou-pans': { id: 1 },
  'ai-records/ai-record-detail': { id: 1 },
  'case-detail/case-detail': { key: 'liuyaoCaseList', id: Date.parse('2026-12-31T09:07+08:00') },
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

/** What a cast leaves on the phone for its result page, by the keys there. */
export const keptCasts = {
  'feigong_xiaoqimen_result_params:shots': { ...moment, matter },
  'qimen_shanxiang_result_params:shots': { degree: 182, buildYear: 2024, matter },
  'sanshi_params:shots': { ...moment, question: matter },
  jinkue_assist_latest: [
    {
      id: 'whole',
      title: '综合断语',
      lines: [{ label: '求财', text: '【先难后易】；等到月底再谈，对方会让一步。' }],
    },
    { id: 'sign', title: '人元', lines: [{ label: '壬水', text: '人元克贵神，主动权在你手里。' }] },
  ],
}

/** Pages that only the page below them can fill: that one, and what its button calls. */
export const pagesBelow: Record<string, { route: string; call: string }> = {
  'pages/ziwei-mingshu/ziwei-mingshu': { route: 'pages/ziwei-result/ziwei-result', call: 'goToMingshu' },
  'pages/ai-chat/ai-chat': { route: 'pages/yuzhishu-result/yuzhishu-result', call: 'onAiAnalyze' },
  'pages/qimen-ai/qimen-ai': { route: 'pages/qimen-result/qimen-result', call: 'onAiAnalyze' },
}

const people = [
  ['林晓雯', 2, '妻子', 1990, 6, 15, 12, '广东省 佛山市'],
  ['陈志远', 1, '丈夫', 1988, 11, 3, 6, '广东省 广州市'],
  ['欧阳建国', 1, '父亲', 1955, 9, 28, 0, '湖南省 长沙市'],
  ['司徒美玲Stephanie', 2, '朋友', 1979, 12, 31, 23, '香港特别行政区'],
  ['赵敏', 2, '', 1992, 5, 20, null, ''],
] as const

/** Gives the account of the pictures a group of people, so that forms and lists have somebody to show, and a worry. */
export async function addPeople(serverUrl: string, token: unknown): Promise<void> {
  const post = async (path: string, body: object) => {
    const headers = { authorization: `Bearer ${String(token)}`, 'content-type': 'application/json' }
    const url = new URL(`/api/${path}`, serverUrl)
    return (await fetch(url, { method: 'POST', headers, body: JSON.stringify(body) })).json()
  }
  await post('jieyou/cast', { question: matter, gender: '女' })
  const groupId = (await post('group/groups', { name: '家人', icon: '🏠' })).data.id
  for (const [name, gender, role, birthYear, birthMonth, birthDay, birthHour, birthPlace] of people)
    await post(`group/groups/${groupId}/members`, {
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
