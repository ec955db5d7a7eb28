import { tarotSuits, type TarotSuit } from '../../../../contracts/cards.ts'
import type { Answer } from '../../../../contracts/answer.ts'
import { answerCards } from '../answer-cards.ts'
import { isAboutHealth } from '../question.ts'
import { rankNames, suitNames } from './deck.ts'
import type { PlacedCard } from './reading.ts'
import { repeatedRanks } from './repeated-ranks.ts'
import type { Role } from './spreads.ts'
import type { Sayings } from './texts/card-texts.ts'

interface Whole {
  verdict: string
  rows: { label: string; value: string }[]
}

const findRole = (placed: PlacedCard[], roles: Role[]) =>
  placed.find(({ role }) => role && roles.includes(role))

/** The cards that the verdict goes by. */
const cornersOf = (placed: PlacedCard[]) => ({
  now: findRole(placed, ['present', 'crossroads', 'bond', 'cover']) ?? placed[0]!,
  last: placed.at(-1)!,
  isChoice: Boolean(findRole(placed, ['crossroads'])),
})

/** What the draw shows as a whole, from its cards alone. */
export function readWhole(placed: PlacedCard[], question: string): Whole {
  const at = (...roles: Role[]) => findRole(placed, roles)
  const { now, last, isChoice } = cornersOf(placed)
  const guide = at('obstacle', 'block') ?? now
  const rows = [
    { label: '牌阵气候', value: tellReversed(placed) },
    { label: '结构主轴', value: tellMajor(placed) },
    { label: '能量落点', value: tellSuits(placed) },
    { label: '同号相逢', value: tellRepeated(placed) },
    { label: '两边脾气', value: tellTwoPeople(at('me'), at('other')) },
    // A single card has said it itself.
    { label: '先做什么', value: placed.length === 1 ? '' : `${guide.says.advice}（${titleOf(guide)}）` },
    {
      label: '后续走势',
      value:
        isChoice || placed.length === 1
          ? ''
          : `${last.says.core}${last.says.timing ?? ''}（${titleOf(last)}）`,
    },
    {
      label: '身体的事',
      value: isAboutHealth(question) ? '牌可以陪你理清心情，身体怎么样，请听医生的。' : '',
    },
  ]
  return {
    verdict: isChoice
      ? tellChoice(placed)
      : placed.length === 1
        ? `${singles[last.says.tone]}。${last.says.core}`
        : `从${titleOf(now)}走到${titleOf(last)}：${courses[now.says.tone][last.says.tone]}。`,
    rows: rows.filter(({ value }) => value),
  }
}

const titleOf = ({ card, isReversed }: PlacedCard) => `${card.name}${isReversed ? '逆位' : ''}`

const listed = (names: string[]) => names.join('、')

// ---- The verdict ----

const singles: Record<Sayings['tone'], string> = {
  1: '可以往前走',
  0: '先看清，再动手',
  [-1]: '先缓一缓',
}

/** By the card of the present and the last one. */
const courses: Record<Sayings['tone'], Record<Sayings['tone'], string>> = {
  1: {
    1: '眼下顺，后面也顺',
    0: '眼下顺手，往后要多花些心思',
    [-1]: '眼下顺，后面有个坎',
  },
  0: {
    1: '开头慢一些，越往后越顺',
    0: '不好不坏，还没有定下来',
    [-1]: '眼下还没定，往后会变难',
  },
  [-1]: {
    1: '难在眼前，出路在后头',
    0: '最难的一阵会过去，后面还不算稳',
    [-1]: '开头费劲，后面也费劲',
  },
}

/** Where a way ends counts more than how it begins. */
function compareWays([, firstWay, firstEnd, secondWay, secondEnd]: PlacedCard[]) {
  const ease = (way: PlacedCard, end: PlacedCard) => way.says.tone + 2 * end.says.tone
  const [first, second] = [ease(firstWay!, firstEnd!), ease(secondWay!, secondEnd!)]
  const easier = first > second ? '第一条' : '第二条'
  return {
    ends: [firstEnd!, secondEnd!] as const,
    end: first > second ? firstEnd! : secondEnd!,
    better: Math.sign(first - second),
    verdict:
      first === second
        ? '两条路难易差不多，看你更想要哪一样。'
        : Math.max(first, second) > 0
          ? `${easier}走起来更顺。`
          : `两条都不轻松，${easier}稍好走一些。`,
  }
}

function tellChoice(placed: PlacedCard[]): string {
  const { ends, verdict } = compareWays(placed)
  return `第一条路通向${ends[0].says.as}，第二条路通向${ends[1].says.as}。${verdict}`
}

/** The same verdict for whoever typed a question, with the cards that it rests on. */
export function answerDraw(placed: PlacedCard[], question: string): Answer | null {
  const { now, last, isChoice } = cornersOf(placed)
  if (isChoice) {
    const { ends, end, better, verdict } = compareWays(placed)
    return answerCards(question, {
      // The last card only tells how the second way ends.
      tone: end.says.tone,
      verdict,
      betterWay: better,
      reasons: ends.map((card, at) => `第${at ? '二' : '一'}条路走到${titleOf(card)}：${card.says.core}`),
      marks: ends.map((card) => placed.indexOf(card)),
    })
  }
  const { tone, core, timing = '' } = last.says
  return answerCards(question, {
    tone,
    reasons:
      now === last
        ? [`${placeOf(last)}${titleOf(last)}：${core}`]
        : [
            `从${placeOf(now)}${titleOf(now)}走到${placeOf(last)}${titleOf(last)}：${courses[now.says.tone][tone]}`,
            core,
          ],
    time: timing,
    marks: [...new Set([now, last])].map((card) => placed.indexOf(card)),
  })
}

