// @vitest-environment node
import { expect, test } from 'vitest'
import { readAstrologyChartRequest, type AstrologyChartType } from '../../contracts/astrology'
import { castChart } from '../methods/astrology/cast'
import { comparePeople } from '../methods/astrology/compare'
import type { chartNames } from '../../contracts/chart-names'
import type { Relation } from '../../contracts/relation'
import type { SukuyoChart } from '../../contracts/sukuyo'
import type { VipReportForm } from '../../contracts/life-report'
import { composeReport } from '../life-report/themes'
import { compute as hehun } from '../compute/hehun'
import type { Judged } from '../methods/judgement/judged'
import { compute as castSukuyo } from '../compute/sukuyo'
import type { Call } from '../frame/call'
import { readQizhengRequest } from '../../contracts/qizheng'
import { fortuneCard } from '../methods/fortune/card'
import { castQizheng } from '../methods/qizheng/chart'
import { readYear } from '../methods/tuting/reading'
import { lunarDateOf } from '../calendar/lunar-date'
import { addDays, momentAt } from '../calendar/moment'
import { assistReadings } from '../methods/bazi/assist'
import { castBazi } from '../methods/bazi/cast'
import { careerOf, wealthOf } from '../methods/judgement/estimates'
import { judge } from '../methods/judgement/judge'
import { kinOf, portrayPillars } from '../methods/judgement/portraits'
import { readingOf } from '../methods/judgement/reading'
import { yingqiCombo } from '../methods/judgement/timing'
import { knowledgeOf } from '../methods/ziwei/knowledge'
import { readRunningPalaces } from '../methods/ziwei/running-palaces'
import { readZiweiBoard } from '../methods/ziwei/board'
import { sayingsOf } from '../methods/ziwei/sayings'
import { ziweiView } from '../methods/ziwei/view'
import { fillIn, lineOf, say, traitOf, type Line, type Listener } from './listener'

const child: Listener = { ages: [8] }
const old: Listener = { ages: [82] }
const superior = '做事有分寸。上司信得过你；按规矩走最稳。'

test.each<[string, Listener, Line, string]>([
  ['a grown-up hears all of it', { ages: [35] }, superior, superior],
  ['nobody knows the age', { ages: [null] }, superior, superior],
  ['a child hears no more than is true of him', child, superior, '做事有分寸。'],
  ['one line of several', child, '玩：常赢。\n钱：合同多看一遍。', '玩：常赢。'],
  ['nothing is left', child, '创业要趁早。', ''],
  ['nothing is left of a life', { ...child, hearsWholeLife: true }, '财：收入稳。', '财：长大以后，收入稳。'],
  ['what has been', { ...old, hearsWholeLife: true }, '恋爱来得早。', '年轻时，恋爱来得早。'],
  [
    'what a semicolon joins is told of one time',
    { ...child, hearsWholeLife: true },
    '长大以后，进财稳；有火星同宫，也有另一面：合同要看清。',
    '长大以后，进财稳；有火星同宫，也有另一面：合同要看清。',
  ],
  [
    'a time is told behind the reason',
    { ...old, hearsWholeLife: true },
    '手足能干；有火星同宫，也有另一面：合伙时难做主。',
    '手足能干；有火星同宫，也有另一面：年轻时，合伙时难做主。',
  ],
  ['it speaks of later itself', child, '将来适合创业。', '将来适合创业。'],
  ['it speaks of before itself', old, '年轻时常跳槽。', '年轻时常跳槽。'],
  ['palaces and old friends', old, '父母宫有吉星，老同学常来。', '父母宫有吉星，老同学常来。'],
  [
    'no advice for a time that is over',
    { ages: [70], hearsWholeLife: true },
    '同事多，合伙要看清。',
    '年轻时，同事多。',
  ],
  ['a student', { ages: [20] }, { text: '上司看重你。', youth: '老师看重你。' }, '老师看重你。'],
  ['no children yet', { ages: [22], hearsWholeLife: true }, '子女好学。', '将来，子女好学。'],
  ['found long ago', { ages: [55], hearsWholeLife: true }, '一见就喜欢。', '年轻时，一见就喜欢。'],
  [
    'parents of fifty',
    { ages: [50] },
    { text: '父亲撑家。', late: '父亲当年撑家。', lateFrom: 46 },
    '父亲当年撑家。',
  ],
  ['a wording for the old', old, { text: '上司看重你。', late: '晚辈敬重你。' }, '晚辈敬重你。'],
  ['mother and son', { ages: [35, 8], relation: 'parent' }, { text: '心动。', others: '亲近。' }, '亲近。'],
  [
    'father and grown-up daughter',
    { ages: [61, 33], relation: 'parent' },
    '聊得来。你们像恋人。',
    '聊得来。',
  ],
])('%s', (_, listener, line, heard) => expect(say(listener, line)).toBe(heard))

