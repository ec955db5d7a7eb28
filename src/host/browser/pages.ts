import { shallowReactive, shallowRef, type Component, type ComponentPublicInstance } from 'vue'
import { runsInShell } from '../capability'
import { topIn } from '../elements'
import { createEventBus } from '../events'
import { afterDrawing } from '../frames'
import type { NavigationGuard, NavigationKind, NavigationOptions, OpenPage, PageQuery, Pages } from '../pages'
import { missingFilesCame, watchPreloads } from './preloads'

/**
 * The page stack over the History API. Every open page stays mounted in a scroll container of its own; each history
 * entry knows its place and its url, so a reload keeps the top page and makes the ones below anew when they are
 * needed. Tab pages stay alive beside the stack, whose bottom is the chosen one.
 */

export const pageHookNames = [
  'onLoad',
  'onShow',
  'onReady',
  'onHide',
  'onUnload',
  'onBackPress',
  'onReachBottom',
  'onPullDownRefresh',
  'onPageScroll',
  'onShareAppMessage',
] as const

export type PageHookName = (typeof pageHookNames)[number]

/** How a page is dressed; the app's route table gives it. */
export interface PageDress {
  title: string
  /** Where the address decides it; otherwise another title would stand there until the page's code has come. */
  titleFor?(query: PageQuery): string
  tab?: number
  ownBar?: boolean
  pullDown?: boolean
  fixed?: boolean
  keyboard?: 'adjustNothing'
}

export interface PageEntry extends OpenPage {
  help: string
  url: string
  dress: PageDress
  component: Component | null
  /** Set when the page's code could not be fetched. */
  loadError: Error | null
  title: string
  refreshing: boolean
  loaded: boolean
  shown: boolean
  /** Place in the browser's history. */
  place: number
  onceLoaded?: () => void
  onceFailed?: (error: Error) => void
}

export interface PageSource {
  home: string
  dress(route: string): PageDress | undefined
  load(route: string): Promise<Component>
}

interface HistoryState {
  place: number
  url: string
  /** A second entry of the first page, see `guardFirstPage`. */
  isGuard?: boolean
}

let source: PageSource | null = null
/** The code of pages that has come, by route. Importing it once more would cost a tap some frames. */
const components = new Map<string, Component>()
let lastId = 0
/** Where the browser's history stands. */
let place = 0
let arrival: (() => void) | null = null
/** False as soon as the app itself travels: its own step may arrive late, and is no back key. */
let standsOnGuard = false
/** Nobody has typed or chosen anything before the first touch, and browsers pass over entries made by then. */
let wasTouched = false
/** The browser's tab has shown something before the app. */
let hasEarlierPage = false
const guards: NavigationGuard[] = []
const overlays: (() => void)[] = []
const queue: (() => void | Promise<void>)[] = []
let draining = false

/** All live tab pages, chosen or not. */
export const tabEntries = shallowReactive<PageEntry[]>([])
/** The pages above the chosen tab page, or all pages when the app was opened on a deep link. */
export const upperEntries = shallowReactive<PageEntry[]>([])
export const chosenTab = shallowRef<PageEntry | null>(null)
/** The browser has already moved the old page away, under the user's swipe. */
export const hasSlid = shallowRef(false)

const stackEntries = (): PageEntry[] =>
  chosenTab.value ? [chosenTab.value, ...upperEntries] : [...upperEntries]
const topEntry = (): PageEntry | undefined => stackEntries().at(-1)

