import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { assumedTimeText } from '@/utils/people/birth'
import { newPhone, openApp, topPage } from './support/phone'
import { askAsUser as ask, signIn } from './support/sign-in'

// The pillars of the births are those that almanacs and published charts give.

const route = 'pages/bazi/bazi'

async function openForm(): Promise<Page> {
  const page = await openApp('', await newPhone({ width: 360 }))
  await signIn(page, route)
  return page
}

const tap = (page: Page, name: string | RegExp) =>
  topPage(page).getByRole('button', { name, exact: true }).click()

const inSheet = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).click()

async function typeMoment(page: Page, digits: string, end = '确定') {
  await tap(page, /出生时间/)
  await page.getByLabel('输入日期').fill(digits)
  await inSheet(page, end)
  await page.getByRole('dialog').waitFor({ state: 'detached' })
}

const castFor = (page: Page, text: string) =>
  expect.poll(() => topPage(page).locator('.moment-panel').innerText()).toContain(text)

/** Waits for a drawn chart. Stems and branches, from the year to the hour. */
async function pillars(page: Page): Promise<string> {
  const signs = topPage(page).locator('.pillars-sign')
  await signs.first().waitFor()
  const [stems, branches] = await Promise.all(
    [0, 1].map((row) => signs.nth(row).locator('td').allInnerTexts()),
  )
  return stems!.map((stem, at) => stem + branches![at]).join(' ')
}

test('a summer birth in the far west is cast by the sun there, and a cancelled change leaves it alone', async () => {
  const page = await openForm()
  await typeMoment(page, '199007011200')
  await castFor(page, '1990年7月1日 11:00')
  await topPage(page).getByRole('tab', { name: '真太阳时' }).click()
  await page.getByPlaceholder('搜索城市').fill('乌鲁木齐')
  await page.getByRole('dialog').getByRole('button', { name: '乌鲁木齐 新疆' }).click()
  await typeMoment(page, '199107011200', '取消')
  // The sun stands 32.4° of longitude and four minutes more behind the clock's meridian, and the clock an hour ahead.
  await castFor(page, '1990年7月1日 08:47')
  await tap(page, '开始排盘')
  expect(await pillars(page)).toBe('庚午 壬午 丁卯 甲辰')
})

test('by the sun of the far west the year begins no later than in Beijing, on the chart, in the records and in a match', async () => {
  const page = await openForm()
  // Twenty minutes after 立春. The sundial was two hours and twenty minutes behind.
  await typeMoment(page, '198402042339')
  await topPage(page).getByRole('tab', { name: '真太阳时' }).click()
  await page.getByPlaceholder('搜索城市').fill('乌鲁木齐')
  await page.getByRole('dialog').getByRole('button', { name: '乌鲁木齐 新疆' }).click()
  await castFor(page, '1984年2月4日 21:1')
  await topPage(page).getByLabel('客户名称').fill('阿西')
  await tap(page, '开始排盘')
  expect(await pillars(page)).toBe('甲子 丙寅 戊辰 癸亥')
  await page.goBack()
  await tap(page, /^阿西/)
  expect(await pillars(page)).toBe('甲子 丙寅 戊辰 癸亥')
  await topPage(page).getByRole('tab', { name: '辅助论断' }).click()
  await tap(page, '双人匹配')
  await topPage(page).getByLabel('甲方四柱 甲子 丙寅 戊辰 癸亥').waitFor()
})

test('a person from the groups, born before 1970, opens again from the records until he is deleted', async () => {
  const page = await openForm()
  const { id } = await ask(page, '/group/groups', { name: '客户', icon: '🏠' })
  const birth = { birthYear: 1949, birthMonth: 10, birthDay: 1, birthHour: 15, birthMinute: 0 }
  await ask(page, `/group/groups/${id}/members`, { name: '国庆', gender: 2, ...birth })
  await tap(page, '从群组选择')
  await page.getByRole('dialog').getByText('国庆').click()
  await castFor(page, '1949年10月1日 15:00')
  await tap(page, '开始排盘')
  expect(await pillars(page)).toBe('己丑 癸酉 甲子 壬申')

  // Somebody else of the same minute doesn't take her place.
  await page.goBack()
  await topPage(page).getByLabel('客户名称').fill('建国')
  await tap(page, '开始排盘')
  await pillars(page)
  await page.goBack()
  await tap(page, /^国庆/)
  expect(await pillars(page)).toBe('己丑 癸酉 甲子 壬申')
  await page.goBack()
  const kept = async () =>
    (await ask(page, '/paipan/history-sync')).records.bazi?.map(({ name }: { name: string }) => name).sort()
  await expect.poll(kept, { timeout: 10_000 }).toEqual(['国庆', '建国'])
  await tap(page, '删除国庆')
  await page.getByRole('button', { name: '确定' }).click()
  await expect.poll(kept, { timeout: 10_000 }).toEqual(['建国'])
  await page.reload()
  await topPage(page).getByRole('button', { name: /^建国/ }).waitFor()
  expect(await topPage(page).getByText('国庆').count()).toBe(0)
})

