// @vitest-environment node
import { text } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage } from './support/phone'
import { signIn } from './support/sign-in'

async function openJudgement(clock: string, gender: 1 | 2) {
  const app = await openApp('', await newPhone({ width: 360, height: 780 }))
  const birth = `timestamp=${Date.parse(`${clock}+08:00`)}&birthClock=${encodeURIComponent(clock)}&gender=${gender}`
  await signIn(app, `pages/bazi-result/bazi-result?${birth}`)
  const page = topPage(app)
  const tab = (name: string) => page.getByRole('tab', { name, exact: true }).click()
  await page.locator('.pillars-sign').first().waitFor()
  await tab('命理论断')
  await page.getByRole('heading', { name: '命局判断' }).waitFor()
  return { app, page, tab }
}

const scrollTop = (app: Page) =>
  topPage(app)
    .locator('[data-page-scroll]')
    .evaluate((scroller) => Math.round(scroller.scrollTop))

test('who looks something up elsewhere finds his place in the judgement again', async () => {
  const { app, page, tab } = await openJudgement('1990-05-06 08:30', 1)
  await tab('大运流年')
  const period = page
    .getByRole('button', { name: '辛巳' })
    .or(page.getByRole('button', { name: '甲申' }))
    .first()
  await period.click()
  const reason = page.getByText('依据：').first()
  await reason.waitFor()
  // 丙 is 正官 to a day of 辛, and 午 one of its nobles.
  await page.getByRole('row', { name: /^2026 丙午 正官 .* 天乙贵人/ }).waitFor()
  const place = await scrollTop(app)
  expect(place).toBeGreaterThan(300)

  await tab('基本信息')
  await expect.poll(() => scrollTop(app)).toBe(0)
  await tab('命理论断')
  await expect.poll(() => scrollTop(app)).toBe(place)

  await app.getByRole('button', { name: 'AI解析' }).click()
  await app.locator('[data-route="pages/ai-chat/ai-chat"]').waitFor()
  await app.goBack()
  await expect.poll(() => scrollTop(app)).toBe(place)
  expect(await reason.isVisible()).toBe(true)
})

test('a picture says whose chart it is, and the text to take along is that of the open panel', async () => {
  const { app, page, tab } = await openJudgement('2000-01-09 04:00', 2)
  expect(await page.locator('.picture-only').allTextContents()).toEqual([
    '女 · 2000年1月9日 04:00',
    '己卯　丁丑　丙寅　庚寅',
  ])
  const exported = async () => {
    const download = app.waitForEvent('download')
    await app.getByRole('button', { name: '导出文本' }).click()
    const file = await download
    return [file.suggestedFilename(), await text(await file.createReadStream())].join()
  }
  expect(await exported()).toMatch(/^命理论断报告_.*大运走势/s)
  await tab('命书综述')
  expect(await exported()).toMatch(/^命书综述_(?!.*大运走势)/s)
})

const births = [
  ['1990-05-06 08:30', 1],
  ['2000-01-09 04:00', 2],
] as const
for (const [clock, gender] of births)
  test(`with everything unfolded nothing of the judgement of ${clock} is wider than a small phone`, async () => {
    const { app, page, tab } = await openJudgement(clock, gender)
    for (const name of ['命局总评', '人生专题', '定真经', '大运流年', '命书综述']) {
      await tab(name)
      const folded = page.locator('#bazi-reading-start [aria-expanded=false]')
      await page.locator('[role=status]').waitFor({ state: 'detached' })
      // What opens may hold more that is folded.
      for (let depth = 0; depth < 3; depth += 1)
        await folded.evaluateAll((buttons) => buttons.forEach((button) => (button as HTMLElement).click()))
      const tooWide = await app.evaluate(() =>
        [...document.querySelectorAll('#bazi-reading-start *')]
          .filter((element) => element.getBoundingClientRect().right > innerWidth)
          .map((element) => element.textContent?.slice(0, 30)),
      )
      expect(tooWide, name).toEqual([])
    }
  })