const bareUrl = (url: string) => url.replace(/^#?\/?/, '')
const routeOf = (url: string) => bareUrl(url).replace(/[?#].*$/s, '')
const hashOf = (url: string) => `#/${bareUrl(url)}`

function queryOf(url: string): PageQuery {
  const query: PageQuery = {}
  const start = url.indexOf('?')
  if (start < 0) return query
  for (const pair of url.slice(start + 1).split('&')) {
    const at = pair.indexOf('=')
    if (pair) query[at < 0 ? pair : pair.slice(0, at)] = at < 0 ? '' : pair.slice(at + 1)
  }
  return query
}

/** History answers later, by an event; so navigations wait for each other, and run at once when none is under way. */
function enqueue(task: () => void | Promise<void>): void {
  hasSlid.value = false
  schedule(task)
}

function schedule(task: () => void | Promise<void>): void {
  queue.push(task)
  if (!draining) void drain()
}

async function drain(): Promise<void> {
  draining = true
  while (queue.length) {
    try {
      const pending = queue.shift()!()
      if (pending) await pending
    } catch (error) {
      reportError(error)
    }
  }
  draining = false
}

const isGuarded = () => (history.state as HistoryState | null)?.isGuard === true

function travelTo(target: number): Promise<void> | undefined {
  const distance = target - place - Number(isGuarded())
  place = target
  return travel(distance)
}

function travel(distance: number): Promise<void> | undefined {
  if (!distance) return undefined
  return new Promise((done) => {
    const settle = () => {
      arrival = null
      clearTimeout(timer)
      done()
    }
    // A browser that refuses to travel must not stop all navigation.
    const timer = setTimeout(settle, 1000)
    arrival = settle
    standsOnGuard = false
    history.go(distance)
  })
}

function writeState(how: 'pushState' | 'replaceState', url: string, isGuard?: true): void {
  standsOnGuard = isGuard === true
  history[how]({ place, url, isGuard } satisfies HistoryState, '', hashOf(url))
}

/** Whether the back key has somebody to ask on the first page: what lies above it, or the page itself. */
const asksOnFirstPage = (): boolean => {
  if (place !== 0) return false
  const top = topEntry()
  return overlays.length > 0 || (wasTouched && top !== undefined && hasHook(top, 'onBackPress'))
}

/**
 * On the first page of its history the browser's back key leaves the app, and asks nobody. So while somebody wants to be
 * asked there, a second entry takes the key.
 */
async function guardFirstPage(): Promise<void> {
  // One sheet may close for the next, or for a page, which takes the entry over.
  await null
  if (runsInShell()) return
  schedule(() => {
    const isNeeded = asksOnFirstPage()
    if (isNeeded === isGuarded()) return undefined
    if (!isNeeded) return travel(-1)
    writeState('pushState', topEntry()?.url ?? '', true)
    hasEarlierPage = history.length > 2
    return undefined
  })
}

/** Back from the first page. Where nothing was before it, the way leads home, as the page's own arrow does. */
function leaveFirstPage(): Promise<void> | undefined {
  if (hasEarlierPage) return travel(-1)
  pages.back()
  return undefined
}

function hooksOf(vm: ComponentPublicInstance, name: PageHookName): ((...args: unknown[]) => unknown)[] {
  const hooks = (vm.$options as Record<string, unknown>)[name]
  return Array.isArray(hooks) ? hooks : hooks ? [hooks as () => unknown] : []
}

export const hasHook = (entry: PageEntry, name: PageHookName): boolean =>
  entry.vm !== null && hooksOf(entry.vm, name).length > 0

/** Runs a hook of the page and of its mixins, these first. A failing one is reported and doesn't stop the others. */
export function runHook(entry: PageEntry, name: PageHookName, ...args: unknown[]): unknown[] {
  const vm = entry.vm
  if (!vm) return []
  const report = (error: unknown) => {
    const handler = vm.$.appContext.config.errorHandler
    if (handler) handler(error, vm, name)
    else reportError(error)
  }
  return hooksOf(vm, name).map((hook) => {
    try {
      const result = hook.apply(vm, args)
      if (result instanceof Promise) result.catch(report)
      return result
    } catch (error) {
      report(error)
      return undefined
    }
  })
}

function showEntry(entry: PageEntry | undefined): void {
  if (!entry?.loaded || entry.shown || document.hidden) return
  entry.shown = true
  document.title = entry.title || document.title
  runHook(entry, 'onShow')
  if (place === 0) void guardFirstPage()
}

function hideEntry(entry: PageEntry | undefined): void {
  if (!entry?.shown) return
  entry.shown = false
  runHook(entry, 'onHide')
}

function unloadEntry(entry: PageEntry): void {
  if (!entry.loaded) return
  entry.shown = false
  entry.loaded = false
  runHook(entry, 'onUnload')
}

function makeEntry(url: string, dress: PageDress, at: number, options: NavigationOptions = {}): PageEntry {
  const opener = createEventBus()
  for (const [name, listener] of Object.entries(options.events ?? {})) opener.on(name, listener)
  const entry: PageEntry = shallowReactive({
    id: ++lastId,
    route: routeOf(url),
    options: queryOf(url),
    url,
    dress,
    vm: null,
    root: null,
    help: '',
    opener,
    component: components.get(routeOf(url)) ?? null,
    loadError: null,
    title: dress.titleFor?.(queryOf(url)) ?? dress.title,
    refreshing: false,
    loaded: false,
    shown: false,
    place: at,
    onceLoaded: options.success,
    onceFailed: options.fail,
  })
  if (!entry.component) void loadComponent(entry)
  return entry
}

async function fetchComponent(route: string): Promise<Component> {
  const component = await source!.load(route)
  components.set(route, component)
  return component
}

/** The frame is on screen at once; its page follows when its code has come. */
async function loadComponent(entry: PageEntry): Promise<void> {
  entry.loadError = null
  try {
    const load = () => fetchComponent(entry.route)
    entry.component = await load().catch(async (error) => {
      if (await missingFilesCame()) return load()
      throw error
    })
  } catch (error) {
    entry.loadError = error as Error
    entry.onceFailed?.(error as Error)
    entry.onceFailed = entry.onceLoaded = undefined
  }
}

/**
 * The second try. Some engines remember that a file didn't come, and a renewed app has its files under other names:
 * when the server answers but the page fails again, only loading the app anew helps.
 */
export async function reloadComponent(entry: PageEntry): Promise<void> {
  await loadComponent(entry)
  if (!entry.loadError) return
  const answers = await fetch(location.pathname, { method: 'HEAD', cache: 'no-store' }).catch(() => null)
  if (answers?.ok) location.reload()
}

/** Called by the page's frame just before the page is drawn for the first time. */
export function pageCreated(entry: PageEntry, vm: ComponentPublicInstance): void {
  entry.vm = vm
  entry.loaded = true
  runHook(entry, 'onLoad', entry.options)
  if (entry === topEntry()) showEntry(entry)
}

export function pageMounted(entry: PageEntry, root: HTMLElement): void {
  // Its own load hook may have sent the user elsewhere.
  if (!entry.loaded) return
  entry.root = root
  runHook(entry, 'onReady')
  entry.onceLoaded?.()
  entry.onceLoaded = undefined
}

export function setHelp(entry: PageEntry, help: string): void {
  entry.help = help
}

export function setRefreshing(entry: PageEntry, refreshing: boolean): void {
  entry.refreshing = refreshing
}

/** Takes pages away above a place of the history. */
function dropAbove(target: number): void {
  for (const entry of [...upperEntries].reverse()) {
    if (entry.place <= target) continue
    upperEntries.splice(upperEntries.indexOf(entry), 1)
    unloadEntry(entry)
  }
}

function chooseTab(url: string, dress: PageDress, options: NavigationOptions): PageEntry {
  let entry = tabEntries.find((tab) => tab.route === routeOf(url))
  if (entry) {
    if (entry.loaded) options.success?.()
    else entry.onceLoaded = options.success
  } else {
    entry = makeEntry(url, dress, 0, options)
    tabEntries.push(entry)
  }
  if (chosenTab.value !== entry) hideEntry(chosenTab.value ?? undefined)
  chosenTab.value = entry
  return entry
}

/** Only those that are open now: closing a question may bring up the next, which nobody has seen yet. */
function closeOverlays(): void {
  for (const close of overlays.splice(0).reverse()) close()
}

/** Answers the route's dress, or nothing when the navigation ends here. */
function admitted(kind: NavigationKind, url: string, options: NavigationOptions): PageDress | undefined {
  if (!guards.every((guard) => guard(kind, url))) return undefined
  const dress = source!.dress(routeOf(url))
  if (!dress) options.fail?.(new Error(`page "${routeOf(url)}" not found`))
  return dress
}

/** The page of the present history entry, or home when there is no such page. */
const pageFromHistory = (): { url: string; dress: PageDress } => {
  const url = (history.state as HistoryState | null)?.url ?? bareUrl(location.hash)
  const dress = source!.dress(routeOf(url))
  return dress ? { url, dress } : { url: source!.home, dress: source!.dress(source!.home)! }
}

/** Puts the page of the present history entry on screen, making it anew when it isn't there any more. */
function settleOn(target: number): void {
  dropAbove(target)
  const top = topEntry()
  if (top?.place === target) return showEntry(top)
  const { url, dress } = pageFromHistory()
  if (dress.tab !== undefined && target === 0) {
    showEntry(chooseTab(url, dress, {}))
    return
  }
  hideEntry(top)
  upperEntries.push(makeEntry(url, dress, target))
}

/** The user moved through the browser's history himself. */
function onPopState(event: PopStateEvent): void {
  const leavesGuard = standsOnGuard
  standsOnGuard = isGuarded()
  if (arrival) {
    arrival()
    if (isGuarded()) void guardFirstPage()
    return
  }
  enqueue(async () => {
    const state = event.state as HistoryState | null
    if (typeof state?.place !== 'number') return followAddress()
    if (state.isGuard) {
      // From a page whose address was typed, which lies above this entry; or the user went forward.
      const distance = place - state.place
      if (distance > 0 && staysOnBack()) return travel(distance)
      place = state.place
      closeOverlays()
      settleOn(place)
      return guardFirstPage()
    }
    if (leavesGuard && state.place === place)
      return staysOnBack() ? travel(Number(asksOnFirstPage())) : leaveFirstPage()
    hasSlid.value = (event as { hasUAVisualTransition?: boolean }).hasUAVisualTransition === true
    const back = state.place < place
    if (back && staysOnBack()) {
      const here = place
      place = state.place
      return travelTo(here)
    }
    place = state.place
    closeOverlays()
    settleOn(place)
  })
}

/** An address was typed or followed as a link. The browser has made a new history entry, unless it was the same. */
function followAddress(): void | Promise<void> {
  const url = bareUrl(location.hash)
  const here = topEntry()?.url ?? ''
  if (new URL(hashOf(here), location.href).hash === location.hash) return writeState('replaceState', here)
  place += 1
  const dress = source!.dress(routeOf(url))
  if (!dress) return travelTo(place - 1)
  if (dress.tab !== undefined) return showTab(url, dress, {})
  closeOverlays()
  writeState('replaceState', url)
  settleOn(place)
}

/** The top overlay takes the back key first, then the page may keep itself. */
function staysOnBack(): boolean {
  const overlay = overlays.pop()
  if (overlay) {
    overlay()
    return true
  }
  const top = topEntry()
  return top ? runHook(top, 'onBackPress').includes(true) : false
}

export const pages: Pages = {
  open(url, options = {}) {
    const dress = admitted('open', url, options)
    if (!dress) return
    if (dress.tab !== undefined) return switchTo(url, dress, options)
    enqueue(() => {
      closeOverlays()
      hideEntry(topEntry())
      place += 1
      writeState(isGuarded() ? 'replaceState' : 'pushState', bareUrl(url))
      upperEntries.push(makeEntry(bareUrl(url), dress, place, options))
    })
  },
  prepare(url) {
    void afterDrawing().then(() => {
      // Some engines remember that a file didn't come. Whatever else is wrong shows when the page is opened.
      if (navigator.onLine && source) void fetchComponent(routeOf(url)).catch(() => {})
    })
  },
  replace(url, options = {}) {
    const dress = admitted('replace', url, options)
    if (!dress) return
    if (dress.tab !== undefined) return switchTo(url, dress, options)
    enqueue(async () => {
      closeOverlays()
      if (isGuarded()) await travel(-1)
      writeState('replaceState', bareUrl(url))
      const top = upperEntries.at(-1)
      const next = makeEntry(bareUrl(url), dress, place, options)
      if (top) {
        upperEntries.splice(-1, 1, next)
        unloadEntry(top)
        return
      }
      // On a tab page the new page takes the tab's place at the bottom; the tab itself ends.
      upperEntries.push(next)
      dropTabs((tab) => tab === chosenTab.value)
    })
  },
  relaunch(url, options = {}) {
    const dress = admitted('relaunch', url, options)
    if (!dress) return
    enqueue(async () => {
      closeOverlays()
      dropAbove(-1)
      dropTabs(() => true)
      const next = () => {
        if (dress.tab !== undefined) showEntry(chooseTab(bareUrl(url), dress, options))
        else upperEntries.push(makeEntry(bareUrl(url), dress, 0, options))
      }
      const travelled = travelTo(0)
      next()
      await travelled
      writeState('replaceState', bareUrl(url))
    })
  },
  switchTab(url, options = {}) {
    const dress = admitted('switchTab', url, options)
    if (!dress) return
    if (dress.tab === undefined) options.fail?.(new Error(`page "${routeOf(url)}" is not a tab`))
    else switchTo(url, dress, options)
  },
  back(delta = 1, options = {}) {
    enqueue(async () => {
      if (place === 0) {
        const top = topEntry()
        if (top?.dress.tab !== undefined) options.fail?.(new Error('no page to go back to'))
        else pages.relaunch(source!.home, options)
        return
      }
      closeOverlays()
      const target = Math.max(0, place - delta)
      const travelled = travelTo(target)
      // After a reload the page below exists only in the history, which must have moved first.
      if (stackEntries().some((entry) => entry.place === target)) settleOn(target)
      await travelled
      settleOn(target)
      options.success?.()
    })
  },
  pressBack() {
    if (staysOnBack()) return true
    if (place === 0 && topEntry()?.dress.tab !== undefined) return false
    pages.back()
    return true
  },
  addOverlay(close) {
    overlays.push(close)
    void guardFirstPage()
    return () => {
      const at = overlays.indexOf(close)
      if (at >= 0) overlays.splice(at, 1)
      void guardFirstPage()
    }
  },
  stack: stackEntries,
  top: topEntry,
  below(page = topEntry()) {
    const stack = stackEntries()
    return stack[stack.findIndex((entry) => entry === page) - 1]
  },
  of(component) {
    const all = [...tabEntries, ...upperEntries]
    for (let at: typeof component | null = component; at; at = at.$parent) {
      const found = all.find((entry) => entry.vm === at)
      if (found) return found
    }
    return undefined
  },
  isOnTop: (page) => page === topEntry(),
  backAfter(page, delayMs, options) {
    setTimeout(() => {
      if (page && page === topEntry()) pages.back(1, options)
    }, delayMs)
  },
  addGuard(guard) {
    guards.push(guard)
    return () => guards.splice(guards.indexOf(guard), 1)
  },
  setTitle(title, page = topEntry()) {
    if (!page) return
    ;(page as PageEntry).title = title
    if (page === topEntry()) document.title = title
  },
  readdress(page, values) {
    if (!page) return
    const entry = page as PageEntry
    for (const [name, value] of Object.entries(values))
      if (value === '') delete entry.options[name]
      else entry.options[name] = encodeURIComponent(value)
    const query = Object.entries(entry.options).map((pair) => pair.join('='))
    entry.url = query.length ? `${entry.route}?${query.join('&')}` : entry.route
    schedule(() => {
      if (entry === topEntry()) writeState('replaceState', entry.url, isGuarded() || undefined)
    })
  },
  stopPullDown(page = topEntry()) {
    if (page) setRefreshing(page as PageEntry, false)
  },
  scrollTo({ top, selector, smooth }, page = topEntry()) {
    const scroller = page?.root?.closest<HTMLElement>('[data-page-scroll]')
    if (!scroller) return
    const target = selector ? page!.root!.querySelector(selector) : null
    if (selector && !target) return
    scroller.scrollTo({
      top: target ? topIn(scroller, target) : (top ?? 0),
      behavior: smooth ? 'smooth' : 'auto',
    })
  },
}

const switchTo = (url: string, dress: PageDress, options: NavigationOptions) =>
  enqueue(() => showTab(url, dress, options))

async function showTab(url: string, dress: PageDress, options: NavigationOptions): Promise<void> {
  closeOverlays()
  const travelled = travelTo(0)
  dropAbove(-1)
  const entry = chooseTab(bareUrl(url), dress, options)
  // The tab that is already on screen shows again too: a page may have left it something to do.
  if (entry.shown) runHook(entry, 'onShow')
  else showEntry(entry)
  await travelled
  writeState('replaceState', bareUrl(url))
}

function dropTabs(which: (tab: PageEntry) => boolean): void {
  for (const tab of tabEntries.filter(which)) {
    tabEntries.splice(tabEntries.indexOf(tab), 1)
    if (chosenTab.value === tab) chosenTab.value = null
    unloadEntry(tab)
  }
}

/** Starts the stack on the page of the address, or at home. */
export function startPages(from: PageSource): void {
  source = from
  watchPreloads()
  history.scrollRestoration = 'manual'
  window.addEventListener('popstate', onPopState)
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) hideEntry(topEntry())
    else showEntry(topEntry())
  })
  // On a phone Escape is the back key; on a desk it only closes what lies above the page.
  document.addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !event.isComposing && !event.defaultPrevented) overlays.pop()?.()
  })
  for (const touch of ['pointerup', 'keydown'])
    document.addEventListener(touch, () => {
      wasTouched = true
      if (asksOnFirstPage() && !isGuarded()) void guardFirstPage()
    })
  if (runsInShell()) void import('../shell/start').then(({ startShell }) => startShell())
  const state = history.state as HistoryState | null
  place = typeof state?.place === 'number' ? state.place : 0
  const { url, dress } = pageFromHistory()
  if (dress.tab !== undefined) return switchTo(url, dress, {})
  if (isGuarded()) void guardFirstPage()
  else writeState('replaceState', url)
  upperEntries.push(makeEntry(url, dress, place))
}
