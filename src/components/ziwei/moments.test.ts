import { expect, test } from 'vitest'
import { ziweiView } from '../../../server/methods/ziwei/view.ts'
import { dayOfYear } from './moments'

// Born in a January that still belongs to the lunar year before, and read for one; in a leap month; on a leap day.
const charts = [
  ['1990-01-15', '2027-01-02'],
  ['1990-05-12', '2025-08-10'],
  ['1988-02-29', '2028-02-29'],
] as const
test.each(charts)('born on %s and read for %s, what was tapped is what the chart is read for', (born, on) => {
  const read = (horoscopeDate: string) => ziweiView({ birthDate: born, birthHour: 8, sex: 1, horoscopeDate })
  const { display, input } = read(on)
  const tapped: unknown[] = []
  const marked: unknown[] = []

  for (const year of display.decadals
    .flatMap(({ liuNianList }) => liuNianList)
    .filter((_, at) => at % 9 === 0)) {
    const day = dayOfYear(year, input)
    if (day) tapped.push(year.age)
    if (day) marked.push(read(day).horoscope!.age!.nominalAge)
  }
  const { liuYue, liuYueDays, liuRi, liuRiDays } = display.timelineData
  const pillars = [...liuYue, ...liuRi].map((text) => text.split(' ')[1])
  for (const [at, day] of [...liuYueDays, ...liuRiDays].entries()) {
    const { monthly, daily } = read(day).horoscope!
    const scope = at < liuYue.length ? monthly : daily
    tapped.push(pillars[at])
    marked.push(scope!.heavenlyStem + scope!.earthlyBranch)
  }
  expect(marked).toEqual(tapped)
})

test('nothing is asked for before the birth or after the last year of the calendar', () => {
  const birth = { birthDate: '1990-05-12', birthHour: 8, sex: 1 }
  const { display, input } = ziweiView({ ...birth, horoscopeDate: '1990-05-12' })
  const { liuYueDays, liuRiDays } = display.timelineData
  // 1990-05-12 was the 18th of the fourth month.
  expect(liuYueDays.findIndex(Boolean)).toBe(3)
  expect([liuRiDays.findIndex(Boolean), liuRiDays[17]]).toEqual([17, '1990-05-12'])
  expect(dayOfYear({ year: 2101, age: 112 }, input)).toBe('')
})
