// @vitest-environment node
import { expect, test } from 'vitest'
import type { ZiweiPalace } from '../../../contracts/ziwei/chart.ts'
import { castZiwei } from './cast.ts'
import { runningAt } from './running.ts'

const branches = [...'子丑寅卯辰巳午未申酉戌亥']
const stems = [...'甲乙丙丁戊己庚辛壬癸']

function castAt(moment: string, sex: string, rules: object = {}) {
  const [birthDate, clock] = moment.split(' ')
  const [birthHour, birthMinute] = clock!.split(':')
  return castZiwei({ birthDate, birthHour, birthMinute, sex, ...rules })
}

const mainStars = ({ majorStars }: ZiweiPalace) => majorStars.map(({ name }) => name).join('')

// ---- Charts that others have published ----

test('a chart printed by another program agrees in palaces, stars, brightness, decades and small limits', () => {
  const cast = castAt('1997-04-26 02:00', '男')
  expect([cast.fiveElementsClass, cast.soulStar, cast.bodyStar]).toEqual(['金四局', '文曲', '天相'])
  expect(Object.values(cast.pillars)).toEqual(['丁丑', '甲辰', '戊戌', '癸丑'])
  expect(cast.palaces[cast.body]!.earthlyBranch).toBe('巳')
  const told = [10, 11, 0, 1].map((index) => {
    const palace = cast.palaces[index]!
    const stars = palace.majorStars.map((star) => star.name + star.brightness + star.mutagen)
    const { name, heavenlyStem, earthlyBranch, decadalRangeText, ages } = palace
    return [heavenlyStem + earthlyBranch, name, ...stars, decadalRangeText, ages[0]].join(' ')
  })
  expect(told).toEqual([
    '壬子 子女 贪狼旺 34-43 6',
    '癸丑 夫妻 天同不权 巨门不忌 24-33 7',
    '壬寅 兄弟 武曲得 天相庙 14-23 8',
    '癸卯 命宫 太阳庙 天梁庙 4-13 9',
  ])
})

type Cast = ReturnType<typeof castZiwei>
const soulPalace = ({ palaces, soul }: Cast) => palaces[soul]!
const monthOn = (cast: Cast, year: number, month: number, day: number) =>
  cast.palaces[runningAt(cast, { year, month, day }, 0).scopes.monthly!.index]!.earthlyBranch

test('the second half of a leap month runs where the next month does', () => {
  // The leap sixth month of 2025 had its 15th day on August 8.
  const cast = castAt('1997-04-26 02:00', '男')
  const [sixth, firstHalf, secondHalf, seventh] = [
    [7, 10],
    [8, 8],
    [8, 9],
    [8, 30],
  ].map(([month, day]) => monthOn(cast, 2025, month!, day!))
  expect([firstHalf, secondHalf]).toEqual([sixth, seventh])
  expect(sixth).not.toBe(seventh)
})

const published: [what: string, cast: Cast, tell: (cast: Cast) => unknown, told: unknown][] = [
  [
    'several programs on a man of 1937',
    castAt('1937-09-20 11:00', '男'),
    (cast) => [cast.fiveElementsClass, soulPalace(cast).earthlyBranch, cast.palaces[3]!.majorStars[0]!.name],
    ['金四局', '卯', '紫微'],
  ],
  [
    'another one four days older, born at midnight',
    castAt('1937-09-16 00:00', '男'),
    (cast) => [cast.fiveElementsClass, soulPalace(cast).earthlyBranch],
    ['土五局', '酉'],
  ],
  [
    'a lesson in casting by hand',
    castAt('1964-03-24 04:46', '男'),
    (cast) => soulPalace(cast).heavenlyStem + soulPalace(cast).earthlyBranch,
    '丁丑',
  ],
  [
    'an hour before midnight that belongs to the next day',
    castAt('2024-04-07 23:30', '男', { dayDivide: 'forward' }),
    (cast) => mainStars(cast.palaces[0]!),
    '武曲天相',
  ],
  [
    'the same hour, when it belongs to its own day',
    castAt('2024-04-07 23:30', '男', { dayDivide: 'current' }),
    (cast) => mainStars(cast.palaces[0]!),
    '太阳巨门',
  ],
  ['命主 by the palace', castAt('2019-04-24 02:00', '男'), ({ soulStar }) => soulStar, '文曲'],
  [
    '命主 by the year, as 中州 has it',
    castAt('2019-04-24 02:00', '男', { algorithm: 'zhongzhou' }),
    ({ soulStar }) => soulStar,
    '巨门',
  ],
  [
    'the months on both sides of New Year',
    castAt('1994-09-25 02:00', '男'),
    (cast) => monthOn(cast, 2025, 1, 16) + monthOn(cast, 2025, 2, 16),
    '酉亥',
  ],
]
for (const [what, cast, tell, told] of published)
  test(`as published: ${what}`, () => expect(tell(cast)).toEqual(told))

