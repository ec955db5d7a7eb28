import { chromium, type Browser, type BrowserContext, type Page, type Route } from 'playwright-core'
import { afterAll, expect, inject, onTestFinished } from 'vitest'
import { legalDocsVersion } from '../../src/utils/account/legal-docs'

let browser: Browser | undefined

export interface PhoneOptions {
  width?: number
  height?: number
  /** A browser with a mouse, at a desk. */
  desk?: boolean
  /** False: the app is new here and asks for consent to its legal texts. */
  consent?: boolean
}

/** A phone of its own: nothing is shared with other tests but the server. */
export async function newPhone(options: PhoneOptions = {}): Promise<BrowserContext> {
  browser ??= await chromium.connect(inject('browserUrl'))
  const phone = await browser.newContext({
    baseURL: inject('appUrl'),
    viewport: { width: options.width ?? 390, height: options.height ?? 844 },
    hasTouch: !options.desk,
    isMobile: !options.desk,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
  })
  if (options.consent ?? true)
    await phone.addInitScript((agreedVersion) => {
      localStorage.privacy_consent ??= JSON.stringify({ agreed: true, agreedVersion, agreedAt: Date.now() })
    }, legalDocsVersion)
  // Pages that stay open go on drawing and slow down all that follow.
  try {
    onTestFinished(() => phone.close())
  } catch {
    // Made before the tests of a file, it serves them all.
  }
  return phone
}

/** Buttons take a second tap within this time for the same wish. */
const doubleTapMs = 400

/** Opens the app on a new phone, at a route such as "pages/wanianli/wanianli". */
export async function openApp(route = '', context?: BrowserContext): Promise<Page> {
  const page = await (context ?? (await newPhone())).newPage()
  const goBack = page.goBack.bind(page)
  // On a quiet machine a test is back before a finger could be, and taps the button that it has just come from.
  page.goBack = async (options) => {
    const answer = await goBack(options)
    await page.waitForTimeout(doubleTapMs)
    return answer
  }
  await page.goto(route ? `/#/${route}` : '/')
  await page.locator('.page-frame').first().waitFor()
  return page
}

/** The page on top: covered pages stay in the document. */
export const topPage = (page: Page) => page.locator('.page-frame:visible').last()

/** Types an address. The page before it may hold the same words, so this waits until the wanted one is on top. */
export async function goTo(page: Page, route: string): Promise<void> {
  await page.evaluate((hash) => (location.hash = hash), `#/${route}`)
  await expect.poll(() => topPage(page).getAttribute('data-route')).toBe(route.split('?')[0])
}

/** The app takes a second tap on a button, and the same address within 600 ms, for the same wish. */
export const waitForNextTap = (page: Page) => page.waitForTimeout(650)

/** Until what was changed is drawn: a touch that comes before can miss it. */
export const waitForFrames = (page: Page) =>
  page.evaluate(async () => {
    for (let frames = 0; frames < 4; frames += 1) await new Promise(requestAnimationFrame)
  })

/** For `page.route`: the server does what it was asked, and the phone never hears of it. */
export async function loseAnswer(route: Route): Promise<void> {
  await route.fetch()
  await route.abort()
}

afterAll(async () => {
  await browser?.close()
  browser = undefined
})
