import { expect, test } from 'vitest'
import { newPhone, openApp } from './support/phone'

/** The classes of the document in each look. */
const looks = [
  'default',
  'default dark-mode',
  'theme-mech',
  'theme-mech dark-mode',
  'theme-oriental',
  'theme-starlight',
]

/** Who writes on what. */
const pairs = [
  ...['text-primary', 'text-secondary', 'text-tertiary', 'accent'].flatMap((ink) =>
    ['page-bg', 'surface', 'surface-muted', 'surface-raised'].map((ground) => [
      `theme-${ink}`,
      `theme-${ground}`,
    ]),
  ),
  ...['success', 'warning', 'pending', 'danger', 'info', 'gold-bright'].flatMap((ink) =>
    ['page-bg', 'surface', 'surface-raised', 'accent-soft'].map((ground) => [
      `color-${ink}`,
      `theme-${ground}`,
    ]),
  ),
  ...['wood', 'fire', 'earth', 'metal', 'water'].flatMap((ink) =>
    ['page-bg', 'surface', 'accent-soft'].map((ground) => [`chart-${ink}`, `theme-${ground}`]),
  ),
  ['theme-accent', 'theme-accent-soft'],
  ['theme-on-accent', 'theme-accent'],
  ['theme-bar-ink', 'theme-bar-bg'],
  ['theme-tab-ink', 'theme-bar-bg'],
  ['theme-tab-selected', 'theme-bar-bg'],
  ['control-ink', 'control-bg'],
  ['control-on-primary', 'control-primary'],
  ['control-on-primary', 'control-primary-pressed'],
  ['control-disabled-ink', 'control-disabled'],
  ['control-danger-ink', 'control-danger'],
]

test('every text can be read in every theme', async () => {
  const page = await openApp()
  const faint: Record<string, string[]> = {}
  for (const look of looks) {
    await page.evaluate((classes) => (document.documentElement.className = classes), look)
    faint[look] = await page.evaluate(faintPairs, pairs)
  }
  expect(faint).toEqual(Object.fromEntries(looks.map((look) => [look, []])))
})

for (const [theme, icons] of [
  [1, 0],
  [3, 4],
] as const)
  test(`the four tabs are there under theme ${theme}, ${icons ? 'with' : 'without'} icons`, async () => {
    const phone = await newPhone()
    await phone.addInitScript((index) => localStorage.setItem('selectedTheme', String(index)), theme)
    const page = await openApp('', phone)
    const bar = page.getByRole('navigation')
    await expect.poll(() => bar.getByRole('button').allInnerTexts()).toEqual(['排盘', '文创', '解忧', '我的'])
    expect(await bar.locator('svg:visible').count()).toBe(icons)
  })

/** Pairs below the contrast that WCAG asks of small text, measured on what the browser really paints. */
function faintPairs(wanted: string[][]): string[] {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = 1
  const pen = canvas.getContext('2d', { willReadFrequently: true })!
  const valueOf = (role: string) => getComputedStyle(document.documentElement).getPropertyValue(`--${role}`)
  // A gradient counts with each of its colours.
  const colorsOf = (role: string) => valueOf(role).match(/#[\da-f]+|rgba?\([^)]*\)/gi) ?? []
  const paint = (colors: string[]) => {
    for (const color of colors) {
      pen.fillStyle = color
      pen.fillRect(0, 0, 1, 1)
    }
    const [red, green, blue] = [...pen.getImageData(0, 0, 1, 1).data].map((value) => {
      const part = value / 255
      return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
    })
    return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
  }
  const page = colorsOf('theme-page-bg')
  const unknown = wanted.flat().filter((role) => !colorsOf(role).length)
  if (unknown.length) return unknown.map((role) => `${role} has no colour`)
  return wanted.flatMap(([ink, ground]) =>
    colorsOf(ground!).flatMap((below) => {
      const [dim, bright] = [paint([...page, below]), paint([...page, below, ...colorsOf(ink!)])].sort(
        (a, b) => a - b,
      )
      const contrast = (bright! + 0.05) / (dim! + 0.05)
      return contrast >= 4.5 ? [] : [`${ink} on ${ground} (${below}): ${contrast.toFixed(2)}`]
    }),
  )
}
