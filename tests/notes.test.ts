import type { BrowserContext, Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { goTo, newPhone, openApp, topPage } from './support/phone'
import { newPhoneNumber, signIn } from './support/sign-in'
import { readStored, writeStored } from './support/stored-data'

const editRoute = 'pages/notes/note-edit'

const bodyOf = (page: Page) => topPage(page).getByLabel('备忘正文')

async function endApp(phone: BrowserContext, page: Page) {
  const device = await phone.newCDPSession(page)
  void device.send('Page.crash').catch(() => {})
  await page.waitForEvent('crash')
}

test('what was typed a moment before the phone ended the app is among the notes', async () => {
  const phone = await newPhone()
  const page = await openApp(editRoute, phone)
  await bodyOf(page).pressSequentially('茶室选址')
  await page.waitForTimeout(150)
  await endApp(phone, page)
  const list = topPage(await openApp('pages/notes/notes', phone))
  await list.getByText('茶室选址').waitFor()
  await list.getByText('1 条 ·').waitFor()
})

test('a new note is still open after a reload, and written on there it stays one', async () => {
  const page = await openApp(editRoute)
  await bodyOf(page).fill('茶室')
  // Not saved yet.
  await page.reload()
  await expect.poll(() => bodyOf(page).inputValue()).toBe('茶室')
  for (const text of ['茶室选址', '茶室选址，东门']) {
    await bodyOf(page).fill(text)
    await topPage(page).getByText('已保存到本机').waitFor()
    await page.reload()
    await expect.poll(() => bodyOf(page).inputValue()).toBe(text)
  }
  await goTo(page, 'pages/notes/notes')
  await topPage(page).getByText('1 条 ·').waitFor()
})

test('going back at once saves, and a search finds the note', async () => {
  const page = await openApp('pages/notes/notes')
  for (const text of ['茶室选址\n东门', '梦见大水']) {
    await topPage(page).getByText('新建备忘').click()
    await bodyOf(page).fill(text)
    await topPage(page).getByLabel('返回').click()
    await topPage(page).getByText(text.split('\n')[0]!).waitFor()
  }
  await topPage(page).getByRole('searchbox').fill('东')
  await topPage(page).getByText('搜索结果').waitFor()
  expect(await topPage(page).locator('.entry-row strong').allInnerTexts()).toEqual(['茶室选址'])
})

test('a thought is written down without a network too, and a page that didn’t come follows once it is back', async () => {
  const page = await openApp('pages/notes/notes')
  await topPage(page).getByText('新建备忘').waitFor()
  await page.waitForLoadState('networkidle')
  await page.context().setOffline(true)
  await topPage(page).getByText('新建备忘').click()
  await bodyOf(page).fill('茶室选址')
  await topPage(page).getByLabel('返回').click()
  await topPage(page).getByText('茶室选址').waitFor()

  await goTo(page, 'pages/mbti/mbti')
  await topPage(page).getByText('没有连上网络').waitFor()
  await page.context().setOffline(false)
  await topPage(page).getByText('没有连上网络').waitFor({ state: 'detached' })
  await topPage(page).getByRole('button', { name: '立即测试' }).waitFor()
})

test('a note that is trashed on another device while it is written lives on as a new one', async () => {
  const phone = newPhoneNumber()
  const page = await openApp('pages/wanianli/wanianli')
  const { id: userId } = await signIn(page, undefined, phone)
  const token = await page.evaluate(() => JSON.parse(localStorage.access_token) as string)
  const mutate = async (mutation: object) => {
    const answer = await fetch(`${inject('appUrl')}/api/notes/mutations`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
      body: JSON.stringify({ id: 'tea', ...mutation }),
    })
    return (await answer.json()).data
  }
  const saved = await mutate({ mutationId: 'one', action: 'save', content: '茶室' })
  await page.evaluate(() => (location.hash = '#/pages/notes/notes'))
  await topPage(page).getByText('茶室').click()
  expect(await bodyOf(page).inputValue()).toBe('茶室')
  await mutate({ mutationId: 'two', action: 'delete', baseVersion: saved.version, deletedAt: Date.now() })
  // The app comes to the front, again if it had asked the server a moment too early.
  const comeBack = () => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  const isGone = async () => {
    await comeBack()
    return topPage(page).getByText('备忘不存在或已删除').isVisible()
  }
  await expect.poll(isGone, { interval: 500, timeout: 30_000 }).toBe(true)
  await bodyOf(page).fill('茶室，租金已谈妥')
  await topPage(page).getByRole('button', { name: '完成' }).click()
  await topPage(page).getByText('茶室，租金已谈妥').waitFor()
  const { notes } = (await readStored(page, `inspiration_notes_v2_${userId}`)) as {
    notes: { id: string; deletedAt: number }[]
  }
  expect(notes.map(({ id, deletedAt }) => [id === 'tea', deletedAt > 0])).toContainEqual([true, true])
})