const baby: Listener = { ages: [2], hearsWholeLife: true }

test.each([
  [baby, '会理财 | 东西收得好', '过几年看得出来：东西收得好。'],
  [baby, '将来靠手艺立身', '将来靠手艺立身。'],
  [baby, '收入稳', '长大以后，收入稳。'],
  [child, '会理财 | 东西收得好', '东西收得好。'],
])('a baby shows no character yet', (listener, told, heard) =>
  expect(say(listener, traitOf(listener, lineOf(told, '。')))).toBe(heard),
)

test('names are no words of a sentence', () =>
  expect(fillIn(say(old, '{a}常来。'), { a: '李老师' })).toBe('李老师常来。'))

// ---- All methods that speak of a life ----

const ages = [2, 4, 7, 10, 14, 17, 20, 24, 41, 58, 63, 74, 90]

interface Life {
  year: number
  isMale: boolean
}

const now = momentAt(Date.now() + 8 * 3_600_000)
const thisYear = lunarDateOf(now).year
const place = { latitude: '31.2', longitude: '121.5', timezone: 'Asia/Shanghai', placeLabel: '上海' }
const starBirth = (year: number) => ({ ...place, date: `${year}-06-15`, time: '09:40' })

const stars =
  (chartType: AstrologyChartType) =>
  ({ year }: Life) => {
    const target = { ...starBirth(thisYear), date: `${thisYear}-07-01` }
    return castChart(readAstrologyChartRequest({ ...starBirth(year), chartType, target })).interpretation
  }

const castOf = ({ year, isMale }: Life) =>
  castBazi({ year, month: 6, day: 15, hour: 9, minute: 40 }, isMale ? 1 : 2, 1, false, now)

function judgedOf(life: Life) {
  const { pillars, isMale, luck, lunar, thisYear } = castOf(life)
  return judge({ pillars, isMale, periods: luck?.daYun, nowYear: thisYear, birthYear: lunar.year })
}

function assist(life: Life) {
  const { yizhangjingResult, ...others } = assistReadings(castOf(life))
  // Its periods speak of their own ages.
  return [others, { ...yizhangjingResult, dayunList: [] }]
}

function pillarsOf(life: Life) {
  const { year, month, day, hour } = castOf(life).pillars
  const age = thisYear - life.year + 1
  return portrayPillars({ yearGan: year[0], monthGan: month[0], dayGan: day[0], hourGan: hour![0], age })
}

function bazi(life: Life) {
  const judged = judgedOf(life)
  const { sections, summary, liunian } = readingOf(judged)
  return [
    summary,
    liunian,
    sections.map(({ items }) => items.map(({ text }) => text)),
    [wealthOf(judged).duanyu, careerOf(judged).duanyu, kinOf(judged), pillarsOf(life)],
    yingqiCombo(judged).candidates.filter(({ year }) => year === thisYear),
  ]
}

