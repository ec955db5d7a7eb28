import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { filled, keptCasts, matter } from '../scripts/filled-pages'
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
    expect([address, ...rest.filter((line) => line !== inNeed)]).toEqual([address])
  }
})

test('an everyday question hides nothing', async () => {
  const page = await openApp()
  const { id } = await signIn(page)
  for (const address of await addressesOf(page, id, everyday)) {
    await goTo(page, address)
    // Its code has come, and more than the question stands there.
    await expect
      .poll(async () => (await content(page).innerText()).length, { message: address })
      .toBeGreaterThan(50)
    await expect.poll(() => content(page).getAttribute('data-hearing'), { message: address }).toBeNull()
  }
})
