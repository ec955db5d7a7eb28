// @vitest-environment node
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { goTo, newPhone, openApp, topPage } from './support/phone'
import { signIn } from './support/sign-in'

const question = '今年下半年要不要辞掉现在的工作去深圳跟老同学一起开公司家里人能不能同意呢请看看'

const moment = 'year=2026&month=12&day=31&hour=15&minute=20'

const addresses = {
  阴盘: `pages/qimen-result/qimen-result?${moment}`,
  传统奇门: `pages/qimen-chuantong-result/qimen-chuantong-result?${moment}`,
  大六壬: `pages/liuren-result/liuren-result?${moment}`,
  金口诀: `pages/jinkue-result/jinkue-result?timestamp=${Date.parse('2026-12-31T15:20+08:00')}&difen=申`,
}

async function cast(page: Page, method: string, asked = question) {
  const address = addresses[method as keyof typeof addresses]
  if (address) return goTo(page, `${address}&matter=${encodeURIComponent(asked)}`)
  await goTo(page, 'pages/liuyao/liuyao')
  await topPage(page).getByRole('textbox').first().fill(asked)
  await topPage(page).getByRole('button', { name: '开始排盘' }).click()
}

const placeOf = async (page: Page, blocks: string) =>
  (await topPage(page).locator(blocks).first().boundingBox()) ?? { y: NaN, height: NaN }

test('with a long question a small phone shows the board at once, and steps leave their button in place', async () => {
  const page = await openApp('', await newPhone({ width: 360, height: 640 }))
  await signIn(page, 'pages/index/index')
  for (const [method, seen, share] of [
    ['阴盘', '.answer-block b', 1],
    ['传统奇门', '.answer-block b', 1],
    ['大六壬', '.lesson', 1],
    ['金口诀', '.jinkue-lesson', 1],
    ['六爻', '.line-board', 0.9],
  ] as const) {
    await cast(page, method)
    await topPage(page).locator(seen).first().waitFor()
    const [block, bar] = [await placeOf(page, seen), await placeOf(page, '.action-bar')]
    expect(block.y + share * block.height, method).toBeLessThanOrEqual(bar.y)

    const steps = topPage(page).locator('.chart-tools').first()
    const { y } = await placeOf(page, '.chart-tools')
    const pillars = topPage(page).locator('.chart-head-pillars')
    for (let count = 0; count < 8; count += 1) {
      const before = await pillars.innerText()
      await steps.getByRole('button', { name: /^下一[时局]$/ }).dispatchEvent('click')
      await expect.poll(() => pillars.innerText()).not.toBe(before)
      expect((await placeOf(page, '.chart-tools')).y, `${method} ${count}`).toBe(y)
    }
  }
})

test('without a question the step buttons of a small phone are in sight too', async () => {
  const page = await openApp('', await newPhone({ width: 360, height: 640 }))
  await signIn(page, 'pages/index/index')
  for (const method of [...Object.keys(addresses), '六爻']) {
    await cast(page, method, '')
    await topPage(page).locator('.chart-tools').first().waitFor()
    const [steps, bar] = [await placeOf(page, '.chart-tools'), await placeOf(page, '.action-bar')]
    expect(steps.y + steps.height, method).toBeLessThanOrEqual(bar.y)
  }
})

test('what a tap opens below a chart comes into sight with its button', async () => {
  const page = await openApp('', await newPhone({ width: 360, height: 640 }))
  await signIn(page, 'pages/index/index')
  for (const [method, button, opened] of [
    ['大六壬', '参考解读', '参考解读'],
    ['大六壬', '神煞', '神煞（仅当前式盘相关）'],
    ['六爻', '参考解读', '参考解读'],
  ] as const) {
    await cast(page, method)
    const opener = topPage(page).getByRole('button', { name: button, exact: true })
    await opener.click()
    const panel = topPage(page).getByRole('heading', { name: opened })
    await expect.poll(async () => (await panel.boundingBox())!.y).toBeLessThan(250)
    expect((await opener.boundingBox())!.y).toBeGreaterThan(40)
  }
})

test('a form that lies sideways scrolls to what it still lacks', async () => {
  const page = await openApp('', await newPhone({ width: 740, height: 360 }))
  await signIn(page, 'pages/bazi-match/bazi-match')
  await topPage(page).getByRole('button', { name: '开始匹配' }).click()
  const request = topPage(page).getByText('请先选择甲方出生时间')
  // Below the title bar.
  await expect.poll(async () => (await request.boundingBox())?.y).toBeGreaterThan(48)
})
