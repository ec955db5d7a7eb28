import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage, waitForNextTap } from './support/phone'
import { askAsUser as ask, signIn } from './support/sign-in'

const tap = (page: Page, name: string | RegExp) =>
  topPage(page).getByRole('button', { name, exact: true }).click()

async function cast(page: Page, digits: string, name: string) {
  await topPage(page).getByLabel('命主姓名').fill(name)
  await tap(page, /出生时间/)
  await page.getByLabel('输入日期').fill(digits)
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await tap(page, '开始排盘')
}

test('a chart is kept with how it counts the day, and opens as it was on a phone that has lost all else', async () => {
  const page = await openApp('', await newPhone({ width: 360 }))
  await signIn(page, 'pages/tieban/tieban')
  const told = (text: string) => topPage(page).getByText(text).first().waitFor()

  // Clocks were an hour ahead in that summer.
  await cast(page, '198807011230', '林清越')
  await told('1988年7月1日 11:30')
  await told('夏令时-1h')
  await page.goBack()

  // Before midnight the two ways to count have two charts of one moment.
  await cast(page, '197706202330', '陆远')
  await told('山地剥')
  await page.goBack()
  await topPage(page).getByText('早晚子时', { exact: true }).first().click()
  await waitForNextTap(page)
  await tap(page, '开始排盘')
  await told('山泽损')
  await tap(page, '保存案例')
  await topPage(page).getByLabel('断语').fill('少年离家')
  await tap(page, '保存')
  await told('山泽损')
  await page.goBack()
  // Its case stands below the casts.
  const openRecord = () =>
    topPage(page)
      .getByRole('button', { name: /^陆远.*早晚子时/ })
      .first()
      .click()
  await openRecord()
  await told('山泽损')
  await tap(page, '已保存案例')
  await expect.poll(() => topPage(page).getByLabel('断语').inputValue()).toBe('少年离家')
  await page.goBack()
  await page.goBack()
  const kept = async () => (await ask(page, '/paipan/history-sync')).records.tieban?.length
  await expect.poll(kept, { timeout: 10_000 }).toBe(3)

  await page.evaluate(() => new Promise((done) => (indexedDB.deleteDatabase('quelvan').onsuccess = done)))
  await page.reload()
  await openRecord()
  await told('山泽损')
})
