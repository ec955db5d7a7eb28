import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { noteOf } from '@/utils/people/birth'
import { newPhone, openApp, topPage, waitForNextTap } from './support/phone'
import { askAsUser as ask, signIn } from './support/sign-in'

async function openForm(): Promise<Page> {
  const page = await openApp('', await newPhone({ width: 360 }))
  await signIn(page, 'pages/ziwei/ziwei')
  return page
}

const tap = (page: Page, name: string | RegExp) =>
  topPage(page).getByRole('button', { name, exact: true }).click()

async function cast(page: Page, digits: string, name: string) {
  await topPage(page).getByLabel('命主姓名').fill(name)
  await tap(page, /出生时间/)
  await page.getByLabel('输入日期').fill(digits)
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await tap(page, '紫微斗数排盘')
}

/** Name, pillar and main stars of 命宫. */
const soul = async (page: Page) => {
  const palace = topPage(page).locator('.soul')
  const texts = await palace.locator('.palace-name, .pillar, .major b').allInnerTexts()
  return texts.map((text) => text.replace(/\s/g, '')).join(' ')
}

// By the verses: born in the fifth month at 寅, 命宫 is 辰, of 火六局; an hour later it is 卯, of 金四局.
const atYin = '紫微 天相 命宫 甲辰'
const atMao = '太阴 命宫 癸卯'

test('each hour keeps its own case, and a chart opens from the records when the phone has lost all else', async () => {
  const page = await openForm()
  await cast(page, '197706200400', '林清越')
  await expect.poll(() => soul(page)).toBe(atYin)
  const judgement = () => topPage(page).getByLabel('断语')
  await tap(page, '保存案例')
  await judgement().fill('少年离家')
  await tap(page, '保存')
  await expect.poll(() => soul(page)).toBe(atYin)

  await tap(page, '下一时')
  await expect.poll(() => soul(page)).toBe(atMao)
  await tap(page, '保存案例')
  await topPage(page).getByText('1977年6月20日 卯时').waitFor()
  expect(await judgement().inputValue()).toBe('')
  await page.goBack()
  await tap(page, '上一时')
  await expect.poll(() => soul(page)).toBe(atYin)
  // Opened again at once, the same page would count as a second tap.
  await waitForNextTap(page)
  await tap(page, '保存案例')
  await judgement().waitFor()
  expect(await judgement().inputValue()).toBe('少年离家')
  await page.goBack()

  // The hour that was going to be a case has a record by now, and a twin has one of her own.
  await page.goBack()
  await topPage(page)
    .getByRole('button', { name: /^林清越.*06:00/ })
    .waitFor()
  await cast(page, '197706200400', '林清音')
  await expect.poll(() => soul(page)).toBe(atYin)
  await page.goBack()
  const kept = async () => (await ask(page, '/paipan/history-sync')).records.ziwei?.length
  await expect.poll(kept, { timeout: 10_000 }).toBe(3)

  await page.evaluate(() => new Promise((done) => (indexedDB.deleteDatabase('quelvan').onsuccess = done)))
  await page.reload()
  await tap(page, /^林清越.*04:00/)
  await expect.poll(() => soul(page)).toBe(atYin)
  await topPage(page).getByText('姓名：林清越').waitFor()
})

test('who takes over a person without an hour is told for which one the chart will be', async () => {
  const page = await openForm()
  const { id } = await ask(page, '/group/groups', { name: '客户', icon: '🏠' })
  const birth = { birthYear: 1949, birthMonth: 10, birthDay: 1 }
  await ask(page, `/group/groups/${id}/members`, { name: '国庆', gender: 2, ...birth })
  await tap(page, '从群组选择')
  await page.getByRole('dialog').getByText('国庆').click()
  const note = noteOf({ name: '国庆', date: { year: 1949, month: 10, day: 1 }, clock: null })
  await topPage(page).getByText(note).waitFor()
  await tap(page, '紫微斗数排盘')
  // And so does the chart.
  await topPage(page).locator('.ziwei-page').getByText(note).waitFor()
})

test('without a network palaces and decades can be tapped, and the newest charts open again', async () => {
  const page = await openForm()
  await cast(page, '197706200400', '')
  await expect.poll(() => soul(page)).toBe(atYin)
  await page.context().setOffline(true)
  const names = (selector: string) => topPage(page).locator(`${selector} .palace-name`).allInnerTexts()
  await tap(page, /夫妻/)
  await expect.poll(() => names('.active')).toEqual(['夫妻'])
  expect((await names('.reached')).sort()).toEqual(['官禄', '福德', '迁移'].sort())
  await tap(page, /^36-45/)
  // The decade of 癸: 破军禄 巨门权 太阴科 贪狼忌.
  const seals = topPage(page).locator('.star:has(.outlined)')
  await expect
    .poll(async () => (await seals.allInnerTexts()).map((text) => text.replace(/\s|→/g, '')).sort())
    .toEqual(['巨门忌权', '太阴禄科', '破军禄', '贪狼忌'].sort())
  await page.goBack()
  await tap(page, /^未命名/)
  await expect.poll(() => soul(page)).toBe(atYin)
})

