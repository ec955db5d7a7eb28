import { expect, test } from 'vitest'
import { birthOfTexts, noBirth } from '@/utils/people/birth'
import { ownBirthText } from './own-birth'

const born = (time: string, date = '1990-05-03') => ({ ...noBirth(), ...birthOfTexts(date, time) })

test('in a summer whose clocks were ahead the double hour is that of the chart', () =>
  expect(ownBirthText(born('23:45'), 22)).toBe('1990年5月3日 23:45（亥时）'))

test.each([
  ['a morning', born('08:30'), '1990年5月3日 08:30（辰时）'],
  ['an hour that already belongs to the next day', born('23:00'), '1990年5月3日 23:00（子时）'],
  ['midnight', born('00:00'), '1990年5月3日 00:00（子时）'],
  ['an hour that nobody knows', born(''), '1990年5月3日'],
  ['no date', born('08:30', ''), ''],
])('a birth is told with %s', (_what, birth, text) => expect(ownBirthText(birth)).toBe(text))
