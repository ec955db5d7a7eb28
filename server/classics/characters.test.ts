import { expect, test } from 'vitest'
import { characterOf, soundsOf } from './characters'

const each = (text: string, read: (char: string) => unknown) => [...text].map(read).join(' ')

test('strokes of names are those that naming books print', () => {
  expect(each('沛惟玛狈禧脯陛邵过酒艾袒荣莹陈曾葛静懿', (char) => characterOf(char)!.kangxi)).toBe(
    '8 12 15 11 17 13 15 12 16 10 8 11 14 15 16 12 15 16 22',
  )
  expect(each('一四五九十', (char) => characterOf(char)!.kangxi)).toBe('1 4 5 9 10')
  expect(each('于余范后郁党涂采朴', (char) => characterOf(char)!.old)).toBe('于 余 范 后 郁 党 涂 采 朴')
  // Neither 裡 鬥 醜 徵 鹹 nor 幹 種 闢 衝.
  expect(each('里斗丑征咸干种辟冲', (char) => characterOf(char)!.kangxi)).toBe('7 4 4 8 9 3 9 13 8')
})

test('strokes of casts are those of the characters as written today', () =>
  expect(each('天地人陈马过国龙', (char) => characterOf(char)!.strokes)).toBe('4 6 2 7 3 6 8 5'))

test('elements are those that people know from naming books', () =>
  expect(each('浩宇泽欣诗', (char) => characterOf(char)!.element)).toBe('水 土 水 木 金'))

test.each([
  ['渊', '水米'],
  ['鹤', '冖隹鸟'],
  ['雨', ''],
  ['骏', '马'],
  ['琪', '王'],
  ['德', '心'],
  ['宜', '宀'],
  ['轩', ''],
  ['柏', '木'],
  ['弈', ''],
  ['蕙', '艹心'],
])('the parts of %s', (char, parts) => expect(characterOf(char)!.parts.join('')).toBe(parts))

test.each(['a', '，', '🐎', '㐀', ''])('%j is none of the characters', (char) =>
  expect(characterOf(char)).toBeUndefined(),
)

test.each([
  ['解晓东', 'xiè xiǎo dōng'],
  ['万俟雪', 'mò qí xuě'],
  ['单乐宁', 'shàn lè níng'],
  ['张率', 'zhāng shuài'],
  ['李都明', 'lǐ dū míng'],
  ['乐一华', 'yuè yī huá'],
])('%s is read as a name', (name, reading) =>
  expect(
    soundsOf(name)
      .map((sound) => sound.reading)
      .join(' '),
  ).toBe(reading),
)
