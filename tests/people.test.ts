/*
 * Drives the app in a browser as its user would and checks the people and groups of an account, on
 * the screen and in what the server has stored. Every test begins with openList, which opens the
 * app and signs in; addGroup and addMember then fill the forms. A save ends with `returned`, which
 * waits for the list to be the top page again, and `stored` then asks the server what it holds.
 * That order matters: read earlier, the server may not yet have the change. addMember leaves its
 * form open, so that each test can decide how the person is saved, lost or corrected.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { PickerData } from '../contracts/account/groups'
import { loseAnswer, newPhone, openApp, topPage, waitForNextTap } from './support/phone'
import { askAsUser, signIn } from './support/sign-in'

const listRoute = 'pages/group/group-list'

async function openList(): Promise<Page> {
  const page = await openApp()
  await signIn(page, listRoute)
  return page
}

/**
 * Runs inside the page, because the token lies in that page's localStorage and the relative
 * address needs its origin. The token is stored as JSON, hence the parse; on a page that isn't
 * signed in there is nothing to parse and this throws. The type is a promise to the compiler,
 * nothing checks the answer against it.
 */
const stored = (page: Page): Promise<PickerData> =>
  page.evaluate(async () => {
    const headers = { Authorization: `Bearer ${JSON.parse(localStorage.access_token)}` }
    return (await (await fetch('/api/group/picker-data', { headers })).json()).data
  })

/**
 * Polls because the list comes back some time after the tap. The result has to be awaited, or the
 * test runs on before the page has changed.
 */
const returned = (page: Page) => expect.poll(() => topPage(page).getAttribute('data-route')).toBe(listRoute)

/**
 * Goes through the button for a first group, so it suits an account without any. The test that
 * needs two groups makes them with askAsUser instead.
 */
async function addGroup(page: Page, name: string) {
  await topPage(page).getByRole('button', { name: '创建第一个群组' }).click()
  await topPage(page).getByLabel('群组名称').fill(name)
  await topPage(page).getByRole('button', { name: '创建群组' }).click()
  await returned(page)
}

/**
 * Fills in the name and stops there, nothing is saved yet. The button on the list and the one that
 * saves the form are both called 添加成员; which one a tap hits depends on topPage, so the same
 * locator means "save" once the form lies on top.
 */
async function addMember(page: Page, name: string) {
  await topPage(page).getByRole('button', { name: '添加成员' }).click()
  await topPage(page).getByLabel('姓名').fill(name)
}

test('a person keeps his solar birth date while its lunar form is looked at, and his place its longitude', async () => {
  const page = await openList()
  await addGroup(page, '涨50%')
  await addMember(page, '甲')
  const birth = topPage(page).getByRole('button', { name: '出生时间' })
  const calendar = (name: string) => page.getByRole('tab', { name }).click()
  const confirm = () => page.getByRole('button', { name: '确定' }).click()
  await birth.click()
  await calendar('农历')
  // 1 January 1990 falls in the twelfth lunar month, 腊月, so this text shows that the picker has
  // turned the solar date into a lunar one.
  await page.getByRole('spinbutton', { name: '月' }).getByText('腊月').waitFor()
  await page.getByRole('button', { name: '取消' }).click()
  // Opened a second time and confirmed untouched: the lunar look that was cancelled must leave no
  // trace in what is confirmed now.
  await birth.click()
  await confirm()
  await topPage(page).getByText('1990年1月1日 12:00').waitFor()
  await topPage(page).getByLabel('出生地点').fill('北京')
  // As when the phone closes the page while its owner looks up the rest in another app.
  await page.reload()
  await topPage(page).getByText('1990年1月1日 12:00').waitFor()
  await topPage(page).getByRole('button', { name: '添加成员' }).click()
  await returned(page)
  // toMatchObject ignores fields that aren't named but compares the length of arrays, so this also
  // says that there is exactly one person.
  expect((await stored(page)).members).toMatchObject([
    { name: '甲', birth_year: 1990, birth_month: 1, birth_day: 1, birth_hour: 12, calendar_type: 'solar' },
  ])

  await topPage(page).getByText('1990年1月1日 12:00').click()
  // The longitude has to follow the new place. Below, toBeCloseTo with 0 digits allows less than
  // half a degree, about 87.1 to 88.1, so a longitude left over from 北京 would fail.
  await topPage(page).getByLabel('出生地点').fill('乌鲁木齐')
  await topPage(page).getByRole('button', { name: '保存修改' }).click()
  await returned(page)
  // Ürümqi lies at 87.6° east, Peking at 116.4°.
  expect((await stored(page)).members[0]!.birth_longitude).toBeCloseTo(87.6, 0)
})

