import { browserRuntime, mayOpen } from '../browser/runtime'
import type { Runtime, SystemInfo } from '../runtime'
import { bridge } from './bridge'

const plugin = () => import('@capacitor/app')

export function shellRuntime(): Runtime {
  const web = browserRuntime()
  // Asked at once, since callers want it without waiting.
  const known: Partial<SystemInfo> = { platform: bridge().getPlatform(), model: '' }
  const asked = (async () => {
    const { App } = await plugin()
    const shell = await App.getInfo()
    known.shellVersion = shell.version
    return shell
  })()
  return {
    ...web,
    isWebPage: () => false,
    systemInfo: () => ({ ...web.systemInfo(), ...known }),
    async readDevice() {
      const { Device } = await import('@capacitor/device')
      const { operatingSystem, osVersion, model } = await Device.getInfo()
      const name = operatingSystem === 'ios' ? 'iOS' : 'Android'
      Object.assign(known, { system: `${name} ${osVersion}`, model })
    },
    versionCode: async () => Number((await asked).build) || 0,
    quit() {
      // An iPhone's app can't end itself.
      if (known.platform !== 'android') return false
      void plugin().then(({ App }) => App.exitApp())
      return true
    },
    async openExternal(url) {
      if (!mayOpen(url)) return false
      if (!url.startsWith('http')) return web.openExternal(url)
      const { Browser } = await import('@capacitor/browser')
      return Browser.open({ url }).then(
        () => true,
        () => false,
      )
    },
    onOpenedWith(listener) {
      const handle = plugin().then(async ({ App }) => {
        const added = await App.addListener('appUrlOpen', ({ url }) => listener(url))
        // Android tells the address that started the app only when asked, and again after each reload of the page.
        const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
        const started = known.platform === 'android' && visit?.type !== 'reload'
        const launch = started ? await App.getLaunchUrl() : undefined
        if (launch?.url) listener(launch.url)
        return added
      })
      return () => void handle.then((added) => added.remove())
    },
  }
}