test('by the sun of 乌鲁木齐 the pillars have the year that had begun in Beijing twenty minutes before', () => {
  const { pillars } = castAt('1984-02-04 23:39', '男', { trueSolarTime: true, longitude: 87.6 })
  expect(Object.values(pillars)).toEqual(['甲子', '丙寅', '戊辰', '癸亥'])
})

test('a man of 壬辰 has 左辅化科, and 天府化科 with the school of 中州', () => {
  const lunar = { birthDate: '1952-12-15', birthdayType: 'lunar', birthHour: 4, sex: '男' }
  const helped = [undefined, 'zhongzhou'].map((algorithm) =>
    castZiwei({ ...lunar, algorithm })
      .palaces.flatMap(({ majorStars, minorStars }) => [...majorStars, ...minorStars])
      .find(({ mutagen }) => mutagen === '科'),
  )
  expect(helped.map((star) => star!.name)).toEqual(['左辅', '天府'])
})

// ---- Charts worked from the old verses ----

const at = (branch: string) => branches.indexOf(branch)
const branchAt = (place: number) => branches[((place % 12) + 12) % 12]!
const byVerse = (list: string, key: string) =>
  list
    .split(' ')
    .find((row) => row.startsWith(key))!
    .slice(1)

/** The year's pillar, the month that the stars count, the day, the hour from 0: all that the verses ask for. */
function chartByVerses(year: string, month: number, day: number, hour: number, sex: string) {
  const [stem, branch] = [...year] as [string, string]
  const soul = at('寅') + month - 1 - hour
  const stemOf = (place: number) =>
    stems[
      (stems.indexOf(byVerse('甲丙 乙戊 丙庚 丁壬 戊甲 己丙 庚戊 辛庚 壬壬 癸甲', stem)) +
        ((place + 22) % 12)) %
        10
    ]!

  // 纳音: stems in pairs from 1 to 5, branches in fours of 1, 2 and 3; the sum is an element.
  const pair = (stems.indexOf(stemOf(soul)) >> 1) + 1 + ([0, 0, 1, 1, 2, 2][((soul + 12) % 12) % 6]! + 1)
  const [element, number] = [
    ['木', 3],
    ['金', 4],
    ['水', 2],
    ['火', 6],
    ['土', 5],
  ][(pair - 1) % 5] as [string, number]
  const quotient = Math.ceil(day / number)
  const rest = quotient * number - day
  const emperor = at('寅') + quotient - 1 + (rest % 2 ? -rest : rest)
  const treasury = at('寅') * 2 - emperor
  const salary = at(byVerse('甲寅 乙卯 丙巳 丁午 戊巳 己午 庚申 辛酉 壬亥 癸子', stem))
  const [first, second] = byVerse(
    '甲丑未 戊丑未 庚丑未 乙子申 己子申 丙亥酉 丁亥酉 辛午寅 壬卯巳 癸卯巳',
    stem,
  )
  const trine = at(branch) % 4
  const stars: Record<string, number> = {
    紫微: emperor,
    天机: emperor - 1,
    太阳: emperor - 3,
    武曲: emperor - 4,
    天同: emperor - 5,
    廉贞: emperor - 8,
    天府: treasury,
    太阴: treasury + 1,
    贪狼: treasury + 2,
    巨门: treasury + 3,
    天相: treasury + 4,
    天梁: treasury + 5,
    七杀: treasury + 6,
    破军: treasury + 10,
    左辅: at('辰') + month - 1,
    右弼: at('戌') - month + 1,
    文昌: at('戌') - hour,
    文曲: at('辰') + hour,
    禄存: salary,
    擎羊: salary + 1,
    陀罗: salary - 1,
    天魁: at(first!),
    天钺: at(second!),
    地劫: at('亥') + hour,
    地空: at('亥') - hour,
    天马: at('寅亥申巳'[trine]!),
    火星: at('寅卯丑酉'[trine]!) + hour,
    铃星: at('戌戌卯戌'[trine]!) + hour,
  }
  const changed = byVerse(
    '甲廉破武阳 乙机梁紫阴 丙同机昌廉 丁阴同机巨 戊贪阴右机 己武贪梁曲 庚阳武阴同 辛巨阳曲昌 壬梁紫左武 癸破巨阴贪',
    stem,
  )
  const markOf = (star: string) => {
    // The verse calls these three by their second sign, which other stars have too.
    const sign = { 太阳: '阳', 太阴: '阴', 文曲: '曲' }[star]
    const known = [...changed].findIndex((each) =>
      sign ? each === sign : !'阳阴曲'.includes(each) && star.includes(each),
    )
    return known >= 0 ? '禄权科忌'[known]! : ''
  }
  const isForward = (stems.indexOf(stem) % 2 === 0) === (sex === '男')
  const firstLimit = at('戌未辰丑'[trine]!)
  return branches.map((name, place) => {
    const steps = (((isForward ? place - soul : soul - place) % 12) + 24) % 12
    const limit = (((sex === '男' ? place - firstLimit : firstLimit - place) % 12) + 12) % 12
    const here = Object.keys(stars).filter((star) => branchAt(stars[star]!) === name)
    return {
      palace: stemOf(place) + name,
      decade: `${number + steps * 10}-${number + steps * 10 + 9}`,
      smallLimit: limit + 1,
      stars: here.map((star) => star + markOf(star)).sort(),
      ...(branchAt(soul) === name && { soul: `${element}${'〇一二三四五六'[number]}局` }),
      ...(branchAt(at('寅') + month - 1 + hour) === name && { body: true }),
    }
  })
}

