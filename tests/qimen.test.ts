// @vitest-environment node
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage, waitForNextTap } from './support/phone'
import { signIn } from './support/sign-in'

/**
 * Each call makes a phone of its own, 360 pixels wide. The checks that nothing sticks out further
 * down rest on that width.
 */
async function openOn(route: string): Promise<Page> {
  const page = await openApp('', await newPhone({ width: 360 }))
  await signIn(page, route)
  return page
}

/**
 * `exact` matters for strings, so that a short name doesn't also match a longer one. It has no
 * effect on a pattern, which is how buttons are found whose names go on with a changing value.
 */
const tap = (page: Page, name: string | RegExp) =>
  topPage(page).getByRole('button', { name, exact: true }).click()

const matter = (page: Page) => topPage(page).getByLabel('事项')

test('two clients of one minute keep their questions, and each reopens its own board', async () => {
  const page = await openOn('pages/qimen/qimen')
  // Waits for the board, since the question is typed on the page that shows it.
  const cast = async () => {
    await tap(page, '阴盘遁甲排盘')
    await topPage(page).locator('.main-board').waitFor()
  }
  await tap(page, /^预测日期/)
  // Typed as one run of digits, 29 June 2026, 9:05.
  await page.getByLabel('输入日期').fill('202606290905')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await cast()
  await matter(page).fill('求财')
  await page.goBack()

  await topPage(page).getByRole('radio', { name: '女' }).click()
  await topPage(page).getByLabel('占测事项').fill('婚姻')
  await tap(page, /^自选局数/)
  // A board chosen by hand for the same minute. The first was counted: 午 year 7, fifth month,
  // fifteenth day and 巳 hour 6 make 33, which leaves 6 when divided by 9, hence 阴遁6局 below.
  await page.getByRole('dialog').getByRole('button', { name: '阳遁七局' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await cast()
  expect(await topPage(page).innerText()).toContain('阳遁7局')
  await page.goBack()

  const casts = topPage(page).locator('.entry-row')
  // Two entries although the minute is the same, so the second cast must not have replaced the
  // first.
  await expect.poll(() => casts.count()).toBe(2)
  for (const [words, ju, sex] of [
    ['求财', '阴遁6局', '乾造'],
    ['婚姻', '阳遁7局', '坤造'],
  ] as const) {
    await waitForNextTap(page)
    await casts.filter({ hasText: words }).locator('button').first().click()
    await topPage(page).locator('.main-board').waitFor()
    expect(await matter(page).inputValue()).toBe(words)
    const text = await topPage(page).innerText()
    expect([text.includes(ju), text.includes(sex)]).toEqual([true, true])
    await page.goBack()
  }
})

test('a chart on a small phone: rings, quick steps, a palace, a life plate, and a line that breaks', async () => {
  // Counted the same way: 戌 year 11, fourth month, 26th day and 戌 hour 11 make 52, which leaves 7.
  const page = await openOn('pages/qimen-result/qimen-result?year=2006&month=5&day=23&hour=19&minute=45')
  const board = topPage(page).locator('.main-board')
  // A palace spreads its signs over several lines; without the white space they can be compared as
  // one string.
  const signs = async (name: string) =>
    (await board.getByRole('button', { name }).innerText()).replace(/\s/g, '')
  // A printed board of 阳7 庚戌.
  await expect.poll(() => signs('离九宫')).toBe('符壬丙芮庚休')
  expect([await signs('艮八宫'), await signs('坤二宫')]).toEqual(['玄○癸冲己死', '蛇戊柱壬丙生'])

  for (const layer of ['贵神', '月将', '命宫', '长生']) await tap(page, layer)
  // The two rings may come in either order in the text, and [^] matches line breaks too, which a
  // dot wouldn't.
  await expect.poll(() => board.innerText()).toMatch(/贵人[^]*传送|传送[^]*贵人/)
  // Collects the elements that hold text of their own and either stick out at the sides or are
  // smaller than 12 pixels. Returning the texts instead of a count makes a failure say which signs
  // are meant.
  const unreadable = await board.evaluate((element) =>
    [...element.querySelectorAll<HTMLElement>('*')]
      .filter((part) => [...part.childNodes].some((node) => node.nodeType === 3 && node.nodeValue?.trim()))
      .filter((part) => {
        const { left, right } = part.getBoundingClientRect()
        return left < 0 || right > innerWidth || parseFloat(getComputedStyle(part).fontSize) < 12
      })
      .map((part) => part.textContent),
  )
  expect(unreadable).toEqual([])

  // Ten steps of two hours lead from 19:45 to 15:45 on the next day.
  for (let steps = 0; steps < 10; steps += 1) await tap(page, '下一时')
  // 癸丑 day, 庚申 hour, 27th of the fourth month: 11 + 4 + 27 + 9 leaves 6.
  await expect.poll(() => topPage(page).innerText()).toMatch(/5月24日 15:45[^]*阳遁6局/)
  // The second tap on this layer; the palaces are compared without its signs.
  await tap(page, '长生')
  await expect.poll(() => signs('艮八宫')).toBe('符○癸乙芮庚死')
  // The general of the month stands on the hour's branch.
  const at = (text: string) => board.locator('.ring-mark.right', { hasText: text }).innerText()
  expect((await at('传送')).replace(/\s/g, '')).toBe('传送建')

  await board.getByRole('button', { name: '坎一宫' }).click()
  await expect.poll(() => page.getByRole('dialog').innerText()).toContain('坎一宫')
  // The way back closes the dialog and must leave the chart under it open.
  await page.goBack()
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await tap(page, '命盘')
  await page.getByRole('dialog').getByRole('button', { name: /^出生/ }).click()
  await page.getByLabel('输入日期').fill('199002040955')
  // Here two dialogs lie on each other: the first step back takes the date picker, the life plate
  // stays until the second.
  await page.goBack()
  await page.getByLabel('输入日期').waitFor({ state: 'detached' })
  expect(await page.getByRole('dialog').innerText()).toContain('命盘排盘')
  await page.goBack()
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  // The line breaks before 干支历 is tapped, so this layer can't get its data and offers another try
  // instead.
  await page.context().setOffline(true)
  await tap(page, '干支历')
  const retry = topPage(page).getByRole('button', { name: '重试' })
  await retry.waitFor()
  await page.context().setOffline(false)
  await retry.click()
  await expect.poll(() => signs('离九宫')).toMatch(/20\d\d/)
})

test('two phones on one chart see each other, exchange lines, and notice who leaves', async () => {
  const chart = 'pages/qimen-result/qimen-result?year=2026&month=6&day=29&hour=9&minute=5'
  const [one, other] = await Promise.all([openOn(chart), openOn(chart)])
  const others = (page: Page) => topPage(page).getByRole('button', { name: /^同看室/ })
  // News from the other phone takes its time, hence the longer timeout here and below.
  await expect.poll(() => others(one).innerText(), { timeout: 10_000 }).toContain('同看 1')
  for (const page of [one, other]) await others(page).click()
  await one.getByRole('button', { name: '同问' }).click()
  await other.getByLabel('弹幕内容').fill('我也想问')
  await other.keyboard.press('Enter')
  const lines = (page: Page) => page.getByRole('dialog').getByRole('listitem').allInnerTexts()
  // Keeps the last line of each entry, the words themselves. They are sorted because the two
  // phones may list them in a different order.
  const spoken = (page: Page) =>
    lines(page).then((texts) => texts.map((text) => text.split('\n').at(-1)).sort())
  for (const page of [one, other])
    await expect.poll(() => spoken(page), { timeout: 10_000 }).toEqual(['同问', '我也想问'].sort())

  // Escape closes the dialog first, so that the step back leaves the chart itself and the other
  // phone sees one viewer fewer.
  await one.keyboard.press('Escape')
  await one.goBack()
  await expect.poll(() => other.getByRole('dialog').innerText(), { timeout: 10_000 }).toContain('1 人在看')
})

test('the board of a house follows the typed degree, and holds all its aids on a small phone', async () => {
  const page = await openOn('pages/qimen-shanxiang/qimen-shanxiang')
  const board = topPage(page).locator('.house-board')
  // The field takes the direction the house faces, and the seat lies opposite: 165 + 180 = 345 is
  // 壬, 45 + 180 = 225 is 坤. The last pair stays in the field and gives the 坤山艮向 of the board that
  // is cast.
  for (const [degree, seat] of [
    ['165', '坐壬'],
    ['45', '坐坤'],
  ] as const) {
    await topPage(page).getByLabel('朝向度数').fill(degree)
    await board.getByText(seat).waitFor()
  }
  await tap(page, '山向奇门排盘')
  await topPage(page).getByText('坤山艮向').waitFor()
  for (const aid of ['黄泉煞', '游年', '建除', '桃花', '文昌', '劫煞']) await tap(page, aid)
  await board.getByText('劫煞').waitFor()
  // The right edge of whatever reaches furthest; one element beyond the phone's 360 pixels is
  // enough to fail.
  const width = await topPage(page).evaluate((frame) =>
    Math.max(...[...frame.querySelectorAll('*')].map((each) => each.getBoundingClientRect().right)),
  )
  expect(width).toBeLessThanOrEqual(360)
})

test('a 飞盘 as it was printed, its centre read, and all layers within a small phone', async () => {
  const result = 'pages/qimen-chuantong-result/qimen-chuantong-result'
  const printed = 'year=1884&month=4&day=28&hour=5&minute=30&panType=feipan&qiJu=chaibu'
  const page = await openOn(`${result}?${printed}`)
  const board = topPage(page).locator('.main-board')
  const signs = async (name: string) =>
    (await board.getByRole('button', { name }).innerText()).replace(/\s/g, '')
  // 奇门旨归 38: 阳8 乙卯.
  await expect.poll(() => signs('中五宫')).toBe('地辛芮丁杜')
  expect([await signs('兑七宫'), await signs('离九宫')]).toEqual(['符癸辅乙开', '阴丙心己生'])
  for (const layer of ['贵神', '命宫', '飞星', '长生']) await tap(page, layer)
  // The rings have to be on the board before it is measured, or the width would be that of the
  // bare one.
  await board.getByText('贵人').waitFor()
  const width = await board.evaluate((element) =>
    Math.max(...[...element.querySelectorAll('*')].map((each) => each.getBoundingClientRect().right)),
  )
  expect(width).toBeLessThanOrEqual(360)
  await board.getByRole('button', { name: '中五宫' }).click()
  await page.getByRole('dialog').getByText('中央').waitFor()
})
