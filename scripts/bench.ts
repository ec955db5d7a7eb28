import { chromium, type BrowserContext, type Page } from 'playwright-core'
import { historyRegistry } from '../src/utils/records/history-registry.ts'
import { legalDocsVersion } from '../src/utils/account/legal-docs.ts'
import { measureCharts, momentInfo } from './bench/charts.ts'
import { measureFirstTaps } from './bench/first-taps.ts'
import { logIn } from './bench/log-in.ts'
import { measureNewPhone } from './bench/new-phone.ts'
import { startOwnServer } from './bench/own-server.ts'
import { median, report, slowNetwork } from './bench/report.ts'

/** `npm run bench`: what the app's speed is on this machine. */
export async function bench(): Promise<void> {
  const server = await startOwnServer()
  try {
    console.log('\nCharts, from the local server')
    await measureCharts(server.url)
    console.log('\nFrom the address to a usable home page, on a slow phone and a slow network')
    await measureStarts(server.url)
    console.log(
      '\nFrom the first tap on a tile, right after the start of a cheap phone, and then from the cast',
    )
    const member = await logIn(server)
    await measureFirstTaps(server.url, member)
    console.log('\nFrom the start of a new phone with 8,000 casts, on a slow phone and a slow network')
    await measureNewPhone(server.url, member)
    console.log('\nFrom a tap to the drawn answer, in the browser')
    await measureTaps(server.url)
  } finally {
    await server.end()
  }
}

const slowProcessor = { rate: 4 }

/** The tools can be tapped and the moment's pillars have come. */
const usableHome = () =>
  document.querySelector('.tool-tile') &&
  !document.querySelector('.moment-pillars')!.textContent.includes('-')

async function measureStarts(url: string): Promise<void> {
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM })
  const first: number[] = []
  const again: number[] = []
  const bare: number[] = []
  const bytes: number[] = []
  for (let round = 0; round < 5; round++) {
    const phone = await browser.newContext({ viewport: { width: 390, height: 844 }, isMobile: true })
    await phone.addInitScript((agreedVersion) => {
      localStorage.privacy_consent ??= JSON.stringify({ agreed: true, agreedVersion, agreedAt: Date.now() })
    }, legalDocsVersion)
    // What the machine itself takes: a page without a script, over the same network.
    bare.push((await timeStart(phone, `${url}/static/images/logo.svg`, () => true)).ms)
    const start = await timeStart(phone, url, usableHome)
    first.push(start.ms)
    bytes.push(start.bytes)
    again.push((await timeStart(phone, url, usableHome)).ms)
    await phone.close()
  }
  await browser.close()
  report('for the first time', median(first), 'ms')
  report('when it was open before', median(again), 'ms')
  report('an empty page, for comparison', median(bare), 'ms')
  report('loaded for the first screen, compressed', median(bytes) / 1000, 'kB')
}

async function timeStart(phone: BrowserContext, url: string, isUsable: () => unknown) {
  const page = await phone.newPage()
  const device = await phone.newCDPSession(page)
  await device.send('Network.enable')
  await device.send('Network.emulateNetworkConditions', slowNetwork)
  await device.send('Emulation.setCPUThrottlingRate', slowProcessor)
  let bytes = 0
  device.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength))
  await page.goto(url, { waitUntil: 'commit' })
  // By the page's own clock, which starts with the navigation; looked at in every frame.
  const usable = await page.waitForFunction(
    (test) => (new Function(`return (${test})()`)() ? performance.now() : false),
    isUsable.toString(),
  )
  const ms = Number(await usable.jsonValue())
  const loaded = bytes
  // What waits for the first screen, such as keeping the answers, is part of having been open.
  await page.waitForTimeout(1500)
  await page.close()
  return { ms, bytes: loaded }
}

/** Each opens its page anew and says which element to tap and which one holds the answer. */
interface Journey {
  name: string
  prepare: (page: Page, url: string) => Promise<unknown>
  tap: string
  answer: string
}

