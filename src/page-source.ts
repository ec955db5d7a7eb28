import type { Component } from 'vue'
import type { PageSource } from './host/browser/pages'
import { routeEntry, tabs } from './utils/app/route-table'
import { pause } from './utils/pause'

type PageFiles = Record<string, () => Promise<{ default: Component }>>

/** Pages for developers, such as dev/examples, which the product leaves out. */
const devFiles: PageFiles = import.meta.env.DEV ? import.meta.glob<{ default: Component }>('./dev/*.vue') : {}

/** The list of all pages names each file that they need, and grows with them: the home page does without it. */
let pageFiles: PageFiles | undefined

async function findPage(path: string) {
  // Even what has come long ago is imported only after the browser's next frame, which a tap would wait for.
  pageFiles ??= (await import('./page-files')).pageFiles
  return pageFiles[path]
}

const listDelayMs = 500

async function loadHome() {
  const home = await import('./pages/index/index.vue')
  // Before the first tap, but after what the home page itself asks for. Some engines remember that a file didn't come.
  void pause(listDelayMs).then(() => {
    if (navigator.onLine) void findPage('').catch(() => {})
  })
  return home
}

/** Tells the page stack which pages there are. */
export const pageSource: PageSource = {
  home: tabs[0].path,
  dress: (route) => routeEntry(route) ?? (`./${route}.vue` in devFiles ? { title: route } : undefined),
  async load(route) {
    if (route === tabs[0].path) return (await loadHome()).default
    const path = `./${route}.vue`
    const load = devFiles[path] ?? (await findPage(path))
    if (!load) throw new Error(`no page ${route}`)
    return (await load()).default
  },
}
