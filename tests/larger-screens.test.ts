// @vitest-environment node
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage } from './support/phone'

test('at a desk a long page scrolls by keys and by the wheel, wherever the mouse is', async () => {
  const page = await openApp(
    'pages/wanianli/wanianli',
    await newPhone({ width: 1280, height: 700, desk: true }),
  )
  await topPage(page).locator('.day-date').waitFor()
  const scroller = topPage(page).locator('[data-page-scroll]')
  const top = () => scroller.evaluate((element) => element.scrollTop)
  await page.keyboard.press('PageDown')
  await expect.poll(top).toBeGreaterThan(300)
  await page.keyboard.press('Shift+Space')
  await expect.poll(top).toBe(0)
  await page.mouse.move(40, 300)
  await page.mouse.wheel(0, 240)
  await expect.poll(top).toBe(240)
})

test('an upright tablet shows all larger, and a phone nothing', async () => {
  for (const [size, shown] of [
    [{ width: 768, height: 1024 }, 570],
    [{ width: 1024, height: 768 }, 1024],
    [{ width: 390, height: 844 }, 390],
  ] as const) {
    const page = await openApp('', await newPhone(size))
    await expect.poll(() => page.evaluate(() => window.innerWidth)).toBe(shown)
  }
})
