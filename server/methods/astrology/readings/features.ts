import type { AstrologyAspect, AstrologyBody } from '../../../../contracts/astrology.ts'
import { starSigns } from '../../bazi/star-signs.ts'
import { isSmall, lineOf, wordingFor, type Line } from '../../../classics/listener.ts'
import { signAt } from '../zodiac.ts'
import {
  aspectEntry,
  aspectText,
  bodyOf,
  houseText,
  isHindered,
  majorOnly,
  otherSignOf,
  placeOf,
  together,
  topicOf,
  type Entry,
  type ReadableChart,
  type Weight,
} from './standing.ts'
import { figuresIn } from './figures.ts'
import { contactText, mannerOf } from './words/contacts.ts'
import { needOf } from './words/in-signs.ts'
import { aloneWords, angleWords, elementWords, hinderedWords, leadingWords, sides } from './words/planets.ts'

/** What stands out in a birth's chart: the strongest planet, crowds, gaps, and what pulls two ways. */

/** Something that stands out, told long and short. */
export interface Feature {
  weight: number
  /** For the overview. */
  gist: string
  entry: Entry
  /** Aspects that it has told already. */
  told?: AstrologyAspect[]
}

/** The strongest planet, and what stands out most beside it. */
export function featuresOf(chart: ReadableChart, weights: Weight[]): Feature[] {
  const gathered = clusters(chart)
  const pulled = mixed(chart)
  const others = [
    ...gathered,
    // Figures are told by their houses, and the moon may keep company to whoever seems alone.
    ...(chart.isTimeAssumed ? [] : [...figuresIn(chart), ...alone(chart)]),
    ...elements(chart, gathered, weights),
    ...twoVoices(chart),
    ...pulled,
    ...closest(
      chart,
      pulled.flatMap(({ told }) => told ?? []),
    ),
  ].sort((one, other) => other.weight - one.weight)
  const strongest = weights.find(({ body }) => !otherSignOf(chart, body))!
  return [leader(chart, strongest), ...others.slice(0, 3)]
}

export const names = (bodies: AstrologyBody[]): string => bodies.map(({ label }) => label).join('、')

function leader(chart: ReadableChart, { body, angle, reasons }: Weight): Feature {
  const { listener } = chart
  const hindered = isHindered(body)
    ? `不过它在${body.sign}${wordingFor(listener, hinderedWords[body.key]!)}。`
    : ''
  return {
    weight: 10,
    gist: `最有分量的是${body.sign}的${body.label}，${reasons[0] ?? '整张盘以它为主'}。`,
    entry: {
      title: `最强的是${body.label}`,
      subtitle: reasons.join('，'),
      text: `${wordingFor(listener, leadingWords[body.key]!)}${angle ? wordingFor(listener, angleWords[angle]) : body.house ? `它在第${body.house}宫，主要用在${topicOf(chart, body.house)}上。` : ''}${hindered}`,
      evidence: [placeOf(body)],
    },
  }
}

/** Three of the quick planets, or four in all with two of them, in one sign or house. */
function clusters(chart: ReadableChart): Feature[] {
  const largest = (isIn: (body: AstrologyBody, place: number) => boolean) =>
    Array.from({ length: 12 }, (_, place) => ({
      place,
      bodies: chart.planets.filter((body) => isIn(body, place)),
    }))
      .filter(({ bodies }) => {
        const quick = bodies.filter((body) => chart.planets.indexOf(body) < 5).length
        return quick >= 3 || (quick >= 2 && bodies.length >= 4)
      })
      .sort((one, other) => other.bodies.length - one.bodies.length)[0]
  const sign = largest((body, place) => signAt(body.longitude) === place && !otherSignOf(chart, body))
  const house = largest((body, place) => body.house === place + 1)
  const features: Feature[] = []
  if (sign) {
    const { place, bodies } = sign
    const { style, strengths, cautions } = starSigns[place]!
    const name = bodies[0]!.sign
    features.push({
      weight: 2 + bodies.length,
      gist: `${names(bodies)}聚在${name}，${name}的性格在你身上特别明显。`,
      entry: {
        title: `${bodies.length}颗行星聚在${name}`,
        text: `${names(bodies)}的特点相同：${style}。${strengths.join('、')}是你天生的长处；${cautions.join('、')}也比别人明显。${
          bodies[0]!.house && bodies.every((body) => body.house === bodies[0]!.house)
            ? `它们又都在第${bodies[0]!.house}宫，这些多半用在${topicOf(chart, bodies[0]!.house)}上。`
            : ''
        }`,
        evidence: bodies.map(placeOf),
      },
    })
  }
  // The same planets again would say the same twice.
  if (house && !sign?.bodies.every((body) => house.bodies.includes(body))) {
    const { place, bodies } = house
    const at = place + 1
    const across = ((at + 5) % 12) + 1
    features.push({
      weight: 1.5 + bodies.length,
      gist: `${bodies.length}颗行星落在第${at}宫，${topicOf(chart, at)}占去你很多心思。`,
      entry: {
        title: `重心在${topicOf(chart, at)}`,
        text: `${names(bodies)}都在第${at}宫，这方面的事常常一齐来。对面的${houseText(chart, across)}${chart.planets.some((each) => each.house === across) ? '也要占你的时间' : '空着，容易被忽略'}。`,
        evidence: bodies.map(placeOf),
      },
    })
  }
  return features
}

