import { chromium } from 'playwright-core'
import type { Settings } from './log-in.ts'
import { report, slowNetwork } from './report.ts'

declare global {
  interface Window {
    longestTask?: number
  }
}

/** Somebody who has cast charts for three years signs in on a new phone. */

const casts = 8000
/** As many as devices send at once. */
const batch = 200

const signs = '甲乙丙丁戊己庚辛壬癸子丑寅卯辰巳午未申酉戌亥'

/** The same each time, and as hard to pack as real charts. */
function castAt(index: number) {
  let state = index + 1
  const next = (below: number) => (state = (state * 48_271) % 2_147_483_647) % below
  const words = (length: number) => Array.from({ length }, () => signs[next(signs.length)]).join('')
  const id = Date.UTC(2024, 0, 1) + index * 11_000_000
  const palaces = Array.from({ length: 9 }, (_, at) => ({
    palace: at + 1,
    stems: words(4),
    star: words(2),
    door: words(2),
    strength: next(100),
  }))
  return { id, createTime: id, matter: words(12), feedback: words(40), palaces }
}

const types = ['qimen', 'bazi', 'meihua', 'liuyao', 'liuren', 'ziwei', 'jinkue', 'taigong']

async function keepCasts(url: string, token: string, from: number, until: number): Promise<void> {
  for (let first = from; first < until; first += batch) {
    const records = Array.from({ length: Math.min(batch, until - first) }, (_, at) => {
      const { id, ...data } = castAt(first + at)
      return {
        id,
        type: types[(first + at) % types.length],
        typeName: '',
        title: data.matter,
        summary: '',
        data,
      }
    })
    const answer = await fetch(`${url}/api/paipan/history-sync`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
      body: JSON.stringify({ records, sender: 'bench' }),
    })
    if (!answer.ok) throw new Error(`The server refused casts: ${answer.status}`)
  }
}

export async function measureNewPhone(url: string, member: Settings): Promise<void> {
  const token = member.access_token as string
  await keepCasts(url, token, 0, casts)
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM })
  const phone = await browser.newContext({ viewport: { width: 390, height: 844 }, isMobile: true })
  await phone.addInitScript((settings) => {
    for (const [key, value] of Object.entries(settings)) localStorage[key] = JSON.stringify(value)
  }, member)
  const page = await phone.newPage()
  const device = await phone.newCDPSession(page)
  await device.send('Network.enable')
  await device.send('Network.emulateNetworkConditions', slowNetwork)
  await device.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await page.goto(url, { waitUntil: 'commit' })
  await page.locator('.recent-row').first().waitFor({ timeout: 180_000 })
  report('until the last casts stand on the home page', await page.evaluate(() => performance.now()), 'ms')

  // The first of them stand there while the others are still being written.
  await page.waitForTimeout(10_000)
  await keepCasts(url, token, casts, casts + 3)
  await page.addInitScript(() => {
    new PerformanceObserver((list) => {
      const longest = Math.max(...list.getEntries().map(({ duration }) => duration))
      if (document.querySelector('.recent-row'))
        window.longestTask = Math.max(window.longestTask ?? 0, longest)
    }).observe({ type: 'longtask' })
  })
  await page.reload()
  await page.waitForTimeout(10_000)
  const longest = await page.evaluate(() => window.longestTask ?? 0)
  report('the longest pause while three more come', longest, 'ms')
  await browser.close()
}
