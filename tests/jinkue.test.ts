import { text } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage, waitForNextTap } from './support/phone'
import { signIn } from './support/sign-in'

const route = 'pages/jinkue/jinkue'

async function openForm(): Promise<Page> {
  const page = await openApp('', await newPhone({ width: 360 }))
  await signIn(page, route)
  return page
}

const tap = (page: Page, name: string | RegExp) =>
  topPage(page).getByRole('button', { name, exact: true }).click()
const choose = (page: Page, name: string) => topPage(page).getByRole('radio', { name, exact: true }).click()

async function typeMoment(page: Page, digits: string) {
  await tap(page, /^排盘时间/)
  await page.getByLabel('输入日期').fill(digits)
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
}

/** Waits for a drawn lesson. Stems and branches of 人元, 贵神, 将神 and 地分. */
async function lesson(page: Page): Promise<string> {
  const signs = topPage(page).locator('.jinkue-lesson .lesson-signs')
  await signs.first().waitFor()
  return (await signs.allInnerTexts()).map((sign) => sign.replace(/\s/g, '')).join(' ')
}

const matterOf = (page: Page) => topPage(page).getByLabel('事项').inputValue()

// A 戊辰 day, the hour 庚申 and the earth 酉, as a tutorial sets the lesson up.
const ofRooster = '辛 己未 壬戌 酉'

test('a question is cast by side, number and hour, and is found again with its lesson', async () => {
  const page = await openForm()
  await typeMoment(page, '201804061600')
  await choose(page, '方位')
  await tap(page, '开始排盘')
  await page.locator('.feedback-toast').getByText('请选择地分').waitFor()
  await tap(page, /^酉/)
  await waitForNextTap(page)
  await tap(page, '开始排盘')
  expect(await lesson(page)).toBe(ofRooster)
  await page.goBack()

  await choose(page, '报数')
  await topPage(page).getByPlaceholder('1-12').fill('13')
  await tap(page, '开始排盘')
  await waitForNextTap(page)
  await topPage(page).getByPlaceholder('1-12').fill('10')
  await tap(page, '开始排盘')
  expect(await lesson(page)).toBe(ofRooster)
  await topPage(page).getByText('酉（报数）').waitFor()
  await page.goBack()

  await choose(page, '时支')
  await tap(page, '开始排盘')
  expect(await lesson(page)).toMatch(/ 申$/)
  await page.goBack()

  // The three of one minute, the newest first, each with the signs of its own lesson after the time.
  const rows = topPage(page).getByText(/\/(酉|申)$/)
  const signs = async () => (await rows.allInnerTexts()).map((row) => row.split(' · ').pop())
  await expect.poll(signs).toEqual([expect.stringMatching(/申$/), '辛/己未/壬戌/酉', '辛/己未/壬戌/酉'])
})

test('two questions of one minute keep their own words, through a reload and a step to another hour', async () => {
  const page = await openForm()
  await typeMoment(page, '196804061600')
  for (const matter of ['求财', '问病']) {
    await topPage(page).getByLabel('事项内容').fill(matter)
    await tap(page, '开始排盘')
    await lesson(page)
    if (matter === '求财') await page.goBack()
  }
  await topPage(page).getByLabel('事项').fill('母亲的病几时好')
  await page.waitForTimeout(700)
  await page.reload()
  await lesson(page)
  expect(await matterOf(page)).toBe('母亲的病几时好')

  await tap(page, '下一时')
  await topPage(page).getByText('1968年4月6日 18:00').waitFor()
  await topPage(page).getByLabel('事项').fill('何时出院')
  await page.goBack()
  await tap(page, /^求财/)
  await lesson(page)
  expect(await matterOf(page)).toBe('求财')
  await page.goBack()
  await tap(page, /^何时出院/)
  expect(await lesson(page)).toMatch(/ 申$/)
  await topPage(page).getByText('1968年4月6日 16:00').waitFor()
})

test('the reading follows what is typed, and the report says the same', async () => {
  const page = await openForm()
  await typeMoment(page, '201804061600')
  await choose(page, '报数')
  await topPage(page).getByPlaceholder('1-12').fill('10')
  await topPage(page).getByLabel('事项内容').fill('生意能成吗')
  await tap(page, '开始排盘')
  await tap(page, '参考解读')
  const headline = topPage(page).locator('.jieshuo-panel h3')
  const former = await headline.innerText()
  await topPage(page).getByLabel('事项').fill('今年能考上吗')
  await expect.poll(() => headline.innerText()).not.toBe(former)

  const [file] = await Promise.all([page.waitForEvent('download'), tap(page, '导出文本')])
  expect(file.suggestedFilename()).toBe('金口诀断课文本_20180406_1600.txt')
  const report = await text(await file.createReadStream())
  const verdict = `结论：${await headline.innerText()}`
  for (const words of ['事项：今年能考上吗', '将：壬戌（河魁）', verdict]) expect(report).toContain(words)

  await tap(page, '移神法')
  await topPage(page).getByRole('button', { name: '第1次 ▶' }).click()
  await topPage(page).getByRole('button', { name: '第2次 ▶' }).waitFor()
  await topPage(page).locator('.jinkue-marks button').first().click()
  await page
    .getByRole('dialog')
    .getByText(/贵神|人元|将神|地分/)
    .first()
    .waitFor()
})

test('without a network the page offers a retry, and a lesson never gets the moment of another', async () => {
  const page = await openForm()
  await page.route('**/compute/jinkue', (request) => request.abort())
  await typeMoment(page, '201804061600')
  await tap(page, '开始排盘')
  await topPage(page).getByRole('button', { name: '重试', exact: true }).waitFor()
  await page.unroute('**/compute/jinkue')
  await tap(page, '重试')
  const before = await lesson(page)

  await page.route('**/compute/jinkue', (request) => request.abort())
  await tap(page, '下一时')
  const retry = topPage(page).getByRole('button', { name: /点击重试/ })
  await retry.waitFor()
  expect(await lesson(page)).toBe(before)
  await topPage(page).getByText('2018年4月6日 16:00').waitFor()
  await page.unroute('**/compute/jinkue')
  await retry.click()
  await topPage(page).getByText('2018年4月6日 18:00').waitFor()
  expect(await lesson(page)).toMatch(/ 酉$/)
})
