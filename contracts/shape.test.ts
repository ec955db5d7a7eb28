import { expect, test } from 'vitest'
import { number } from './read.ts'
import { many, members, needed, words } from './shape.ts'

test('only what a page can’t do without stops it, and is named', () => {
  const read = members({ name: words, lessons: many(members({ lessonId: needed(number) })) })
  expect(read({ lessons: [{ lessonId: '7' }] })).toEqual({ name: '', lessons: [{ lessonId: 7 }] })
  for (const lesson of [{}, { lessonId: 'x' }, null])
    expect(() => read({ lessons: [lesson] })).toThrow('lessonId')
})
