import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newPhone, topPage } from './support/phone'

async function openHome(
  at: string,
  theme: number,
  prepare?: (page: Page) => Promise<unknown>,
): Promise<Page> {
  const phone = await newPhone()
  await phone.addInitScript((theme) => localStorage.setItem('selectedTheme', String(theme)), theme)
  const page = await phone.newPage()
  await page.clock.install({ time: new Date(at) })
  await prepare?.(page)
  await page.goto('/')
  await topPage(page).getByRole('button', { name: '四柱八字' }).waitFor()
  return page
}

const pillars = (page: Page) =>
  page.locator('.moment-pillars li').evaluateAll((all) => all.map(({ textContent }) => textContent))

test('the pillars follow the clock, and the year turns when spring begins', async () => {
  // In 2024 at 16:27 in Beijing.
  const page = await openHome('2024-02-04T16:25:05+08:00', 2)
  await expect.poll(() => pillars(page)).toEqual(['癸卯', '乙丑', '戊戌', '庚申'])
  await page.clock.fastForward(3 * 60_000)
  await expect.poll(() => pillars(page)).toEqual(['甲辰', '丙寅', '戊戌', '庚申'])
})

test('tools come and go as the maker switches them, and the star chart goes with the connection', async () => {
  let answer: object | null = { code: 0, data: { astrology: true, tieban: false } }
  const page = await openHome('2027-01-01T10:00+08:00', 0, (page) =>
    page.route('**/api/settings/tool-visibility', (call) =>
      answer ? call.fulfill({ json: answer }) : call.abort(),
    ),
  )
  const isShown = (name: string) => topPage(page).getByRole('button', { name, exact: true }).isVisible()
  const shown = async () => Promise.all(['星盘', '铁板神数', '大定数'].map(isShown))
  await expect.poll(shown).toEqual([true, false, true])
  answer = null
  await page.clock.runFor(15_000)
  await expect.poll(shown).toEqual([false, false, true])
  await page.clock.runFor(4000)
  await page.getByText('网络连接不畅').waitFor()
  // The others close up.
  await expect.poll(() => page.locator('.tool-tile:not(:visible)').count()).toBe(0)
})

test('unfolded and folded again, the tools are where they were', async () => {
  const page = await openHome('2027-01-01T10:00+08:00', 2)
  const tools = page.locator('.home-tools')
  await tools.evaluate((element) => (element.scrollTop = 152))
  await page.getByRole('button', { name: '全部工具' }).click()
  await page.getByRole('button', { name: '五运六气' }).scrollIntoViewIfNeeded()
  await page.getByRole('button', { name: '收起工具' }).click()
  await expect.poll(() => tools.evaluate(({ scrollTop }) => scrollTop)).toBe(152)
})