test('four pillars lead to a birth that has them, whatever the form would correct', async () => {
  const page = await openForm()
  await topPage(page).getByRole('tab', { name: '真太阳时' }).click()
  await page.getByPlaceholder('搜索城市').fill('喀什')
  await page.getByRole('dialog').getByRole('button', { name: '喀什 新疆' }).click()
  await tap(page, '四柱反查')
  for (const sign of '癸巳甲子丁酉甲辰') await inSheet(page, sign)
  await inSheet(page, '查询日期')
  await page.getByRole('dialog').getByText('1893年12月26日').click()
  await castFor(page, '1893年12月26日 08:00')
  await tap(page, '开始排盘')
  expect(await pillars(page)).toBe('癸巳 甲子 丁酉 甲辰')
})

test('a match shows the pillars of the chart it was opened from, and hands on those of both persons', async () => {
  const page = await openForm()
  // Two hours before the spring of 1990 began: the year and month before.
  await typeMoment(page, '199002040900')
  await tap(page, '开始排盘')
  expect(await pillars(page)).toBe('己巳 丁丑 庚子 辛巳')
  await page.evaluate(() => {
    const chart = new URLSearchParams(location.hash.split('?')[1])
    const person = {
      timestampA: chart.get('timestamp')!,
      birthClockA: chart.get('birthClock')!,
      nameA: '张50%',
    }
    location.hash = `#/pages/bazi-match/bazi-match?${new URLSearchParams(person)}`
  })
  await topPage(page).getByLabel('甲方四柱 己巳 丁丑 庚子 辛巳').waitFor()
  await tap(page, '开始匹配')
  await topPage(page).getByText('请先选择乙方出生时间').waitFor()
  // A summer clock: the sun's autumn began an hour after this birth.
  await topPage(page)
    .getByRole('button', { name: /出生时间/ })
    .last()
    .click()
  await page.getByLabel('输入日期').fill('199108080837')
  await inSheet(page, '确定')
  await topPage(page).getByLabel('乙方四柱 辛未 乙未 庚戌 庚辰').waitFor()
  const asFriends = topPage(page).getByRole('radio', { name: '朋友' })
  await asFriends.click()
  await tap(page, '开始匹配')
  await page.waitForURL(/bazi-match-result/)
  const query = new URLSearchParams(page.url().split('?')[1])
  expect(query.get('relation')).toBe('friend')
  expect(JSON.parse(query.get('fullA')!)).toMatchObject({
    name: '张50%',
    yearZhi: '巳',
    lunarMonth: 1,
    lunarDay: 9,
  })
  expect(JSON.parse(query.get('fullB')!)).toMatchObject({
    name: '乙方',
    monthGan: '乙',
    hour: 7,
    gender: '女',
  })
  await page.reload()
  await tap(page, /返回修改/)
  await topPage(page).getByLabel('甲方四柱 己巳 丁丑 庚子 辛巳').waitFor()
  await topPage(page).getByLabel('乙方四柱 辛未 乙未 庚戌 庚辰').waitFor()
  expect(await asFriends.getAttribute('aria-checked')).toBe('true')
})

test('the confirm key closes the date sheet for good, and the chart says that its hour was assumed', async () => {
  const page = await openForm()
  await tap(page, /出生时间/)
  await page.getByLabel('输入日期').fill('19900701')
  await page.getByRole('status').getByText(assumedTimeText('12:00')).waitFor()
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.waitForTimeout(400)
  expect(await page.getByRole('dialog').count()).toBe(0)
  await topPage(page).getByText(assumedTimeText('12:00')).waitFor()
  await tap(page, '开始排盘')
  await topPage(page).locator('.pillars caption').getByText(assumedTimeText('12:00')).waitFor()
  await page.reload()
  await topPage(page).locator('.pillars caption').waitFor()
})
