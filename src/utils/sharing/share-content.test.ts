import { expect, test } from 'vitest'
import { shareableData } from './share-content'

test('a share stays within its size: an endless field is left out, and the last one that fits is the last', () => {
  // With its two quotes the text has the 30,000 characters that a field may have.
  const long = '盘'.repeat(29_998)
  const fields = Object.fromEntries(Array.from({ length: 8 }, (_, index) => [`part${index}`, long]))
  expect(Object.keys(shareableData({ endless: `${long}盘`, ...fields, last: '' }))).toEqual([
    'part0',
    'part1',
    'part2',
    'part3',
    'part4',
    'part5',
  ])
})
