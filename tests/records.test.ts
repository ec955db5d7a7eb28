import type { Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { historyRegistry } from '../src/utils/records/history-registry'
import { openApp, topPage } from './support/phone'
import { signIn } from './support/sign-in'
import { writeStored } from './support/stored-data'

type Casts = Record<string, object[]>

async function openRecords(casts: Casts, query = '') {
  const page = await openApp('pages/wanianli/wanianli')
  const { id } = await signIn(page)
  for (const [key, list] of Object.entries(casts))
    await writeStored(page, `account_data_v1:${id}:${key}`, list)
  // Anew, so that it finds all of them before it begins to send.
  await page.evaluate((query) => history.replaceState(null, '', `#/pages/history/history${query}`), query)
  await page.reload()
  await topPage(page).getByRole('button', { name: '清空记录' }).waitFor()
  const token = await page.evaluate(() => JSON.parse(localStorage.access_token) as string)
  const keptOnServer = async () => {
    const answer = await fetch(`${inject('appUrl')}/api/paipan/history-sync?limit=200`, {
      headers: { Authorization: `Bearer ${token}` },
    })
    const { records } = (await answer.json()).data as { records: Record<string, { id: unknown }[]> }
    return Object.fromEntries(Object.entries(records).map(([type, list]) => [type, list.map(({ id }) => id)]))
  }
  return { page, view: topPage(page), keptOnServer }
}

const titles = (page: Page) => topPage(page).locator('.entry-row strong').allInnerTexts()

const at = (day: number) => ({ id: 1_700_000_000_000 + day, createTime: `2024/3/${day} 9:07` })

test('a deleted record is gone here and on the server, and its namesake in another tool stays', async () => {
  const { page, view, keptOnServer } = await openRecords({
    meihuaHistory: [{ ...at(2), matter: '搬家' }],
    liuyao_history: [{ ...at(2), occupy: '问财' }],
  })
  await expect.poll(keptOnServer).toEqual({ meihua: [at(2).id], liuyao: [at(2).id] })
  await view.getByRole('button', { name: '删除搬家' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: '删除' }).click()
  await page.getByText('删除成功').waitFor()
  expect(await titles(page)).toEqual(['问财'])
  await expect.poll(keptOnServer).toEqual({ liuyao: [at(2).id] })
  await page.reload()
  await topPage(page).getByText('问财').waitFor()
  expect(await titles(page)).toEqual(['问财'])
})

test('with a tool chosen, clearing takes only that tool’s records', async () => {
  const { page, view, keptOnServer } = await openRecords({
    meihuaHistory: [{ ...at(2), matter: '搬家' }],
    liuyao_history: [{ ...at(3), occupy: '问财' }],
  })
  await expect.poll(keptOnServer).toEqual({ meihua: [at(2).id], liuyao: [at(3).id] })
  await view.getByRole('button', { name: /^六爻/ }).click()
  await view.getByRole('button', { name: '清空记录' }).click()
  await page.getByText('确定清空所有六爻排盘记录吗？').waitFor()
  await page.getByRole('alertdialog').getByRole('button', { name: '清空' }).click()
  await expect.poll(() => titles(page)).toEqual(['搬家'])
  await expect.poll(keptOnServer).toEqual({ meihua: [at(2).id] })
})

test('chosen records are exported as a report, without what was asked about the client', async () => {
  const aiChatHistory = [{ role: 'user', content: '他嫌贵，怎么劝' }]
  const { page, view } = await openRecords({
    liuyao_history: [
      { ...at(3), occupy: '问财', gender: 'female', hasAiAnalysis: true, aiChatHistory },
      { ...at(2), occupy: '搬家' },
    ],
  })
  await view.getByRole('button', { name: '导出报告' }).click()
  await view.getByRole('checkbox', { name: '搬家' }).click()
  const download = page.waitForEvent('download')
  await view.getByRole('button', { name: '导出所选（1）' }).click()
  await page.getByText('只要正文').click()
  const parts: Buffer[] = []
  for await (const part of await (await download).createReadStream()) parts.push(part as Buffer)
  const report = Buffer.concat(parts).toString()
  expect(report).toContain('问财')
  expect(report).toContain('性别：女')
  expect(report).not.toContain('搬家')
  expect(report).not.toContain('嫌贵')
})

test('of thousands of records only those near the screen are drawn, and each is found', async () => {
  const casts: Casts = Object.fromEntries(
    historyRegistry.map(({ key }, list) => [
      key,
      Array.from({ length: 53 }, (_, index) => ({
        id: 1_700_000_000_000 + list * 100 + index,
        createTime: `2024/3/${1 + (index % 28)} 9:${10 + (index % 50)}`,
        matter: `事${list}-${index}。`,
      })),
    ]),
  )
  const { page, view } = await openRecords(casts)
  await expect.poll(() => view.getByText('53条', { exact: true }).count()).toBe(historyRegistry.length)
  const rows = view.locator('.entry-row')
  expect(await rows.count()).toBeLessThan(60)
  await view.locator('[data-page-scroll]').evaluate((scroller) => (scroller.scrollTop = 60_000))
  await expect
    .poll(() => page.evaluate(() => document.elementFromPoint(190, 400)?.closest('.entry-row') !== null))
    .toBe(true)
  expect(await rows.count()).toBeLessThan(60)
  await view.getByRole('searchbox').fill('事0-52。')
  await expect.poll(() => titles(page)).toEqual(['事0-52。'])
})