const placeOf = ({ positionName }: PlacedCard) => (positionName ? `“${positionName}”的` : '')

// ---- What the cards have in common ----

const quoted = (names: string[]) => names.map((name) => `“${name}”`).join('')

/** More of them name no place: the sentence would become a list. */
const fewPlaces = 3

function tellReversed(placed: PlacedCard[]): string {
  if (placed.length === 1) return ''
  const reversed = placed.filter(({ isReversed }) => isReversed)
  if (!reversed.length) return '没有逆位，事情都在明面上。'
  if (reversed.length === placed.length) return '全是逆位，适合收拾旧事，新的先不急着开。'
  const count = `${placed.length}张里有${reversed.length}张逆位`
  if (reversed.length * 2 > placed.length) return `${count}，阻力多半在自己这一头。`
  if (reversed.length > fewPlaces) return `${count}，有顺有不顺。`
  const places = reversed.map(({ positionName }) => positionName).filter(Boolean)
  return places.length ? `${count}，不顺的地方在${quoted(places)}。` : `${count}，大体通畅。`
}

function tellMajor(placed: PlacedCard[]): string {
  const major = placed.filter(({ card }) => card.arcana === 'major')
  if (placed.length === 1)
    return major.length
      ? '这是一张大牌，说的是一段路的走向。'
      : '这是一张小牌，说的是日常里的事，自己能调整。'
  if (!major.length) return '没有大牌，说的都是日常里的事，自己能调整。'
  if (major.length * 2 > placed.length) return '大牌过半，这件事对你往后影响不小。'
  return `大牌落在${listed(major.map(({ card, positionName }) => (positionName ? `“${positionName}”（${card.name}）` : card.name)))}，重头戏在那里。`
}

const suitSenses: Record<TarotSuit, { is: string; most: string; none: string }> = {
  wands: { is: '干劲', most: '成不成要看肯不肯出力', none: '缺的是动力' },
  cups: { is: '感情', most: '起作用的是心情和关系', none: '感情的分量不重' },
  swords: { is: '头脑', most: '关键在怎么想、怎么说', none: '有些话还没说开' },
  pentacles: { is: '实际条件', most: '离不开钱和时间', none: '钱和时间还没算进去' },
}

/** From so many small cards on, a missing suit says something. */
const enoughToMiss = 5

function tellSuits(placed: PlacedCard[]): string {
  const count = (suit: TarotSuit) => placed.filter(({ card }) => card.suit === suit).length
  const counts = tarotSuits.map((suit) => ({ suit, count: count(suit) }))
  const most = Math.max(...counts.map((each) => each.count))
  if (!most) return ''
  const leading = counts.filter((each) => each.count === most).map(({ suit }) => suit)
  const total = counts.reduce((sum, each) => sum + each.count, 0)
  const missing = total < enoughToMiss ? [] : counts.filter((each) => !each.count)
  const [first] = leading
  const told =
    total === 1
      ? `${suitNames[first!]}管的是${suitSenses[first!].is}：${suitSenses[first!].most}。`
      : leading.length === 1
        ? `${suitNames[first!]}最多，${suitSenses[first!].most}。`
        : `${listed(leading.map((suit) => suitNames[suit]))}一样多，${listed(leading.map((suit) => suitSenses[suit].is))}都要顾到。`
  return told + missing.map(({ suit }) => `没有${suitNames[suit]}，${suitSenses[suit].none}。`).join('')
}

const counted = ['', '', '两', '三', '四']

/** Upright cards alone count. The greatest groups come first. */
function tellRepeated(placed: PlacedCard[]): string {
  const upright = placed.filter(({ isReversed }) => !isReversed)
  return Object.keys(repeatedRanks)
    .map((rank) => ({ rank, count: upright.filter(({ card }) => card.rank === rank).length }))
    .filter(({ count }) => count > 1)
    .sort((a, b) => b.count - a.count)
    .map(({ rank, count }) => `${counted[count]}张${rankNames[rank]}：${repeatedRanks[rank]![count - 2]}。`)
    .join('')
}

const tempers: Record<TarotSuit | '', string> = {
  wands: '凭一股热劲',
  cups: '凭感觉',
  swords: '讲道理',
  pentacles: '看实际',
  '': '心思在人生大事上',
}

function tellTwoPeople(me: PlacedCard | undefined, other: PlacedCard | undefined): string {
  if (!me || !other) return ''
  const [mine, theirs] = [me.card.suit, other.card.suit]
  return mine === theirs
    ? `你和对方都${tempers[mine]}，彼此好懂，也容易一起想偏。`
    : `你${tempers[mine]}，对方${tempers[theirs]}，看事情的角度不同。`
}
