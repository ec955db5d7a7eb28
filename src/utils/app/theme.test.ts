import { afterEach, beforeEach, expect, test } from 'vitest'
import { useFake } from '@/host/capability'
import { runtime } from '@/host/runtime'
import { safeGet } from '@/utils/storage/safe-storage'
import { applyDarkMode, selectTheme, syncPageTheme, themeState, toolNavIcon } from './theme'

const recent = 'Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 Chrome/120.0.0.0 Mobile Safari/537.36'
const old = recent.replace('120', '87')
const iphone = 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148'

let userAgent = recent
let giveBack = () => {}
beforeEach(() => {
  localStorage.clear()
  giveBack = useFake(runtime, { userAgent: () => userAgent })
})
afterEach(() => {
  giveBack()
  userAgent = recent
})

const starts = [
  ['nothing chosen', null, recent, 'theme-oriental'],
  ['nothing chosen, on a phone that names no Chrome', null, iphone, 'theme-oriental'],
  ['nothing chosen, in an old web view', null, old, 'default'],
  ['the night theme', '3', recent, 'theme-starlight'],
  ['the night theme, which an old web view cannot draw', '3', old, 'default'],
  ['the mechanical theme in an old web view', '1', old, 'theme-mech'],
  ['a theme that does not exist', '7', recent, 'theme-oriental'],
  ['a broken value', '"x"', recent, 'theme-oriental'],
] as const
for (const [name, stored, agent, theme] of starts)
  test(`the app starts in the right theme: ${name}`, () => {
    userAgent = agent
    if (stored) localStorage.setItem('selectedTheme', stored)
    syncPageTheme()
    expect(document.documentElement.dataset.theme).toBe(theme)
  })

test('dark mode shows under the first two themes alone, and waits while another is chosen', () => {
  const classes = () => [...document.documentElement.classList].sort().join(' ')
  localStorage.setItem('darkModeEnabled', '1')
  localStorage.setItem('selectedTheme', '1')
  syncPageTheme()
  expect(classes()).toBe('dark-mode theme-mech')
  selectTheme(3)
  expect(classes()).toBe('theme-starlight')
  selectTheme(0)
  expect(classes()).toBe('dark-mode')
  applyDarkMode()
  expect(classes()).toBe('')
})

test('a choice holds after a restart', () => {
  selectTheme(3)
  applyDarkMode(true)
  Object.assign(themeState, { themeIndex: 2, themeClass: 'theme-oriental', darkMode: false })
  const page = { themeIndex: 0 }
  syncPageTheme(page)
  expect([page.themeIndex, themeState.darkMode, safeGet('selectedTheme')]).toEqual([3, true, 3])
})

test('a record shows the icon of its tool in the colours of the theme', () => {
  expect(toolNavIcon('qimenChuantong', 'theme-starlight')).toBe('/static/theme-ac/c/qimen-chuantong.svg')
  expect(toolNavIcon('xunwu', 'theme-starlight')).toBe('/static/theme-ac/c/qiazhi.svg')
  expect(toolNavIcon('fortune', 'theme-oriental')).toBe('/static/theme-ac/a/nav-chart.svg')
})
