import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage, waitForNextTap } from './support/phone'
import { signIn } from './support/sign-in'

const route = 'pages/mbti/mbti'

const button = (page: Page, name: string | RegExp) => topPage(page).getByRole('button', { name })

/** The first answer to each question of the page on screen. */
const answerPage = (page: Page) =>
  topPage(page)
    .getByRole('radiogroup')
    .evaluateAll((questions) => questions.forEach((each) => each.querySelector('button')!.click()))

test('two people share a phone: each finds the own half-done test, and its end is the own type', async () => {
  const page = await openApp('', await newPhone({ width: 360 }))
  await signIn(page, route)
  const wife = await page.evaluate(() => ({ ...localStorage }))
  await button(page, '立即测试').tap()
  await topPage(page).getByText('已答 0/93').waitFor()
  await answerPage(page)
  await button(page, '下一页').tap()

  await signIn(page, route)
  await button(page, '立即测试').waitFor()
  await page.evaluate((kept) => Object.assign(localStorage, kept), wife)
  await page.reload()
  await button(page, '继续测试（已答 10/93）').tap()
  for (let shown = 2; shown <= 10; shown += 1) {
    await topPage(page).getByText(`第 ${shown}/10 页`).waitFor()
    await answerPage(page)
    await waitForNextTap(page)
    await button(page, shown < 10 ? '下一页' : '提交查看结果').tap()
  }
  await topPage(page).getByText('四维倾向').waitFor()
  const type = await topPage(page).getByRole('heading', { level: 2 }).first().innerText()

  // The test is over: behind the report lies the page from which it began.
  await page.goBack()
  await button(page, '重新测试').waitFor()
  await topPage(page)
    .getByRole('button', { name: `${type} 我的人格` })
    .waitFor()
  expect(await topPage(page).locator('.entry-row strong').allInnerTexts()).toEqual(['本人'])
})
