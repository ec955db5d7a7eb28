import type { BaziPairReadings, Labelled, XingzuoJiedu } from '../../../../contracts/bazi/assist.ts'
import type { AstrologyPointKey } from '../../../../contracts/astrology.ts'
import type { Body } from 'astronomy-engine'
import { mod } from '../../../calendar/ganzhi.ts'
import { addDays, momentAt, monthDayText } from '../../../calendar/moment.ts'
import { ofGrownUps, say, type Listener, type Said } from '../../../classics/listener.ts'
import { lunarAge } from '../../../calendar/lunar-date.ts'
import { termFrom, termsOfYear } from '../../../calendar/solar-terms.ts'
import type { Told, ToldReadings } from '../assist.ts'
import { beforeCharacter, lifeListener, type BaziCast } from '../cast.ts'
import { hasMinor, pairListener, pairWord } from '../pair-words.ts'
import { bodies, signAt } from '../../astrology/zodiac.ts'
import { inSigns } from '../../astrology/readings/words/in-signs.ts'
import { longitudeOf } from '../sky.ts'
import {
  bodyParts,
  exaltedPlanets,
  houseFieldsAt,
  planetBelongings,
  signElements,
  signModes,
  signRulers,
  starSigns,
} from '../star-signs.ts'
import { isChild } from '../../judgement/judged.ts'
import { weeksAhead } from '../weeks-ahead.ts'
import { birthMoment } from '../western-birth.ts'

const nameOf = (sign: number) => starSigns[mod(sign, 12)]!.name

/** The sun enters a sign with the 中气, and so not on the same day each year. */
function daysOf(sign: number, year: number): string {
  const begins = termsOfYear(year)[(5 + sign * 2) % 24]!
  const last = addDays(momentAt(termFrom(begins, 2).at), -1)
  return `${monthDayText(momentAt(begins.at))}—${monthDayText(last)}`
}

function decans(listener: Listener, sign: number, degree: number): Told<XingzuoJiedu>['decans'] {
  return [0, 1, 2].map((third) => {
    // Each third leans towards one of the three signs of its element.
    const shade = mod(sign + third * 4, 12)
    const { name, strengths, cautions, style } = starSigns[shade]!
    return {
      title: `第${'一二三'[third]}旬 · ${third * 10}°—${third * 10 + 10}°`,
      badge: third ? `带${name}色彩` : '本色最浓',
      isOwn: Math.floor(degree / 10) === third,
      tags: [`副守护 ${signRulers[shade]![0]}`],
      traits: [
        { label: '长处', tags: strengths },
        { label: '留意', tags: cautions },
      ],
      advice: say(
        listener,
        third
          ? `在${starSigns[sign]!.name}的底子上，${style}。`
          : `${name}的性子在这里最纯，长处和短处都明显。`,
      ),
    }
  })
}

/** The moon may change its sign within the day of an unknown hour. */
function signNames(cast: BaziCast, at: number): number[] {
  const { body, name } = bodies[at]!
  const times = cast.pillars.hour || name !== '月亮' ? [birthMoment(cast)] : hoursOf(cast)
  return [...new Set(times.map((time) => signAt(longitudeOf(body, time))))]
}
const hoursOf = ({ birth }: BaziCast) => [
  { ...birth, hour: 0, minute: 0 },
  { ...birth, hour: 23, minute: 59 },
]

/** The slow ones stay in a sign for years. */
const inSign = (listener: Listener, body: Body, sign: number): Said =>
  say(listener, inSigns[body as AstrologyPointKey]?.[sign] ?? `这一辈人大多如此，${starSigns[sign]!.style}。`)

function rulers(listener: Listener, sign: number): Told<XingzuoJiedu>['rulers'] {
  const [ruler, later] = signRulers[sign]!
  const across = (sign + 6) % 12
  const cards = [
    { kind: '守护', planet: ruler, meaning: '在这里最自在，是本星座的主人' },
    { kind: '现代守护', planet: later ?? '', meaning: '近代发现后加入的主人' },
    { kind: '擢升', planet: exaltedPlanets[sign]!, meaning: '在这里受到礼遇，长处更明显' },
    { kind: '失势', planet: signRulers[across]![0], meaning: '在这里使不上力，需要绕一绕' },
    { kind: '落陷', planet: exaltedPlanets[across]!, meaning: '在这里容易被低估' },
  ]
  return cards
    .filter(({ planet }) => planet)
    .map((card) => ({ ...card, meaning: say(listener, card.meaning) }))
}

