import { expect, test } from 'vitest'
import { sunArcPosition } from './sun-arc'

const suns = [
  ['05:59', { visible: false, left: 10, top: 68 }],
  ['06:00', { visible: true, left: 10, top: 68 }],
  ['12:00', { visible: true, left: 50, top: 20 }],
  ['18:00', { visible: false, left: 10, top: 68 }],
  ['', { visible: false, left: 10, top: 68 }],
] as const
for (const [time, place] of suns)
  test(`the sun at ${time || 'no time'}`, () => expect(sunArcPosition(time)).toEqual(place))