test('what was pinned, restored or deleted for good is so on a second phone, too', async () => {
  const page = await openApp()
  await signIn(page, 'pages/notes/notes')
  const texts = ['茶室选址', '梦见大水', '旧账']
  for (const text of texts) {
    await topPage(page).getByText('新建备忘').click()
    await bodyOf(page).fill(text)
    await topPage(page).getByRole('button', { name: '完成' }).click()
    await topPage(page).getByText(text).waitFor()
  }
  const choose = async (title: string, action: string) => {
    await topPage(page).getByLabel(`更多操作：${title}`).click()
    await page.getByRole('button', { name: action, exact: true }).click()
  }
  const agree = () => page.getByRole('alertdialog').getByRole('button', { name: '删除' }).click()
  await choose('茶室选址', '置顶')
  for (const title of ['梦见大水', '旧账']) {
    await choose(title, '删除')
    await agree()
    await topPage(page).getByText(title).waitFor({ state: 'detached' })
  }
  await topPage(page).getByLabel('管理备忘与导出').click()
  await page.getByRole('button', { name: '最近删除' }).click()
  const deleted = (title: string) => topPage(page).getByRole('article').filter({ hasText: title })
  await deleted('梦见大水').getByRole('button', { name: '恢复' }).click()
  await deleted('旧账').getByRole('button', { name: '永久删除' }).click()
  await agree()
  await page.getByText('删除后无法找回').waitFor()
  await agree()
  await topPage(page).getByText('最近删除为空').waitFor()
  await topPage(page).getByText('已同步').waitFor()

  const other = await openApp()
  // A second code isn't sent within a minute.
  const login = await page.evaluate(() => {
    const { access_token, refresh_token, userInfo } = localStorage
    return { access_token, refresh_token, userInfo }
  })
  await other.evaluate((values) => void Object.assign(localStorage, values), login)
  await other.reload()
  for (const each of [page, other]) {
    await goTo(each, 'pages/notes/notes')
    await topPage(each).getByText('2 条 · 已同步').waitFor()
    const rows = await topPage(each).locator('.entry-row').allInnerTexts()
    expect(rows.map((row) => [...texts, '置顶'].filter((text) => row.includes(text)))).toEqual([
      ['茶室选址', '置顶'],
      ['梦见大水'],
    ])
  }
})

test('a full store keeps the text on the page, and lets go whoever wants to leave', async () => {
  const page = await openApp('pages/notes/notes')
  const full = { id: 'full', content: 'x'.repeat(16 * 1024 * 1024 - 480), updatedAt: 1, deletedAt: 1 }
  await writeStored(page, 'inspiration_notes_v2_guest', { notes: [full] })
  // A running app may take longer to read it than a finger needs to write a note.
  await page.reload()
  await topPage(page).getByText('新建备忘').click()
  await bodyOf(page).fill('茶室选址'.repeat(50))
  await topPage(page).getByLabel('返回').click()
  await page.getByRole('alertdialog').getByText('继续编辑').click()
  expect(await bodyOf(page).inputValue()).toContain('茶室选址')
  await topPage(page)
    .getByText(/^保存失败/)
    .waitFor()
  await topPage(page).getByLabel('返回').click()
  await page.getByRole('alertdialog').getByText('仍要离开').click()
  await expect.poll(() => topPage(page).getAttribute('data-route')).toBe('pages/notes/notes')
})

test('notes with a due reminder stay marked while one after the other is opened', async () => {
  const page = await openApp('pages/wanianli/wanianli')
  const { id } = await signIn(page)
  const write = (key: string, value: unknown) => writeStored(page, `account_data_v1:${id}:${key}`, value)
  const cases = [1, 2, 3].map((caseId) => ({ id: caseId, matter: `问财${caseId}` }))
  await write('qimenCaseList', cases)
  await write('case_note_links', {
    'qimenCaseList:1': { noteId: 'one' },
    'qimenCaseList:2': { noteId: 'two' },
    'qimenCaseList:3': { noteId: 'deleted' },
  })
  await write(
    'case_reminders',
    cases.map(({ id: caseId, matter: title }) => ({
      id: `r${caseId}`,
      caseId,
      title,
      event: '签约',
      caseType: 'qimen',
      triggerDate: '2024-03-05',
    })),
  )
  const notes = ['one', 'two'].map((noteId) => ({ id: noteId, content: `案例${noteId}`, updatedAt: 1 }))
  await writeStored(page, `inspiration_notes_v2_${id}`, { notes })
  const open = () => page.evaluate(() => (location.hash = '#/pages/notes/notes'))
  const back = () => topPage(page).getByLabel('返回').click()
  await open()
  await topPage(page).getByText('2 条提醒待回看').waitFor()
  await topPage(page).getByText('案例one').click()
  await bodyOf(page).waitFor()
  await back()
  await topPage(page).getByText('2 条提醒待回看').waitFor()
  // Its note is gone, so the case itself has to do.
  await topPage(page).getByRole('button', { name: '问财3 提醒到期 · 签约' }).click()
  await topPage(page).getByText('待反馈').waitFor()
  await back()
  await topPage(page).getByText('2 条提醒待回看').waitFor()
  await back()
  await open()
  await topPage(page).getByText('案例two').waitFor()
  expect(await topPage(page).getByText('提醒待回看').count()).toBe(0)
})

test('notes written between two logins are offered after the second, though the first had none to offer', async () => {
  const route = 'pages/notes/notes'
  const page = await openApp(route)
  await signIn(page, route)
  await topPage(page).getByText('已同步').waitFor()
  const login = await page.evaluate(() => {
    const { access_token, refresh_token, userInfo } = localStorage
    for (const key of ['access_token', 'refresh_token', 'userInfo']) localStorage.removeItem(key)
    return { access_token, refresh_token, userInfo }
  })
  await page.reload()
  await topPage(page).getByText('新建备忘').click()
  await bodyOf(page).fill('梦见大水')
  await topPage(page).getByLabel('返回').click()
  await topPage(page).getByText('梦见大水').waitFor()
  await page.evaluate((login) => Object.assign(localStorage, login), login)
  await page.reload()
  await page.getByRole('alertdialog').getByRole('button', { name: '导入同步' }).click()
  await topPage(page).getByText('梦见大水').waitFor()
})
