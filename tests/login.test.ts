import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { loseAnswer, newPhone, openApp, topPage } from './support/phone'
import { askAsUser, newPhoneNumber, newestCode, signIn } from './support/sign-in'

const sheet = (page: Page) => page.getByRole('dialog', { name: /登录$/ })

async function typeCode(page: Page, phone: string) {
  await sheet(page).getByPlaceholder('请输入11位手机号').fill(phone)
  await sheet(page).getByRole('button', { name: '获取验证码' }).click()
  await expect.poll(() => newestCode(phone)).toMatch(/^\d{6}$/)
  await sheet(page)
    .getByPlaceholder('请输入验证码')
    .fill(await newestCode(phone))
}

const submit = (page: Page) => sheet(page).getByRole('button', { name: '登录', exact: true }).click()

test('a new person logs in with a code, sets a password, logs out and in again with it', async () => {
  const phone = newPhoneNumber()
  const page = await openApp('pages/profile/profile')
  const stats = { favorites: 3, purchased: 0, posts: 0, likes: 0 }
  await page.route('**/api/member/stats*', (call) => call.fulfill({ json: { code: 0, data: stats } }))
  await page.getByRole('button', { name: '手机登录' }).click()
  await sheet(page).getByRole('checkbox').click()
  await typeCode(page, phone)
  await submit(page)
  // What he has shows at once, although the page was opened by a guest.
  await topPage(page).getByText('3收藏').waitFor({ state: 'attached' })

  const firstPassword = page.getByRole('dialog', { name: '设置登录密码' })
  await firstPassword.getByPlaceholder('请输入新密码').fill('moon2027')
  await firstPassword.getByPlaceholder('请再次输入新密码').fill('moon2027')
  await firstPassword.getByRole('button', { name: '保存密码' }).click()
  await firstPassword.waitFor({ state: 'detached' })

  await topPage(page).getByRole('button', { name: '退出' }).click()
  await page.getByRole('alertdialog', { name: '退出登录' }).getByRole('button', { name: '确定' }).click()
  await page.getByRole('button', { name: '手机登录' }).click()
  expect(await sheet(page).getByPlaceholder('请输入11位手机号').inputValue()).toBe(phone)
  await sheet(page).getByPlaceholder('请输入登录密码').fill('moon2027')
  await submit(page)
  await topPage(page)
    .getByText(/^易友 \w{4}$/)
    .waitFor()
})

test('a code whose login got lost on the way is good for a second tap', async () => {
  const page = await openApp('pages/profile/profile')
  await page.getByRole('button', { name: '手机登录' }).click()
  await sheet(page).getByRole('checkbox').click()
  await typeCode(page, newPhoneNumber())
  await page.route('**/api/auth/login/phone', loseAnswer, { times: 1 })
  await submit(page)
  const failure = page.getByText('网络请求失败').first()
  await failure.waitFor()
  await page.waitForTimeout(500)
  await submit(page)
  await page.getByRole('dialog', { name: '设置登录密码' }).waitFor()
})

test('a guest who wanted something goes on to it after the login, unless he turned to something else', async () => {
  const page = await openApp()
  const phone = newPhoneNumber()
  const logIn = async () => {
    await page
      .getByRole('alertdialog', { name: '微信登录' })
      .getByRole('button', { name: '手机登录' })
      .click()
    if (!(await sheet(page).getByRole('checkbox').isChecked()))
      await sheet(page).getByRole('checkbox').click()
  }
  const routeOf = () => topPage(page).getAttribute('data-route')
  await topPage(page).getByRole('button', { name: '择日' }).click()
  await logIn()
  await typeCode(page, phone)
  await submit(page)
  const firstPassword = page.getByRole('dialog', { name: '设置登录密码' })
  await firstPassword.getByPlaceholder('请输入新密码').fill('moon2027')
  expect(await routeOf()).toBe('pages/profile/profile')
  await firstPassword.getByPlaceholder('请再次输入新密码').fill('moon2027')
  await firstPassword.getByRole('button', { name: '保存密码' }).click()
  await expect.poll(routeOf).toBe('pages/zeri/zeri')
  await topPage(page).getByLabel('返回').click()

  await topPage(page).getByRole('button', { name: '退出' }).click()
  await page.getByRole('alertdialog', { name: '退出登录' }).getByRole('button', { name: '确定' }).click()
  await topPage(page).getByRole('button', { name: '排盘记录' }).click()
  await logIn()
  await sheet(page).getByRole('button', { name: '关闭' }).click()
  await page.getByRole('button', { name: '排盘', exact: true }).click()
  await page.getByRole('button', { name: '我的', exact: true }).click()
  await page.getByRole('button', { name: '手机登录' }).click()
  await sheet(page).getByPlaceholder('请输入登录密码').fill('moon2027')
  await submit(page)
  await topPage(page).getByRole('button', { name: '退出' }).waitFor()
  await page.waitForTimeout(300)
  expect(await routeOf()).toBe('pages/profile/profile')

  await topPage(page).getByRole('button', { name: '退出' }).click()
  await page.getByRole('alertdialog', { name: '退出登录' }).getByRole('button', { name: '确定' }).click()
  await topPage(page).getByRole('button', { name: '排盘记录' }).click()
  await logIn()
  await sheet(page).getByPlaceholder('请输入登录密码').fill('moon2027')
  await submit(page)
  await expect.poll(routeOf).toBe('pages/history/history')
  await topPage(page).getByLabel('返回').click()
  await topPage(page).getByRole('button', { name: '退出' }).waitFor()
  await page.waitForTimeout(300)
  expect(await sheet(page).isVisible()).toBe(false)
})

