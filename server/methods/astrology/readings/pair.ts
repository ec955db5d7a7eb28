import type {
  AstrologyAspect,
  AstrologyInterpretationAnswer,
  AstrologyPointKey,
} from '../../../../contracts/astrology.ts'
import { babyNote, say, type Line, type Listener } from '../../../classics/listener.ts'
import { houseAt } from '../figure.ts'
import { bodyOf, majorOnly, orbText, swiftPlanets, type Entry, type ReadableChart } from './standing.ts'
import { betweenText, broughtText } from './words/between.ts'
import { mannerOf } from './words/contacts.ts'
import { pairQuestions } from './words/pair-questions.ts'

/** Two charts laid over each other: what each brings, then how near they are, how they talk, and what lasts. */

interface Person {
  name: string
  chart: Pick<ReadableChart, 'points' | 'planets'> & Parameters<typeof houseAt>[0]
}

interface ReadablePair {
  /** Both of them. */
  listener: Listener
  first: Person
  second: Person
  /** From the first to the second. */
  aspects: AstrologyAspect[]
}

interface Told {
  aspect: AstrologyAspect
  text: string
}

const note: Line = {
  text: '合盘说的是相处的样子，不替任何人打分，也不决定两个人该不该在一起。',
  others: '合盘说的是相处的样子，不替任何人打分。',
}

/** Without names, or with the same one twice, nobody could tell who is meant. */
function named(pair: ReadablePair): ReadablePair {
  const { first, second } = pair
  if (first.name && second.name && first.name !== second.name) return pair
  return { ...pair, first: { ...first, name: '第一位' }, second: { ...second, name: '第二位' } }
}

export function pairReading(asked: ReadablePair): AstrologyInterpretationAnswer {
  const pair = named(asked)
  const { first, second } = pair
  const told = toldIn(pair)
  const themes = themesOf(pair, told)
  const used = new Set(themes.flatMap((theme) => theme.told.map(({ text }) => text)))
  return {
    overview:
      babyNote([first, second].map(({ name }, at) => ({ name, age: pair.listener.ages[at] ?? null }))) +
      summary(pair, told),
    sections: [
      brings(pair.listener, first, second),
      brings(pair.listener, second, first),
      ...themes.map(({ entry }) => entry),
      ...answersIn(pair),
    ],
    relationships: once(told)
      .filter(({ text }) => !used.has(text))
      .slice(0, 4)
      .map((each) => ({ title: titleOf(pair, each), text: each.text, evidence: [placesOf(pair, each)] })),
    note: say(pair.listener, note),
  }
}

/** The closest first; what sun, moon and venus take part in is felt from further away. */
function toldIn({ listener, first, second, aspects }: ReadablePair): Told[] {
  const [age = null, otherAge = null] = listener.ages
  const distance = ({ aspect }: Told) =>
    aspect.orb -
    [aspect.first, aspect.second].filter((key) => ['Sun', 'Moon', 'Venus'].includes(key)).length +
    (swiftPlanets.includes(aspect.first) && swiftPlanets.includes(aspect.second) ? 0 : 1)
  return majorOnly(aspects, first.chart.planets)
    .flatMap((aspect) => {
      const text = betweenText(
        listener,
        { key: aspect.first, name: first.name, age },
        { key: aspect.second, name: second.name, age: otherAge },
        aspect.angle,
      )
      return text ? { aspect, text } : []
    })
    .sort((one, other) => distance(one) - distance(other))
}

/** Whichever of the two has which planet. */
const themeOf = ({ aspect }: Told): string =>
  [...[aspect.first, aspect.second].toSorted(), mannerOf(aspect.angle)].join()

/**
 * What two planets do to each other may hold both ways round: the closer of the two says it. Else each would be called
 * the hasty one beside the other.
 */
const once = (told: Told[]): Told[] => {
  const said = told.map(themeOf)
  return told.filter((_, at) => said.indexOf(said[at]!) === at)
}

