import { expect, test } from 'vitest'
import { allFeatures, filterVisibleTools, isNewTool } from './tools'

const hidden = (switches: Record<string, boolean>) => {
  const shown = filterVisibleTools(allFeatures, switches)
  return allFeatures.filter((tool) => !shown.includes(tool)).map(({ id }) => id)
}

test('a tool shows unless it is switched off, and the star chart only when it is switched on', () => {
  expect(hidden({})).toEqual(['astrology'])
  expect(hidden({ astrology: true, tieban: false })).toEqual(['tieban'])
})

const starChartMoments = [
  ['2026-10-22T15:59:59Z', false],
  ['2026-10-22T16:00:00Z', true],
  ['2026-11-05T15:59:59Z', true],
  ['2026-11-05T16:00:00Z', false],
] as const
for (const [moment, isNew] of starChartMoments)
  test(`the star chart is ${isNew ? '' : 'not '}new at ${moment}, counted from midnight in Beijing`, () => {
    expect(isNewTool('astrology', Date.parse(moment))).toBe(isNew)
    expect(isNewTool('bazi', Date.parse(moment))).toBe(false)
  })
