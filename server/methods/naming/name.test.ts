import { expect, test } from 'vitest'
import { charsOf, fiveNumbers, nameHexagram, readChars, readName } from './name'
import { luckOfNumber } from './number-luck'
import { soundOf } from './sound'
import { fitOf } from './zodiac'

/** As articles on names print them: 天, 人, 地, 外, 总. A dash where they don't say. */
const printedNumbers = `
李静 8 23 17 2 23
莫小贝 14 16 10 8 23
司徒梅 15 21 12 6 26
诸葛浩宇 31 26 17 22 48
王磊 5 19 16 2 19
刘德华 - 30 29 15 44
刘江海 16 22 18 12 33
司马懿 15 32 23 6 37
司马光 15 16 7 - -
东方长红 - 12 17 - 29
王炳炎 - 13 - - -
欧阳明 32 - - - -
丁明 3 - - - -
田明 6 - - - -
周明 9 - - - -
王大为 - 7 - - -
李仁 - - 5 - -
李舒 - - 13 - -
司马相如 - 19 - - -
`

test.each(printedNumbers.trim().split('\n'))('the five numbers of %s', (row) => {
  const [fullName, ...printed] = row.split(' ')
  const { heaven, person, earth, outer, total } = fiveNumbers(readName(fullName!))
  const found = [heaven, person, earth, outer, total]
  expect(found.map((number, at) => (printed[at] === '-' ? '-' : String(number)))).toEqual(printed)
})

test('surnames are read as lists of those that people get wrong say', () => {
  const printed = `仇qiú 单shàn 朴piáo 区ōu 查zhā 繁pó 瞿qú 员yùn 能nài 阚kàn 都dū 乜niè 缪miào 句gōu 任rén 要yāo 华huà 过guō
    应yīng 曲qū 訾zī 哈hǎ 谌chén 解xiè 盖gě 折shé 召shào 燕yān 逄páng 曾zēng 纪jǐ 万俟mòqí 单于chányú 澹台tántái 拓跋tuòbá 尉迟yùchí`
  const surnames = [...printed.matchAll(/(\p{Script=Han}+)(\S+)/gu)]
  expect(surnames.length).toBeGreaterThan(30)
  for (const [whole, surname] of surnames) {
    const reading = readName(`${surname}明`).surname.map((char) => char.reading)
    expect(`${surname}${reading.join('')}`).toBe(whole)
  }
})

test.each([
  ['欧阳', '欧', '阳'],
  ['欧阳娜', '欧阳', '娜'],
  ['钟离明', '钟离', '明'],
  ['张三', '张', '三'],
])('%s is a %s', (fullName, surname, given) => {
  const name = readName(fullName)
  expect([name.surname, name.given].map((chars) => chars.map(({ char }) => char).join(''))).toEqual([
    surname,
    given,
  ])
})

test.each(['', '张', 'Tom', '张🐎', '张 三'])('%j is no whole name', (text) =>
  expect(() => readName(text)).toThrow(/姓名|汉字/),
)

test.each([
  ['王朝阳', 'wáng zhāo yáng'],
  ['宁宁', 'nìng níng'],
  ['欧阳少川', 'ōu yáng shào chuān'],
])('%s is called %s', (fullName, reading) =>
  expect(
    charsOf(readName(fullName))
      .map((char) => char.reading)
      .join(' '),
  ).toBe(reading),
)

test('the hexagram of 天地人 is 豫, as the book casts it', () =>
  expect(nameHexagram(readName('天地人')).name).toBe('雷地豫'))

test('the numbers from 1 to 81 have the luck that most books give them', () => {
  const numbers = Array.from({ length: 81 }, (_, at) => luckOfNumber(at + 1))
  const having = (luck: string) =>
    numbers
      .filter((each) => each.luck === luck)
      .map(({ number }) => number)
      .join(' ')
  expect(having('吉')).toBe(
    '1 3 5 6 7 8 11 13 15 16 18 21 23 24 25 31 32 33 35 37 39 41 45 47 48 52 57 63 65 67 68 81',
  )
  expect(having('半吉')).toBe('17 29 30 38 40 50 51 55 58 61 71 72 73 75 78')
  expect([0, 82, 161, 162].map((number) => luckOfNumber(number).number)).toEqual([80, 2, 81, 2])
})

test.each([
  ['王得臣', /阳平，念起来没有起伏/],
  ['李守信', /全是仄声/],
  ['夏亚一', /“亚”和“一”声母相同/],
  ['张昌商', /“昌”和“商”韵母相同/],
])('what is said against the sound of %s', (fullName, fault) =>
  expect(soundOf(readChars(fullName)).issues.join()).toMatch(fault),
)

test('启知 doesn’t rhyme, though both syllables end in the letter i, and 史知 does', () =>
  expect(['启知', '史知'].map((name) => soundOf(readChars(name)).issues.join().includes('韵母相同'))).toEqual(
    [false, true],
  ))

test('宋兆年 sounds better than 宋兆盛', () =>
  expect(soundOf(readChars('宋兆年')).score).toBeGreaterThan(soundOf(readChars('宋兆盛')).score))

test.each([
  // 沐 has water, which a dragon loves; 戌 is its enemy.
  ['沐', '辰', 'good'],
  ['成', '辰', 'bad'],
  // 阝 is a snake on the right, and none on the left.
  ['郁', '亥', 'bad'],
  ['萱', '未', 'good'],
])('%s for a child of the year %s is %s', (char, branch, expected) => {
  const { good, bad } = fitOf(readChars(char)[0]!, branch)
  expect(good.length > bad.length ? 'good' : 'bad').toBe(expected)
})
