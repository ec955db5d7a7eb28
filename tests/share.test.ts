import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import type {} from './fixture-app/main'
import { serveFixtureApp } from './support/fixture-app'
import { newPhone, topPage } from './support/phone'
import { signIn } from './support/sign-in'

let app: Awaited<ReturnType<typeof serveFixtureApp>>
beforeAll(async () => {
  app = await serveFixtureApp()
})
afterAll(() => app?.close())

/** A birth chart of 8,000 px, which also holds the user's notes and other people's casts. */
async function openChart(): Promise<Page> {
  const phone = await newPhone()
  await phone.grantPermissions(['clipboard-read', 'clipboard-write'])
  const page = await phone.newPage()
  await page.goto(`${app.url}/#/pages/bazi-result/bazi-result`)
  await page.getByRole('button', { name: '分享' }).waitFor()
  return page
}

test('a copied link shows the chart to a stranger, and nothing without its token', async () => {
  const page = await openChart()
  await signIn(page)
  const [saved, bound] = [page.waitForRequest('**/share-save'), page.waitForResponse('**/bind-snapshot')]
  await page.getByRole('button', { name: '分享' }).click()
  const sent = (await saved).postData()!
  expect(sent).toContain('林清越')
  // Notes, other casts, the chart that is compared with this one, a talk with the AI.
  for (const secret of ['优柔', '客户电话', '王大明', '赵小满', '升职']) expect(sent).not.toContain(secret)
  await page.getByRole('button', { name: '复制链接' }).click()
  await page.getByText('链接已复制').waitFor()
  const link = new URL(await page.evaluate(() => navigator.clipboard.readText()))
  expect(link.pathname).toBe('/h5/')
  await bound

  const view = await (await newPhone({ consent: false })).newPage()
  await view.goto(`${inject('appUrl')}${link.pathname}${link.hash}`)
  const picture = view.getByRole('img', { name: '八字排盘 - 1990年5月23日 12:05' })
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalHeight), { timeout: 20_000 })
    .toBeGreaterThan(14_000)
  expect(await view.getByRole('dialog').count()).toBe(0)

  await view.evaluate((hash) => (location.hash = hash), link.hash.replace(/&t=[^&]+/, ''))
  await view.getByText('分享链接无效').waitFor()
  expect(await topPage(view).getByRole('img', { name: '八字' }).count()).toBe(0)
  // The app starts three times, and its picture is long.
}, 60_000)

test('the picture of a page shows what is scrolled away, and nothing private', async () => {
  const page = await openChart()
  const colors: Record<string, string> = {
    'what is private': '#ff00ff',
    'the end of a row that scrolls sideways': '#00ffff',
    'the end of a list that scrolls down': '#ffff00',
    'the end of the page': '#00ff00',
    'what the page shows by a tap': '#0000ff',
  }
  const [, ...shown] = Object.keys(colors)
  await page.addStyleTag({
    content: `
      .save-case-form, .history-list { background: #ff00ff !important }
      .example-cycles > :last-child { background: #00ffff }
      .example-stars > :last-child { background: #ffff00 }
      .app-card:has(.example-picture) { background: #00ff00 }
      .picture-only { background: #0000ff }`,
  })
  const drawn = await page.evaluate(async (wanted) => {
    const { root, vm } = window.fixture.pages.top()!
    root!.closest('[data-page-scroll]')!.scrollTop = 3000
    const { snap } = vm!.$refs as { snap: { capture(request: object): Promise<Blob[]> } }
    const picture = await createImageBitmap((await snap.capture({ type: 'image/png' }))[0]!)
    const pen = new OffscreenCanvas(picture.width, picture.height).getContext('2d')!
    pen.drawImage(picture, 0, 0)
    const pixels = new Uint32Array(pen.getImageData(0, 0, picture.width, picture.height).data.buffer)
    // A pixel's last byte is its highest.
    const pixelOf = (color: string) => parseInt(color.replace(/#(..)(..)(..)/, 'ff$3$2$1'), 16)
    return Object.keys(wanted).filter((name) => pixels.includes(pixelOf(wanted[name]!)))
  }, colors)
  expect(drawn).toEqual(shown)
}, 60_000)
