import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { goTo, newPhone, openApp, topPage, waitForNextTap } from './support/phone'
import { signIn } from './support/sign-in'

async function openAt(route: string): Promise<Page> {
  const page = await openApp('', await newPhone({ width: 360 }))
  await signIn(page, route)
  return page
}

const tap = (page: Page, name: string | RegExp) => topPage(page).getByRole('button', { name }).first().click()

test('a sign keeps the judgement that was written about it, and the home page leads back to both', async () => {
  const page = await openAt('pages/divination/divination?type=shenmiao')
  await topPage(page).getByPlaceholder('请输入两个汉字').fill('天山')
  await tap(page, '开始易占')
  await topPage(page).getByText('《周易》丰卦初九').waitFor()
  await tap(page, '保存案例')
  await topPage(page).getByLabel('断语').fill('先去见那个人')
  await tap(page, /^保存$/)
  await topPage(page).getByText('《周易》丰卦初九').waitFor()
  await waitForNextTap(page)

  await goTo(page, 'pages/index/index')
  await topPage(page).getByText('神妙占').first().click()
  await topPage(page).getByText('《周易》丰卦初九').waitFor()
  await tap(page, '保存案例')
  expect(await topPage(page).getByLabel('断语').inputValue()).toBe('先去见那个人')
})

test('a question leads to its sign with the whole calculation, and a deleted cast is gone', async () => {
  const page = await openAt('pages/divination/divination?type=qiaolian')
  await topPage(page).getByPlaceholder('输入问话').fill('今日好？')
  await tap(page, '开始易占')
  await topPage(page).getByText('看得见，拿不到').waitFor()
  await tap(page, /^计算过程/)
  await topPage(page).getByText('446 ÷ 384 余 62').waitFor()
  await tap(page, /^删除/)
  await page.getByRole('button', { name: '删除', exact: true }).last().click()
  await topPage(page).getByText('暂无排盘记录').waitFor()
})

test('a chosen hour of a chosen day is judged, and each hour has a case of its own', async () => {
  const page = await openAt('pages/chuxing/chuxing')
  await tap(page, /星期/)
  await topPage(page).locator('#chuxing-calendar').getByRole('button', { name: '收起月历' }).click()
  for (const hour of ['子', '午']) {
    await tap(page, new RegExp(`^${hour}`))
    await topPage(page)
      .getByRole('heading', { name: `${hour}时出行` })
      .waitFor()
    await tap(page, '保存案例')
    expect(await topPage(page).getByLabel('事项').inputValue()).toBe(`${hour}时出行`)
    await tap(page, /^保存$/)
    await topPage(page)
      .getByRole('heading', { name: `${hour}时出行` })
      .waitFor()
    await waitForNextTap(page)
  }
})
