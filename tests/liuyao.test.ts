import { text } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage } from './support/phone'
import { signIn } from './support/sign-in'

const form = 'pages/liuyao/liuyao'

async function openForm(): Promise<Page> {
  const page = await openApp('', await newPhone({ width: 360 }))
  await signIn(page, form)
  return page
}

const tap = (page: Page, name: string) => topPage(page).getByRole('button', { name, exact: true }).click()

async function cast(page: Page, matter: string): Promise<void> {
  await topPage(page).getByPlaceholder('请输入事项(选填)').fill(matter)
  await tap(page, '开始排盘')
  await topPage(page).locator('.line-board').waitFor()
}

const matterField = (page: Page) => topPage(page).getByLabel('事项', { exact: true })
const hexagrams = (page: Page) => topPage(page).locator('.board-names h3').allInnerTexts()
const hourPillar = (page: Page) => topPage(page).locator('.chart-head-pillars > span').last().innerText()
/** Each row of the page's own list of casts, without the time. */
const casts = (page: Page) => topPage(page).locator('.entry-row strong').allInnerTexts()

test('coins that fell without a connection are not thrown again, and the chart has the lines that were seen', async () => {
  const page = await openForm()
  const thrown: string[] = []
  let isBroken = false
  await page.route('**/compute/liuyao', async (route) => {
    const { mode, faces } = route.request().postDataJSON()
    if (mode === 'coin') thrown.push(String(faces))
    if (isBroken) await route.abort()
    else await route.continue()
  })
  await topPage(page).getByRole('radio', { name: '随机卦' }).click()
  await tap(page, '开始排盘')
  const dialog = page.getByRole('dialog', { name: '摇卦' })
  await dialog.getByText('第 1 爻已出').waitFor()
  isBroken = true
  await dialog.getByText('爻象加载失败，钱币结果已保留').waitFor()
  const lost = thrown.at(-1)
  isBroken = false
  await dialog.getByRole('button', { name: '重试当前步骤' }).click()
  await expect.poll(() => thrown.at(-1) === lost && thrown.length).toBeGreaterThan(3)
  await dialog.getByText('第 6 爻已出').waitFor({ timeout: 20_000 })
  const seen = await dialog.locator('li b:first-of-type').allInnerTexts()
  expect(seen).toHaveLength(6)

  await topPage(page).locator('.line-board').waitFor()
  const drawn = await topPage(page)
    .locator('.line-board li')
    .evaluateAll((rows) =>
      rows.map((row) => {
        const isYang = row.querySelector('.yao-bar')!.children.length === 1
        return (row.querySelector('.board-mark') ? '老' : '少') + (isYang ? '阳' : '阴')
      }),
    )
  expect(drawn).toEqual(seen)

  // The form is free again, for another question.
  await page.goBack()
  await tap(page, '开始排盘')
  await dialog.getByText('第 1 爻已出').waitFor()
  expect(await dialog.locator('li b:first-of-type').count()).toBeLessThan(6)
  // Six throws take their time.
}, 60_000)

test('two casts of one minute keep their own words, and the reading follows them', async () => {
  const page = await openForm()
  await cast(page, '求财')
  await page.goBack()
  await cast(page, '')
  await tap(page, '参考解读')
  await topPage(page).getByText('未识别到分类').waitFor()
  await matterField(page).fill('母亲的病')
  await topPage(page).getByText('占问类别：疾病').waitFor()
  await page.goBack()
  await expect.poll(() => casts(page)).toEqual(['母亲的病', '求财'])

  await topPage(page)
    .getByRole('button', { name: /^母亲的病/ })
    .click()
  await expect.poll(() => matterField(page).inputValue()).toBe('母亲的病')
  const download = page.waitForEvent('download')
  await tap(page, '导出文本')
  const file = await download
  expect(file.suggestedFilename()).toContain('六爻参考解读报告_母亲的病_')
  const report = await text(await file.createReadStream())
  expect(report).toContain('占事：母亲的病')
  expect(report).toContain('1．选取用神：')
})

test('an hour step changes all of the chart or nothing, and its record keeps the cast', async () => {
  const page = await openForm()
  await cast(page, '出行')
  const [first, hour] = [await hexagrams(page), await hourPillar(page)]
  await page.context().setOffline(true)
  await tap(page, '下一时')
  await page.getByText('时间切换失败').waitFor()
  expect([await hexagrams(page), await hourPillar(page)]).toEqual([first, hour])

  await page.context().setOffline(false)
  await expect
    .poll(async () => {
      await tap(page, '下一时')
      // Each further tap puts the chart off: the page waits for the last one's.
      await page.waitForTimeout(700)
      return hourPillar(page)
    })
    .not.toBe(hour)
  expect(await hexagrams(page)).not.toEqual(first)
  await matterField(page).fill('坐船出行')
  await page.goBack()
  const record = topPage(page).locator('.entry-row')
  await expect.poll(() => record.allInnerTexts()).toHaveLength(1)
  const names = first.map((name) => name.split('\n')[0])
  await expect.poll(() => record.innerText()).toMatch(new RegExp(`^坐船出行[^]*${names.join('→')}`))
})

test('a page that is loaded anew keeps its cast once, and a deleted cast stays deleted', async () => {
  const page = await openForm()
  await cast(page, '考试')
  await matterField(page).fill('考试能过吗')
  await page.waitForTimeout(700)
  await page.reload()
  await topPage(page).locator('.line-board').waitFor()
  expect(await matterField(page).inputValue()).toBe('考试能过吗')
  await tap(page, '排盘记录')
  expect(await casts(page)).toEqual(['考试能过吗'])

  await tap(page, '删除考试能过吗')
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()
  await page.getByText('已删除').waitFor()
  await page.reload()
  await topPage(page).locator('.line-board').waitFor()
  await tap(page, '排盘记录')
  await topPage(page).getByText('暂无排盘记录').waitFor()
})

test('without a connection a cast offers to try again, and its chart has the words of the classic', async () => {
  const page = await openApp('', await newPhone({ width: 360 }))
  let isBroken = true
  await page.route('**/api/compute/**', (route) => (isBroken ? route.abort() : route.continue()))
  await signIn(page, form)
  await topPage(page).getByRole('radio', { name: '指定卦' }).click()
  await topPage(page).getByRole('button', { name: /^初爻/ }).click()
  await topPage(page).getByRole('group', { name: '初爻' }).getByRole('button', { name: /^老阳/ }).click()
  await tap(page, '开始排盘')
  const dialog = page.getByRole('alertdialog', { name: '网络连接失败' })
  await dialog.waitFor()
  isBroken = false
  await dialog.getByRole('button', { name: '重试' }).click()

  // 乾, whose first line moves.
  await topPage(page).getByText('乾：元亨，利贞。').waitFor()
  await topPage(page).getByText('潜龙勿用。').waitFor()
  await topPage(page).getByRole('tab', { name: '变卦' }).click()
  await topPage(page).getByText('姤：女壮，勿用取女。').waitFor()
})
