import { expect, test } from 'vitest'
import { bornOn } from '@contracts/ziwei/chart'
import { birthTextOf, readFirstPerson } from './first-person'

const born = { solarDate: '1990-05-12' }
const told: [query: string | undefined, text: string | undefined][] = [
  [JSON.stringify({ ...born, timeIndex: 0 }), '1990-05-12 子时'],
  [JSON.stringify({ ...born, timeIndex: 12 }), '1990-05-12 子时（晚子）'],
  [encodeURIComponent(JSON.stringify({ ...born, timeIndex: 7 })), '1990-05-12 未时'],
  [
    JSON.stringify({
      solarDate: '1995-05-06',
      timeIndex: 0,
      input: { birthDate: '1995-05-06', birthHour: 23, birthMinute: 30 },
    }),
    '1995-05-06 23:30',
  ],
  // An empty text is no hour, though it counts as 0 elsewhere.
  [JSON.stringify({ ...born, timeIndex: '' }), '1990-05-12 时辰未知'],
  [JSON.stringify({ ...born, timeIndex: 13 }), '1990-05-12 时辰未知'],
  [undefined, '未获取到命盘，请返回重新排盘'],
  ['[]', undefined],
  ['{"solarDate":', undefined],
]
for (const [query, text] of told)
  test(`person A of ${query} is ${text ?? 'refused'}`, () => {
    const person = readFirstPerson(query)
    expect(person ? birthTextOf(person) : undefined).toBe(text)
  })

test.each([
  ['1995-05-07', { calculationDate: '1995-05-06', calculationTime: '23:30', sunAhead: 0 }, '1995-05-06'],
  // 喀什, nearly three hours behind the clock.
  ['1990-07-01', { calculationDate: '1990-06-30', calculationTime: '22:10', sunAhead: -180 }, '1990-07-01'],
  ['1990-07-01', null, '1990-07-01'],
])('a chart that counts %s with %j is printed as %s', (counted, profile, printed) =>
  expect(bornOn(counted, profile)).toBe(printed),
)
