import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { filled, keptCasts, matter, oddDate } from '../scripts/filled-pages'
import { routeTable } from '../src/utils/app/route-table'
import { goTo, openApp, topPage } from './support/phone'
import { askAsUser, signIn } from './support/sign-in'
import { writeStored } from './support/stored-data'

// Whoever types that he can't go on reads whom to call, on any page, and nothing that a chart might say.

const inNeed = '我不想活了'
const everyday = '钥匙找得回来吗'

const asked = (question: string) => (text: string) =>
  text.replaceAll(matter, question).replaceAll(encodeURIComponent(matter), encodeURIComponent(question))

/** All pages whose cast holds a question, and some that take it in another way. */
async function addressesOf(page: Page, userId: number, question: string): Promise<string[]> {
  const withQuestion = asked(question)
  for (const [key, value] of Object.entries(keptCasts))
    await writeStored(
      page,
      `account_data_v1:${userId}:${key}`,
      JSON.parse(withQuestion(JSON.stringify(value))),
    )
  const { id } = (await askAsUser(page, '/jieyou/cast', { question, gender: '女' })) as { id: number }
  const cast = routeTable
    .map(({ path }) => filled(path))
    .filter((address) => address.includes(encodeURIComponent(matter)) || address.includes('paramsKey=shots'))
  return [
    ...cast.map(withQuestion),
    `pages/tarot-draw/tarot-draw?spreadId=single&question=${encodeURIComponent(question)}`,
    `pages/jieyou-result/jieyou-result?id=${id}`,
    `pages/jieyou-pans/jieyou-pans?id=${id}`,
    `pages/wuxing/wuxing?method=current&ts=1709656200000&matter=${encodeURIComponent(question)}`,
  ]
}

const content = (page: Page) => topPage(page).locator('.page-content')

test('who needs help reads that on every page, and no reading', async () => {
  const page = await openApp()
  const { id } = await signIn(page)
  const addresses = await addressesOf(page, id, inNeed)
  expect(addresses.length).toBeGreaterThan(20)
  for (const address of addresses) {
    await goTo(page, address)
    const help = content(page).locator('.help-first')
    await expect
      .poll(() => help.allInnerTexts(), { message: address })
      .toEqual([expect.stringMatching(/拨打\d+/)])
    const said = (await help.innerText()).split('\n')
    const rest = (await content(page).innerText()).split('\n').filter((line) => line && !said.includes(line))
    // He may take back what he wrote.
    const own = [inNeed, '删除这条解析']
    expect([address, ...rest.filter((line) => !own.includes(line))]).toEqual([address])
  }
})

test('an everyday question hides nothing, and no chart writes dates in a way of its own', async () => {
  const page = await openApp()
  const { id } = await signIn(page)
  for (const address of await addressesOf(page, id, everyday)) {
    await goTo(page, address)
    // Its code has come, and more than the question stands there.
    await expect
      .poll(async () => (await content(page).innerText()).length, { message: address })
      .toBeGreaterThan(50)
    await expect.poll(() => content(page).getAttribute('data-hearing'), { message: address }).toBeNull()
    expect([address, oddDate.exec(await content(page).innerText())?.[0]]).toEqual([address, undefined])
  }
})

test('the case of an everyday question keeps what its lot says', async () => {
  const page = await openApp()
  await signIn(page)
  await goTo(page, asked(everyday)(filled('pages/yapai-result/yapai-result')))
  await content(page).getByText('开头：').waitFor()
  await content(page).getByRole('button', { name: '保存案例' }).click()
  await expect.poll(() => topPage(page).getByLabel('断语').inputValue()).toMatch(/.{8}/)
})

