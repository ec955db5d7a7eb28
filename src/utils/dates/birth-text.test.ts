import { expect, test } from 'vitest'
import { birthText } from './birth-text'

const day = { birthYear: 1990, birthMonth: 5, birthDay: 3 }

test('in a summer whose clocks were ahead the double hour is that of the chart', () =>
  expect(birthText({ ...day, birthHour: 23, birthMinute: 45 }, 22)).toBe('1990年5月3日 23:45（亥时）'))

test.each([
  ['a morning', { ...day, birthHour: 8, birthMinute: 30 }, '1990年5月3日 08:30（辰时）'],
  [
    'an hour that already belongs to the next day',
    { ...day, birthHour: 23, birthMinute: 0 },
    '1990年5月3日 23:00（子时）',
  ],
  ['midnight', { ...day, birthHour: 0, birthMinute: null }, '1990年5月3日 00:00（子时）'],
  ['an hour that nobody knows', { ...day, birthHour: null, birthMinute: null }, '1990年5月3日'],
  ['no date', { ...day, birthDay: null, birthHour: 8, birthMinute: 30 }, ''],
])('a birth is told with %s', (_what, birth, text) => expect(birthText(birth)).toBe(text))
