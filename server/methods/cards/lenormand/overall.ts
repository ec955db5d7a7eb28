import type { Answer, QuestionKind } from '../../../../contracts/answer.ts'
import type { LenormandReadingAnswer, LenormandTopic } from '../../../../contracts/cards.ts'
import { readQuestion } from '../../../questions/question.ts'
import { answerCards } from '../answer-cards.ts'
import type { DeckCard } from './deck.ts'
import { isPerson, tellPair } from './pairs.ts'

interface PlacedCard extends DeckCard {
  positionName: string
}
type Overall = LenormandReadingAnswer['overall'][string]
type Polarity = DeckCard['texts']['polarity']

/** By the way there, and by the card at its end. */
const courses: Record<Polarity, Record<Polarity, string>> = {
  1: {
    1: '{一路}顺手，收尾也好',
    0: '{一路}顺手，收尾看你怎么接',
    [-1]: '前面都顺，最后一关要费劲',
  },
  0: {
    1: '有顺有逆，收在好处',
    0: '有顺有逆，还没有定',
    [-1]: '有顺有逆，末了要当心',
  },
  [-1]: {
    1: '前面难走，走到头是好的',
    0: '前面难走，后面松一口气',
    [-1]: '{一路}不轻松',
  },
}

const topics = {
  love: { name: '感情', cards: ['heart', 'ring'] },
  work: { name: '工作', cards: ['anchor', 'tower'] },
  money: { name: '钱', cards: ['fish', 'bear'] },
}

const polarityOf = ({ texts }: DeckCard) => texts.polarity
const isGood = (card: DeckCard) => polarityOf(card) > 0
const isHard = (card: DeckCard) => polarityOf(card) < 0

const titleOf = ({ cn, positionName }: PlacedCard) => (positionName ? `“${positionName}”的${cn}` : cn)

/** Names the cards and leaves it to them what they say: each stands below with its own words. */
const row = (label: string, cards: PlacedCard[]) =>
  cards.length ? [{ label, value: cards.map(titleOf).join('、') }] : []

function courseOf(cards: PlacedCard[]): string {
  const before = cards.slice(0, -1)
  const way = Math.sign(before.reduce((sum, card) => sum + polarityOf(card), 0)) as Polarity
  // Nobody who looks at a hard card reads that all goes well.
  const isWhole = before.every((card) => polarityOf(card) * way >= 0)
  return courses[way][polarityOf(cards.at(-1)!)].replace('{一路}', isWhole ? '一路' : '大体')
}

/** The cards that stand for a topic, when they were drawn; else "". */
function focusOf(cards: PlacedCard[], topic: keyof typeof topics): string {
  const own = cards.filter(({ id }) => topics[topic].cards.includes(id))
  return own.length ? `${own.map(({ cn }) => `“${cn}”`).join('')}在牌里，正说到${topics[topic].name}。` : ''
}

/** What the sentences of a card are about. */
const speaksOf = new Set<QuestionKind | undefined>([
  ...(['感情', '工作', '求财', '生意', '讨债', '借钱', '家人', '运势', '其他'] as const),
])

/** The answer for whoever typed a question; on the tab of people the cards say themselves who it is. */
export function answerRow(cards: PlacedCard[], question: string, topic: LenormandTopic): Answer | null {
  const last = cards.at(-1)!
  const isPersonAsked = topic === 'person' && !/靠谱/.test(question)
  // What a card says of life in general is no reason for a lost key or a match.
  const isElsewhere = cards.length > 1 && !speaksOf.has(readQuestion(question)?.kind)
  const says =
    topic === 'love' || topic === 'work' || topic === 'money' ? last.texts[topic] : last.texts.verdict
  return answerCards(question, {
    tone: polarityOf(last),
    verdict: isPersonAsked ? overallOf(cards, topic).person.verdict : undefined,
    time: topic === 'timing' ? last.texts.timing : '',
    reasons: [
      ...(cards.length > 1 ? [`${titleOf(last)}收尾：${courseOf(cards)}`] : []),
      ...(isElsewhere || topic === 'person' ? [] : [cards.length > 1 ? says : `${titleOf(last)}：${says}`]),
    ],
    marks: [cards.length - 1],
  })
}

/** What the row says as a whole. Its middle card is the theme, its last one the outcome; `asked` is what it is about. */
export function overallOf(cards: PlacedCard[], asked?: LenormandTopic): Record<LenormandTopic, Overall> {
  const first = cards[0]!
  const last = cards.at(-1)!
  const centre = cards[Math.floor(cards.length / 2)]!
  const good = cards.filter(isGood)
  const hard = cards.filter(isHard)
  /** What is in the way comes first. */
  const guide = hard[0] ?? last

  const topic = (key: keyof typeof topics): Overall => {
    const focus = focusOf(cards, key) || (key === asked ? '' : `${topics[key].name}不是这副牌的重头。`)
    return {
      verdict: focus + last.texts[key],
      rows: [...row('帮得上', good), ...row('要留心', hard)],
    }
  }

  return {
    overview: {
      verdict: `${courseOf(cards)}。${last.texts.meaning}`,
      rows: [
        ...(centre === last ? [] : [{ label: '主题', value: centre.texts.meaning }]),
        // The two ends of a row hold it together.
        ...(cards.length > 2
          ? [{ label: '首尾', value: `${tellPair(first, last)}（${first.cn} + ${last.cn}）` }]
          : []),
        { label: '先做什么', value: `${guide.texts.do[0]}（${titleOf(guide)}）` },
      ],
    },
    love: topic('love'),
    work: topic('work'),
    money: topic('money'),
    person: {
      verdict: `这件事里的主角${isPerson(centre) ? '就是' : '，像'}${centre.texts.people}。`,
      rows: [...row('会帮你的', good), ...row('要留神的', hard)],
    },
    timing: { verdict: last.texts.timing, rows: [] },
  }
}
