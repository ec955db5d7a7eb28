// @vitest-environment node
import { expect, test } from 'vitest'
import { cardIds, readTarotCard, readTarotMeta, readTarotReading } from '../../contracts/cards.ts'
import { plainLayout, tarotSpreads } from '../methods/cards/tarot/spreads.ts'
import { compute } from './tarot.ts'

const ask = (input: object) => compute(input as Record<string, unknown>, {} as never)

/** "sun -tower": the sun upright, then the tower reversed. */
const read = (cards: string, spreadId = '', question = '') =>
  readTarotReading(
    ask({
      action: 'reading',
      spreadId,
      question,
      cards: cards.split(' ').map((card, index) => ({
        id: card.replace(/^-/, ''),
        isReversed: card.startsWith('-'),
        positionName: tarotSpreads.find(({ id }) => id === spreadId)?.positions[index]?.name ?? '',
      })),
    }),
  )

const valueOf = (rows: { label: string; value: string }[], label: string) =>
  rows.find((row) => row.label === label)?.value ?? ''

test('the deck is the whole of it, in its order', () => {
  const { cards } = readTarotMeta(ask({ action: 'meta' }))
  expect(cards.map(({ id }) => id)).toEqual(cardIds.tarot)
  const named = (index: number) => `${cards[index]!.name} ${cards[index]!.englishName}`
  expect([0, 8, 11, 21, 22, 36 + 10, 77].map(named)).toEqual([
    '愚者 The Fool',
    '力量 Strength',
    '正义 Justice',
    '世界 The World',
    '权杖一 Ace of Wands',
    '圣杯侍从 Page of Cups',
    '星币国王 King of Pentacles',
  ])
})

// What the printed handbook gives for the card, and the word by which ours has to say it.
test.each([
  ['magician', 'upright', 'skill', '手艺'],
  ['wheel', 'upright', 'luck', '运气'],
  ['hermit', 'upright', 'prudence', '看清'],
  ['world', 'upright', 'voyage, change of place', '远行'],
  ['cups-5', 'upright', 'loss, but something remains over', '剩下'],
  ['cups-6', 'upright', 'the past and memories', '回忆'],
  ['cups-5', 'reversed', 'return of a relative not seen for long', '很久没见'],
  ['swords-3', 'upright', 'absence, division', '分开'],
  ['swords-6', 'upright', 'journey by water', '船'],
  ['wands-8', 'upright', 'great haste', '很快'],
  ['wands-3', 'reversed', 'the end of troubles', '熬到头|快过去'],
  ['pentacles-8', 'upright', 'craftsmanship', '手艺'],
  ['pentacles-7', 'reversed', 'anxiety about money to be lent', '借给'],
] as const)('%s %s speaks of %s', (id, orientation, _meaning, words) => {
  const card = readTarotCard(ask({ action: 'card', id }))!
  expect(Object.values(card.practical![orientation]).join()).toMatch(new RegExp(words))
})

test('a card speaks by its place, its orientation and the question', () => {
  const { cards, interpretations } = read('sun -tower star', 'three', '什么时候结婚')
  expect(cards.map(({ name, isReversed }) => [name, isReversed])).toEqual([
    ['太阳', false],
    ['高塔', true],
    ['星星', false],
  ])
  expect(interpretations.map(({ statusLabel }) => statusLabel)).toEqual(['正位', '逆位', '正位'])
  const labels = interpretations.map(({ sections }) => sections.map(({ label }) => label))
  expect(labels[1]).toEqual(['核心', '感情', '建议', '提醒'])
  // Advice for what is over would come too late.
  expect(labels[0]).not.toContain('建议')
  expect(read('sun', 'single').interpretations[0]!.summary).not.toBe(interpretations[0]!.summary)
})

test.each([
  ['他会回来吗', true],
  ['她还会回来找我吗', true],
  ['儿子什么时候回来', false],
  ['他借的钱会还吗', false],
])('%s: love is spoken of: %s', (question, isLove) => {
  const labels = read('sun', 'single', question).interpretations[0]!.sections.map(({ label }) => label)
  expect(labels.includes('感情')).toBe(isLove)
})

test('a card drawn alone says each thing once', () => {
  const { interpretations, comprehensiveReading } = read('sun', 'single')
  const said = [...interpretations[0]!.sections, ...comprehensiveReading.rows].map(({ value }) => value)
  said.push(comprehensiveReading.verdict)
  expect(
    said.filter((text, at) => said.some((other, place) => place !== at && other.includes(text))),
  ).toEqual([])
})

test.each([
  ['two upright tens bring a change', 'cups-10 wands-10 sun', '同号相逢', '两张十：要变'],
  ['a reversed one of them counts for nothing', 'cups-10 -wands-10 sun', '同号相逢', ''],
  ['three sixes are a success', 'cups-6 wands-6 swords-6', '同号相逢', '三张六：办成'],
  ['mostly great cards are no small matter', 'sun moon cups-2', '结构主轴', '大牌过半'],
  ['the strongest suit leads', 'cups-2 cups-4 swords-7', '能量落点', '圣杯最多'],
  ['all of them reversed', '-cups-2 -moon', '牌阵气候', '全是逆位'],
])('%s', (_name, cards, label, beginning) => {
  const value = valueOf(read(cards).comprehensiveReading.rows, label)
  expect(beginning ? value.slice(0, beginning.length) : value).toBe(beginning)
})

test.each([
  ['hermit tower sun wands-4 swords-10', '第一条走起来更顺'],
  ['hermit sun tower wands-4 swords-5', '难易差不多'],
  ['hermit devil tower wands-4 swords-5', '两条都不轻松，第二条稍好'],
])('of two ways, %s: %s', (cards, verdict) =>
  expect(read(cards, 'choice').comprehensiveReading.verdict).toContain(verdict),
)

test('no card covers another, and none becomes a stamp', () => {
  const layouts = [
    ...tarotSpreads.map(({ layout, cardCount }) => ({ ...layout, cardCount })),
    ...Array.from({ length: 78 }, (_, index) => ({ ...plainLayout(index + 1), cardCount: index + 1 })),
  ]
  for (const { positions, rows, cols, cardCount } of layouts) {
    expect(new Set(positions.map(String)).size).toBe(cardCount)
    expect(cols).toBeLessThanOrEqual(4)
    for (const [row, column] of positions) expect(row <= rows && column <= cols).toBe(true)
  }
})

test.each([
  ['an unknown card', [{ id: 'joker' }]],
  ['a card drawn twice', [{ id: 'sun' }, { id: 'sun' }]],
  ['no card', []],
  ['no list', undefined],
])('%s is refused by name', (_name, cards) => {
  expect(() => ask({ action: 'reading', cards })).toThrow('cards')
})
