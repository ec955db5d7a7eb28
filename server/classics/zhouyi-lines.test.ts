import { expect, test } from 'vitest'
import { readLine } from './zhouyi-lines.ts'
import { hexagramNamed, hexagrams } from './zhouyi.ts'

const all = hexagrams.flatMap(({ short, lines, lineTexts }) =>
  lineTexts.map((line, at) => ({ of: short + line.name, ...readLine(lines, at) })),
)

test('each of the 384 lines has its own image', () => {
  expect(all).toHaveLength(384)
  for (const { of, image } of all) expect([of, image]).toEqual([of, expect.stringMatching(/^\p{L}.*。$/u)])
})

test('each line has a sentence of its own, in today’s words', () => {
  expect(new Set(all.map(({ plain }) => plain)).size).toBe(384)
  for (const { of, plain } of all) expect([of, plain]).toEqual([of, expect.stringMatching(/^[^。]{8,45}。$/)])
})

// One line out of its place would shift all that follow.
test.each([
  ['水天需', 5, '客人'],
  ['泽水困', 2, '蒺藜'],
  ['火泽睽', 5, '鬼车'],
  ['风泽中孚', 1, '鹤'],
  ['火水未济', 0, '狐狸'],
])('the sentence on %s, line %i, tells of its own picture', (name, at, sign) =>
  expect(readLine(hexagramNamed(name)!.lines, at).plain).toContain(sign),
)

test('a line is quoted by the name of its book', () =>
  expect(readLine(hexagramNamed('山火贲')!.lines, 4)).toEqual({
    quote: '《周易》贲卦六五：贲于丘园，束帛戋戋，吝，终吉。',
    image: '六五之吉，有喜也。',
    plain: '装点的是山坡园子，礼薄一些，有点寒酸，结果是喜事。',
  }))
