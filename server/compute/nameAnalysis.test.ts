import { expect, test } from 'vitest'
import { readNameAnalysis, type NameAnalysisRequest } from '../../contracts/naming/analysis.ts'
import { compute } from './nameAnalysis.ts'

// Born on 2010-03-20, a tiger.
const basic = {
  yearGan: '庚',
  yearZhi: '寅',
  monthGan: '己',
  monthZhi: '卯',
  dayGan: '己',
  dayZhi: '巳',
  timeGan: '庚',
  timeZhi: '午',
}

const analyse = (fullName: string, more: Partial<NameAnalysisRequest> = {}) =>
  readNameAnalysis(
    compute(
      {
        action: 'analyze',
        fullName,
        basic,
        yearZhi: '寅',
        birthMonth: 3,
        birthDay: 20,
        currentAge: 16,
        gender: 'female',
        birth: { year: 2010, month: 3, day: 20, hour: 12, minute: 0 },
        ...more,
      },
      {} as never,
    ),
  )

test('every number of a name says what was added up', () => {
  const { shuli, hexagram } = analyse('李静')
  const { zongGe, zong, renGe, ren, diGe, di } = shuli!
  expect([zongGe, zong.basis, renGe, ren.basis, diGe, di.basis]).toEqual([
    ...[23, '李7 + 静16', 23, '李7 + 静16'],
    ...[17, '静16 + 1'],
  ])
  // As written, 静 has two strokes less.
  expect([hexagram!.totalStrokes, hexagram!.nameStrokes]).toEqual([21, 14])
})

test('the hexagram has the surname above', () => {
  const { benMingGua: gua } = analyse('天地人').hexagram!
  expect([gua.fullName, gua.upperName, gua.upperElement, gua.lowerName, gua.lowerElement]).toEqual([
    ...['雷地豫', '震', '木', '坤', '土'],
  ])
})

test('the total is the mean of the three scores', () => {
  const { scores, totalScore, zodiac, bazi, sound } = analyse('欧阳沐晴')
  expect(Object.values(scores)).toEqual([zodiac!.totalScore, bazi!.score, sound!.score])
  expect(totalScore).toBe(Math.round((scores.zodiac + scores.bazi + scores.sound) / 3))
  expect(zodiac!.chars.map(({ char }) => char).join('')).toBe('沐晴')
})

test.each([
  // The sun reaches 0° at 17:32 UTC, on the next day in China.
  [20, 12, '双鱼座'],
  [21, 12, '白羊座'],
])('somebody born on the %i. of March is a %s', (day, hour, sign) => {
  const { constellation } = analyse('李静', { birth: { year: 2010, month: 3, day, hour, minute: 0 } })
  expect([constellation!.constellation!.name, constellation!.nayinWuxing]).toEqual([sign, '木'])
})

test('a bad part is named, with characters of the same element that have none', () => {
  // 申 is the tiger's enemy.
  const { zodiac } = analyse('李坤')
  expect(zodiac!.chars[0]!.unfavorable.map(({ reason }) => reason).join()).toMatch('与猴相冲')
  expect(zodiac!.suggestions.join()).toMatch(/“坤”若要换字，同属土/)
})

test('what is found fault with in one place is not praised in another', () => {
  // Born on 2027-01-01: everything suits but the two level tones.
  const born = {
    yearGan: '丙',
    yearZhi: '午',
    monthGan: '庚',
    monthZhi: '子',
    dayGan: '庚',
    dayZhi: '辰',
    timeGan: '丁',
    timeZhi: '亥',
  }
  const { sound, suggestions } = analyse('王曦', { basic: born, yearZhi: '午' })
  expect(sound!.issues.join()).toMatch('平声')
  expect(suggestions.join()).not.toMatch('读音都相合')
})

test('without a birth the sections about it stay away', () => {
  const { zodiac, bazi, constellation, scores, suggestions } = analyse('李静', { basic: null, yearZhi: null })
  expect([zodiac, bazi, constellation, scores.zodiac]).toEqual([null, null, null, 68])
  expect(suggestions[0]).toMatch('没有出生时间')
})

test.each(['李', 'Tom Li', '李 静', '李静静静静静静'])('%j is refused', (fullName) =>
  expect(() => analyse(fullName)).toThrow(/姓名/),
)

test.each([
  ['范统', '饭桶'],
  ['杜子腾', '肚子疼'],
  ['朱逸群', '猪一群'],
])('%s hears what people hear in it, and isn’t called good', (fullName, word) => {
  const { grade, suggestions } = analyse(fullName)
  expect(suggestions.join()).toContain(word)
  expect(['偏差', '不佳']).toContain(grade)
})

test('a good name that only begins like a word hears nothing of it', () => {
  for (const fullName of ['吴芳', '吴丽', '吴明', '吴欣怡', '吴子轩', '孙梓涵'])
    expect(analyse(fullName).suggestions.join()).not.toContain('听来像')
})