const charted = ({ palaces, fiveElementsClass }: Cast) =>
  palaces
    .map((palace) => ({
      palace: palace.heavenlyStem + palace.earthlyBranch,
      decade: palace.decadalRangeText,
      smallLimit: palace.ages[0],
      stars: [...palace.majorStars, ...palace.minorStars].map((star) => star.name + star.mutagen).sort(),
      ...(palace.isSoulPalace && { soul: fiveElementsClass }),
      ...(palace.isBodyBranchPalace && { body: true }),
    }))
    .sort((one, other) => at(one.palace[1]!) - at(other.palace[1]!))

/** Lunar dates as almanacs print them. */
const births: [
  moment: string,
  sex: string,
  rule: 'forward' | 'current',
  year: string,
  month: string,
  day: number,
][] = [
  ['1900-02-15 08:20', '男', 'forward', '庚子', '1', 16],
  ['1928-07-29 04:10', '男', 'forward', '戊辰', '6', 13],
  ['1943-02-04 12:00', '女', 'forward', '壬午', '12', 30],
  ['1943-02-05 12:00', '女', 'forward', '癸未', '1', 1],
  ['1956-09-12 10:30', '男', 'forward', '丙申', '8', 8],
  ['1963-10-10 14:15', '女', 'forward', '癸卯', '8', 23],
  ['1966-12-31 22:40', '男', 'forward', '丙午', '11', 20],
  ['1975-04-19 16:05', '男', 'forward', '乙卯', '3', 8],
  ['1979-01-27 23:20', '女', 'forward', '己未', '1', 1],
  ['1979-01-27 23:20', '女', 'current', '戊午', '12', 29],
  ['1984-02-01 23:59', '男', 'forward', '甲子', '1', 1],
  ['1984-02-01 23:59', '男', 'current', '癸亥', '12', 30],
  ['1984-02-02 00:00', '男', 'forward', '甲子', '1', 1],
  ['1984-12-08 06:45', '女', 'forward', '甲子', '闰10', 16],
  ['1985-06-30 18:30', '女', 'forward', '乙丑', '5', 13],
  ['1988-08-08 08:08', '男', 'forward', '戊辰', '6', 26],
  ['1991-11-11 20:20', '女', 'forward', '辛未', '10', 6],
  ['1995-10-09 02:30', '男', 'forward', '乙亥', '闰8', 15],
  ['1995-10-10 02:30', '男', 'forward', '乙亥', '闰8', 16],
  ['2000-02-04 23:30', '男', 'forward', '庚辰', '1', 1],
  ['2000-02-04 23:30', '男', 'current', '己卯', '12', 29],
  ['2001-06-06 23:10', '女', 'forward', '辛巳', '闰4', 16],
  ['2001-06-06 23:10', '女', 'current', '辛巳', '闰4', 15],
  ['2001-06-20 23:10', '男', 'forward', '辛巳', '5', 1],
  ['2001-06-20 23:10', '男', 'current', '辛巳', '闰4', 29],
  ['2008-08-08 20:08', '男', 'forward', '戊子', '7', 8],
  ['2014-10-24 13:00', '女', 'forward', '甲午', '闰9', 1],
  ['2020-06-07 11:30', '男', 'forward', '庚子', '闰4', 16],
  ['2024-02-09 22:59', '女', 'forward', '癸卯', '12', 30],
  ['2024-02-09 23:00', '女', 'forward', '甲辰', '1', 1],
  ['2025-01-28 09:00', '男', 'forward', '甲辰', '12', 29],
  ['2033-12-25 17:00', '女', 'forward', '癸丑', '闰11', 4],
]
for (const [moment, sex, dayDivide, year, month, day] of births)
  test(`by the verses: ${sex} ${moment}, ${year}年${month}月${day}日`, () => {
    const hour = (Number(moment.slice(11, 13)) + 1) >> 1
    // The second half of a leap month goes with the month after it.
    const counted = Number(month.replace('闰', '')) + (month.includes('闰') && day > 15 ? 1 : 0)
    const cast = castAt(moment, sex, { dayDivide })
    expect(charted(cast)).toEqual(chartByVerses(year, counted, day, hour % 12, sex))
  })
