import type { BrowserContext, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage, waitForNextTap } from './support/phone'
import { signIn } from './support/sign-in'

const route = 'pages/fortune/fortune'

async function phoneAt(time: string): Promise<BrowserContext> {
  const phone = await newPhone({ width: 360 })
  await phone.clock.setFixedTime(new Date(`${time}+08:00`))
  return phone
}

/** The picker begins with today, so the birth is that of a child born this morning. */
async function fillForm(page: Page, name: string) {
  const top = topPage(page)
  await top.getByLabel('姓名').fill(name)
  await top.getByRole('button', { name: /出生时间/ }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect.poll(() => top.getByRole('button', { name: /出生时间 \d/ }).count()).toBe(1)
  await top.getByRole('button', { name: '开始查看运势' }).click()
}

test('a guest finds his card again without a network, and a new one the next morning', async () => {
  const phone = await phoneAt('2024-02-10T09:05')
  const page = await openApp(route, phone)
  const top = topPage(page)
  await top.getByRole('button', { name: '开始查看运势' }).click()
  await page.getByText('请输入姓名').last().waitFor()
  await waitForNextTap(page)
  await fillForm(page, '张三')
  await top.getByText('正月初一 · 甲辰日').waitFor()

  await phone.route('**/v2/fortune/card', (call) => call.abort())
  await page.reload()
  await top.getByText('当前显示上次保存的运势资料').waitFor()
  await top.getByText('正月初一 · 甲辰日').waitFor()

  await top.getByRole('button', { name: '刷新运势' }).click()
  await page.getByText('没有连上网络，仍是上次保存的运势').waitFor()

  await phone.unroute('**/v2/fortune/card')
  await phone.clock.setFixedTime(new Date('2024-02-11T07:30+08:00'))
  // The app was in the background all night.
  await page.evaluate(() => {
    for (const hidden of [true, false]) {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }
  })
  await top.getByText('正月初二 · 乙巳日').waitFor()
})

test('somebody without a birth date doesn’t get that of the person before', async () => {
  const phone = await phoneAt('2024-02-10T09:05')
  const page = await openApp('', phone)
  await signIn(page, route)
  await page.evaluate(async () => {
    const send = async (path: string, body: object) => {
      const headers = {
        'Content-Type': 'application/json',
        Authorization: `Bearer ${JSON.parse(localStorage.access_token)}`,
      }
      const answer = await fetch(`/api${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
      return (await answer.json()).data
    }
    const { id } = await send('/group/groups', { name: '家人' })
    await send(`/group/groups/${id}/members`, { name: '无日', gender: 2 })
  })
  await fillForm(page, '张三')
  const top = topPage(page)
  await top.getByText('正月初一 · 甲辰日').waitFor()
  await top.getByRole('button', { name: '从群组选择' }).click()
  await page.getByRole('dialog').getByText('无日').click()
  await expect.poll(() => top.getByLabel('姓名').inputValue()).toBe('无日')
  expect(await top.getByRole('button', { name: /出生时间/ }).innerText()).toBe('请选择出生时间')
  await top.getByRole('button', { name: '取消' }).click()
  await top.getByRole('heading', { name: '张三' }).waitFor()
  await top.getByRole('button', { name: '命格' }).click()
  await top.getByRole('button', { name: '阴盘命盘' }).click()
  await expect.poll(() => page.url()).toContain('/pages/qimen-result/qimen-result?paramsKey=qr_')

  // On the home page of the first theme the tools stand below it.
  await page.evaluate(() => (localStorage.selectedTheme = '0'))
  await page.goto('/')
  await top.getByRole('switch', { name: '个人运势' }).click()
  await top.getByRole('button', { name: '修改信息' }).click()
  await expect.poll(async () => (await top.getByLabel('姓名').boundingBox())?.y).toBeGreaterThan(0)
})
