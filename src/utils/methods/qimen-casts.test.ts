import { expect, test } from 'vitest'
import { filterCasts, type CastFilter } from './qimen-casts'

const day = { year: 2026, month: 6, day: 29 }
const casts = [
  { id: 1, ...day, hour: 0, matter: '求职 ABC' },
  { id: 2, ...day, hour: 23, matter: '', dateStr: '2026年6月29日 23时40分' },
  { id: 3, ...day, hour: 1, matter: '婚姻', aiQuestion: '何时成婚' },
  { id: 4, ...day, day: 28, hour: 14, matter: '婚姻' },
]

const filters: [string, Partial<CastFilter>, number[]][] = [
  ['blanks find all', { text: '  ' }, [1, 2, 3, 4]],
  ['capitals are small letters', { text: 'abc' }, [1]],
  ['a question to the AI counts', { text: '成婚' }, [3]],
  ['a date', { date: day }, [1, 2, 3]],
  ['子 is 23 and 0 o’clock', { date: day, hour: 23 }, [1, 2]],
  [
    'a cast of 23:40 by its pillars, which are those of the next day',
    { date: { ...day, day: 30 }, hour: 0 },
    [2],
  ],
  ['丑 begins at 1', { date: day, hour: 2 }, [3]],
]
test.each(filters)('%s', (_, filter, ids) => {
  const found = filterCasts(casts, { text: '', date: null, hour: null, ...filter })
  expect(found.map(({ id }) => id)).toEqual(ids)
})
