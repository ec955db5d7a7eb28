import { setTimeout as wait } from 'node:timers/promises'
import { chromium, type Browser, type Page } from 'playwright-core'
import type { Settings } from './log-in.ts'
import { median, report, slowNetwork } from './report.ts'

const cheapProcessor = { rate: 6 }

/** How long somebody who knows what he wants looks at the tiles. */
const glanceMs = 300
const tries = 7

interface Method {
  name: string
  page: string
  /** What a finger can reach once the form stands. */
  form: string
  /** The button that casts, and the chart. A page without a form shows its chart by itself. */
  cast?: string
  chart: string
}

const methods: Method[] = [
  { name: '四柱八字', page: 'bazi', cast: '开始排盘', form: '.app-button', chart: '.pillars' },
  { name: '阴盘奇门', page: 'qimen', cast: '阴盘遁甲排盘', form: '.app-button', chart: '.main-board' },
  { name: '六爻排盘', page: 'liuyao', cast: '开始排盘', form: '.app-button', chart: '.cast-board' },
  { name: '紫微斗数', page: 'ziwei', cast: '紫微斗数排盘', form: '.app-button', chart: '.ziwei-board' },
  { name: '星盘', page: 'astrology', form: '.star-birth', chart: '.star-wheel:not(.star-empty)' },
]

/**
 * The first tap of somebody who has just opened the app on a cheap phone, and his first cast. Each try is a phone that has
 * nothing yet but his login.
 */
export async function measureFirstTaps(url: string, member: Settings): Promise<void> {
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM })
  /** Of each method: until its form stands, and from the tap on the form's button until the chart does. */
  const times = methods.map(() => ({ form: [] as number[], chart: [] as number[] }))
  // Method by method in each round, so that a busy moment of this machine doesn't fall on one of them alone.
  for (let round = 0; round < tries; round++)
    for (const [at, method] of methods.entries()) {
      const { form, chart } = await tryOut(browser, url, member, method)
      times[at]!.form.push(form)
      times[at]!.chart.push(chart)
    }
  await browser.close()
  for (const [at, { name, cast }] of methods.entries()) {
    report(`${name}, the form`, median(times[at]!.form), 'ms')
    report(cast ? `${name}, cast` : `${name}, its first chart`, median(times[at]!.chart), 'ms')
  }
}

async function tryOut(browser: Browser, url: string, member: Settings, method: Method) {
  const phone = await browser.newContext({
    viewport: { width: 360, height: 780 },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
  })
  await phone.addInitScript((settings) => {
    for (const [key, value] of Object.entries(settings)) localStorage[key] ??= JSON.stringify(value)
    addEventListener('pointerdown', ({ timeStamp }) => Object.assign(window, { tappedAt: timeStamp }), true)
  }, member)
  const page = await phone.newPage()
  const device = await phone.newCDPSession(page)
  await device.send('Network.enable')
  await device.send('Network.emulateNetworkConditions', slowNetwork)
  await device.send('Emulation.setCPUThrottlingRate', cheapProcessor)
  await page.goto(url, { waitUntil: 'commit' })
  const tile = page.locator('.tool-tile:not(.tool-tile-withheld)', { hasText: method.name })
  await tile.waitFor()
  await wait(glanceMs)
  const route = `[data-route="pages/${method.page}/${method.page}"]`
  const formStands = stands(page, `${route} ${method.form}`)
  const chartStands = method.cast ? undefined : stands(page, method.chart)
  await tile.tap()
  const form = await formStands
  let chart = await chartStands
  if (method.cast) {
    // He looks over the form, and may find that everything is as he wants it.
    await wait(1000)
    const cast = stands(page, method.chart)
    await page.locator(route).getByRole('button', { name: method.cast }).tap()
    chart = await cast
  }
  await phone.close()
  return { form, chart: chart! }
}

/** Milliseconds from the next tap until the element is drawn, by the page's own clock. */
async function stands(page: Page, selector: string): Promise<number> {
  const elapsed = await page.waitForFunction(
    ([wanted, before]) => {
      const { tappedAt = 0 } = window as { tappedAt?: number }
      const box = tappedAt > before && document.querySelector(wanted)?.getBoundingClientRect()
      return box && box.height > 0 && performance.now() - tappedAt
    },
    [selector, await page.evaluate(() => (window as { tappedAt?: number }).tappedAt ?? 0)] as const,
  )
  return Number(await elapsed.jsonValue())
}
