import { meaningLabels, type CardMeanings, type TarotReadingAnswer } from '../../../../contracts/cards.ts'
import { text } from '../../../../contracts/read.ts'
import { readDrawnCards } from '../drawn.ts'
import { aspectsOf } from '../question.ts'
import { publicCard, tarotCardById, type DeckCard } from './deck.ts'
import { answerDraw, readWhole } from './overall.ts'
import { plainLayout, tarotSpreads, type Role } from './spreads.ts'
import type { Sayings } from './texts/card-texts.ts'

/** A card where it lies. */
export interface PlacedCard {
  card: DeckCard
  says: Sayings
  isReversed: boolean
  positionName: string
  positionDescription: string
  /** Undefined in a spread that is no longer offered. */
  role: Role | undefined
}

export function tarotReading(input: Record<string, unknown>): TarotReadingAnswer {
  const question = text(input, 'question', '')
  const drawn = readDrawnCards(input, 'tarot')
  const asked = tarotSpreads.find(({ id }) => id === text(input, 'spreadId', ''))
  const spread = asked?.cardCount === drawn.length ? asked : undefined
  const placed = drawn.map(({ id, isReversed, positionName, positionDesc }, index): PlacedCard => {
    const card = tarotCardById(id)!
    const place = spread?.positions[index]
    return {
      card,
      says: isReversed ? card.texts.reversed : card.texts.upright,
      isReversed,
      positionName,
      positionDescription: positionDesc || (place?.description ?? ''),
      role: place?.role,
    }
  })
  return {
    cards: placed.map(({ card, says, isReversed, positionName, positionDescription }) => ({
      ...publicCard(card),
      isReversed,
      positionName,
      positionDescription,
      meaning: says.core,
    })),
    spread: { name: asked?.name ?? '', layout: spread?.layout ?? plainLayout(drawn.length) },
    interpretations: placed.map((each) => ({
      statusLabel: each.isReversed ? '逆位' : '正位',
      positionTitle: [each.positionName, each.positionDescription].filter(Boolean).join('：'),
      summary: tellInPlace(each),
      sections: rowsFor(each, question).map((name) => ({
        label: meaningLabels[name],
        value: each.says[name] ?? '',
      })),
    })),
    comprehensiveReading: { ...readWhole(placed, question), lead: '' },
    answer: answerDraw(placed, question),
  }
}

/** "{}" is the card. Where a hard card, or one that is both, can't follow the same words, it has its own. */
const frames: Record<Role, string | Record<Sayings['tone'], string>> = {
  key: '这件事的关键，是{}。',
  past: '把你带到这里的，是{}。',
  present: '眼前摆着的，是{}。',
  future: '接着要来的，是{}。',
  crossroads: '站在路口的你，面前是{}。',
  firstWay: '走第一条路，先碰到的是{}。',
  firstEnd: '第一条路走到后来，是{}。',
  secondWay: '走第二条路，先碰到的是{}。',
  secondEnd: '第二条路走到后来，是{}。',
  me: '你带进这段关系的，是{}。',
  other: '对方带来的，是{}。',
  bond: '把你们连在一起的，是{}。',
  block: {
    1: '你们之间没有大碍，占去心思的是{}。',
    0: '让你们一时走不近的，是{}。',
    [-1]: '卡在你们中间的，是{}。',
  },
  course: '往后走，等着你们的是{}。',
  cover: '笼罩着整件事的，是{}。',
  obstacle: {
    1: '阻力不大：横在中间的是{}，本是好事，眼下却分了你的心。',
    0: '一时绕不过去的，是{}。',
    [-1]: '真正拦路的，是{}。',
  },
  aim: {
    1: '你最想够到的，是{}。',
    0: '眼下能争到的，是{}。',
    [-1]: '压在目标上头的，是{}。',
  },
  root: '事情的底子，是{}。',
  justPast: '刚刚过去的，是{}。',
  coming: '不久会碰上的，是{}。',
  self: '你自己身上带着的，是{}。',
  surroundings: '身边的人和处境给你的，是{}。',
  hope: { 1: '你盼着的，是{}。', 0: '你又盼又怕的，是{}。', [-1]: '你担心的，是{}。' },
  outcome: '照现在的走法，最后等着你的是{}。',
}

function tellInPlace({ role, says, positionName }: PlacedCard): string {
  if (!role) return `${positionName ? `在“${positionName}”这个位置上` : '这张牌说的'}，是${says.as}。`
  const frame = frames[role]
  return (typeof frame === 'string' ? frame : frame[says.tone]).replace('{}', says.as)
}

const isOver = new Set<Role | undefined>(['past', 'root', 'justPast'])
const isInTheWay = new Set<Role | undefined>(['block', 'obstacle'])
const isAhead = new Set<Role | undefined>([
  'key',
  'future',
  'firstEnd',
  'secondEnd',
  'course',
  'coming',
  'outcome',
])
const isSomebody = new Set<Role | undefined>(['key', 'me', 'other', 'self', 'surroundings'])

const betweenTwo = new Set<Role | undefined>(['me', 'other', 'bond', 'block', 'course'])

/** What the whole reading says of the card that lies open first, right above or below it. */
const toldAsWhole: Partial<Record<Role, keyof CardMeanings>> = { key: 'core', crossroads: 'advice' }

/** Nobody can take advice for what is over, and what is in the way comes before the way round it. */
function rowsFor({ role, says }: PlacedCard, question: string): (keyof CardMeanings)[] {
  const names: (keyof CardMeanings)[] = [
    'core',
    ...aspectsOf(question, betweenTwo.has(role) ? ['love'] : undefined),
  ]
  if (isOver.has(role)) names.push('warning')
  else if (isInTheWay.has(role)) names.push('warning', 'advice')
  else names.push('advice', 'warning')
  if (isAhead.has(role) || !role) names.push('timing')
  if (isSomebody.has(role) || !role) names.push('person')
  return names.filter((name) => says[name] && !(role && toldAsWhole[role] === name))
}
