// @vitest-environment node
import { expect, test } from 'vitest'
import { cardIds } from '../../contracts/cards'
import { castBazi } from '../methods/bazi/cast'
import { assistReadings } from '../methods/bazi/assist'
import { judge } from '../methods/judgement/judge'
import { readingOf } from '../methods/judgement/reading'
import { ziweiView } from '../methods/ziwei/view'
import { castCharts } from '../jieyou/charts'
import type { Call, Compute } from '../frame/call'

/** Templates that put two texts side by side may say one thing twice: 先别接：六盘里一盘说可以接，四盘说可以接. */
const repeated = /(?<!不)([一-鿿]{3,8})[，；]\1/

const questions = ['我要不要换工作', '钥匙丢了能找回吗', '他还会联系我吗', '明天适合出门吗', '生意能不能谈成']

interface Moment {
  year: number
  month: number
  day: number
  hour: number
  minute: number
}

const ask = async (type: string, input: object): Promise<unknown> => {
  const { compute } = (await import(`./${type}.ts`)) as { compute: Compute }
  return compute({ ...input }, {} as Call)
}

const picked = (deck: 'tarot' | 'lenormand', at: number) =>
  [0, 1, 2, 3].map((place) => ({
    id: cardIds[deck][(at * 7 + place * 13) % cardIds[deck].length],
    isReversed: (at + place) % 2 === 1,
    positionName: '',
  }))

function life(at: number, now: Moment) {
  const birth = {
    year: 1940 + ((at * 17) % 85),
    month: (at % 12) + 1,
    day: (at % 28) + 1,
    hour: at % 24,
    minute: 0,
  }
  const cast = castBazi(birth, at % 2 ? 1 : 2, 1, false, now)
  const { pillars, luck, lunar, thisYear } = cast
  const chart = {
    pillars,
    isMale: at % 2 === 1,
    periods: luck?.daYun,
    nowYear: thisYear,
    birthYear: lunar.year,
  }
  return [assistReadings(cast), readingOf(judge(chart))]
}

const casts: Record<string, (at: number, moment: Moment, question: string) => unknown> = {
  解忧: (at, moment, question) => [...castCharts({ moment, question, isMale: at % 2 === 0 }).charts.values()],
  三式: (_, moment, question) => ask('sanshi', { ...moment, question }),
  奇门: (_, moment, matter) => ask('qimen', { ...moment, matter }),
  大六壬: (_, moment, matter) => ask('liuren-view', { date: Object.values(moment), matter }),
  地占: (at, _, matter) =>
    ask('geomancy', {
      action: 'reading',
      method: 'random',
      seed: `${at}`,
      motherKeys: Array(4).fill('via'),
      matter,
    }),
  灵棋经: (at) => ask('lingqijing', { mode: 'random', seed: `${at}` }),
  塔罗: (at, _, question) =>
    ask('tarot', { action: 'reading', spreadId: '', question, cards: picked('tarot', at) }),
  雷诺曼: (at, _, question) =>
    ask('lenormand', { action: 'reading', question, cards: picked('lenormand', at) }),
  牙牌: (at) =>
    ask('yapai', { action: 'hexagram', codes: [1 + (at % 5), 1 + ((at * 3) % 5), 1 + ((at * 7) % 5)] }),
  号码: (at) =>
    ask('haoma', { carrier: 'phone', gender: '男', phoneNo: String(13_800_000_000 + at * 7_919_123) }),
  一撮金: (at) =>
    ask('yicuojin', {
      action: 'chart',
      inner: 1 + (at % 8),
      outer: 1 + ((at * 3) % 8),
      moving: 1 + (at % 6),
    }),
  寻物: (at, date) => ask('xunwu', { action: 'chart', table: 'xunwu', date, objectIndex: at % 40 }),
  铁板: (at, { month, day, hour }) =>
    ask('tieban-view', {
      action: 'result',
      params: { birthParts: [1950 + (at % 70), month, day, hour, 20], gender: '男', timeOption: 'beijing' },
      clock: { date: '2027-01-03' },
    }),
  紫微: (at, { month, day }) =>
    ask('ziwei-jieshuo', {
      ctx: ziweiView({
        birthDate: `${1940 + ((at * 17) % 85)}-${month}-${day}`,
        birthHour: at % 24,
        sex: at % 2,
      }),
    }),
  八字: life,
}

const textsIn = (value: unknown): string[] =>
  typeof value === 'string'
    ? [value]
    : value && typeof value === 'object'
      ? Object.values(value).flatMap(textsIn)
      : []

test.each(Object.entries(casts))('%s says nothing twice in a row', async (_, cast) => {
  for (let at = 0; at < 100; at += 1) {
    const moment = {
      year: 2026 + (at % 2),
      month: 1 + ((at * 5) % 12),
      day: 1 + ((at * 11) % 28),
      hour: (at * 7) % 24,
      minute: 20,
    }
    const texts = textsIn(await cast(at, moment, questions[at % questions.length]!))
    expect(texts.length).toBeGreaterThan(3)
    expect(texts.filter((text) => repeated.test(text))).toEqual([])
  }
})