/** The seven planets that the eye sees, and the ascendant. */
function elements(chart: ReadableChart, gathered: Feature[], weights: Weight[]): Feature[] {
  const loud = weights.slice(0, 3).map(({ body }) => body)
  const seen = chart.planets.slice(0, 7)
  const counted = chart.isTimeAssumed
    ? seen.filter((body) => !otherSignOf(chart, body))
    : [...seen, bodyOf(chart, 'Ascendant')]
  return elementWords.flatMap(({ name, much, none, kin }, element) => {
    const own = counted.filter(({ longitude }) => signAt(longitude) % 4 === element)
    const late = chart.planets.slice(7).filter(({ longitude }) => signAt(longitude) % 4 === element)
    const helper = loud.find(({ key }) => kin.includes(key))
    if (!own.length && counted.length < seen.length) return []
    if (!own.length)
      return {
        weight: late.length ? 4.5 : 5.5,
        gist: `七颗行星${counted.length > seen.length ? '和上升' : ''}没有一个在${name}象星座。`,
        entry: {
          title: `缺${name}`,
          text:
            wordingFor(chart.listener, none) +
            (helper ? `不过${helper.label}在你盘里很有分量，这个缺口多半由它补上。` : ''),
          evidence: [
            counted.map(({ label, sign }) => `${label}${sign}`).join('、'),
            ...(helper ? [placeOf(helper)] : []),
            ...(late.length ? [`${name}象里只有走得慢的${names(late)}`] : []),
          ],
        },
      }
    // A crowded sign has said it already.
    if (own.length < 5 || gathered.length) return []
    return {
      weight: own.length,
      gist: `${names(own)}都在${name}象星座。`,
      entry: { title: `${name}很旺`, text: wordingFor(chart.listener, much), evidence: own.map(placeOf) },
    }
  })
}

/** By the signs between them: what it is like when sun and moon want different things. */
const voices: Record<number, { weight: number; text: Line }> = {
  3: {
    weight: 5,
    text: lineOf(
      '两边都不肯等，你顾了一头，又放不下另一头。想好这次顾哪头，心就定了。 | 两样都想马上要，先给一样，再给一样就好。',
    ),
  },
  5: { weight: 4.5, text: lineOf('两边很难兼顾，轮流满足比勉强合在一起好。 | 两样轮着来，你就高兴。') },
  6: {
    weight: 5,
    text: lineOf(
      '你常从一头走到另一头。两边各留固定的时间，比每次挑一边省力。 | 一会儿要这样，一会儿要那样，两样都留一点时间就好。',
    ),
  },
}

