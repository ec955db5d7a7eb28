import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage } from './support/phone'

const route = (page: Page) => topPage(page).getAttribute('data-route')
const dialog = (page: Page) => page.getByRole('dialog', { name: '服务协议与隐私政策' })

/** What the app asks of the server, by paths. */
function watchRequests(page: Page): string[] {
  const paths: string[] = []
  page.on('request', (request) => {
    const { pathname } = new URL(request.url())
    if (pathname.startsWith('/api/')) paths.push(pathname)
  })
  return paths
}

test('a new user reads what he agrees to, and nothing starts before he does', async () => {
  const phone = await newPhone({ consent: false })
  const page = await phone.newPage()
  const asked = watchRequests(page)
  await page.goto('/')
  for (const [link, path, words] of [
    ['隐私政策', 'pages/privacy-policy/privacy-policy', '未成年人的保护'],
    ['用户协议', 'pages/user-agreement/user-agreement', '争议解决'],
  ]) {
    await dialog(page).getByRole('button', { name: link }).click()
    await expect.poll(() => route(page)).toBe(path)
    await topPage(page).getByRole('heading', { name: words }).scrollIntoViewIfNeeded()
    expect(await dialog(page).isVisible()).toBe(false)
    await topPage(page).getByLabel('返回').click()
    await dialog(page).waitFor()
  }

  // The keyboard reaches the dialog alone.
  for (let count = 0; count < 12; count += 1) {
    await page.keyboard.press('Tab')
    expect(await page.evaluate(() => document.activeElement?.closest('.page-stack') ?? null)).toBeNull()
  }

  await page.getByRole('button', { name: '不同意并退出' }).click()
  await page.waitForTimeout(1000)
  expect(await dialog(page).isVisible()).toBe(true)
  expect(asked).not.toContain('/api/settings/app-config')

  await page.getByRole('button', { name: '同意并继续' }).click()
  await expect.poll(() => asked).toContain('/api/settings/app-config')
  expect(await dialog(page).count()).toBe(0)
  await page.reload()
  await expect.poll(() => route(page)).toBe('pages/index/index')
  await page.waitForTimeout(500)
  expect(await dialog(page).count()).toBe(0)
})

test('a guest who comes by the address of a page for users lands on the login', async () => {
  for (const address of ['pages/bazi/bazi', 'pages/order/order?id=1']) {
    const page = await openApp(address)
    await expect.poll(() => route(page)).toBe('pages/profile/profile')
  }
})

test.each([
  ['排盘记录', '登录后即可使用，请先登录/注册'],
  ['我的余额', '请先登录'],
])('a guest who taps %s is told why he is led to the login', async (entry, reason) => {
  const page = await openApp('pages/profile/profile')
  await topPage(page).getByRole('button', { name: entry }).click()
  await page.getByText(reason, { exact: true }).waitFor()
  await page.getByRole('alertdialog', { name: '微信登录' }).waitFor()
  expect(await route(page)).toBe('pages/profile/profile')
})

test('two quick taps open one page', async () => {
  const page = await openApp('pages/profile/profile')
  await page.getByRole('button', { name: '手机登录' }).click()
  await page.getByRole('link', { name: '《用户协议》' }).dblclick()
  await topPage(page).getByRole('heading', { name: '争议解决' }).waitFor()
  expect(await page.locator('[data-route="pages/user-agreement/user-agreement"]').count()).toBe(1)
})

test('the back key answers a question with neither yes nor no', async () => {
  const page = await openApp('pages/version-log/version-log')
  await page.route('**/api/app/version/check*', (call) =>
    call.fulfill({ json: { code: 0, data: { hasUpdate: true, latestVersion: '99.0.0' } } }),
  )
  const question = page.getByRole('alertdialog', { name: '发现新版本 v99.0.0' })
  const check = async () => {
    await page.getByRole('button', { name: '检查更新' }).click()
    await question.waitFor()
  }
  await page.evaluate(() => (document.body.dataset.run = 'first'))
  const isSameRun = () => page.evaluate(() => document.body.dataset.run === 'first')

  await check()
  await page.keyboard.press('Escape')
  await question.waitFor({ state: 'detached' })
  await check()
  await question.getByRole('button', { name: '稍后再说' }).click()
  await question.waitFor({ state: 'detached' })
  expect(await isSameRun()).toBe(true)

  await check()
  await question.getByRole('button', { name: '立即更新' }).click()
  await expect.poll(isSameRun).toBe(false)
})

test('when the server has a new version, a page that can’t be opened any more offers to start anew', async () => {
  const page = await openApp()
  await page.route('**/assets/feedback-*.js', (file) => file.fulfill({ status: 404 }))
  await page.route('/', (start) => start.fulfill({ body: '<script src="assets/index-new.js"></script>' }))
  await page.evaluate(() => (location.hash = '#/pages/feedback/feedback'))
  await page.getByRole('alertdialog', { name: '应用已更新' }).waitFor()
  await page.unrouteAll()
  await page.getByRole('button', { name: '重新打开' }).click()
  await topPage(page).getByText('反馈标题').waitFor()
})

test('a browser that got its last update early in 2021 shows the almanac', async () => {
  const phone = await newPhone()
  await phone.addInitScript(() => {
    const learntSince: [object, string][] = [
      ...['at', 'findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with'].map(
        (name): [object, string] => [Array.prototype, name],
      ),
      [String.prototype, 'at'],
      [Object, 'hasOwn'],
      [Object, 'groupBy'],
      [Promise, 'withResolvers'],
      [AbortSignal, 'any'],
      [AbortSignal, 'timeout'],
      [URL, 'canParse'],
      [window, 'structuredClone'],
    ]
    for (const [on, name] of learntSince) Reflect.deleteProperty(on, name)
  })
  const page = await openApp('pages/wanianli/wanianli', phone)
  await topPage(page).locator('.day-date').waitFor()
})
