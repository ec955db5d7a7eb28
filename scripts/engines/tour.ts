import { setTimeout as wait } from 'node:timers/promises'
import { routeTable } from '../../src/utils/app/route-table.ts'
import { filled } from '../filled-pages.ts'
import { findFreePort } from '../free-port.ts'
import { openLine } from './line.ts'
import type { Tab } from './tab.ts'

const patienceMs = 20_000
/** For a page and the way back. iPhones refuse more than 100 steps in 30 s, which nobody's thumb reaches. */
const paceMs = 700

/**
 * Charts whose pictures engines have drawn wrongly or not at all: a column of its own colour, a table with rows of its own,
 * and a ring that is filled in part.
 */
const charts = [
  ['pages/bazi/bazi', '开始排盘', '日元'],
  ['pages/liuren/liuren', '开始起课', '月将'],
  [filled('pages/bazi-match/bazi-match-result'), '', '综合总评'],
] as const

const pathOf = (route: string) => route.split('?')[0]!

type Keep = (name: string, picture: Buffer) => void

/** Walks through the whole app and tells what is wrong. */
export async function* tryApp(
  tab: Tab,
  serverPort: number,
  signedIn: Record<string, unknown>,
  keep: Keep,
): AsyncGenerator<string> {
  const port = await findFreePort()
  const line = await openLine(port, serverPort)
  const home = `http://127.0.0.1:${port}/`
  await tab.open(`${home}robots.txt`)
  await tab.run((values) => {
    for (const [key, value] of Object.entries(values)) localStorage[key] = JSON.stringify(value)
  }, signedIn)

  for (const [route, button, word] of charts) {
    await tab.open(`${home}#/${route}`)
    try {
      if (button) await tapWords(tab, button)
      await findWords(tab, word)
      await tapWords(tab, '分享')
      keep(`${pathOf(route).split('/').at(-1)}.jpg`, await sharedPicture(tab))
    } catch (error) {
      yield `${pathOf(route)}: ${(error as Error).message}`
    }
  }

  await tab.open(`${home}#/pages/bazi/bazi`)
  try {
    await tapWords(tab, '北京 (116.41°E)')
    await findWords(tab, '北京')
    await tab.run(() => {
      const field = document.querySelector<HTMLInputElement>('[placeholder=搜索城市]')!
      field.value = '浦江'
      field.dispatchEvent(new Event('input', { bubbles: true }))
    })
    await tapWords(tab, '金华（浦江）')
    await findWords(tab, '金华（浦江） (119.89°E)')
  } catch (error) {
    yield `a birthplace: ${(error as Error).message}`
  }

  // Nothing of this page came with the ones before.
  const unseen = 'pages/meihua/meihua'
  await tab.open(home)
  await findWords(tab, '我的')
  // The list of pages comes a second after home.
  await wait(2000)
  await line.cut()
  await tab.run((route) => void (location.hash = `#/${route}`), unseen)
  const isTold = await findWords(tab, '重试').then(Boolean, () => false)
  await line.join()
  try {
    if (!isTold) throw new Error('nobody says that it has not opened')
    await tapWords(tab, '重试')
    await findWords(tab, '起卦方式')
  } catch (error) {
    yield `${unseen}, first tapped without a network: ${(error as Error).message}`
  }

  await tab.open(home)
  await findWords(tab, '我的')
  for (const { path } of routeTable)
    try {
      const [found] = await Promise.all([tab.run(openRoute, path), wait(paceMs)])
      for (const fault of found) yield `${path}: ${fault}`
    } catch (error) {
      // Such as a page that starts the app anew.
      yield `${path}: ${(error as Error).message}`
      await tab.open(home)
      await findWords(tab, '我的')
    }
  keep('last-page.png', await tab.picture())
  await line.cut()
}

/** Runs in the page. From home to a page and back, so that a fault is told with the page that has it. */
async function openRoute(path: string): Promise<string[]> {
  const faults = new Set<string>()
  const onError = (event: ErrorEvent) => faults.add(event.message)
  const onRejection = (event: PromiseRejectionEvent) => faults.add(String(event.reason))
  window.addEventListener('error', onError)
  window.addEventListener('unhandledrejection', onRejection)
  const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))
  const top = () =>
    [...document.querySelectorAll<HTMLElement>('.page-frame')].filter((frame) => frame.offsetParent).at(-1)
  const before = top()
  location.hash = `#/${path}`
  // At most 4 s for the code of the page, then 2 s for its data.
  for (let turn = 0; turn < 80 && (top() === before || !top()?.querySelector('[data-page-scroll]')); turn++)
    await pause(50)
  await pause(150)
  for (let turn = 0; turn < 40 && top()?.querySelector('[role=status]'); turn++) await pause(50)
  const scroller = top()?.querySelector('[data-page-scroll]')
  const text = top()?.innerText ?? ''
  if (!text.trim()) faults.add('is empty')
  if (text.includes('这一页没有打开')) faults.add('has not opened')
  if (scroller && scroller.scrollWidth > scroller.clientWidth) faults.add('is wider than the screen')
  // By its address: some pages are tabs, and behind those lies whatever the browser showed before the app.
  location.hash = '#/pages/index/index'
  for (let turn = 0; turn < 40 && top() !== before; turn++) await pause(50)
  window.removeEventListener('error', onError)
  window.removeEventListener('unhandledrejection', onRejection)
  return [...faults]
}

interface Place {
  x: number
  y: number
  /** Nothing lies above it but what belongs to the same button. */
  isFree: boolean
}

/** Runs in the page. */
function placeOf(words: string): Place | null {
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    if (texts.currentNode.textContent!.trim() !== words) continue
    const element = texts.currentNode.parentElement!
    if (!element.offsetParent) continue
    element.scrollIntoView({ block: 'center' })
    const { left, top, width, height } = element.getBoundingClientRect()
    const [x, y] = [left + width / 2, top + height / 2]
    const hit = document.elementFromPoint(x, y)
    return { x, y, isFree: Boolean(hit && (element.contains(hit) || hit.contains(element))) }
  }
  return null
}

/** Waits for an element with exactly these words, and until its middle is as wanted. */
async function findWords(tab: Tab, words: string, isWanted: (place: Place) => boolean = () => true) {
  for (const end = Date.now() + patienceMs; Date.now() < end; await wait(100)) {
    // The app may be starting anew just then.
    const place = await tab.run(placeOf, words).catch(() => null)
    if (place && isWanted(place)) return place
  }
  throw new Error(`“${words}” doesn’t appear`)
}

/** Not while its page still slides in. */
async function tapWords(tab: Tab, words: string): Promise<void> {
  let before: Place | undefined
  const isStill = (place: Place) => {
    const isSame = place.x === before?.x && place.y === before.y
    before = place
    return isSame && place.isFree
  }
  const { x, y } = await findWords(tab, words, isStill)
  await tab.click(x, y)
}

/** What the sheet shows of the picture that others will get. */
async function sharedPicture(tab: Tab): Promise<Buffer> {
  for (const end = Date.now() + patienceMs; Date.now() < end; await wait(200)) {
    const address = await tab.run(async () => {
      const image = document.querySelector<HTMLImageElement>('.share-picture img')
      if (!image?.naturalWidth) return ''
      const picture = await (await fetch(image.src)).blob()
      return new Promise<string>((done) => {
        const reader = new FileReader()
        reader.onload = () => done(reader.result as string)
        reader.readAsDataURL(picture)
      })
    })
    if (address) return Buffer.from(address.slice(address.indexOf(',') + 1), 'base64')
  }
  throw new Error('the picture isn’t drawn')
}
