import { expect, test } from 'vitest'
import { birthTextOf, newPerson, personText, readMatchPerson, shownHint, type MatchPerson } from './person'

const born: MatchPerson = {
  ...newPerson('female'),
  name: '林女士',
  role: '女儿',
  date: { year: 1990, month: 5, day: 6 },
  clock: { hour: 8, minute: 30 },
  birthTime: '1990年5月6日 08:30',
}

test('the match tells an hour that is known, and owns up to one that isn’t', () => {
  expect([birthTextOf(born), shownHint(born)]).toEqual(['1990年5月6日 08:30', ''])
  const hourless = { ...born, clock: null, birthTime: '1990年5月6日 12:00' }
  expect(birthTextOf(hourless)).toBe('1990年5月6日（时辰不详，不比时柱）')
})

test('the form’s address brings a person back after a reload', () => {
  for (const person of [born, { ...born, clock: null }, newPerson('male')])
    expect(readMatchPerson(personText(person))).toEqual({ ...person, birthTime: '' })
  expect(readMatchPerson('[1]')).toBeNull()
})