test('somebody typed in without a connection is saved by a later tap', async () => {
  const page = await openList()
  await addGroup(page, '客户')
  await addMember(page, '甲')
  await page.context().setOffline(true)
  await topPage(page).getByLabel('出生地点').fill('北京')
  const save = topPage(page).getByRole('button', { name: '添加成员' })
  await save.click()
  await page.getByText('网络请求失败').waitFor()
  await page.context().setOffline(false)
  // The same button is tapped again, and that tap has to count as a new one.
  await waitForNextTap(page)
  await save.click()
  await returned(page)
  expect((await stored(page)).members).toMatchObject([{ name: '甲', birth_place: '北京' }])
})

test('the back key asks before it throws a corrected person away', async () => {
  const page = await openList()
  await addGroup(page, '客户')
  await addMember(page, '甲')
  await page.goBack()
  // One locator serves both questions: the browser's way back raises the first, the 返回 button on
  // the page the second.
  const question = page.getByRole('alertdialog', { name: '尚未保存' })
  await question.getByRole('button', { name: '继续填写' }).click()
  await topPage(page).getByRole('button', { name: '添加成员' }).click()
  await returned(page)
  await topPage(page).getByText('甲').click()
  await topPage(page).getByLabel('备注').fill('时辰改为卯时')
  await topPage(page).getByLabel('返回').click()
  await question.getByRole('button', { name: '仍要离开' }).click()
  await returned(page)
  // Nothing was typed this time.
  await topPage(page).getByText('甲').click()
  // The form must be there before the way back is taken, or the step would not test an opened,
  // untouched form.
  await topPage(page).getByLabel('备注').waitFor()
  // No question is answered here. If one came up it would hold the page, and the wait for the list
  // would run out.
  await page.goBack()
  await returned(page)
})

test('a save whose answer got lost can be tried again without making anything twice', async () => {
  const page = await openList()
  const saveTwice = async (name: string) => {
    // The trailing ** makes one pattern cover both the address that creates a group and the longer
    // one with a group's id and /members behind it. With `times: 1` the first call loses its
    // answer and the second tap gets through.
    await page.route('**/api/group/groups**', loseAnswer, { times: 1 })
    const save = topPage(page).getByRole('button', { name })
    await save.click()
    const failure = page.getByText('网络请求失败')
    await failure.waitFor()
    // A second tap within a moment would count as a double tap.
    await failure.waitFor({ state: 'detached' })
    await save.click()
    await returned(page)
  }
  await topPage(page).getByRole('button', { name: '创建第一个群组' }).click()
  await topPage(page).getByLabel('群组名称').fill('家人')
  await saveTwice('创建群组')
  await addMember(page, '甲')
  await saveTwice('添加成员')
  // A group or person made twice would make its array longer than the one expected here, and the
  // match would fail.
  expect(await stored(page)).toMatchObject({ groups: [{ name: '家人' }], members: [{ name: '甲' }] })
})

