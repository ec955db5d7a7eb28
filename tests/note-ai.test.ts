import { expect, inject, test } from 'vitest'
import { openApp, topPage } from './support/phone'
import { signIn } from './support/sign-in'

test('a note is expanded, asked on, and its answer kept as a note', async () => {
  const page = await openApp('pages/wanianli/wanianli')
  await signIn(page)
  const token = await page.evaluate(() => JSON.parse(localStorage.access_token) as string)
  await page.evaluate(() => (location.hash = '#/pages/notes/note-ai'))
  // No note is named: there is one to be written first.
  const view = topPage(page)
  await view.getByRole('button', { name: '写备忘' }).click()
  await view.getByLabel('备忘正文').fill('开一间茶室。能否回本？')
  await view.getByRole('button', { name: 'AI 拓展' }).click()
  await view.getByText('补充想法，开始拓展').click()
  await view.getByRole('button', { name: '开始拓展' }).click()
  await view.getByText('全维度拓展').waitFor()
  await view.getByRole('button', { name: /^选入追问.*回本/ }).click()
  expect(await view.getByLabel('AI 拓展问题').inputValue()).toContain('回本')
  await view.getByRole('button', { name: '发送追问' }).click()
  await expect.poll(() => view.locator('article').count()).toBe(2)

  await view.getByRole('button', { name: '另存为备忘' }).last().click()
  await page.getByText('已另存为新备忘').waitFor()
  const contents = async () => {
    const headers = { Authorization: `Bearer ${token}` }
    const { data } = await (await fetch(`${inject('appUrl')}/api/notes/changes`, { headers })).json()
    return data.notes.map(({ content }: { content: string }) => content.split('\n')[0])
  }
  // What was saved goes up by itself.
  await expect.poll(contents).toContain('规则提纲｜开一间茶室。能否回本')
})
