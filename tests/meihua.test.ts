import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage, waitForNextTap } from './support/phone'
import { signIn } from './support/sign-in'

const tap = (page: Page, name: string | RegExp) => topPage(page).getByRole('button', { name }).first().click()
const matter = (page: Page) => topPage(page).getByLabel('事项', { exact: true })

async function castNumbers(page: Page) {
  await tap(page, '开始排盘')
  await topPage(page).getByText('体用解读').waitFor()
}

const titles = (page: Page) => topPage(page).locator('.entry-row').allInnerTexts()

test('equal casts of one minute keep their own words, and each opens again with them', async () => {
  const page = await openApp('', await newPhone({ width: 360 }))
  await signIn(page, 'pages/meihua/meihua')
  await topPage(page).getByRole('radio', { name: '数字起卦' }).click()
  // 梅花易数 tells of an old man: 乾 above, 巽 below, the fourth line.
  await topPage(page).getByLabel('输入数字').fill('1 5 4')
  for (const words of ['这笔生意能成吗', '钥匙丢在哪里']) {
    await castNumbers(page)
    expect(await topPage(page).innerText()).toMatch(/天风姤[^]*巽为风/)
    await matter(page).fill(words)
    await tap(page, '参考解读')
    await topPage(page)
      .getByText(words.includes('钥匙') ? '问失物' : '问财运')
      .waitFor()
    await tap(page, '返回')
    await waitForNextTap(page)
  }
  await expect
    .poll(() => titles(page))
    .toEqual([expect.stringContaining('钥匙丢在哪里'), expect.stringContaining('这笔生意能成吗')])
  await tap(page, /这笔生意能成吗/)
  await expect.poll(() => matter(page).inputValue()).toBe('这笔生意能成吗')
  await matter(page).fill('这笔生意几时能成')
  await page.goBack()
  await expect.poll(() => titles(page)).toContainEqual(expect.stringContaining('几时能成'))
  // The address still holds the first words.
  await page.goForward()
  await expect.poll(() => matter(page).inputValue()).toBe('这笔生意几时能成')
})
