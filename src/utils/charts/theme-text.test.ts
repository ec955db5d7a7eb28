import { expect, test } from 'vitest'
import { themePalaces, themeTextColor } from './theme-text'

test.each([
  ['#000000', 'var(--ac-text, #000000)'],
  ['#000', 'var(--ac-text, #000)'],
  ['Black', 'var(--ac-text, Black)'],
  ['rgb( 0, 0 ,0 )', 'var(--ac-text, rgb( 0, 0 ,0 ))'],
  ['#333', '#333'],
  ['#0000001a', '#0000001a'],
  ['', ''],
  [undefined, undefined],
])('the colour %j is drawn as %j', (color, drawn) => expect(themeTextColor(color)).toBe(drawn))

test("a palace's stems and door follow the theme, and the chart itself stays as it came", () => {
  const palace = { id: 1, stemSkyList: [{ text: '甲', color: '#000' }], doorStyle: { color: '#dc2626' } }
  expect(themePalaces({ palaces: [palace] })[0]).toMatchObject({
    id: 1,
    stemSkyList: [{ text: '甲', color: 'var(--ac-text, #000)' }],
    doorStyle: { color: '#dc2626' },
  })
  expect(palace.stemSkyList[0]!.color).toBe('#000')
  expect(themePalaces(null)).toEqual([])
})