function ziwei({ year, isMale }: Life) {
  const chart = ziweiView({ birthDate: `${year}-06-15`, birthHour: 9, sex: isMale ? 1 : 0 })
  const board = readZiweiBoard(chart.palaces, 'default')
  const running = readRunningPalaces(board, chart.horoscope)
  const { palaceDuanyu, ...sayings } = sayingsOf(board, running)
  // Below such a note all is told of later.
  const open = Object.values(palaceDuanyu).filter(([first]) => first?.category !== '提示')
  const { interpretData, ...knowledge } = knowledgeOf(board, running)
  const { allPalaces, soulSanfang, ...about } = interpretData!
  // The first star of a palace says of which time all of them speak.
  const palaces = [...allPalaces, ...soulSanfang].map(({ stars }) =>
    stars.map(({ effect }) => effect).join(''),
  )
  return [knowledge, about, palaces, sayings, open]
}

function sukuyo({ year }: Life, scene?: string) {
  const person = { date: `${year}-06-15`, name: '某' }
  const asked = scene
    ? { action: 'match', a: person, b: { date: '1985-03-09', name: '他' }, scene }
    : { action: 'chart', ...person }
  const { reading, calendar } = castSukuyo(asked, {} as Call) as SukuyoChart
  return [
    // A heading may say that it is told of later.
    reading.sections.map(({ group, text }) => (group ? `${group}：${text}` : text)),
    calendar?.map(({ personal }) => personal),
  ]
}

const fortune = ({ year, isMale }: Life) =>
  // Ten days in a row bring each of the ten gods.
  Array.from({ length: 10 }, (_, away) => {
    const moment = { year, month: 6, day: 15, hour: 9, minute: 40 }
    return fortuneCard({ date: moment, moment, isMale, unknownHour: false }, addDays(now, away), 10, null)
      .view
  })

const tuting = ({ year }: Life) =>
  readYear({ year, month: 6, day: 15, hour: 9, minute: 40 }, now, '').entry.monthReadings

function qizheng({ year }: Life) {
  const { sections } = castQizheng(readQizhengRequest(starBirth(year)), now).reading
  const lines = sections.flatMap(({ text }) => text.split('\n'))
  // The note names the palaces that are told of later.
  const later = lines.find((line) => line.startsWith('年纪还小'))
  return lines.filter((line) => !later?.includes(line.split('宫')[0]!))
}

function report({ year, isMale }: Life) {
  const form = { year, month: 6, day: 15, hour: 9, minute: 40, gender: isMale ? 'male' : 'female' }
  const more = { name: '周晓岚', lifeContext: {}, latitude: 31.2, longitude: 121.5 }
  const { boards } = composeReport({ ...form, ...more } as VipReportForm, now)
  const open = boards.flatMap(({ cards }) => cards.filter(({ detail }) => !detail))
  return open.flatMap(({ blocks }) => blocks.filter((block) => block.type === 'text' && !block.why))
}

function match(life: Life) {
  const party = ({ pillars: { year, month, day, hour } }: Judged, born: number, name: string) => ({
    name,
    year: born,
    month: 6,
    day: 15,
    yearGan: year[0],
    yearZhi: year[1],
    monthGan: month[0],
    monthZhi: month[1],
    dayGan: day[0],
    dayZhi: day[1],
    timeGan: hour[0],
    timeZhi: hour[1],
  })
  const other = { year: thisYear - 40, isMale: !life.isMale }
  return hehun(
    {
      baziA: party(judgedOf(life), life.year, '甲'),
      baziB: party(judgedOf(other), other.year, '乙'),
      genderA: life.isMale ? 1 : 2,
      genderB: life.isMale ? 2 : 1,
      matchType: 'hunpei',
    },
    {} as Call,
  )
}