function twoVoices(chart: ReadableChart): Feature[] {
  const { listener } = chart
  const [sun, moon] = [bodyOf(chart, 'Sun'), bodyOf(chart, 'Moon')]
  const [sunSign, moonSign] = [signAt(sun.longitude), signAt(moon.longitude)]
  const apart = Math.abs(sunSign - moonSign)
  const voice = voices[Math.min(apart, 12 - apart)]
  if (!voice || otherSignOf(chart, moon)) return []
  const told = chart.aspects.filter(({ first, second }) => first === 'Sun' && second === 'Moon')
  return [
    {
      weight: voice.weight,
      gist: `太阳${sun.sign}和月亮${moon.sign}想要的不一样，你心里常有矛盾。`,
      entry: {
        title: `太阳${sun.sign}，月亮${moon.sign}`,
        subtitle: '想要的和安心的不在一处',
        text: `${
          isSmall(listener)
            ? `玩的时候你要的是${needOf(listener, sun)}（太阳${sun.sign}），难过时要${needOf(listener, moon)}才安心（月亮${moon.sign}）`
            : `做事时你要的是${needOf(listener, sun)}（太阳${sun.sign}），平时靠${needOf(listener, moon)}才安心（月亮${moon.sign}）`
        }。${wordingFor(listener, voice.text)}`,
        evidence: [placeOf(sun), placeOf(moon), ...told.map(aspectText)],
      },
      told,
    },
  ]
}

export interface Told {
  aspect: AstrologyAspect
  text: string
}

export const toldAspects = (chart: ReadableChart): Told[] =>
  majorOnly(chart.aspects, chart.planets).flatMap((aspect) => {
    const text = contactText(chart.listener, aspect.first, aspect.second, aspect.angle)
    return text && aspect.orb < 6 ? { aspect, text } : []
  })

/** One planet that is helped by one and held up by another. */
function mixed(chart: ReadableChart): Feature[] {
  const close = toldAspects(chart).filter(({ aspect }) => aspect.orb < 3.5)
  const found = chart.planets.slice(0, 5).flatMap((body) => {
    const own = close.filter(({ aspect }) => [aspect.first, aspect.second].includes(body.key))
    const easy = own.find(({ aspect }) => mannerOf(aspect.angle) === 'easy')
    const hard = own.find(({ aspect }) => mannerOf(aspect.angle) === 'hard')
    return easy && hard ? { body, easy, hard } : []
  })
  const orbs = ({ easy, hard }: (typeof found)[number]) => easy.aspect.orb + hard.aspect.orb
  const best = found.sort((one, other) => orbs(one) - orbs(other))[0]
  if (!best) return []
  const { body, easy, hard } = best
  const other = ({ aspect }: Told) => (aspect.first === body.key ? aspect.secondLabel : aspect.firstLabel)
  return [
    {
      weight: 5.5 - orbs(best) / 2,
      gist: `${sides[body.key]}这一面，有${other(easy)}相助，也有${other(hard)}相制。`,
      entry: {
        title: `${sides[body.key]}：${other(easy)}相助，${other(hard)}相制`,
        text: `${body.label}${easy.aspect.label}${other(easy)}：${easy.text}\n${body.label}${hard.aspect.label}${other(hard)}：${hard.text}\n两样都是真的，看当时哪一面更强。`,
        evidence: [placeOf(body), aspectText(easy.aspect), aspectText(hard.aspect)],
      },
      told: [easy.aspect, hard.aspect],
    },
  ]
}

/** Two planets that can hardly be told apart. */
function closest(chart: ReadableChart, told: AstrologyAspect[]): Feature[] {
  const tightest = toldAspects(chart).find(
    ({ aspect }) => !told.includes(aspect) && chart.planets.findIndex(({ key }) => key === aspect.first) < 5,
  )
  if (!tightest) return []
  const { aspect, text } = tightest
  return [
    {
      weight: 4.5 - aspect.orb,
      gist: `${aspectText(aspect)}，这两样在你身上${together[mannerOf(aspect.angle)]}。`,
      entry: aspectEntry(chart, aspect, text),
      told: [aspect],
    },
  ]
}

function alone(chart: ReadableChart): Feature[] {
  const tied = new Set(
    majorOnly(chart.aspects, chart.planets).flatMap(({ first, second }) => [first, second]),
  )
  const seen = chart.planets.slice(0, 7)
  return seen
    .filter(
      ({ key, sign }) =>
        aloneWords[key] && !tied.has(key) && seen.every((each) => each.key === key || each.sign !== sign),
    )
    .slice(0, 1)
    .map((body) => ({
      weight: 4.2,
      gist: `${body.label}和别的行星没有相位，自成一路。`,
      entry: {
        title: `${body.label}独来独往`,
        text: wordingFor(chart.listener, aloneWords[body.key]!),
        evidence: [placeOf(body), `${body.label}没有主要相位`],
      },
    }))
}
