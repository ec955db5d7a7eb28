import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { chromium, type Browser, type BrowserContext, type Page } from 'playwright-core'
import { startServer } from '../server/start.ts'
import { routeTable } from '../src/utils/app/route-table.ts'
import { deviceLists, fillAccount } from './filled-account.ts'
import { addPeople, filled, oddDate, pagesBelow } from './filled-pages.ts'
import { findFreePort } from './free-port.ts'
import { signIn } from './signed-in.ts'

/**
 * `npm run shots [-- route… --theme 2,3 --width 360 --type 24]`: draws pages in every look and tells what it sees at
 * once. A route may carry a query, or be a part of its name ("qimen"); without any, all are drawn. Result pages come
 * filled. "--width 360x640,820x1180" names other screens, "--type" the size of the reader's own type, 16 if none.
 */

interface Look {
  name: string
  theme: number
  dark: boolean
}

const looks: Look[] = [
  { name: '0', theme: 0, dark: false },
  { name: '0-dark', theme: 0, dark: true },
  { name: '1', theme: 1, dark: false },
  { name: '1-dark', theme: 1, dark: true },
  { name: '2', theme: 2, dark: false },
  { name: '3', theme: 3, dark: false },
]
type Phone = { width: number; height: number }
const phones: Phone[] = [
  { width: 360, height: 780 },
  { width: 414, height: 896 },
]
const folder = resolve('.cache/shots')
const tabsAtOnce = 6
/** So that a sheet can still be read when it is opened as a whole. */
const routesOnSheet = 24

export async function shots(args: string[]): Promise<void> {
  const routes = routesNamed(
    args.filter((arg, at) => !arg.startsWith('--') && !args[at - 1]?.startsWith('--')),
  )
  const wantedLooks = looks.filter(({ name }) => isWanted(args, '--theme', name))
  const wantedPhones = phonesNamed(optionOf(args, '--width'))
  const type = Number(optionOf(args, '--type') ?? 16)
  rmSync(folder, { recursive: true, force: true })
  mkdirSync(folder, { recursive: true })

  const dataDir = mkdtempSync(join(tmpdir(), 'quelvan-shots-'))
  const signedIn = signIn(dataDir)
  await fillAccount(dataDir, 1)
  // The sources, since the examples aren't part of the build.
  process.env.HMR = 'off'
  // A cache that doesn't know the newest library would reload the pages in the middle of a picture.
  process.env.VITE_CACHE = join(dataDir, 'vite')
  const port = await findFreePort()
  const server = await startServer({
    port,
    host: '127.0.0.1',
    dataDir,
    standIns: false,
    dev: true,
    quiet: true,
  })
  await addPeople(server.url, signedIn.access_token)
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM })
  const remarks = new Set<string>()
  try {
    for (const phone of wantedPhones) {
      const context = await openPhone(browser, phone, type, signedIn)
      const queue = [...routes]
      const draw = async (page: Page) => {
        for (let route = queue.shift(); route; route = queue.shift())
          for (const remark of await drawRoute(page, route, phone, wantedLooks)) remarks.add(remark)
      }
      // The first one to open the app has its sources compiled for all.
      const first = await openApp(context, server.url)
      await keepOnDevice(first)
      const others = Array.from({ length: Math.min(tabsAtOnce, routes.length) - 1 }, () =>
        openApp(context, server.url).then(draw),
      )
      await Promise.all([draw(first), ...others])
      await context.close()
    }
    const sheets = await drawSheets(browser, routes, wantedLooks, wantedPhones)
    for (const remark of [...remarks].sort()) console.log(remark)
    console.log(`\n${sheets.join('\n')}\nSingle pictures: ${folder}/<look>-<screen>/`)
  } finally {
    await browser.close()
    await server.close()
    rmSync(dataDir, { recursive: true, force: true })
  }
}

function optionOf(args: string[], option: string): string | undefined {
  const at = args.indexOf(option)
  return at < 0 ? undefined : args[at + 1]
}

function isWanted(args: string[], option: string, name: string): boolean {
  return optionOf(args, option)?.split(',').includes(name) ?? true
}

function phonesNamed(names?: string): Phone[] {
  if (!names) return phones
  return names.split(',').map((name) => {
    const [width = 0, height] = name.split('x').map(Number)
    return { width, height: height ?? phones.find((phone) => phone.width === width)?.height ?? 780 }
  })
}

function routesNamed(names: string[]): string[] {
  const all = ['dev/examples', ...routeTable.map((entry) => entry.path)]
  if (!names.length) return all.map(filled)
  return names.flatMap((name) => {
    const found = name.includes('?') ? [name] : all.filter((route) => route.includes(name)).map(filled)
    if (!found.length) throw new Error(`No route is called "${name}".`)
    return found
  })
}