/** Add a page here once its speed matters: it is measured and printed with the others. */
const journeys: Journey[] = [
  {
    name: "a chart's head, asked by a bare button",
    tap: '#bench-tap',
    answer: '#bench-answer',
    async prepare(page, url) {
      await page.goto(url)
      await page.evaluate(
        (body) => {
          document.body.innerHTML = '<button id="bench-tap">Ask</button>'
          document.querySelector('button')!.onclick = async () => {
            const headers = { 'Content-Type': 'application/json' }
            const response = await fetch('/api/compute/calendar', { method: 'POST', headers, body })
            const answer = document.body.appendChild(document.createElement('p'))
            answer.id = 'bench-answer'
            answer.textContent = (await response.json()).data.dateDisplay
          }
        },
        JSON.stringify(momentInfo(74)),
      )
    },
  },
  {
    name: 'the records page with 2,000 casts in 38 lists',
    tap: '#bench-tap',
    answer: '.entry-row',
    async prepare(page, url) {
      // Nobody answers: the lists are the device's own.
      await page.route('**/api/**', (route) => route.abort())
      await page.goto(url)
      await page.evaluate(keepCasts, [historyRegistry.map(({ key }) => key), legalDocsVersion] as const)
      // Opened once before, as its code would come over the network.
      await page.goto(`${url}/#/pages/history/history`)
      await page.reload()
      await page.locator('.entry-row').first().waitFor()
      await page.getByLabel('返回').click()
      await page.locator('.entry-row').first().waitFor({ state: 'detached' })
      await page.evaluate(() => {
        const link = document.body.appendChild(document.createElement('a'))
        Object.assign(link, { id: 'bench-tap', href: '#/pages/history/history', textContent: 'Open' })
        link.style.cssText = 'position: fixed; top: 0; left: 0; z-index: 9'
      })
    },
  },
]

/** 2,000 casts of somebody who is signed in, spread over the lists. */
async function keepCasts([keys, agreedVersion]: readonly [string[], string]): Promise<void> {
  const settings = {
    access_token: 'bench',
    userInfo: { id: 7 },
    privacy_consent: { agreed: true, agreedVersion, agreedAt: Date.now() },
  }
  for (const [key, value] of Object.entries(settings)) localStorage[key] = JSON.stringify(value)
  const open = indexedDB.open('quelvan')
  await new Promise((done) => (open.onsuccess = done))
  const writing = open.result.transaction('values', 'readwrite')
  for (const [index, key] of keys.entries()) {
    const count = Math.ceil((2000 - index) / keys.length)
    const casts = Array.from({ length: count }, (_, at) => {
      const id = 1_700_000_000_000 + (at * keys.length + index) * 3_600_000
      const createTime = new Date(id).toLocaleString('zh-CN')
      return { id, createTime, matter: '问财', name: '甲', dateStr: createTime, chart: 'x'.repeat(600) }
    })
    writing.objectStore('values').put(JSON.stringify(casts), `account_data_v1:7:${key}`)
  }
  await new Promise((done) => (writing.oncomplete = done))
}

async function measureTaps(url: string): Promise<void> {
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM })
  for (const { name, prepare, tap, answer } of journeys) {
    const times: number[] = []
    for (let round = 0; round < 7; round++) {
      const phone = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
      const page = await phone.newPage()
      await prepare(page, url)
      times.push(await timeTap(page, tap, answer))
      await phone.close()
    }
    report(name, median(times), 'ms')
  }
  await browser.close()
}

/** Milliseconds from the touch to the frame that shows the answer, by the page's own clock. */
async function timeTap(page: Page, tap: string, answer: string): Promise<number> {
  await page.evaluate(() =>
    addEventListener(
      'pointerdown',
      ({ timeStamp }) => (document.body.dataset.tapped = String(timeStamp)),
      true,
    ),
  )
  // Looks in every frame. Before the tap the difference is no number, so that an older answer doesn't count.
  const elapsed = page.waitForFunction(
    (wanted) =>
      document.querySelector(wanted)?.textContent && performance.now() - Number(document.body.dataset.tapped),
    answer,
  )
  await page.locator(tap).tap()
  return Number(await (await elapsed).jsonValue())
}
