import { expect, test } from 'vitest'
import type { Moment } from '../../calendar/moment.ts'
import { castTraditional } from './traditional-plate.ts'

/**
 * Casts of 奇门旨归 38, all 飞盘 by 拆补, at the beginning of the second half of each double hour: the ju, the pillars of
 * day and hour, and the palaces of 值符 and 值使, "?" where the book is silent.
 */
const casts = `
1853-10-05 16 阴4 乙巳 甲申 2 2; 1855-06-22 08 阳3 庚午 庚辰 5 1; 1876-01-13 10 阳2 庚辰 辛巳 5 1
1876-02-08 16 阳2 丙午 丙申 9 ?; 1876-02-15 06 阳8 癸丑 乙卯 7 ?; 1876-02-16 18 阳5 甲寅 癸酉 1 ?
1884-04-28 08 阳8 戊申 丙辰 6 6; 1884-04-28 06 阳8 戊申 乙卯 7 5; 1884-04-26 08 阳8 丙午 壬辰 3 ?
1884-11-20 16 阴3 甲戌 壬申 8 4; 1885-03-16 18 阳7 庚午 乙酉 6 1; 1886-10-13 12 阴3 丙午 甲午 9 9
1888-10-07 18 阴7 辛亥 丁酉 1 1; 1888-10-11 20 阴9 乙卯 丙戌 2 5; 1889-04-06 10 阳4 壬子 乙巳 3 9
1890-11-12 08 阴6 丁酉 甲辰 2 2; 1891-01-13 08 阳8 己亥 戊辰 8 3; 1892-08-28 18 阴7 壬辰 己酉 ? 7
1892-08-30 06 阴1 甲午 丁卯 ? 7; 1885-05-04 14 阳8 己未 辛未 ? 6`
for (const row of casts.trim().split(/;|\n/)) {
  const [date = '', hour, ...printed] = row.trim().split(' ')
  test(`the cast of ${date} ${hour}:00`, () => {
    const [year, month, day] = date.split('-').map(Number) as [number, number, number]
    const moment: Moment = { year, month, day, hour: Number(hour), minute: 0 }
    const cast = castTraditional(moment, { plate: 'feipan', method: 'chaibu' })
    const { isYang, ju, pillars, starAt, doorAt } = cast
    const found = [(isYang ? '阳' : '阴') + ju, pillars.day, pillars.hour, starAt, doorAt].map(String)
    expect(found.map((sign, at) => (printed[at] === '?' ? '?' : sign))).toEqual(printed)
  })
}

test('on the rotating plate 禽 travels with 芮', () => {
  const { palaces } = castTraditional(
    { year: 2026, month: 9, day: 4, hour: 10, minute: 0 },
    { plate: 'zhuanpan', method: 'chaibu' },
  )
  expect(palaces.map(({ star }) => star).filter((star) => star.includes('禽'))).toEqual(['芮禽'])
})