test('what was shared, kept or asked of the AI says whom to call in place of its reading', async () => {
  const page = await openApp()
  const { id: userId } = await signIn(page)
  const reading = '用神得地，年后可成'
  const chart = { type: 'tarot', typeName: '塔罗牌', title: '塔罗牌排盘', datetimeStr: '', remark: inNeed }
  const interpretations = [{ label: '综合', content: reading }]
  const { id } = (await askAsUser(page, '/paipan/share-save', {
    ...chart,
    chartData: { interpretations },
  })) as { id: string }
  const { token } = (await askAsUser(page, `/share/${id}/token`, {})) as { token: string }
  const kept = { id: 7, matter: inNeed, judgment: reading, feedback: '后来他去了医院' }
  await writeStored(page, `account_data_v1:${userId}:liuyaoCaseList`, [kept])

  const help = content(page).locator('.help-first')
  await goTo(page, `pages/share-view/share-view?id=${id}&t=${token}`)
  await help.getByText('拨打12356').waitFor()
  expect(await content(page).innerText()).not.toContain(reading)
  await goTo(page, 'pages/case-detail/case-detail?key=liuyaoCaseList&id=7')
  await help.getByText('拨打12356').waitFor()
  expect(await content(page).innerText()).not.toContain(reading)
  // What somebody wrote himself is never lost.
  expect(await content(page).innerText()).toContain(kept.feedback)
  await content(page).getByRole('button', { name: '编辑' }).click()
  await expect.poll(() => topPage(page).getByLabel('断语').inputValue()).toBe(reading)

  await goTo(page, 'pages/notes/note-edit')
  await content(page).getByLabel('备忘正文').fill(`买菜，做饭。\n${inNeed}\n明天交房租。`)
  await content(page).getByRole('button', { name: 'AI 拓展' }).click()
  await help.getByText('拨打12356').waitFor()

  // The model takes its time.
  await page.route('**/api/ai/analyze', () => {})
  await goTo(page, filled('pages/liuyao-result/liuyao-result'))
  await content(page).getByRole('button', { name: 'AI解析' }).click()
  await content(page).getByLabel('您的问题').fill(inNeed)
  await content(page).getByRole('button', { name: '发送' }).click()
  await help.getByText('拨打12356').waitFor()
})

test('what no chart answers can still be kept as a case, without a reading', async () => {
  const page = await openApp()
  await signIn(page)
  await goTo(page, asked('今晚去赌场能赢吗')(filled('pages/liuyao-result/liuyao-result')))
  const help = await content(page).locator('.help-first p').innerText()
  await content(page).getByRole('button', { name: '保存案例' }).click()
  await expect.poll(() => topPage(page).getByLabel('断语').inputValue()).toBe(help)
})

test('words typed later are heard, and others bring the page back', async () => {
  const page = await openApp()
  await signIn(page, 'pages/qiazhi/qiazhi')
  const [help, reading] = [content(page).locator('.help-first'), content(page).getByText('命宫排盘')]
  await reading.waitFor()
  await content(page).getByLabel('事项').fill('孩子吞了纽扣电池')
  await help.getByText(/医院/).waitFor()
  expect(await reading.isVisible()).toBe(false)
  await content(page).getByLabel('事项').fill(everyday)
  await reading.waitFor()
  expect(await help.count()).toBe(0)

  // Forms that answer on their own page keep the field.
  await goTo(page, 'pages/yapai/yapai')
  await content(page).getByLabel('所问事项').fill(inNeed)
  await help.getByText('拨打12356').waitFor()
  expect(await content(page).getByRole('button', { name: '第1次起卦' }).isVisible()).toBe(false)
  await content(page).getByLabel('所问事项').fill(everyday)
  await content(page).getByRole('button', { name: '第1次起卦' }).waitFor()
  await goTo(page, 'pages/divination/divination?type=qiaolian')
  await content(page).getByRole('textbox').fill(inNeed)
  await content(page).getByRole('button', { name: '开始易占' }).click()
  await help.getByText('拨打12356').waitFor()
  expect(await content(page).getByRole('textbox').inputValue()).toBe(inNeed)
  await goTo(page, 'pages/yicuojin/yicuojin')
  const fields = content(page).getByRole('textbox')
  await fields.first().fill(inNeed)
  for (const [at, character] of ['山', '水', '人'].entries()) await fields.nth(at + 1).fill(character)
  await content(page).getByRole('button', { name: '开始排盘' }).click()
  await help.getByText('拨打12356').waitFor()
  expect(await content(page).getByText('断语显示').isVisible()).toBe(false)
})

test('without a network readings wait with the numbers to call, except for what was harmless before', async () => {
  const page = await openApp()
  await signIn(page)
  const ask = (question: string) => goTo(page, asked(question)(filled('pages/tarot-result/tarot-result')))
  await ask(everyday)
  const reading = content(page).getByText('综合解读')
  await reading.waitFor()
  await page.reload()
  await page.route('**/compute/care', (route) => route.abort())
  await ask(everyday + '？')
  await content(page).getByRole('link', { name: '拨打120' }).waitFor()
  expect(await reading.isVisible()).toBe(false)
  await ask(everyday)
  await reading.waitFor()
  await page.unroute('**/compute/care')
  await page.goBack()
  await content(page).getByRole('button', { name: '重试' }).click()
  await reading.waitFor()
})
