import type { ComponentPublicInstance } from 'vue'
import type { EventBus } from './events'

/** Query values as they stand in the url. Pages decode once, with `decodeQuery`. */
export type PageQuery = Record<string, string>

export interface OpenPage {
  id: number
  /** Without a leading slash. */
  route: string
  /** The raw query; others may rewrite a value, such as a record id that the server changed. */
  options: PageQuery
  /** The page's component, null while its code still loads. */
  vm: ComponentPublicInstance | null
  /** Every selector and scroll position of a page is resolved inside this element. */
  root: HTMLElement | null
  /** On screen: between its show and its hide hook. */
  readonly shown: boolean
  /** Between its load and its unload hook: afterwards it is closed for good. */
  readonly loaded: boolean
  /** What its question needs in place of any reading, such as "马上拨110"; "" for most. */
  readonly help: string
  /** Reaches the page that opened this one, through the listeners that it passed along. */
  opener: EventBus
}

export type NavigationKind = 'open' | 'replace' | 'relaunch' | 'switchTab'

export interface NavigationOptions {
  /** A navigation that a guard refused, or that repeats the one just made, calls neither. */
  success?: () => void
  /** The message of an unknown route contains "not found". */
  fail?: (error: Error) => void
  /** Listeners for what the opened page tells its opener. */
  events?: Record<string, (payload: never) => void>
}

/** Answers false to refuse. */
export type NavigationGuard = (kind: NavigationKind, url: string) => boolean

export interface Pages {
  open(url: string, options?: NavigationOptions): void
  /** Fetches a page's code ahead: an input page calls it for its result page, which then opens at once. */
  prepare(url: string): void
  replace(url: string, options?: NavigationOptions): void
  relaunch(url: string, options?: NavigationOptions): void
  /** Also runs the show hook of a tab that is already on screen. */
  switchTab(url: string, options?: NavigationOptions): void
  /** By code, so no page hook can refuse it. Goes to the home page when there is nothing to go back to. */
  back(delta?: number, options?: NavigationOptions): void
  /**
   * What the back key does: closes the top overlay, else asks the page's `onBackPress`, else goes back. False when
   * there is nothing to go back to: then a phone's key leaves the app.
   */
  pressBack(): boolean
  /**
   * Tells of a sheet or dialog above the top page, so that the back key closes it first and navigation clears it
   * away. Answers how to tell that it is gone.
   */
  addOverlay(close: () => void): () => void
  /** From the bottom to the top. */
  stack(): readonly OpenPage[]
  top(): OpenPage | undefined
  below(page?: OpenPage): OpenPage | undefined
  /** The page in which a component stands. */
  of(component: Pick<ComponentPublicInstance, '$parent'>): OpenPage | undefined
  isOnTop(page: OpenPage): boolean
  /** The "done, now back" of forms: goes back after a pause, but only if the page is still on top by then. */
  backAfter(page: OpenPage | undefined, delayMs: number, options?: NavigationOptions): void
  addGuard(guard: NavigationGuard): () => void
  setTitle(title: string, page?: OpenPage): void
  /**
   * Puts other values into a page's address, "" takes one out: by that a reload opens the page again. For the page on
   * screen.
   */
  readdress(page: OpenPage | undefined, values: Record<string, string | number>): void
  stopPullDown(page?: OpenPage): void
  scrollTo(target: { top?: number; selector?: string; smooth?: boolean }, page?: OpenPage): void
}

export { pages, pageHookNames } from './browser/pages'
export { decodeQuery } from './query'

declare module 'vue' {
  interface ComponentCustomOptions {
    /** With the raw query, once, before the first show. */
    onLoad?(query: PageQuery): void
    /** Each time the page comes to the front, the first time included. */
    onShow?(): void
    /** Once, after the first drawing. */
    onReady?(): void
    onHide?(): void
    onUnload?(): void
    /** The back key, the bar's arrow and the browser's back. True keeps the page. */
    onBackPress?(): boolean | void
    onReachBottom?(): void
    onPullDownRefresh?(): void
    onPageScroll?(event: { scrollTop: number }): void
    /** Title and path of the page's share card, where the platform offers one. */
    onShareAppMessage?(): { title: string; path: string; imageUrl?: string }
  }
}