async function openPhone(
  browser: Browser,
  viewport: Phone,
  type: number,
  stored: Record<string, unknown>,
): Promise<BrowserContext> {
  const context = await browser.newContext({
    viewport,
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    reducedMotion: 'reduce',
  })
  context.setDefaultTimeout(120_000)
  // What tsx wraps around functions that are sent to the page.
  await context.addInitScript('globalThis.__name = (it) => it')
  await context.addInitScript((values) => {
    for (const [key, value] of Object.entries(values)) localStorage.setItem(key, JSON.stringify(value))
  }, stored)
  await context.addInitScript((size) => {
    document.addEventListener('DOMContentLoaded', () => {
      if (size !== 16) document.documentElement.style.fontSize = `${size}px`
    })
  }, type)
  return context
}

async function openApp(context: BrowserContext, url: string): Promise<Page> {
  const page = await context.newPage()
  await page.goto(url)
  await page.locator('.page-frame').first().waitFor()
  return page
}

/** Pages that open after this one find the lists too. */
async function keepOnDevice(page: Page): Promise<void> {
  await page.evaluate(async (lists) => {
    const source = '/src/utils/storage/safe-storage.ts'
    const { safeSet } = await import(/* @vite-ignore */ source)
    for (const [key, list] of Object.entries(lists)) safeSet(key, list)
    // Until they are written.
    await new Promise((done) => setTimeout(done, 300))
  }, deviceLists)
}

/** Opens the route alone on the stack, then changes only the theme from picture to picture. */
async function drawRoute(page: Page, route: string, phone: Phone, wanted: Look[]): Promise<string[]> {
  const remarks: string[] = []
  const onError = (error: Error) => remarks.push(`${route}: ${error.message.split('\n')[0]}`)
  page.on('pageerror', onError)
  const below = pagesBelow[route]
  const steps = below ? [filled(below.route), below] : [route]
  const shown = await page.evaluate(async (steps) => {
    const from = (source: string) => import(/* @vite-ignore */ source)
    const { pages } = await from('/src/host/pages.ts')
    const { shownToast } = await from('/src/host/browser/feedback.ts')
    const wait = (ms: number) => new Promise((done) => setTimeout(done, ms))
    const top = () => pages.top()?.root as HTMLElement | undefined
    const waits = '.waiting-state, .pan-skeleton, [aria-busy=true]'
    const isWaiting = () => top()?.querySelector(waits) || !top()?.innerText.trim()
    for (const step of steps) {
      const before = pages.top()
      if (typeof step === 'string') pages.relaunch(`/${step}`)
      else void before.vm[step.call]()
      // The first one to open a page has its sources compiled.
      for (let turn = 0; turn < 600 && !(pages.top() !== before && pages.top()?.vm && top()); turn++)
        await wait(50)
      // What the page before had to say.
      shownToast.value = null
      await wait(150)
      for (let turn = 0; turn < 200 && isWaiting(); turn++) await wait(50)
    }
    return pages.top()?.route as string
  }, steps)
  if (shown !== route.split('?')[0]) remarks.push(`${route}: leads to ${shown}`)
  for (const look of wanted) {
    await page.evaluate(async ({ theme, dark }) => {
      const source = '/src/utils/app/theme.ts'
      const { applyDarkMode, selectTheme } = await import(/* @vite-ignore */ source)
      const quietly = { persist: false, emit: false }
      applyDarkMode(dark, quietly)
      selectTheme(theme, quietly)
      await new Promise(requestAnimationFrame)
      // Each theme has icons of its own.
      // Those that wait for somebody to scroll would never come.
      const images = [...document.images].filter(({ loading }) => loading !== 'lazy')
      await Promise.allSettled(images.map((image) => image.decode()))
    }, look)
    if (look === wanted[0])
      remarks.push(...(await faultsOf(page)).map((fault) => `${route} at ${phone.width} px: ${fault}`))
    await page.screenshot({ path: pictureOf(route, look, phone), animations: 'disabled' })
  }
  page.off('pageerror', onError)
  return remarks
}