/** Relations by the houses that stand for them, counted from the sign. */
const relations: [key: string, label: string, houses: number[], text: string][] = [
  ['lovers', '恋人', [5, 7], '恋爱宫与伴侣宫的星座，容易动心，也能长久相处。'],
  ['friends', '朋友', [3, 11], '聊得来、玩得到一起，在一起总有新鲜事。'],
  ['work', '同事', [6, 10], '做事的节奏不同，正好分工，先把规则讲清楚。'],
  ['family', '家人', [4, 8], '情感很深，也容易触到软处，多一点耐心。'],
]

/** A child has no colleagues, nor have the old. */
const relationsAt = (age: number) => relations.filter(([, label]) => say({ ages: [age] }, label))

function readingOf(cast: BaziCast): Told<XingzuoJiedu> {
  const sun = longitudeOf(bodies[0].body, birthMoment(cast))
  const sign = signAt(sun)
  const across = (sign + 6) % 12
  const own = starSigns[sign]!
  const element = signElements[sign % 4]!
  const mode = signModes[sign % 3]!
  const polarity = sign % 2 ? '阴性' : '阳性'
  const ruler = signRulers[sign]![0]
  const [day, metal, color] = planetBelongings[ruler]!
  const age = lunarAge(cast.lunar, cast.thisYear)
  const listener = lifeListener(cast)
  // A child's weeks are those of the grown-ups around it.
  const weeks = isChild(age) ? [] : weeksAhead(sun, cast.now, 4, houseFieldsAt(age))
  const attributes: Labelled[] = [
    { label: '元素', value: `${element.name}象` },
    { label: '性质', value: `${mode}星座` },
    { label: '守护星', value: ruler },
    { label: '对宫', value: nameOf(across) },
    { label: '太阳位置', value: `${Math.floor(sun % 30)}°` },
    { label: '对应部位', value: bodyParts[sign]! },
  ]
  return {
    element: element.name,
    name: own.name,
    // Without the selector phones draw the sign as a coloured picture.
    symbol: `${own.symbol}\uFE0E`,
    dateRange: daysOf(sign, cast.birth.year),
    badges: [`${element.name}象`, mode, polarity],
    attributes,
    keywords: [
      { label: '行事', value: own.style },
      { label: '长处', value: own.strengths.join('、') },
      { label: '留意', value: own.cautions.join('、') },
    ],
    lucky: [
      { label: '幸运日', value: day },
      { label: '守护星的颜色', value: color },
      { label: '对应金属', value: metal },
    ],
    elementTraits: element.traits,
    decans: decans(listener, sign, sun % 30),
    themes: [
      { icon: '❤', name: '感情', text: ofGrownUps(own.love, 71) },
      { icon: '⚒', name: '事业', text: ofGrownUps(own.work) },
      { icon: '¤', name: '财富', text: ofGrownUps(own.money, Infinity) },
      { icon: '✚', name: '健康', text: own.health },
    ].map((theme) => ({ ...theme, text: say(listener, theme.text) })),
    planets: bodies.map(({ body, name, symbol, field }, at) => {
      const signs = signNames(cast, at)
      return {
        icon: symbol,
        planet: name,
        sign: signs.map(nameOf).join('或'),
        text: say(
          listener,
          `${field}：${signs
            .map((each) => (signs.length > 1 ? `在${nameOf(each)}，` : '') + inSign(listener, body, each))
            .join('')}`,
        ),
      }
    }),
    planetsNote: cast.pillars.hour
      ? '出生时各行星所在的星座。没有出生地点，不排上升星座。'
      : '时辰未知，按当天正午推算；月亮当天换座时两个都列出。',
    rulers: rulers(listener, sign),
    axis: [
      {
        label: '本座',
        sign: own.name,
        brief: own.strengths[0]!,
        text: say(listener, `你的方式：${own.style}。`),
      },
      {
        label: '对座',
        sign: nameOf(across),
        brief: starSigns[across]!.strengths[0]!,
        text: say(listener, `可以向对面学：${starSigns[across]!.style}。`),
      },
    ],
    coreMessage: say(listener, beforeCharacter(cast), own.core),
    advancedFocus: say(listener, own.growth),
    weekly: weeks.map(({ description, advice }) => ({
      description: say({ ages: [age] }, description),
      advice: say({ ages: [age] }, advice),
    })),
    weeklyDateRanges: weeks.map(({ dates }) => dates),
    relations: relationsAt(age).map(([key, label, houses, text]) => ({
      key,
      label,
      text: say(listener, text),
      tags: houses.map((house) => {
        const other = (sign + house - 1) % 12
        return { name: nameOf(other), dates: daysOf(other, cast.birth.year) }
      }),
    })),
  }
}

