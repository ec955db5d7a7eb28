import { reactive } from 'vue'
import { events } from '@/host/events'
import { runtime } from '@/host/runtime'
import { methodOfRecord } from '@/utils/records/record-methods'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { allFeatures } from './tools'

/**
 * Which look the app has. A theme is a class on the document's root, where `styles/tokens.css` gives the colour roles
 * their values; so every open page, sheet and bar follows at once, and nothing is told one by one.
 */

export interface ThemeOption {
  label: string
  /** The class on the root. "default" is never put there. */
  value: string
  tip: string
  /** Gives the theme's colours to a miniature. */
  previewClass: string
}

/** The place in this list is what is stored and passed around. */
export const themeOptions: readonly ThemeOption[] = [
  { label: '默认主题', value: 'default', tip: '原版排盘', previewClass: 'theme-preview-default' },
  { label: '拟物机械风', value: 'theme-mech', tip: '机械质感', previewClass: 'theme-preview-mech' },
  {
    label: '东方精品',
    value: 'theme-oriental',
    tip: '白底金韵 · 轻山水',
    previewClass: 'theme-preview-oriental',
  },
  {
    label: '星夜观测台',
    value: 'theme-starlight',
    tip: '深蓝暖金 · 月光星轨',
    previewClass: 'theme-preview-starlight',
  },
]

const defaultThemeIndex = 2

/** Of an index that was normalized. */
export const themeAt = (index: number): ThemeOption => themeOptions[index]!

/** Older web views can't draw the styles of the AC themes. */
const oldestChrome = 88

/** The theme that is on screen. Read it; `selectTheme` and `applyDarkMode` change it. */
export const themeState = reactive({
  themeIndex: defaultThemeIndex,
  themeClass: themeAt(defaultThemeIndex).value,
  darkMode: false,
})

export interface ThemeChange {
  themeIndex: number
  themeClass: string
}

export interface ApplyOptions {
  /** Keeps the choice for the next start. */
  persist?: boolean
  /** Tells the app by an event. */
  emit?: boolean
}

/** The AC themes have their own icons and serif type, and know no dark mode. */
export const isAcTheme = (themeClass: string): boolean =>
  /(^|\s)theme-(oriental|starlight)(\s|$)/.test(themeClass)

export function isThemeUsable(index: number): boolean {
  const option = themeOptions[index]
  if (!option) return false
  const chrome = /Chrome\/(\d+)/.exec(runtime.userAgent())
  return !isAcTheme(option.value) || !chrome || Number(chrome[1]) >= oldestChrome
}

export function normalizeThemeIndex(value: unknown): number {
  const index = Number.parseInt(String(value), 10)
  const wanted = themeOptions[index] ? index : defaultThemeIndex
  return isThemeUsable(wanted) ? wanted : 0
}

/** Nothing calls it yet. */
export const themeClassOf = (index: unknown): string => themeAt(normalizeThemeIndex(index)).value

export const storedThemeIndex = (): number => normalizeThemeIndex(safeGet('selectedTheme'))

export const storedDarkMode = (): boolean => [true, 'true', 1].includes(safeGet('darkModeEnabled') as never)

/** Puts the present theme on the document. */
export function applyPageTheme(): void {
  const { themeClass, darkMode } = themeState
  const root = document.documentElement
  for (const { value } of themeOptions)
    root.classList.toggle(value, value === themeClass && value !== 'default')
  root.classList.toggle('dark-mode', darkMode && !isAcTheme(themeClass))
  root.dataset.theme = themeClass
  // The browser's own frame and the phone's status bar take the colour of the title bar.
  const barColor = getComputedStyle(root).getPropertyValue('--theme-bar-bg').trim()
  if (barColor) document.querySelector('meta[name="theme-color"]')?.setAttribute('content', barColor)
}

export function selectTheme(index: unknown, { persist = true, emit = true }: ApplyOptions = {}): ThemeChange {
  const themeIndex = normalizeThemeIndex(index)
  const change = { themeIndex, themeClass: themeAt(themeIndex).value }
  Object.assign(themeState, change)
  if (persist) safeSet('selectedTheme', themeIndex)
  applyPageTheme()
  if (emit) events.emit('theme:change', change)
  return change
}

/** Anything but a yes or no turns it over. */
export function applyDarkMode(
  value?: unknown,
  { persist = true, emit = true }: ApplyOptions = {},
): { darkMode: boolean } {
  const darkMode = typeof value === 'boolean' ? value : !themeState.darkMode
  themeState.darkMode = darkMode
  if (persist) safeSet('darkModeEnabled', darkMode)
  applyPageTheme()
  if (emit) events.emit('darkMode:change', { darkMode })
  return { darkMode }
}

/** Brings the app in line with what is stored, and the page's `themeIndex` if it keeps one. Nothing calls it yet. */
export function syncPageTheme(page?: object): ThemeChange {
  themeState.darkMode = storedDarkMode()
  const change = selectTheme(storedThemeIndex(), { persist: false, emit: false })
  if (page && 'themeIndex' in page) page.themeIndex = change.themeIndex
  return change
}

const toolsWithIcon: ReadonlySet<string> = new Set(allFeatures.map(({ id }) => id))

/** Nothing calls it yet. */
export const hasThemeAcIcon = (tool: string): boolean => tool === 'fortune' || toolsWithIcon.has(tool)

export function themeAcIconPath(icon: string, themeClass: string, muted = false): string {
  const set = themeClass.includes('theme-starlight') ? 'c' : 'a'
  return `/static/theme-ac/${muted ? `muted${set.toUpperCase()}` : set}/${icon}.svg`
}

/** The icon of a record's tool; a tool without one shows the chart of the first tab. */
export function toolNavIcon(tool: string, themeClass: string): string {
  const name = toolsWithIcon.has(tool) ? tool : methodOfRecord(tool)
  return themeAcIconPath(toolsWithIcon.has(name) ? name : 'nav-chart', themeClass)
}
