import { expect, test } from 'vitest'
import { newPhone, openApp, topPage } from './support/phone'
import { signIn } from './support/sign-in'

async function openSearch(query = '') {
  const phone = await newPhone({ width: 360 })
  await phone.clock.setFixedTime(new Date('2023-11-10T12:00+08:00'))
  const page = await openApp('', phone)
  await signIn(page, `pages/zeri/zeri${query}`)
  const top = topPage(page)
  const tap = (name: string) => top.getByRole('button', { name, exact: true }).click()
  await top.getByRole('button', { name: '嫁娶', exact: true }).waitFor()
  return { page, top, tap }
}

test('a bride’s birthday brings her lucky months, and the search keeps to the person it was made for', async () => {
  const { page, top, tap } = await openSearch()
  expect(await top.getByLabel('起始月').innerText()).toBe('2023年11月')
  expect(await top.getByLabel('结束月').innerText()).toBe('2024年1月')
  const sent = page.waitForRequest((request) => request.postDataJSON()?.action === 'search')
  await tap('查询吉日')
  expect((await sent).postDataJSON().params).toEqual({
    eventName: '嫁娶',
    startYear: 2023,
    startMonth: 11,
    endYear: 2024,
    endMonth: 1,
    gender: 1,
  })
  const summary = top.locator('.zeri-summary')
  await expect.poll(() => summary.innerText()).toContain('基础模式')

  // The picker begins with today, 2023-11-10: a year of the rabbit.
  await top.getByRole('button', { name: '配偶生日' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect
    .poll(() => top.getByText('女命属兔：大利月 1月、7月，小利月 6月、12月（农历）').count())
    .toBe(1)
  // Asked by a woman, the same birthday is her husband's.
  await top.getByRole('radio', { name: '女' }).click()
  await expect.poll(() => top.getByText('填了女方生日').count()).toBe(1)
  await top.getByRole('button', { name: '出生日期' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect.poll(() => top.getByText('女命属兔').count()).toBe(1)
  expect(await summary.innerText()).toContain('基础模式')
  await tap('查询吉日')
  await expect.poll(() => summary.innerText()).toContain('精算模式')
})

test('a marked day leads to its card, and the months must follow each other', async () => {
  const { page, top, tap } = await openSearch('?date=2024-01-15')
  expect(await top.getByLabel('起始月').innerText()).toBe('2024年1月')
  await tap('查询吉日')
  const day = top.locator('button.lucky-day').last()
  const number = await day.locator('.lucky-number').innerText()
  await day.click()
  const card = top.locator('.lucky-card', { hasText: `1月${number}日` }).first()
  await expect.poll(() => card.innerText()).toContain('黄历详情')
  await expect.poll(async () => (await card.boundingBox())!.y).toBeLessThan(120)

  await top.getByLabel('结束月').click()
  const wheel = page.getByRole('dialog').getByLabel('年', { exact: true })
  await wheel.press('ArrowUp')
  await page.getByRole('button', { name: '确定' }).click()
  await expect.poll(() => top.getByLabel('结束月').innerText()).toBe('2023年1月')
  await tap('查询吉日')
  await expect.poll(() => page.getByText('结束月不能早于起始月').count()).toBe(1)
})
