import type { Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { loseAnswer, newPhone, openApp, topPage } from './support/phone'
import { newPhoneNumber, newestCode, signIn } from './support/sign-in'

const settings = 'pages/personal-settings/personal-settings'

/** The profile as the server has it, read or changed with the page's own login. */
const profile = (page: Page, changes?: object) =>
  page.evaluate(async (body) => {
    const answer = await fetch('/api/user/profile', {
      method: body ? 'PUT' : 'GET',
      headers: {
        'Content-Type': 'application/json',
        Authorization: `Bearer ${JSON.parse(localStorage.access_token)}`,
      },
      body: body && JSON.stringify(body),
    })
    return (await answer.json()).data
  }, changes)

test('a name typed before the profile has come is saved, and nothing else is lost', async () => {
  const page = await openApp()
  await signIn(page)
  const birth = { birth_year: 1985, birth_month: 3, birth_day: 21, birth_hour_num: 23, birth_minute: 5 }
  const place = { province: '四川省', city: '成都市', district: '武侯区', birth_longitude: 104.04 }
  await profile(page, { ...birth, ...place, gender: 2, avatar: 'avatar-07' })

  // The first answer is lost, the second one late.
  let asked = 0
  await page.route('**/api/user/profile', async (route) => {
    if (route.request().method() !== 'GET') return route.continue()
    asked += 1
    if (asked === 1) return route.abort()
    await new Promise((done) => setTimeout(done, 500))
    return route.continue()
  })
  await page.evaluate((route) => (location.hash = `#/${route}`), settings)
  await topPage(page).getByLabel('姓名').fill('苏晚')
  await topPage(page).getByRole('button', { name: '保存' }).click()
  await expect.poll(() => topPage(page).getAttribute('data-route')).not.toBe(settings)

  await page.unroute('**/api/user/profile')
  expect(await profile(page)).toMatchObject({
    nick_name: '苏晚',
    gender: 2,
    avatar: 'avatar-07',
    ...birth,
    ...place,
  })
})

test('a birth hour that another phone corrected stays when this one saves the name', async () => {
  const page = await openApp()
  await signIn(page)
  const birth = { birth_year: 1985, birth_month: 3, birth_day: 21 }
  await profile(page, { ...birth, birth_hour_num: 23, birth_minute: 5, nick_name: '苏小' })
  await page.evaluate((route) => (location.hash = `#/${route}`), settings)
  await topPage(page).getByText('1985年').waitFor()
  await profile(page, { birth_hour_num: 9, birth_minute: 40 })
  await topPage(page).getByLabel('姓名').fill('苏晚')
  // As when the phone closes the page while its owner asks somebody in another app.
  await page.reload()
  await expect.poll(() => topPage(page).getByLabel('姓名').inputValue()).toBe('苏晚')
  await topPage(page).getByRole('button', { name: '保存' }).click()
  // Nobody with a birth is taken for a man because he didn't say.
  await page.getByText('请选择性别').waitFor()
  expect(await profile(page)).toMatchObject({ nick_name: '苏小', gender: 0 })
  await topPage(page).getByRole('radio', { name: '女' }).click()
  // A tap right after another would count as the same one.
  await page.getByText('请选择性别').waitFor({ state: 'hidden' })
  await topPage(page).getByRole('button', { name: '保存' }).click()
  await expect.poll(() => topPage(page).getAttribute('data-route')).not.toBe(settings)
  expect(await profile(page)).toMatchObject({
    nick_name: '苏晚',
    gender: 2,
    ...birth,
    birth_hour_num: 9,
    birth_minute: 40,
  })
})

test('consent that is taken back is asked for again, from guests too', async () => {
  const page = await (await newPhone({ consent: false })).newPage()
  await page.goto('/')
  const question = page.getByRole('dialog', { name: '服务协议与隐私政策' })
  const takeBack = async () => {
    await topPage(page).getByRole('button', { name: '撤回隐私授权' }).click()
    await page.getByRole('alertdialog').getByRole('button', { name: '撤回', exact: true }).click()
    await question.waitFor()
  }
  await question.getByRole('button', { name: '同意并继续' }).click()
  await page.evaluate(() => (location.hash = '#/pages/privacy-policy/privacy-policy'))
  await takeBack()
  await question.getByRole('button', { name: '同意并继续' }).click()
  await signIn(page, settings)
  await takeBack()
})

test('a 微信 account takes over the account of its phone, and can be deleted by a code, though no answer comes', async () => {
  const phone = newPhoneNumber()
  await signIn(await openApp(), undefined, phone)

  const page = await openApp('pages/profile/profile')
  await topPage(page).getByRole('button', { name: '微信登录' }).click()
  await page.getByRole('button', { name: '继续授权' }).click()
  const standIn = page.frameLocator('iframe')
  await standIn.getByPlaceholder('新身份的昵称').fill('白露')
  await standIn.getByRole('button', { name: '允许' }).click()
  const sheet = page.getByRole('dialog', { name: '绑定手机号' })
  await sheet.getByPlaceholder('请输入手机号').fill(phone)
  await sheet.getByRole('button', { name: '获取验证码' }).click()
  await sheet.getByRole('button', { name: /秒后重发/ }).waitFor()
  await sheet.getByPlaceholder('验证码').fill(await newestCode(phone))
  await sheet.getByRole('button', { name: '确认绑定' }).click()
  await page.getByRole('button', { name: '确认合并' }).click()
  await sheet.waitFor({ state: 'detached' })

  await topPage(page).getByRole('button', { name: '注销账号' }).click()
  await topPage(page).getByRole('button', { name: '获取验证码' }).click()
  await expect.poll(async () => (await messagesTo(phone))[0]?.text).toContain('注销账号')
  await topPage(page)
    .getByPlaceholder('请输入短信验证码')
    .fill(await newestCode(phone))
  await topPage(page).getByRole('checkbox').click()
  await page.route('**/api/auth/logoff', loseAnswer, { times: 1 })
  await topPage(page).getByRole('button', { name: '申请注销账号' }).click()
  await page.getByRole('button', { name: '确认注销' }).waitFor()
  expect(await topPage(page).innerText(), 'still asked').not.toContain('注销中')
  await page.getByRole('button', { name: '确认注销' }).click()
  await page.getByRole('button', { name: '保留' }).click()
  await expect.poll(() => topPage(page).getAttribute('data-route')).toBe('pages/index/index')
  expect(await page.evaluate(() => localStorage.access_token)).toBeUndefined()
}, 60_000)

const messagesTo = async (phone: string): Promise<{ text: string }[]> =>
  (await fetch(`${inject('standInsUrl')}/messages.json?to=${phone}`)).json()