test('the back key closes the question how to log in, and asks no other', async () => {
  const page = await openApp()
  await topPage(page).getByRole('button', { name: '择日' }).click()
  const question = page.getByRole('alertdialog', { name: '微信登录' })
  await question.waitFor()
  await page.goBack()
  await question.waitFor({ state: 'detached' })
  // Opens the sheet, which would lie above it otherwise.
  await topPage(page).getByRole('button', { name: '手机登录' }).click()
  await sheet(page).waitFor()
})

test('a password typed beside the code is not applied when the login was by password', async () => {
  const phone = newPhoneNumber()
  const page = await openApp('pages/profile/profile')
  await signIn(page, undefined, phone)
  await askAsUser(page, '/auth/password/set', { password: 'first2027' })
  await page.evaluate(() => {
    for (const key of ['access_token', 'refresh_token', 'userInfo']) localStorage.removeItem(key)
  })
  await page.reload()
  const passwordsSet: string[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('/auth/password/set')) passwordsSet.push(request.postData() ?? '')
  })
  await page.getByRole('button', { name: '手机登录' }).click()
  await sheet(page).getByRole('checkbox').click()
  await sheet(page).getByPlaceholder('请输入11位手机号').fill(phone)
  await sheet(page)
    .getByPlaceholder(/^设置登录密码/)
    .fill('second2027')
  await sheet(page).getByRole('tab', { name: '密码登录' }).click()
  await sheet(page).getByPlaceholder('请输入登录密码').fill('first2027')
  await submit(page)
  await topPage(page)
    .getByText(/^易友 \w{4}$/)
    .waitFor()
  expect(passwordsSet).toEqual([])
})

test('a legal text gives way to the half-filled login again', async () => {
  const page = await openApp('pages/profile/profile', await newPhone())
  await page.getByRole('button', { name: '手机登录' }).click()
  await sheet(page).getByPlaceholder('请输入11位手机号').fill('13900000000')
  await sheet(page).getByText('《隐私政策》').click()
  await expect
    .poll(() => topPage(page).getAttribute('data-route'))
    .toBe('pages/privacy-policy/privacy-policy')
  await topPage(page).getByLabel('返回').click()
  expect(await sheet(page).getByPlaceholder('请输入11位手机号').inputValue()).toBe('13900000000')
})

test('when the login ends, the question for a first password goes too', async () => {
  const page = await openApp('pages/profile/profile')
  await page.getByRole('button', { name: '手机登录' }).click()
  await sheet(page).getByRole('checkbox').click()
  await typeCode(page, newPhoneNumber())
  await submit(page)
  const firstPassword = page.getByRole('dialog', { name: '设置登录密码' })
  await firstPassword.waitFor()
  const otherTab = await openApp('pages/profile/profile', page.context())
  await otherTab.evaluate(() => {
    for (const key of ['access_token', 'refresh_token', 'userInfo']) localStorage.removeItem(key)
  })
  await firstPassword.waitFor({ state: 'detached' })
  await topPage(page).getByRole('button', { name: '手机登录' }).waitFor()
})

test.each([
  ['pages/notes/note-edit', /^写下标题/, '完成'],
  ['pages/group/member-edit?groupId=1', '请输入成员姓名', '添加成员'],
  ['pages/group/group-edit', /^如：家人/, '创建群组'],
])('%s: what is written when the login ends is there again after the next one', async (...form) => {
  const [route, placeholder, button] = form
  const phone = newPhoneNumber()
  const page = await openApp('pages/wanianli/wanianli')
  await signIn(page, route, phone)
  await askAsUser(page, '/auth/password/set', { password: 'moon2027' })
  const field = topPage(page).getByPlaceholder(placeholder)
  await field.fill('林')
  await page.route('**/api/**', (call) => call.fulfill({ status: 401, json: { code: 401 } }))
  // The app comes to the front, and hears that its login has ended.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect.poll(() => page.evaluate(() => localStorage.access_token)).toBeUndefined()
  await field.fill('林小满')
  await topPage(page).getByRole('button', { name: button }).click()
  const choice = page.getByRole('alertdialog', { name: '微信登录' })
  await choice.waitFor()
  await page.unroute('**/api/**')
  await choice.getByRole('button', { name: '手机登录' }).click()
  if (!(await sheet(page).getByRole('checkbox').isChecked())) await sheet(page).getByRole('checkbox').click()
  await sheet(page).getByPlaceholder('请输入11位手机号').fill(phone)
  await sheet(page).getByRole('tab', { name: '密码登录' }).click()
  await sheet(page).getByPlaceholder('请输入登录密码').fill('moon2027')
  await submit(page)
  await expect.poll(() => topPage(page).getAttribute('data-route')).toBe(route.split('?')[0])
  await expect.poll(() => field.inputValue()).toBe('林小满')
})
