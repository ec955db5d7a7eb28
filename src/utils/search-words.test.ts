import { expect, test } from 'vitest'
import { hasWords, linePart, searchable, wordsOf } from './search-words'

const finds = (search: string, ...texts: string[]) => hasWords(searchable(...texts), wordsOf(search))

test.each([
  ['9月25日', '2026年9月25日 14:30', true],
  ['9/25', '2026-09-25', true],
  ['2026-9', '2026年9月25日', true],
  ['2026年9月', '2026/9/5 8:05', true],
  ['2026.9.25', '2026年9月25日', true],
  ['2026年', '2026-09-25', true],
  ['9月2', '2026年9月25日', false],
  ['1月5日', '2026年11月5日', false],
  ['9月5日', '2026年9月25日', false],
  ['2025年9月', '2026年9月25日', false],
  ['何 伟', '何伟', true],
  ['何伟', '何 伟', true],
  ['王丽华，财运', '王丽华 今年财运', true],
  ['１３８', '13812345678', true],
  ['INTJ', 'intj', true],
  ['王丽华 官司', '王丽华 今年财运', false],
])('%s in %s: %s', (search, text, isFound) => expect(finds(search, text)).toBe(isFound))

test('no word is put together from two texts', () => expect(finds('伟大', '何伟', '大六壬')).toBe(false))

test('a long text shows where it has the word', () => {
  const text = '今年想换个工作，又怕新公司不稳，拖到九月还是去了。'
  expect(linePart(text, ['不稳'])).toBe('…工作，又怕新公司不稳，拖到九月还是去了。')
  expect(linePart(text, ['换个'])).toBe(text)
  expect(linePart(text, ['官司'])).toBeUndefined()
})
