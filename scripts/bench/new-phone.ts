import { chromium } from 'playwright-core'
import type { Settings } from './log-in.ts'
import { report, slowNetwork } from './report.ts'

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

async function keepCasts(url: string, token: string): Promise<void> {
  for (let first = 0; first < casts; first += batch) {
    const records = Array.from({ length: batch }, (_, at) => {
      const { id, ...data } = castAt(first + at)
      return { id, type: 'qimen', typeName: '奇门遁甲', title: data.matter, summary: '', data }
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
  await keepCasts(url, member.access_token as string)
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
  await browser.close()
}
