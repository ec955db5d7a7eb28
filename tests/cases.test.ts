import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { goTo, openApp, topPage } from './support/phone'
import { signIn } from './support/sign-in'
import { readStored, writeStored } from './support/stored-data'

const chart = (dateStr: string) => ({
  tool: 'liuyao',
  typeName: '六爻',
  storageKey: 'liuyaoCaseList',
  savedCaseId: null,
  caseDraft: { matter: '问财', judgment: '', feedback: '' },
  baseData: { type: 'liuyao_case', dateStr, benGuaName: '乾为天' },
})

async function openPhone() {
  const page = await openApp('pages/wanianli/wanianli')
  const { id } = await signIn(page)
  const keyOf = (key: string) => `account_data_v1:${id}:${key}`
  return {
    page,
    read: (key: string) => readStored(page, keyOf(key)) as Promise<Record<string, unknown>[] | undefined>,
    write: (key: string, value: unknown) => writeStored(page, keyOf(key), value),
  }
}

const routeOf = (page: Page) => topPage(page).getAttribute('data-route')

const saveRoute = 'pages/case-save/case-save'

test('two quick taps save a case once, with one reminder, and lead back one page', async () => {
  const { page, read, write } = await openPhone()
  await write('pendingCaseSave', chart('2024年3月5日'))
  await goTo(page, saveRoute)
  const form = topPage(page)
  await form.getByLabel('断语').fill('用神得地，可成')
  await form.getByText('设置提醒').click()
  await form.getByRole('button', { name: '保存' }).click()
  expect(await read('liuyaoCaseList')).toBeUndefined()
  await form.getByRole('button', { name: '提醒时间' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  const save = form.getByRole('button', { name: '保存' })
  await save.dblclick()
  await save.click({ delay: 450, timeout: 1000 }).catch(() => {})
  await expect.poll(() => routeOf(page)).toBe('pages/wanianli/wanianli')
  await page.waitForTimeout(700)
  expect(await routeOf(page)).toBe('pages/wanianli/wanianli')
  const cases = (await read('liuyaoCaseList'))!
  expect(cases).toMatchObject([{ matter: '问财', judgment: '用神得地，可成', dateStr: '2024年3月5日' }])
  const reminder = (await read('case_reminders'))![0]!
  expect(reminder).toMatchObject({ caseId: cases[0]!.id, title: '问财' })
  // Taken as proposed: a moment that is over would ring at once.
  const isAhead = ({ triggerDate, triggerTime }: typeof reminder) =>
    new Date(`${triggerDate} ${triggerTime}`).getTime() > Date.now()
  expect(await page.evaluate(isAhead, reminder)).toBe(true)
})

test('words that weren’t saved come back with their own chart and never with another', async () => {
  const { page, write } = await openPhone()
  const open = async (dateStr: string) => {
    await write('pendingCaseSave', chart(dateStr))
    await goTo(page, saveRoute)
    return topPage(page).getByLabel('断语')
  }
  const cancel = async () => {
    await topPage(page).getByRole('button', { name: '取消' }).click()
    await expect.poll(() => routeOf(page)).toBe('pages/wanianli/wanianli')
  }
  await (await open('2024年3月5日')).fill('甲')
  await cancel()
  const second = await open('2024年3月6日')
  expect(await second.inputValue()).toBe('')
  await second.fill('乙')
  await cancel()
  expect(await (await open('2024年3月5日')).inputValue()).toBe('甲')
})

test('what is written after the login has ended is there again after the next one', async () => {
  const { page, write } = await openPhone()
  await write('pendingCaseSave', chart('2024年3月5日'))
  await goTo(page, saveRoute)
  const judgment = topPage(page).getByLabel('断语')
  await judgment.fill('用神得地')
  const login = await page.evaluate(() => ({ ...localStorage }))
  await page.route('**/api/**', (route) => route.fulfill({ status: 401, json: { code: 401 } }))
  // The app comes to the front, and hears that its login has ended.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect.poll(() => page.evaluate(() => localStorage.access_token)).toBeUndefined()
  await judgment.fill('用神得地，三日内可成')
  await topPage(page).getByRole('button', { name: '保存' }).click()
  await page.getByText('登录已失效，内容已存为草稿，请重新登录').waitFor()
  await expect.poll(() => routeOf(page)).toBe('pages/profile/profile')
  await page.unroute('**/api/**')
  await page.evaluate(
    ([kept, hash]) => {
      Object.assign(localStorage, kept)
      location.hash = hash
      location.reload()
    },
    [login, `#/${saveRoute}`] as const,
  )
  await expect.poll(() => topPage(page).getByLabel('断语').inputValue()).toBe('用神得地，三日内可成')
})

test('a case is shown and deleted, with its reminders and nothing else', async () => {
  const { page, read, write } = await openPhone()
  const reminder = (caseId: number) => ({
    id: `${caseId}`,
    caseId,
    caseType: 'qimen',
    triggerDate: '2030-01-01',
  })
  await write('qimenCaseList', [{ id: 7, matter: '问财', judgment: '可成' }, { id: 8 }])
  await write('case_reminders', [reminder(7), reminder(8)])
  await goTo(page, 'pages/case-detail/case-detail?key=qimenCaseList&id=7')
  const detail = topPage(page)
  await detail.getByText('可成').waitFor()
  await detail.getByText('待反馈').waitFor()
  await detail.getByRole('button', { name: '删除' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: '删除' }).click()
  await expect.poll(() => routeOf(page)).toBe('pages/wanianli/wanianli')
  expect(await read('qimenCaseList')).toEqual([{ id: 8 }])
  expect(await read('case_reminders')).toEqual([reminder(8)])
  await goTo(page, 'pages/case-detail/case-detail?key=qimenCaseList&id=7')
  await topPage(page).getByText('案例不存在或已删除').waitFor()
})

const stepped = [
  ['qimen', ['阴盘遁甲排盘'], '下一时'],
  ['liuyao', ['开始排盘'], '下一时'],
  ['jinkue', ['开始排盘'], '下一时'],
  ['liuren', ['开始起课'], '下一时'],
  ['bazi', ['开始排盘'], '下一个时辰'],
] as const
test.each(stepped)(
  '%s: a case of another hour leads back to its chart, and this one to it',
  async (...cast) => {
    const [type, taps, next] = cast
    const { page, read } = await openPhone()
    await goTo(page, `pages/${type}/${type}`)
    const tap = (name: string) => topPage(page).getByRole('button', { name, exact: true }).click()
    const side = topPage(page).getByRole('radio', { name: '方位', exact: true })
    if (type === 'jinkue') {
      await side.click()
      await topPage(page).getByRole('button', { name: /^酉/ }).click()
    }
    for (const name of taps) await tap(name)
    await expect.poll(() => routeOf(page)).toBe(`pages/${type}-result/${type}-result`)
    const head = () => topPage(page).locator('.case-head p').innerText()
    const save = async () => {
      await tap('保存案例')
      await expect.poll(() => routeOf(page)).toBe(saveRoute)
      return head()
    }
    const castFor = await save()
    await tap('取消')
    await expect.poll(() => routeOf(page)).not.toBe(saveRoute)
    await tap(next)
    await page.waitForTimeout(2000)
    const steppedTo = await save()
    expect(steppedTo).not.toBe(castFor)
    await topPage(page).getByLabel('事项').fill('问财')
    await topPage(page).getByLabel('断语').fill('可成')
    await tap('保存')
    await expect.poll(() => routeOf(page)).not.toBe(saveRoute)
    const [saved] = (await read(`${type}CaseList`))!

    await goTo(page, `pages/case-detail/case-detail?key=${type}CaseList&id=${saved!.id}`)
    await tap('查看盘面')
    await expect.poll(() => routeOf(page)).toBe(`pages/${type}-result/${type}-result`)
    expect(await save()).toBe(steppedTo)
    expect(await topPage(page).getByLabel('断语').inputValue()).toBe('可成')
  },
)