test('the life book opens above its chart and on a page of its own, and all of it can be taken away', async () => {
  const page = await openForm()
  await cast(page, '197706200400', '林清越')
  await tap(page, '紫微命书')
  const book = page.getByRole('dialog', { name: '紫微命书' })
  // Told by the chart, by the readings and by the sayings, which come one after the other.
  for (const text of ['火六局', '壬子限', '巨到二宫', '命宫的气数位是官禄宫'])
    await book.getByText(text).first().waitFor()
  const [file] = await Promise.all([
    page.waitForEvent('download'),
    book.getByRole('button', { name: '导出' }).click(),
  ])
  expect(file.suggestedFilename()).toMatch(/^紫微斗数命盘报告_林清越_.*\.txt$/)

  await book.getByRole('button', { name: '独立阅读' }).click()
  await topPage(page).getByText('— 命书完 —').waitFor()
  await page.goBack()
  await expect.poll(() => soul(page)).toBe(atYin)
})

test('a chart is read for another year and back, and each palace has its sayings', async () => {
  const page = await openForm()
  await cast(page, '197706200400', '林清越')
  await tap(page, /^2028年 戊申 52岁/)
  // The year of 申 lies where 申 is.
  await expect.poll(() => topPage(page).locator('.focus .pillar').innerText()).toBe('戊申')
  // 戊 turns 天机 into 忌, and the year's 命宫 is where it lies.
  const seal = topPage(page).locator('.star', { hasText: '天机' }).locator('.outlined')
  expect(await seal.innerText()).toBe('忌')
  expect(await topPage(page).locator('.focus .decade-name').innerText()).toBe('年命')
  // Somebody who picks a decade wants to see the decade.
  await tap(page, /^46-55/)
  await topPage(page).locator('.focus').waitFor({ state: 'detached' })
  await expect.poll(() => topPage(page).getByText('大命', { exact: true }).count()).toBe(1)
  await tap(page, /^2028年 戊申 52岁/)
  await topPage(page).locator('.focus').waitFor()
  await tap(page, '2028年 戊申 · 看命书')
  await page.getByRole('dialog', { name: '紫微命书' }).getByText('流年：戊申年').waitFor()
  await page.goBack()
  await page.reload()
  await topPage(page).getByText('2028年 戊申 · 看命书').waitFor()
  await tap(page, '回到今天')
  await topPage(page).locator('.focus').waitFor({ state: 'detached' })

  await tap(page, /夫妻/)
  await tap(page, '断语')
  const sheet = page.getByRole('dialog', { name: '夫妻宫断语解读' })
  await sheet.getByText('贪狼（平和）在夫妻宫').waitFor()
  await sheet.getByRole('button', { name: '查看更多（1条）' }).click()
  await sheet.getByRole('button', { name: '收起' }).waitFor()
})

test('a chart is laid beside that of another person, whose hour has to be known', async () => {
  const page = await openForm()
  const { id } = await ask(page, '/group/groups', { name: '客户', icon: '🏠' })
  const birth = { birthYear: 1979, birthMonth: 5, birthDay: 5 }
  await ask(page, `/group/groups/${id}/members`, { name: '周宁', gender: 2, ...birth, birthHour: 10 })
  await ask(page, `/group/groups/${id}/members`, { name: '国庆', gender: 1, ...birth })
  await cast(page, '197706200400', '林清越')
  await topPage(page).getByText('紫微合盘').click()
  await topPage(page).getByText('1977年6月20日 04:00').waitFor()

  const choose = async (name: string) => {
    await tap(page, '从群组选择')
    await page.getByRole('dialog').getByText(name).click()
  }
  await choose('国庆')
  await page.getByText('国庆 没有出生时辰，请手动选择').waitFor()
  await choose('周宁')
  await tap(page, '开始合盘')
  // He has 贪狼 in 夫妻宫, she in 命宫.
  await topPage(page).getByText('林清越夫妻宫（寅）：贪狼').waitFor()
  await tap(page, /^夫妻宫与对方命身/)
  await topPage(page)
    .getByText(/周宁的命宫也有贪狼/)
    .waitFor()
  await topPage(page).getByLabel('称呼').fill('周静')
  await topPage(page).getByText('紫微合盘结果').waitFor({ state: 'detached' })
})
