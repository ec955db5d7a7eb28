import { App } from '@capacitor/app'
import { SystemBars, SystemBarsStyle } from '@capacitor/core'
import { pages } from '../pages'

/** Ties the phone's back key and the clock above the app to the pages. */
export function startShell(): void {
  void App.addListener('backButton', () => {
    // In the background the app keeps what was cast and typed.
    if (!pages.pressBack()) void App.minimizeApp()
  })
  const frame = document.querySelector('meta[name="theme-color"]')
  if (!frame) return

  // As high as the part of the page that lies under the phone's bar. The phone tells it late, and anew when it is turned.
  const underBar = document.createElement('div')
  underBar.style.cssText = 'position:fixed;top:0;width:1px;height:env(safe-area-inset-top);visibility:hidden'
  document.body.append(underBar)
  const follow = () => {
    // Old web views keep the page below the bar, which then has the ground of the phone's own mode.
    const style = underBar.offsetHeight
      ? styleOn(frame.getAttribute('content') ?? '')
      : SystemBarsStyle.Default
    void SystemBars.setStyle({ style }).catch(() => {})
  }
  new MutationObserver(follow).observe(frame, { attributeFilter: ['content'] })
  // It also tells the first height.
  new ResizeObserver(follow).observe(underBar)
}

/** Dark is the style for a dark ground. */
function styleOn(ground: string): SystemBarsStyle {
  // A canvas turns every way of writing a colour into #rrggbb.
  const context = document.createElement('canvas').getContext('2d')!
  context.fillStyle = ground
  const color = context.fillStyle
  const part = (at: number) => parseInt(color.slice(at, at + 2), 16)
  const isDark = part(1) * 0.299 + part(3) * 0.587 + part(5) * 0.114 < 128
  return isDark ? SystemBarsStyle.Dark : SystemBarsStyle.Light
}
