// @vitest-environment node
import type { Page, Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp, topPage } from './support/phone'
import { signIn } from './support/sign-in'

const chartOf = (name: string, clock: string) =>
  `pages/bazi-result/bazi-result?timestamp=641954000000&gender=1&name=${encodeURIComponent(name)}&birthClock=${encodeURIComponent(clock)}`

async function openChat(app: Page) {
  await topPage(app).locator('.pillars-sign').first().waitFor()
  await topPage(app).getByRole('button', { name: 'AI解析' }).click()
  await topPage(app).getByLabel('您的问题').waitFor()
  return topPage(app)
}

async function ask(app: Page, question: string) {
  await topPage(app).getByLabel('您的问题').fill(question)
  await topPage(app).getByRole('button', { name: '发送' }).click()
}

async function leaveChat(app: Page) {
  await topPage(app).getByRole('button', { name: '返回' }).click()
  await app.locator('[data-route="pages/ai-chat/ai-chat"]').waitFor({ state: 'detached' })
}

test('without a model one sentence says so, and what was typed stays', async () => {
  const app = await openApp()
  await signIn(app, chartOf('林', '1990-05-06 08:30'))
  const chat = await openChat(app)
  await ask(app, '今年能升职吗？')
  await chat.getByText('没有连接 AI 模型').waitFor()
  expect(await chat.getByLabel('您的问题').inputValue()).toBe('今年能升职吗？')
  expect(await chat.getByRole('button', { name: '重新解析' }).count()).toBe(0)
  // The phone has closed the app meanwhile: the page on top comes back alone.
  await app.reload()
  await chat.getByText('1990年5月6日').waitFor()
  expect(await chat.getByLabel('您的问题').inputValue()).toBe('今年能升职吗？')
  await leaveChat(app)
  await app.reload()
  const again = await openChat(app)
  expect(await again.getByLabel('您的问题').inputValue()).toBe('今年能升职吗？')
})

test('an answer finds the chart that was asked about, while another is open', async () => {
  const app = await openApp()
  let answer = (_text: string) => {}
  await app.route('**/api/ai/analyze', async (route: Route) => {
    const text = await new Promise<string>((done) => (answer = done))
    await route.fulfill({ json: { code: 0, msg: '', data: { analysis: text, model: '', id: null } } })
  })
  await signIn(app, chartOf('林', '1990-05-06 08:30'))
  await openChat(app)
  await ask(app, '林何时成家？')
  await topPage(app).getByText('AI 正在分析八字').waitFor()
  await leaveChat(app)

  await app.evaluate((route) => (location.hash = `#/${route}`), chartOf('周', '1988-11-02 20:10'))
  await topPage(app).getByText('1988年11月2日').first().waitFor()
  const other = await openChat(app)
  await other.getByText('快捷问题').waitFor()
  answer('## 结论\n**后年**秋天。')
  await leaveChat(app)
  await topPage(app).getByRole('button', { name: '返回' }).click()
  await topPage(app).getByText('1990年5月6日').first().waitFor()

  const chat = await openChat(app)
  await chat.getByText('后年秋天。').waitFor()
  expect(await chat.getByText('林何时成家？').count()).toBe(1)
  expect(await chat.innerText()).not.toContain('**')
})