export function compute(cast: BaziCast): ToldReadings {
  const xingzuoJiedu = readingOf(cast)
  return { xingzuoJiedu, xingzuoName: xingzuoJiedu.name }
}

/** How two signs get on by the signs between them, 0 to 6; `again` where another planet of theirs says the same, maybe some lines above. */
const distances: [score: number, text: string, again: string][] = [
  [78, '步调一致，一个眼神就懂，也会同时犯同样的毛病', '同在一个星座，这一处最默契'],
  [58, '像隔壁邻居，习惯不同，靠多问一句来磨合', '只隔一步，做法不同，商量着来'],
  [84, '自然投缘，互相启发，相处轻松', '合得来，不用费力'],
  [54, '各有主张，容易较劲，说开了反而能推动彼此', '各有各的主意，说好这次听谁的'],
  [92, '同一种元素，看重的东西相近，默契最好', '元素相同，配合起来顺手'],
  [56, '看事情的角度差得远，要紧的话多说一遍', '想不到一处，慢慢说给对方听'],
  [74, '性子正好相对，一个补上另一个缺的那一面', '正好在对面，一人顾一头'],
]

export function pair(cast: BaziCast, other: BaziCast): Partial<Told<BaziPairReadings>> {
  const signOf = (who: BaziCast, name: string) =>
    signAt(longitudeOf(bodies.find((each) => each.name === name)!.body, birthMoment(who)))
  const listener = pairListener(cast, other)
  const told = new Set<number>()
  const compare = (ownPlanet: string, otherPlanet = ownPlanet) => {
    const [one, two] = [signOf(cast, ownPlanet), signOf(other, otherPlanet)]
    const steps = mod(two - one, 12)
    const distance = Math.min(steps, 12 - steps)
    const [score, first, again] = distances[distance]!
    const text = told.has(distance) ? again : first
    told.add(distance)
    return { score, text: say(listener, `${nameOf(one)}与${nameOf(two)}：${text}。`) }
  }
  const sections = [
    { key: 'character', title: '性格（太阳）', ...compare('太阳') },
    { key: 'talk', title: '沟通（水星）', ...compare('水星') },
    { key: 'action', title: '做事（火星）', ...compare('火星') },
  ]
  const attraction = [compare('金星', '火星'), compare('火星', '金星')]
  const scores = [sections[0]!.score, ...sections.map(({ score }) => score)]
  const score = Math.round(scores.reduce((sum, each) => sum + each) / scores.length)
  const isLoveTold = !hasMinor(cast, other)
  const [venus, otherVenus] = [signOf(cast, '金星'), signOf(other, '金星')]
  const loveIn = (sign: number) => `在${nameOf(sign)}：${starSigns[sign]!.love}`
  const loves =
    venus === otherVenus
      ? `两人的金星都${loveIn(venus)}`
      : `你的金星${loveIn(venus)}\n对方的金星${loveIn(otherVenus)}`
  return {
    vsXingzuoResult: readingOf(other),
    vsXingzuoCompat: {
      score,
      label: pairWord(score),
      sections,
      love: isLoveTold
        ? {
            title: '爱情配对（金星与火星）',
            text: say(
              listener,
              `你的金星与对方的火星，${attraction[0]!.text}\n对方的金星与你的火星，${attraction[1]!.text}`,
            ),
          }
        : null,
    },
    lovePhilosophy: say(listener, isLoveTold ? loves : ''),
  }
}
