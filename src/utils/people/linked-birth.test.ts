import { expect, test } from 'vitest'
import { birthFormUrl, readLinkedBirth, type LinkedBirth } from './linked-birth'
import { memberEditUrl, readTypedPerson } from './member-edit-url'
import { onClock } from '@/utils/dates/cast-time'
import { noBirth, type BornPerson } from './birth'

const queryOf = (url: string) => Object.fromEntries(new URLSearchParams(url.split('?')[1]))

const clock = { year: 1995, month: 5, day: 6, hour: 23, minute: 30 }
const chart: LinkedBirth = {
  name: '林 & 女士',
  gender: 'female',
  role: '女儿',
  clock,
  zoneAhead: 0,
  city: null,
  isDayUntilMidnight: false,
  assumedTime: undefined,
}

test.each<Partial<LinkedBirth>>([
  {},
  { isDayUntilMidnight: true },
  { clock: { ...clock, hour: 12, minute: 0 }, assumedTime: '12:00', role: '' },
  { zoneAhead: -780 },
  { city: { name: '乌鲁木齐', longitude: 87.6 } },
])('a chart’s birth reaches another form as it was: %j', (more) => {
  const birth = { ...chart, ...more }
  const url = birthFormUrl('ziwei/ziwei', { ...birth, clock: onClock(birth.clock, birth.zoneAhead) })
  expect(readLinkedBirth(queryOf(url))).toEqual(birth)
})

const typed: BornPerson = {
  ...noBirth(),
  name: '林女士',
  gender: 'female',
  role: '',
  date: { year: 1995, month: 5, day: 6 },
  clock: { hour: 23, minute: 30 },
  place: '乌鲁木齐',
}

test.each<[Partial<BornPerson>, Partial<BornPerson>]>([
  [{}, {}],
  [{ clock: null }, {}],
  [{ calendar: 'lunar' }, {}],
  // What a sundial or a corrected chart shows isn't the clock of that day.
  [{ clockIs: 'sun' }, { date: null, clock: null, clockIs: 'shown' }],
])('somebody typed in a form reaches the group with what is known of him: %j', (more, read) => {
  const person = { ...typed, ...more }
  const url = memberEditUrl({ id: 3, name: '家人' }, undefined, person)
  expect(readTypedPerson(queryOf(url))).toEqual({ ...person, ...read })
})