/** They answer a question, or tell of a name, a day or a thing. What the old verses say of a life is quoted as it stands. */
type WithoutAge =
  | 'liuyao'
  | 'meihua'
  | 'jinkue'
  | 'liuren'
  | 'qimen'
  | 'qimen-chuantong'
  | 'tieban'
  | 'tarot'
  | 'lingqijing'
  | 'taigong'
  | 'geomancy'
  | 'yapai'
  | 'yuzhishu'
  | 'yicuojin'
  | 'feigong-xiaoqimen'
  | 'suzhan'
  | 'harmonic'
  | 'tongshefa'
  | 'canping'
  | 'heluo-lisu'
  | 'sanshi'
  | 'shenshu'
  | 'lenormand'
  | 'qimen-shanxiang'
  | 'quming'
  | 'personality'
  | 'mbti'
  | 'mbti-match'
  | 'name-analysis'
  | 'zeri'
  | 'haoma'
  | 'tiangang'
  | 'qiazhi'
  | 'chuxing'
  | 'xunwu'
  | 'wuxing'
  | 'wuyun'
  | 'divination'
  | 'dadingshu'

type Teller = (life: Life) => unknown

const starMatch = (year: number, other: number, relation: Relation | null) => {
  const people = [year, other].map((born) => ({ name: `${born}`, input: starBirth(born) as never }))
  const asked = { chartType: 'synastry', aspectMode: 'major', participants: people } as const
  return comparePeople({ ...asked, relations: [relation] }).pairs[0]!.interpretation
}

/** What each method says to somebody: a new one is either here or above. */
const methods: Record<Exclude<keyof typeof chartNames, WithoutAge>, Teller> = {
  astrology: stars('natal'),
  ziwei,
  // The book of a life is made of the same readings.
  'ziwei-mingshu': ziwei,
  bazi,
  'bazi-mingli': bazi,
  'bazi-match': match,
  qizheng,
  tuting,
  sukuyo: (life) => sukuyo(life),
  'sukuyo-match': (life) => sukuyo(life, 'crush'),
}

const tellers: Record<string, Teller> = {
  ...methods,
  行运盘: stars('transit'),
  日返盘: stars('solar-return'),
  法达: stars('firdaria'),
  星盘合盘: ({ year }) => starMatch(year, 1985, 'parent'),
  同龄人合盘: ({ year }) => starMatch(year, year, null),
  专享报告: report,
  今日运势: fortune,
  辅助论断: assist,
}

const textsIn = (value: unknown): string[] =>
  typeof value === 'string'
    ? value.split('\n')
    : value && typeof value === 'object'
      ? Object.values(value).flatMap(textsIn)
      : []

const unfit = {
  child: /上司|同事|职场|创业|合伙|下班|遗产|财力|跳槽|贷款|担保|伴侣|恋爱|情人|夫妻|婚事|桃花|喝酒/,
  student: /上司|下属|升职|跳槽/,
  late: /上司|职场|求职|升职|跳槽|创业|考试|功课|作业|恋爱|桃花/,
}
const ofAnotherTime = /长大|将来|成年|中年|晚年|后半生|以后|年轻|当年|早年|一生/

test.each(Object.entries(tellers))('%s says nothing unfit for an age', (_, tell) => {
  for (const age of ages)
    for (const isMale of [true, false]) {
      const texts = textsIn(tell({ year: thisYear - age + 1, isMale })).filter((text) => /[，。]/.test(text))
      expect(texts.length, `${age}`).toBeGreaterThan(2)
      // A reason without its sentence, and a time told twice.
      for (const text of texts)
        expect(text, `${age}`).not.toMatch(/^[（，。；]|长大以后，(?:长大|后半生|晚年)/)
      const misfit = age < 19 ? unfit.child : age < 23 ? unfit.student : age > 70 ? unfit.late : /^$/
      for (const text of texts)
        if (!ofAnotherTime.test(text)) expect(text.replace(/[一-鿿]{2}宫/g, ''), `${age}`).not.toMatch(misfit)
    }
})