const titleOf = ({ first, second }: ReadablePair, { aspect }: Told): string =>
  `${first.name}的${aspect.firstLabel}${aspect.label}${second.name}的${aspect.secondLabel}`

const placesOf = ({ first, second }: ReadablePair, { aspect }: Told): string =>
  `${first.name}的${aspect.firstLabel} ${bodyOf(first.chart, aspect.first).text}，${second.name}的${aspect.secondLabel} ${bodyOf(second.chart, aspect.second).text}，${aspect.label}差${orbText(aspect.orb)}`

/** Where the giver's sun, moon and venus fall in the other one's houses. */
function brings(listener: Listener, giver: Person, taker: Person): Entry {
  const falls = (['Sun', 'Moon', 'Venus'] as const).map((key) => {
    const body = bodyOf(giver.chart, key)
    const house = houseAt(taker.chart, body.longitude)
    return { body, house }
  })
  const houses = [...new Set(falls.map(({ house }) => house))]
  return {
    title: `${giver.name}带给${taker.name}`,
    text: houses
      .map((house) => {
        const labels = falls.filter((fall) => fall.house === house).map(({ body }) => body.label)
        const told = broughtText(listener, house, giver.name, taker.name)
        return `${told}（${labels.join('、')}落在第${house}宫）。`
      })
      .join('\n'),
    evidence: falls.map(
      ({ body, house }) => `${giver.name}的${body.label} ${body.text}在${taker.name}的第${house}宫`,
    ),
  }
}

const themes: { title: Line; keys: AstrologyPointKey[]; isAny?: boolean; none: Line }[] = [
  {
    title: { text: '亲近', work: '合拍' },
    keys: ['Sun', 'Moon', 'Venus', 'Mars'],
    none: {
      text: '两个人的太阳、月亮、金星、火星之间没有相位，亲近不会自己发生，靠的是一起过的日子。',
      others: '两个人的太阳、月亮、金星、火星之间没有相位，亲近不会自己来，一起做几件事就熟了。',
    },
  },
  {
    title: '交谈',
    keys: ['Mercury'],
    isAny: true,
    none: '双方的水星和对方的行星没有相位，聊天要有共同的话题才热得起来。',
  },
  {
    title: '长久',
    keys: ['Saturn'],
    isAny: true,
    none: {
      text: '双方的土星和对方的行星没有相位，关系轻松，约束也少；想长久，要有约定。',
      others: '双方的土星和对方的行星没有相位，相处轻松，约束也少。',
    },
  },
]

function themesOf(pair: ReadablePair, told: Told[]): { entry: Entry; told: Told[] }[] {
  const used = new Set<string>()
  return themes.map(({ title, keys, isAny, none }) => {
    const own = once(told).filter(({ aspect }) => {
      const hits = [aspect.first, aspect.second].filter((key) => keys.includes(key)).length
      return hits >= (isAny ? 1 : 2)
    })
    const fresh = own.filter(({ text }) => !used.has(text))
    // Better one thing said twice than the word that there is none.
    const chosen = fresh.length ? fresh.slice(0, 3) : own.slice(0, 1)
    chosen.forEach(({ text }) => used.add(text))
    const [easy, hard] = [false, true].map((isHard) =>
      chosen.some(({ aspect }) => (mannerOf(aspect.angle) === 'hard') === isHard),
    )
    return {
      told: chosen,
      entry: {
        title: say(pair.listener, title),
        subtitle:
          easy && hard
            ? say(pair.listener, { text: '有甜有磨', others: '有顺有磨' })
            : easy
              ? '多半顺'
              : hard
                ? '要磨合'
                : '',
        text: chosen.length
          ? chosen.map((each) => `${titleOf(pair, each)}：${each.text}`).join('\n')
          : say(pair.listener, none),
        evidence: chosen.length
          ? chosen.map((each) => placesOf(pair, each))
          : keys.map(
              (key) =>
                `${pair.first.name}的${bodyOf(pair.first.chart, key).label} ${bodyOf(pair.first.chart, key).text}，${pair.second.name}的${bodyOf(pair.second.chart, key).label} ${bodyOf(pair.second.chart, key).text}`,
            ),
      },
    }
  })
}

