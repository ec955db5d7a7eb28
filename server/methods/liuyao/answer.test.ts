// @vitest-environment node
import { expect, test } from 'vitest'
import type { Answer } from '../../../contracts/answer.ts'
import { momentAt } from '../../calendar/moment.ts'
import { fourPillars } from '../../calendar/pillars.ts'
import { castByTime } from '../../classics/hexagram-cast.ts'
import { payloadOf, printedCasts } from './printed-casts.ts'
import { readCast } from './cast.ts'
import { buildReading } from './reading.ts'

const castAt = (ms: number) => {
  const moment = momentAt(ms)
  return { ...castByTime(moment), pillars: fourPillars(moment), at: moment }
}

// The books' casts with their ends, in today's words. A book reasons by more than its rules now and then: by the year,
// or after it knew the end. A change that loses some has made the answers worse.
test.each([
  ['增删卜易', 12],
  ['卜筮正宗', 6],
  ['易冒', 8],
])('%s: no more than %i of its casts are answered against their end', (book, most) => {
  const contrary = printedCasts.filter((cast) => {
    if (cast.book !== book) return false
    const { answer } = buildReading(readCast(payloadOf(cast)), cast.matter, cast.gender)
    return Math.sign(answer!.grade) === (cast.wasGood ? -1 : 1)
  })
  expect(contrary.length).toBeLessThanOrEqual(most)
})

test.each([
  ['美国签证能过吗', '文书', /文书/],
  ['我的房子今年能卖掉吗', '买卖', /这笔钱/],
  ['面试结果什么时候有消息', '消息', /消息/],
  ['老公今晚回家吗', '行人', /老公/],
])('%s is answered by its own line', (question, kind, stands) => {
  const { answer } = buildReading(castAt(Date.UTC(2026, 4, 11, 17, 14)), question, 'female')
  expect(answer).toMatchObject({ kind, marks: [{ word: expect.stringMatching(stands) as string }] })
})

test('no answer holds two reasons both ways without saying so', () => {
  const faults: [string, Answer][] = []
  for (let round = 0; round < 400; round += 1)
    for (const question of [
      '手机丢了能找回吗',
      '面试能过吗',
      '妈妈的病什么时候好',
      '周末会下雨吗',
      '这件事能成吗',
    ]) {
      const { answer } = buildReading(castAt(Date.UTC(2020, 0, 1) + round * 8_765 * 97_003), question, 'male')
      const { grade, reasons, time, verdict } = answer!
      const isWhole = reasons.length > 0 && reasons.length <= 3 && new Set(reasons).size === reasons.length
      const hasNoHope =
        grade >= 0 || answer!.kind === '天气' || (!time && !/不过/.test(reasons.slice(1).join('')))
      if (!isWhole || !hasNoHope || /undefined/.test(verdict + reasons.join('') + time))
        faults.push([question, answer!])
    }
  expect(faults.slice(0, 3)).toEqual([])
})

test('nothing asked, nothing answered', () => {
  expect(buildReading(castAt(Date.UTC(2026, 0, 3)), ' ', '').answer).toBeNull()
})
