import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage } from './support/phone'
import { askAsUser as ask, signIn } from './support/sign-in'

const route = 'pages/quming/quming'

async function openForm(): Promise<Page> {
  const page = await openApp('', await newPhone({ width: 360 }))
  await signIn(page, route)
  return page
}

const tap = (page: Page, name: string | RegExp) =>
  topPage(page).getByRole('button', { name, exact: true }).click()

async function typeMoment(page: Page, digits: string, end = '确定') {
  await tap(page, /出生时间/)
  await page.getByLabel('输入日期').fill(digits)
  await page.getByRole('dialog').getByRole('button', { name: end, exact: true }).click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
}

const names = (page: Page) => topPage(page).locator('.name-sign:visible')
const facts = (page: Page) => topPage(page).locator('.info-table')

async function seekNames(page: Page) {
  await tap(page, '开始取名')
  await names(page).first().waitFor()
}

test('the animal changes at the minute of 立春, and a cancelled change leaves the birth alone', async () => {
  const page = await openForm()
  await topPage(page).getByLabel('客户姓氏').fill('陈')
  // 立春 of 2024 was at 16:27.
  await typeMoment(page, '202402041610')
  await typeMoment(page, '202402041640', '取消')
  await seekNames(page)
  expect(await facts(page).innerText()).toMatch(/兔[^]*癸\s*卯/)
  await page.goBack()
  await typeMoment(page, '202402041640')
  await seekNames(page)
  expect(await facts(page).innerText()).toMatch(/龙[^]*甲\s*辰/)
})

/** Surname and given name stand side by side. */
const wholeName = async (sign: Locator) => (await sign.innerText()).replace(/\s/g, '')

/** What is tapped doesn't move away from the finger, whatever appears above it. */
async function steady(page: Page, target: Locator, act: () => Promise<unknown>) {
  await target.scrollIntoViewIfNeeded()
  const before = await target.boundingBox()
  await act()
  await page.waitForTimeout(600)
  expect((await target.boundingBox())!.y).toBeCloseTo(before!.y, 0)
}

test('starred names stay with the child, under one name whichever tab they come from', async () => {
  const page = await openForm()
  await topPage(page).getByLabel('客户姓氏').fill('陈')
  await typeMoment(page, '202203080930')
  await seekNames(page)
  const name = await wholeName(names(page).nth(1))
  await steady(page, names(page).nth(1), () =>
    topPage(page).getByRole('button', { name: '加入备选' }).nth(1).click(),
  )
  await page.reload()
  await names(page).first().waitFor()
  await topPage(page).getByText('备选名字（1）').waitFor()

  // Whoever is sent a picture gets it alone, with its reasons.
  const inPicture = (isDrawn: boolean) =>
    page.evaluate((mark) => void document.documentElement.toggleAttribute('data-picture', mark), isDrawn)
  await inPicture(true)
  expect(await names(page).count()).toBe(1)
  expect(await wholeName(names(page))).toBe(name)
  await topPage(page).getByText('生肖分析', { exact: true }).last().waitFor()
  await inPicture(false)

  await topPage(page).getByRole('tab', { name: '选字' }).click()
  const pick = (char: string) =>
    topPage(page)
      .locator('.pick-grid button', { has: page.locator('b', { hasText: char }) })
      .first()
  await steady(page, pick(name[1]!), () => pick(name[1]!).click())
  await topPage(page).getByRole('tab', { name: '名三' }).click()
  await pick(name[2]!).click()
  await expect.poll(() => wholeName(names(page))).toBe(name)
  await tap(page, '移出备选')
  await topPage(page).getByText('备选名字').waitFor({ state: 'detached' })
})

test('picking an owner born long ago keeps the company, and its names open again from the records', async () => {
  const page = await openForm()
  const { id } = await ask(page, '/group/groups', { name: '客户', icon: '🏠' })
  const birth = { birthYear: 1949, birthMonth: 10, birthDay: 1, birthHour: 15, birthMinute: 0 }
  await ask(page, `/group/groups/${id}/members`, { name: '欧阳国庆', gender: 1, ...birth })
  await topPage(page).getByRole('radio', { name: '公司' }).click()
  await tap(page, '从群组选择')
  await page.getByRole('dialog').getByText('欧阳国庆').click()
  await tap(page, /行业类型/)
  await page.getByRole('radio', { name: '教育培训' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await seekNames(page)
  expect(await facts(page).innerText()).toMatch(/欧阳国庆[^]*公司取名[^]*己\s*丑/)
  const found = await names(page).allInnerTexts()
  await page.goBack()
  await tap(page, /^欧阳\s*公司/)
  await names(page).first().waitFor()
  expect(await names(page).allInnerTexts()).toEqual(found)
})

test('a failed request says that alone, and can be tried again', async () => {
  const page = await openForm()
  await topPage(page).getByLabel('客户姓氏').fill('陈')
  await page.route('**/compute/naming', (request) => request.abort())
  await tap(page, '开始取名')
  await page.getByRole('button', { name: '取消' }).click()
  await topPage(page).getByText('加载失败').waitFor()
  // An AI that is handed no names makes up its own.
  expect(await topPage(page).innerText()).not.toMatch(/未生成名字|AI解析/)
  await page.unroute('**/compute/naming')
  await tap(page, '重试')
  await names(page).first().waitFor()
})