test('what another phone corrected on a person stays when this one saves something else', async () => {
  const page = await openList()
  await addGroup(page, '家人')
  await addMember(page, '甲')
  // Confirms the time the picker offers, 12:00 on 1 January 1990, so that there is a birth time
  // for the other phone to correct.
  await topPage(page).getByRole('button', { name: '出生时间' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await topPage(page).getByRole('button', { name: '添加成员' }).click()
  await returned(page)
  await topPage(page).getByRole('button', { name: '编辑甲' }).click()
  await topPage(page).getByLabel('备注').fill('常在子时来电')
  const { id } = (await stored(page)).members[0]!
  // Plays the other phone: it writes to the server past the form, which was opened before and
  // still knows 12:00. If the form sent back everything it shows, hour 12 would overwrite the 9;
  // the expected result mixes its note with the other's 9:40. The id goes in as an argument, as
  // the function runs in the browser and can't see the test's variables.
  await page.evaluate(async (memberId) => {
    const headers = {
      'Content-Type': 'application/json',
      Authorization: `Bearer ${JSON.parse(localStorage.access_token)}`,
    }
    const body = JSON.stringify({ birthHour: 9, birthMinute: 40 })
    await fetch(`/api/group/members/${memberId}`, { method: 'PUT', headers, body })
  }, id)
  await topPage(page).getByRole('button', { name: '保存修改' }).click()
  await returned(page)
  expect((await stored(page)).members).toMatchObject([
    { notes: '常在子时来电', birth_year: 1990, birth_hour: 9, birth_minute: 40 },
  ])
})

test('a person who did not load can’t be saved over', async () => {
  const page = await openList()
  await addGroup(page, '客户')
  await addMember(page, '乙')
  await topPage(page).getByLabel('备注').fill('常在子时来电')
  await topPage(page).getByRole('button', { name: '添加成员' }).click()
  await returned(page)
  const pickerData = '**/api/group/picker-data'
  // The list needs the same data, so it has to be loaded before the route is blocked.
  await topPage(page).getByRole('button', { name: '编辑乙' }).waitFor()
  await page.route(pickerData, (route) => route.abort())
  await topPage(page).getByRole('button', { name: '编辑乙' }).click()
  const retry = topPage(page).getByRole('button', { name: '重试' })
  // count() doesn't wait. Without this line it could find no save button simply because the page
  // hadn't settled.
  await retry.waitFor()
  expect(await topPage(page).getByRole('button', { name: '保存修改' }).count()).toBe(0)
  await page.unroute(pickerData)
  await retry.click()
  // inputValue waits for the field but not for its value, so the field has to appear already
  // filled.
  expect(await topPage(page).getByLabel('备注').inputValue()).toBe('常在子时来电')
})

test('the people of an account go from every browser tab when its owner logs out in one', async () => {
  const page = await openList()
  await addGroup(page, '客户')
  // Opened in the same browser context, so it shares the storage, and with it the login, of the
  // first tab.
  const otherTab = await openApp('pages/profile/profile', page.context())
  await topPage(otherTab).getByRole('button', { name: '退出' }).click()
  await otherTab.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()
  await page.getByText('客户', { exact: true }).waitFor({ state: 'detached' })
  await expect.poll(() => topPage(page).getAttribute('data-route')).toBe('pages/index/index')
})

test('of two people of one name the one that was meant is moved, deleted or kept, on every phone', async () => {
  const page = await openList()
  for (const name of ['家人', '客户']) await askAsUser(page, '/group/groups', { name, icon: '🏠' })
  // Relies on the groups coming back in the order in which they were made, which is why the loop
  // above awaits one before it asks for the next.
  const [family, clients] = (await stored(page)).groups.map(({ id }) => id)
  // Same name and gender, so the birth year is the one thing the test can tell them apart by.
  for (const birthYear of [1960, 1990, 1992])
    await askAsUser(page, `/group/groups/${family}/members`, { name: '王芳', gender: 2, birthYear })
  // These people were made past the page, which learns of them by loading again.
  await page.reload()
  // Gives the group names and, for each person, birth year and group, in the server's order. The
  // toEqual checks on it are therefore strict about order too.
  const left = async (on: Page) => {
    const { groups, members } = await stored(on)
    return [groups.map(({ name }) => name), members.map((each) => [each.birth_year, each.group_id])]
  }
  const rowOf = (year: number) =>
    topPage(page)
      .locator('.group-member')
      .filter({ hasText: `${year}年` })
  const sure = () => page.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()

  await topPage(page).getByRole('button', { name: '家人' }).click()
  await rowOf(1990).getByRole('button', { name: '编辑王芳' }).click()
  await topPage(page).getByRole('button', { name: '所属群组' }).click()
  await page.getByRole('dialog').getByText('客户').click()
  await topPage(page).getByRole('button', { name: '保存修改' }).click()
  await returned(page)
  await rowOf(1960).getByRole('button', { name: '删除王芳' }).click()
  await sure()
  await rowOf(1960).waitFor({ state: 'detached' })
  expect(await left(page)).toEqual([
    ['家人', '客户'],
    [
      [1992, family],
      [1990, clients],
    ],
  ])

  const card = topPage(page).locator('.app-card').filter({ hasText: '家人' })
  // Names match by substring unless `exact` is set, and 删除 is also the beginning of 删除王芳.
  await card.getByRole('button', { name: '删除', exact: true }).click()
  await sure()
  await card.waitFor({ state: 'detached' })
  // Signed in as the first one is: a second text message within the minute is refused.
  const secondPhone = await newPhone()
  const login = await page.evaluate(() => ({ ...localStorage }) as Record<string, string>)
  // An init script runs before the page's own scripts, so the app on the second phone finds the
  // login when it starts.
  await secondPhone.addInitScript((values) => Object.assign(localStorage, values), login)
  const other = await openApp(listRoute, secondPhone)
  // Waits for the person who was moved, since the count below is taken at once. 1960 was deleted
  // by hand and 1992 went with the group 家人, which leaves 1990.
  await topPage(other).getByText('1990年').waitFor()
  expect(await topPage(other).getByText('王芳').count()).toBe(1)
  expect(await left(other)).toEqual([['客户'], [[1990, clients]]])
})
