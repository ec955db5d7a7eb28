// @vitest-environment node
import { expect, test } from 'vitest'
import { cardIds } from '../../../contracts/cards.ts'
import { lenormandReading } from './lenormand/reading.ts'
import { lenormandCardById } from './lenormand/deck.ts'
import { tarotReading } from './tarot/reading.ts'
import { tarotSpreads } from './tarot/spreads.ts'

const draw = (ids: string[]) =>
  ids.map((id) => ({ id: id.replace(/^-/, ''), isReversed: id.startsWith('-') }))
const tarot = (spreadId: string, ids: string[], question = '这份工作要不要接') =>
  tarotReading({ spreadId, question, cards: draw(ids) })

test('without a question there is no answer', () => {
  expect(tarot('single', ['sun'], ' ').answer).toBeNull()
  expect(lenormandReading({ question: '', cards: draw(['sun']) }).answer).toBeNull()
})

test.each([
  ['three', ['tower', 'moon', 'sun'], 2, '可以接', [1, 2]],
  ['single', ['tower'], -2, '先别接', [0]],
  // The last card is the end of the second way, which nobody should take here.
  ['choice', ['hermit', 'star', 'sun', 'wands-4', 'swords-10'], 2, '第一条走起来更顺', [2, 4]],
])('%s with %j', (spreadId, ids, grade, verdict, marks) => {
  const { answer } = tarot(spreadId, ids)
  expect(answer).toMatchObject({ grade, marks: marks.map((at) => ({ at: String(at) })) })
  expect(answer!.verdict).toContain(verdict)
})

test('a missing child comes before all cards', () => {
  expect(tarot('single', ['sun'], '儿子离家出走了').answer!.verdict).toMatch(/110/)
})

test('cards answer what was asked, not how something else goes on', () => {
  expect(tarot('single', ['sun'], '明天会下雨吗').answer!.verdict).toContain('天晴')
  const { answer } = lenormandReading({ question: '借给同事的钱什么时候能还', cards: draw(['scythe']) })
  expect(answer).toMatchObject({ grade: -2, time: '' })
  // Nobody who speaks of ending his life reads what a card holds for him.
  expect(tarot('single', ['death'], '我不想活了').answer).toMatchObject({ grade: 0, reasons: [] })
})

test('whoever asks about somebody ill reads no card that speaks of an end', () => {
  const question = '妈妈的病什么时候好'
  for (const answer of [
    tarot('single', ['-death'], question).answer,
    lenormandReading({ question, cards: draw(['sun', 'coffin']) }).answer,
  ])
    expect(answer).toMatchObject({ reasons: ['收尾的牌沉一些，早点去看，心里也踏实。'], time: '' })
})

test('a row of cards goes well all the way only without a hard one', () => {
  const courseOf = (ids: string[]) =>
    lenormandReading({ question: '这份工作要不要接', cards: draw(ids) }).answer!.reasons[0]
  expect(courseOf(['sun', 'clover', 'stars'])).toContain('一路顺手')
  expect(courseOf(['sun', 'clover', 'heart', 'coffin', 'stars'])).toContain('大体顺手')
})

const questions = ['他还爱我吗', '什么时候能升职', '今年财运如何', '新同事是什么样的人', '钥匙丢了能找回吗']

test('whatever lies on the table, the sentence agrees with its mark and nothing is said twice', () => {
  let seed = 7
  const below = (most: number) => (seed = (seed * 48271) % 2147483647) % most
  const pick = (ids: readonly string[], count: number) => {
    const left = [...ids]
    return Array.from({ length: count }, () => left.splice(below(left.length), 1)[0]!)
  }
  for (let turn = 0; turn < 400; turn += 1) {
    const question = questions[turn % questions.length]!
    const spread = tarotSpreads[turn % tarotSpreads.length]!
    const ids = pick(cardIds.tarot, spread.cardCount).map((id) => (below(2) ? `-${id}` : id))
    const row = pick(cardIds.lenormand, 1 + below(9))
    const cast = [
      tarot(spread.id, ids, question).answer!,
      lenormandReading({ question, cards: draw(row) }).answer!,
    ]
    for (const { grade, verdict, reasons } of cast) {
      const said = `${question} ${[...ids, ...row].join(' ')}: ${verdict}`
      expect(new Set(reasons).size, said).toBe(reasons.length)
      expect(
        reasons.some((reason) => reason.includes(verdict)),
        said,
      ).toBe(false)
      if (grade > 0) expect(verdict, said).not.toMatch(/不轻松|先缓一缓|有个坎|最后一关/)
      if (grade < 0) expect(verdict, said).not.toMatch(/更顺|往前走|照着走|越往后越顺|走到头是好的/)
    }
    expect(cast[1]!.grade).toBe(2 * lenormandCardById(row.at(-1)!)!.texts.polarity)
  }
})