/** What a machine sees sooner than the eye. */
function faultsOf(page: Page): Promise<string[]> {
  return page.evaluate((oddDate) => {
    const faults = new Set<string>()
    const frame = [...document.querySelectorAll<HTMLElement>('.page-frame')].findLast(
      (each) => each.offsetParent,
    )
    const question = document.querySelector('.feedback-question')?.textContent?.trim()
    if (question) faults.add(`asks "${question.slice(0, 80)}"`)
    const scroller = frame?.querySelector('[data-page-scroll]')
    if (scroller && scroller.scrollWidth > scroller.clientWidth) {
      const edge = scroller.getBoundingClientRect().right
      const first = [...scroller.querySelectorAll('*')].find(
        (each) => each.getBoundingClientRect().right > edge + 1,
      )
      faults.add(
        `wider than the screen by ${scroller.scrollWidth - scroller.clientWidth} px: .${first?.className}`,
      )
    }
    const odd = new RegExp(oddDate).exec(frame?.innerText ?? '')
    if (odd) faults.add(`a date of its own spelling, "${odd[0]}"`)
    type Box = { left: number; right: number; top: number; bottom: number }
    const seen: { text: Node; words: string; box: Box }[] = []
    /** The part of the box that no ancestor cuts off; null below bars that stay while the page scrolls. */
    const shownPart = (element: Element, box: Box): Box | null => {
      for (let each: Element | null = element; each && each !== frame; each = each.parentElement) {
        const { overflowX, position } = getComputedStyle(each)
        if (position === 'fixed' || position === 'sticky') return null
        if (overflowX === 'visible') continue
        const edge = each.getBoundingClientRect()
        box = {
          left: Math.max(box.left, edge.left),
          right: Math.min(box.right, edge.right),
          top: Math.max(box.top, edge.top),
          bottom: Math.min(box.bottom, edge.bottom),
        }
      }
      return box
    }
    const texts = document.createTreeWalker(frame ?? document.body, NodeFilter.SHOW_TEXT)
    while (texts.nextNode()) {
      const text = texts.currentNode
      const element = text.parentElement!
      const words = text.textContent!.trim().slice(0, 12)
      if (!words || !element.checkVisibility({ opacityProperty: true, visibilityProperty: true })) continue
      const style = getComputedStyle(element)
      const size = parseFloat(style.fontSize)
      if (size < 12) faults.add(`text under 12 px, "${words}"`)
      const holds = element.clientWidth && style.overflowX !== 'visible' && style.overflowX !== 'auto'
      if (holds && style.textOverflow !== 'ellipsis' && element.scrollWidth > element.clientWidth + 1)
        faults.add(`cut text, "${words}"`)
      const range = document.createRange()
      range.selectNodeContents(text)
      for (const line of range.getClientRects()) {
        // Without the room that a font keeps above and below its signs.
        const room = Math.max(0, (line.height - size) / 2) + 1
        const box = {
          left: line.left + 1,
          right: line.right - 1,
          top: line.top + room,
          bottom: line.bottom - room,
        }
        const part = shownPart(element, box)
        if (part && part.right > part.left && part.bottom > part.top) seen.push({ text, words, box: part })
      }
    }
    seen.sort((one, other) => one.box.top - other.box.top)
    for (const [at, { text, words, box }] of seen.entries())
      for (const other of seen.slice(at + 1)) {
        if (other.box.top >= box.bottom - 1) break
        const beside = other.box.left >= box.right - 1 || other.box.right <= box.left + 1
        if (!beside && other.text !== text) faults.add(`"${words}" lies over "${other.words}"`)
      }
    return [...faults].slice(0, 4)
  }, oddDate.source)
}

const pictureOf = (route: string, look: Look, { width, height }: Phone) =>
  join(
    folder,
    `${look.name}-${width}x${height}`,
    `${route
      .replace(/^pages\//, '')
      .replace(/[^\w-]+/g, '_')
      .slice(0, 120)}.png`,
  )

async function drawSheets(
  browser: Browser,
  routes: string[],
  wantedLooks: Look[],
  wantedPhones: Phone[],
): Promise<string[]> {
  // A few pictures in their own size, many in half of it.
  const inRow = Math.min(routes.length, 8)
  const page = await browser.newPage({
    viewport: { width: inRow * (inRow > 4 ? 195 : 372) + 12, height: 200 },
  })
  const sheets: string[] = []
  for (const look of wantedLooks)
    for (const phone of wantedPhones)
      for (let from = 0; from < routes.length; from += routesOnSheet) {
        const part = routes.length > routesOnSheet ? `-${from / routesOnSheet + 1}` : ''
        const sheet = join(folder, `sheet-${look.name}-${phone.width}x${phone.height}${part}`)
        const figures = routes.slice(from, from + routesOnSheet).map((route) => {
          const source = pathToFileURL(pictureOf(route, look, phone)).href
          return `<figure><img src="${source}"><figcaption>${route.replace(/^pages\/|[<&].*/g, '')}</figcaption></figure>`
        })
        writeFileSync(
          `${sheet}.html`,
          `<!doctype html><meta charset="utf-8">${sheetStyle(inRow)}${figures.join('')}`,
        )
        await page.goto(pathToFileURL(`${sheet}.html`).href)
        await page.screenshot({ path: `${sheet}.png`, fullPage: true })
        rmSync(`${sheet}.html`)
        sheets.push(`${sheet}.png`)
      }
  return sheets
}

const sheetStyle = (inRow: number) => `<style>
  body { display: grid; grid-template-columns: repeat(${inRow}, minmax(0, 1fr)); gap: 12px; margin: 12px; background: #7d8288 }
  figure { margin: 0; font: 12px/1.6 sans-serif; color: #fff; overflow: hidden }
  img { display: block; width: 100% }
</style>`
