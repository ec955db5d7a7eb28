import type { Page } from 'playwright-core'
import { expect, inject, test, vi } from 'vitest'
import { agent as makeAgent } from '../scripts/roles'
import { openApp, topPage } from './support/phone'
import { newPhoneNumber, signIn } from './support/sign-in'

const chatRoute = 'pages/support/chat'

async function openAs(route: string, phone = newPhoneNumber()): Promise<Page> {
  const page = await openApp()
  await signIn(page, route, phone)
  return page
}

/** Asks the server as the page's user, once for each body. */
const call = (page: Page, method: string, path: string, bodies: object[]) =>
  page.evaluate(
    async ([method, path, bodies]) => {
      const headers = {
        'Content-Type': 'application/json',
        Authorization: `Bearer ${JSON.parse(localStorage.access_token)}`,
      }
      for (const body of bodies) await fetch(`/api${path}`, { method, headers, body: JSON.stringify(body) })
    },
    [method, path, bodies] as const,
  )

async function write(page: Page, text: string) {
  await topPage(page).getByLabel('输入消息').fill(text)
  await topPage(page).getByRole('button', { name: '发送', exact: true }).click()
}

const lines = (page: Page) => topPage(page).locator('.chat-line')

test('a user and an agent write to each other', async () => {
  const user = await openAs(chatRoute)
  const name = `客人${Date.now()}`
  await call(user, 'PUT', '/user/profile', [{ nick_name: name }])
  await write(user, '排盘记录在哪里？')

  const phone = newPhoneNumber()
  vi.stubEnv('DATA_DIR', inject('dataDir'))
  makeAgent([phone])
  const agent = await openAs('pages/support/inbox', phone)
  await topPage(agent)
    .getByRole('button', { name: new RegExp(name) })
    .click()
  await topPage(agent).getByText('排盘记录在哪里？').waitFor()
  await write(agent, '在「我的」里')
  await topPage(user).getByText('在「我的」里').waitFor()
  await write(user, '找到了，谢谢')
  await topPage(agent).getByText('找到了，谢谢').waitFor()
  expect(await lines(agent).allInnerTexts()).toHaveLength(3)
})

test('a line that was not sent stays and can be sent again, and one whose answer got lost stands once', async () => {
  const page = await openAs(chatRoute)
  const messages = '**/api/support/messages'
  await page.route(messages, (route) => route.abort())
  await write(page, '第一句')
  await topPage(page).getByText('未发送').waitFor()
  await page.unroute(messages)
  await topPage(page).getByRole('button', { name: '重新发送' }).click()
  await expect
    .poll(() => lines(page).allInnerTexts(), { timeout: 10_000 })
    .toEqual([expect.stringMatching(/^\d\d:\d\d\s+第一句$/)])

  await page.route(messages, async (route) => {
    await route.fetch()
    await route.abort()
  })
  await write(page, '第二句')
  await topPage(page).getByText('未发送').waitFor()
  await expect.poll(() => topPage(page).getByText('未发送').count(), { timeout: 10_000 }).toBe(0)
  expect(await lines(page).allInnerTexts()).toHaveLength(2)
})

test('words that did not get through are found after a restart, though the same ones were sent another day', async () => {
  const page = await openAs('pages/wanianli/wanianli')
  await call(page, 'POST', '/support/messages', [{ type: 'text', content: '在吗？' }])
  const messages = '**/api/support/messages*'
  let open = () => {}
  const opened = new Promise<void>((done) => (open = done))
  await page.route(messages, async (route) => {
    if (route.request().method() === 'POST') return route.abort()
    await opened
    return route.continue()
  })
  await page.evaluate((route) => (location.hash = `#/${route}`), chatRoute)
  await write(page, '在吗？')
  open()
  await topPage(page).getByText('未发送').waitFor()

  await page.reload()
  await topPage(page).getByText('未发送').waitFor()
  await page.unroute(messages)
  await topPage(page).getByRole('button', { name: '重新发送' }).click()
  await expect.poll(() => topPage(page).getByText('未发送').count(), { timeout: 10_000 }).toBe(0)
  expect(await lines(page).count()).toBe(2)
  await page.reload()
  await expect.poll(() => lines(page).count(), { timeout: 10_000 }).toBe(2)
})

test('older lines load above the one that is being read, which stays where it is', async () => {
  const page = await openAs('pages/wanianli/wanianli')
  const texts = Array.from({ length: 60 }, (_, index) => ({ type: 'text', content: `第${index + 1}句` }))
  await call(page, 'POST', '/support/messages', texts)
  await page.evaluate((route) => (location.hash = `#/${route}`), chatRoute)
  const read = topPage(page).getByText('第11句', { exact: true })
  await read.evaluate((line) => line.scrollIntoView())
  const { y } = (await read.boundingBox())!
  await expect.poll(() => lines(page).count(), { timeout: 10_000 }).toBe(60)
  expect((await read.boundingBox())!.y).toBeCloseTo(y, 0)
})
