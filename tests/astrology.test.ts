import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage, waitForNextTap } from './support/phone'
import { signIn } from './support/sign-in'

const button = (page: Page, name: string) => topPage(page).getByRole('button', { name, exact: true })
const captions = (page: Page) => topPage(page).locator('.star-captions').innerText()
const placeOf = async (page: Page, selector: string) =>
  (await topPage(page).locator(selector).boundingBox())!.y

test('a birth abroad is cast by the clock there, the wheel turns like a dial, and back leaves the comparison first', async () => {
  const page = await openApp('', await newPhone({ width: 360 }))
  await signIn(page, 'pages/astrology/astrology')
  await button(page, '修改').click()
  await topPage(page).getByRole('button', { name: '出生地点' }).click()
  const sheet = page.getByRole('dialog')
  await sheet.getByPlaceholder('城市、区县或海外').fill('旧金')
  await sheet.getByRole('button', { name: '旧金山 · 美国', exact: true }).click()
  // In June the clocks of California are an hour ahead of their winter time.
  await expect.poll(() => captions(page)).toMatch(/旧金山[^]*UTC-07:00/)
  await waitForNextTap(page)
  await button(page, '收起').click()

  const before = await placeOf(page, '.star-wheel')
  await button(page, '行运').click()
  await expect.poll(() => captions(page)).toContain('行运盘')
  expect(await placeOf(page, '.star-wheel')).toBe(before)

  await button(page, '合盘').click()
  await topPage(page).getByRole('heading', { name: '合盘成员' }).waitFor()
  await button(page, '返回').click()
  await button(page, '上一时').waitFor()
  await expect.poll(() => captions(page)).toContain('旧金山')
})

test('a small phone shows the whole chart, and a day of steps leaves the button under the finger', async () => {
  const page = await openApp('', await newPhone({ width: 360, height: 640 }))
  await signIn(page, 'pages/astrology/astrology')
  await expect.poll(() => captions(page)).toContain('1990年6月15日 12:00')
  const place = await placeOf(page, '.chart-tools')
  expect(place + 44).toBeLessThan(await placeOf(page, '.action-bar'))
  for (let hour = 13; hour < 37; hour += 1) {
    await button(page, '下一时').click()
    await expect.poll(() => captions(page)).toContain(` ${String(hour % 24).padStart(2, '0')}:00`)
    expect(await placeOf(page, '.chart-tools')).toBe(place)
  }
  expect(await captions(page)).toContain('1990年6月16日 12:00')
})
