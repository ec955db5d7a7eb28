import { cardIds, cardImage, type CardSpread, type LenormandCard } from '../../../../contracts/cards.ts'
import { lenormandTexts, type LenormandTexts } from './texts.ts'

export interface DeckCard extends LenormandCard {
  texts: LenormandTexts
}

function cardOf(id: string): DeckCard {
  const texts = lenormandTexts[id]!
  const [name = '', cn = '', suit = '', rank = '', emoji = ''] = texts.names.split(' ')
  return {
    id,
    name,
    cn,
    emoji,
    suit,
    rank,
    keywords: texts.keywords.split(' '),
    image: cardImage('lenormand', id),
    texts,
  }
}

const deck = new Map(cardIds.lenormand.map((id) => [id, cardOf(id)]))

export const lenormandCardById = (id: string): DeckCard | undefined => deck.get(id)

export const lenormandCards: readonly LenormandCard[] = [...deck.values()].map(
  ({ texts: _, ...card }) => card,
)

const spreadOf = (
  outline: Pick<CardSpread, 'id' | 'name' | 'tone' | 'description'>,
  positions: [name: string, description: string][],
): CardSpread => ({
  ...outline,
  cardCount: positions.length,
  positions: positions.map(([name, description]) => ({ name, description })),
})

/** All in one row: each card is read with the next. */
export const lenormandSpreads: readonly CardSpread[] = [
  spreadOf(
    { id: 'row-3', name: '三张连读', tone: 'quick', description: '一句话的问题，三张牌连成一句回答。' },
    [
      ['起因', '事情从哪里起头'],
      ['核心', '眼下说的是什么'],
      ['走向', '会落到哪里'],
    ],
  ),
  spreadOf(
    { id: 'row-5', name: '五张连读', tone: 'focus', description: '中间一张是主题，两边的牌说明它。' },
    [
      ['背景', '事情的来处'],
      ['推动', '是什么在推着走'],
      ['核心', '这件事的主题'],
      ['变化', '接着会怎么变'],
      ['结果', '会落到哪里'],
    ],
  ),
  spreadOf(
    { id: 'row-9', name: '九张长阵', tone: 'deep', description: '一件事的前后经过，从头到尾排成一行。' },
    [
      ['起点', '最早的那个原因'],
      ['铺垫', '后来添上的'],
      ['推力', '是什么在推着走'],
      ['近况', '最近的样子'],
      ['核心', '这件事的主题'],
      ['牵绊', '拉着你的是什么'],
      ['转折', '从哪里开始变'],
      ['临近', '快到面前的'],
      ['结果', '会落到哪里'],
    ],
  ),
]
