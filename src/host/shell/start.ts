import { App } from '@capacitor/app'
import { StatusBar, Style } from '@capacitor/status-bar'
import { pages } from '../pages'
import { bridge } from './bridge'

/** Ties the phone's back key and status bar to the pages. */
export function startShell(): void {
  void App.addListener('backButton', () => {
    // In the background the app keeps what was cast and typed.
    if (!pages.pressBack()) void App.minimizeApp()
  })
  // By itself the bar lies over the page's title, and only an iPhone tells the page how high it is.
  if (bridge().getPlatform() === 'android')
    void StatusBar.setOverlaysWebView({ overlay: false }).catch(() => {})
  const frame = document.querySelector('meta[name="theme-color"]')
  if (!frame) return
  const follow = () => colorStatusBar(frame.getAttribute('content') ?? '')
  new MutationObserver(follow).observe(frame, { attributeFilter: ['content'] })
  follow()
}

function colorStatusBar(wanted: string): void {
  // A canvas turns every way of writing a colour into #rrggbb.
  const context = document.createElement('canvas').getContext('2d')!
  context.fillStyle = wanted
  const color = context.fillStyle
  const part = (at: number) => parseInt(color.slice(at, at + 2), 16)
  const isDark = part(1) * 0.299 + part(3) * 0.587 + part(5) * 0.114 < 128
  // An iPhone's bar is see-through: it only takes the style.
  void StatusBar.setBackgroundColor({ color }).catch(() => {})
  void StatusBar.setStyle({ style: isDark ? Style.Dark : Style.Light }).catch(() => {})
}
