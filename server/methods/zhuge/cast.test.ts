// @vitest-environment node
import { expect, test } from 'vitest'
import { castSign, signOf } from './cast'
import { signAt, signCount } from './signs'

test('the example of the book, and that of an article', () => {
  expect(signOf([7, 9, 12])).toBe(24)
  expect(castSign('今日好！')).toMatchObject({ chars: '今日好', number: 62 })
})

test('a whole question is counted to its last character', () => {
  const long = '这'.repeat(199)
  expect(castSign(`${long}一`)!.number).not.toBe(castSign(`${long}二`)!.number)
  expect(castSign('OK?')).toBeNull()
})

test('each sign has a text and an advice of its own', () => {
  const signs = Array.from({ length: signCount }, (_, at) => signAt(at + 1))
  expect(signs.every(({ text, modern }) => text && modern)).toBe(true)
  expect(new Set(signs.map(({ text }) => text)).size).toBe(signCount)
  // Numbers run with the book: the 62nd is the moon in the water, the 230th its last, the 231st a line of the 周易.
  expect(signs[61]).toMatchObject({ text: '深潭月，照镜影；一场空，安报信。', mark: -1 })
  expect(signs[61]!.modern).toContain('看得见，拿不到')
  expect(signs[229]!.text).toContain('玉')
  expect(signs[230]!.text).toContain('蹇卦九三')
  expect(signs[383]!.text).toContain('未济卦上九')
})