/** What friends, relatives and colleagues ask of each other. */
function answersIn(pair: ReadablePair): Entry[] {
  const { listener, first, aspects } = pair
  return pairQuestions[listener.relation ?? 'couple'].map(({ title, keys, easy, hard, none }) => {
    const [closest] = majorOnly(aspects, first.chart.planets)
      .filter((aspect) => keys.includes(aspect.first) && keys.includes(aspect.second))
      .sort((one, other) => one.orb - other.orb)
    if (!closest) return { title, text: `${say(listener, none)}。`, evidence: [] }
    const told = { aspect: closest, text: say(listener, isHard({ aspect: closest }) ? hard : easy) }
    const { first: key, second: otherKey, firstLabel, secondLabel, label } = closest
    const labels = [firstLabel, secondLabel]
    // The same whoever is named first.
    const [swifter, slower] = keys.indexOf(key) <= keys.indexOf(otherKey) ? labels : labels.toReversed()
    return {
      title,
      text: `${told.text}（${swifter}${label}${slower}）。`,
      evidence: [placesOf(pair, told)],
    }
  })
}

const isHard = ({ aspect }: Pick<Told, 'aspect'>) => mannerOf(aspect.angle) === 'hard'

/** The strongest tie, the strongest one that says the opposite, and whether they meet in the same planet. */
function summary(pair: ReadablePair, told: Told[]): string {
  const easy = told.find((each) => !isHard(each))
  const hard = told.find(isHard)
  const near = told.slice(0, 10)
  const rubs = near.filter(isHard).length
  if (!near.length) return '两张盘之间没有近的相位，关系的样子由你们自己来定。'
  const shared =
    easy && hard
      ? easy.aspect.first === hard.aspect.first
        ? `${pair.first.name}的${easy.aspect.firstLabel}`
        : easy.aspect.second === hard.aspect.second
          ? `${pair.second.name}的${easy.aspect.secondLabel}`
          : undefined
      : undefined
  return [
    easy && `最合得来的一处是${titleOf(pair, easy)}。`,
    hard && `${near.includes(hard) ? '最要磨合的一处是' : '要磨合的不多，有一处是'}${titleOf(pair, hard)}。`,
    shared && `两处都在${shared}上，所以同一件事有时顺，有时要磨合。`,
    rubs && rubs < near.length
      ? `最紧的${near.length}组相位里，${near.length - rubs}组顺，${rubs}组要磨合。`
      : `最紧的${near.length}组相位都${rubs ? '要磨合' : '顺'}。`,
  ]
    .filter(Boolean)
    .join('')
}

/** Of several pairs: who gets on by himself, and who has to work on it. */
export function compareOverview(pairs: ReadablePair[]): string {
  if (pairs.length < 2) return ''
  const rated = pairs
    .map((pair) => {
      const near = toldIn(pair).slice(0, 8)
      return { pair, near, share: near.filter((each) => !isHard(each)).length / (near.length || 1) }
    })
    .filter(({ near }) => near.length)
    .sort((one, other) => other.share - one.share)
  const [best, last] = [rated[0], rated.at(-1)]
  if (!best || !last || best === last) return ''
  const names = ({ pair }: typeof best) => `${pair.first.name}和${pair.second.name}`
  const hard = last.near.find(isHard)
  const easy = best.near.find((each) => !isHard(each))
  return [
    easy && `${names(best)}最容易合拍，${titleOf(best.pair, easy)}。`,
    hard && `${names(last)}最需要磨合，${titleOf(last.pair, hard)}。`,
  ]
    .filter(Boolean)
    .join('')
}
