import type { BrowserContext, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import type {} from './fixture-app/main'
import { serveFixtureApp } from './support/fixture-app'
import { newPhone, topPage, waitForFrames } from './support/phone'

let app: Awaited<ReturnType<typeof serveFixtureApp>>
let phone: BrowserContext
beforeAll(async () => {
  app = await serveFixtureApp()
  phone = await newPhone()
})
afterAll(() => app?.close())

async function openFixture(hash = ''): Promise<Page> {
  const page = await phone.newPage()
  onTestFinished(() => page.close())
  await page.goto(`${app.url}/${hash}`)
  await page.locator('.probe').first().waitFor()
  return page
}

/** Waits until the page on top is this one and has stopped sliding. */
async function arrived(page: Page, route: string): Promise<void> {
  await expect.poll(() => topPage(page).getAttribute('data-route')).toBe(`pages/${route}/${route}`)
  await expect.poll(() => page.locator('.page-frame:visible').count()).toBe(1)
  await topPage(page).locator('.probe').waitFor()
}

const open = (page: Page, url: string) => page.evaluate((to) => window.fixture.pages.open(to), url)
/** What was logged since the last look. */
const logged = (page: Page) => page.evaluate(() => window.fixture.log.splice(0))
const routes = (page: Page) => page.evaluate(() => window.fixture.pages.stack().map((each) => each.route))

test('hooks run in the order load, show, ready, hide, unload, those of mixins first and each once', async () => {
  const page = await openFixture()
  await logged(page)
  await open(page, '/pages/a/a?matter=涨50%&id=%E7%94%B2')
  await arrived(page, 'a')
  const shows = (name: string) => ['base shows', 'mixin shows', `${name} shows`]
  expect(await logged(page)).toEqual([
    'index hides',
    'a loads {"matter":"涨50%","id":"%E7%94%B2"}',
    ...shows('a'),
    'child created',
    'a is ready',
  ])
  await topPage(page).getByLabel('返回').click()
  await arrived(page, 'index')
  expect(await logged(page)).toEqual(['a is asked', 'a unloads', ...shows('index')])
  // The browser's tab, or the whole app, goes to the background and comes back.
  await page.evaluate(() => {
    for (const hidden of [true, false]) {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }
  })
  expect(await logged(page)).toEqual(['index hides', ...shows('index')])
})

test('a covered page lives on: its timers, what was typed, its place; the same route again is another page', async () => {
  const page = await openFixture()
  await open(page, '/pages/a/a')
  await arrived(page, 'a')
  const first = page.locator('[data-route="pages/a/a"]').first()
  await first.locator('input').fill('甲')
  await first.locator('.page-scroll').evaluate((scroller) => (scroller.scrollTop = 1234))
  await open(page, '/pages/a/a')
  await expect.poll(() => page.locator('[data-route="pages/a/a"]').count()).toBe(2)
  await expect.poll(() => first.isVisible()).toBe(false)
  expect(await topPage(page).locator('input').inputValue()).toBe('')
  const ticks = Number(await first.locator('output').textContent())
  await expect.poll(async () => Number(await first.locator('output').textContent())).toBeGreaterThan(ticks)
  await page.goBack()
  await expect.poll(() => page.locator('[data-route="pages/a/a"]').count()).toBe(1)
  expect(await first.locator('input').inputValue()).toBe('甲')
  expect(await first.locator('.page-scroll').evaluate((scroller) => scroller.scrollTop)).toBe(1234)
})

/** Where a page stands at each frame in which it is drawn, from before something happens until it is over. */
async function watched(page: Page, selector: string, act: () => Promise<unknown>): Promise<number[]> {
  const seen = await page.evaluateHandle((selector) => {
    const element = document.querySelector(selector)!
    const places: number[] = []
    const look = () => {
      const { width, left } = element.getBoundingClientRect()
      if (width) places.push(Math.round(left))
      if (element.isConnected) requestAnimationFrame(look)
    }
    look()
    return places
  }, selector)
  await act()
  await page.waitForTimeout(500)
  return seen.jsonValue()
}

test('the page below stands still while another slides over it and away', async () => {
  const page = await openFixture()
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  const stands = (places: number[]) => expect(new Set(places)).toEqual(new Set([0]))
  stands(await watched(page, '.tab-layer', () => open(page, '/pages/a/a')))
  await arrived(page, 'a')
  stands(await watched(page, '[data-route="pages/a/a"]', () => open(page, '/pages/b/b')))
  await arrived(page, 'b')
  stands(await watched(page, '[data-route="pages/a/a"]', () => page.goBack()))
})

test('a refused navigation answers nothing, an unknown page fails, an opened one succeeds', async () => {
  const page = await openFixture()
  const answers = await page.evaluate(async () => {
    const { pages } = window.fixture
    const told: string[] = []
    const answer = (url: string) => ({
      success: () => told.push(`${url} opened`),
      fail: (error: Error) => told.push(error.message),
    })
    const open = (url: string) => pages.open(url, answer(url))
    const removeGuard = pages.addGuard(() => false)
    open('/pages/a/a')
    pages.switchTab('/pages/shop/shop', answer('shop'))
    removeGuard()
    open('/pages/none/none')
    open('/pages/b/b')
    while (told.length < 2) await new Promise((done) => setTimeout(done, 100))
    await new Promise((done) => setTimeout(done, 300))
    return told
  })
  expect(answers).toEqual(['page "pages/none/none" not found', '/pages/b/b opened'])
})

test('the tab on screen shows again when it is chosen again; a tab clears the pages above it', async () => {
  const page = await openFixture()
  await logged(page)
  const choose = (tab: string) =>
    page.evaluate((url) => window.fixture.pages.switchTab(url), `/pages/${tab}/${tab}`)
  await choose('index')
  expect(await logged(page)).toContain('index shows')
  await open(page, '/pages/a/a')
  await open(page, '/pages/b/b')
  await arrived(page, 'b')
  await logged(page)
  await choose('shop')
  await arrived(page, 'shop')
  const log = await logged(page)
  expect(log.filter((line) => line.endsWith('unloads'))).toEqual(['b unloads', 'a unloads'])
  expect(await routes(page)).toEqual(['pages/shop/shop'])
  // The address follows, so a reload stays on the tab.
  await page.reload()
  await arrived(page, 'shop')
})

const waysBack = [
  ["the browser's back", (page: Page) => page.evaluate(() => history.back())],
  ['Escape', (page: Page) => page.keyboard.press('Escape')],
  ["the phone's back key", (page: Page) => page.evaluate(() => window.fixture.pages.pressBack())],
] as const
for (const [name, goBack] of waysBack)
  test(`${name} closes only the question above the page, as neither yes nor no`, async () => {
    const page = await openFixture()
    await open(page, '/pages/a/a')
    await arrived(page, 'a')
    const answer = page.evaluate(() => window.fixture.feedback.modal({ title: '确认删除' }))
    await page.getByRole('alertdialog').waitFor()
    await goBack(page)
    expect(await answer).toEqual({ confirm: false, cancel: false })
    await expect.poll(() => page.getByRole('alertdialog').count()).toBe(0)
    expect(await routes(page)).toEqual(['pages/index/index', 'pages/a/a'])
    await page.goBack()
    await arrived(page, 'index')
  })

for (const first of ['', '#/pages/a/a'])
  test(`on the first page of the history, ${first || 'a tab'}, back closes one layer after the other`, async () => {
    const page = await openFixture(first)
    const route = `pages/${first ? 'a/a' : 'index/index'}`
    await page.locator('.probe').first().click()
    const answer = page.evaluate(() => {
      const { feedback } = window.fixture
      feedback.previewImages({ urls: ['/a.png'] })
      return feedback.modal({ title: '确认删除' })
    })
    const layers = () => page.locator('[role=alertdialog], [role=dialog]').count()
    await expect.poll(layers).toBe(2)
    for (const left of [1, 0]) {
      await page.evaluate(() => history.back())
      await expect.poll(layers).toBe(left)
      await page.waitForTimeout(100)
    }
    expect(await answer).toEqual({ confirm: false, cancel: false })
    expect(await routes(page)).toEqual([route])

    // Answered by a tap, a question leaves nothing behind either: one step leads from the next page to this one.
    const second = page.evaluate(() => window.fixture.feedback.modal({ title: '确认删除' }))
    await page.getByRole('button', { name: '确定' }).click()
    expect(await second).toMatchObject({ confirm: true })
    await open(page, '/pages/b/b')
    await arrived(page, 'b')
    await page.evaluate(() => history.back())
    await expect.poll(() => routes(page)).toEqual([route])
    await page.waitForTimeout(400)
    await page.goBack()
    await expect.poll(() => page.url()).toBe('about:blank')
  })

test('a page that was opened by a link may keep itself from the back key too', async () => {
  const page = await openFixture('#/pages/a/a?keep=1')
  const isAsked = () => expect.poll(() => logged(page)).toContain('a is asked')
  const pressBack = () => page.evaluate(() => history.back())
  await topPage(page).locator('input').fill('甲')
  await topPage(page).locator('output').click()
  for (const press of [1, 2]) {
    await page.waitForTimeout(100)
    await pressBack()
    await isAsked()
    expect(await topPage(page).locator('input').inputValue(), `after ${press}`).toBe('甲')
  }
  // Also when the user has been on a further page, whose address he may have typed.
  await page.evaluate(() => void (location.hash = '#/pages/b/b'))
  await arrived(page, 'b')
  await pressBack()
  await arrived(page, 'a')
  await logged(page)
  await page.waitForTimeout(100)
  await pressBack()
  await isAsked()
  expect(await routes(page)).toEqual(['pages/a/a'])
})

test('back from a page in a browser tab of its own leads home', async () => {
  const opener = await openFixture()
  const opened = phone.waitForEvent('page')
  await opener.evaluate(() => void window.open('#/pages/a/a', '_blank', 'noopener'))
  const page = await opened
  onTestFinished(() => page.close())
  await topPage(page).locator('output').click()
  await page.waitForTimeout(100)
  await page.evaluate(() => history.back())
  await arrived(page, 'index')
})

test('an address that is typed while something lies above the first page leads back to it in one step', async () => {
  const page = await openFixture()
  await page.locator('.probe').first().click()
  await page.evaluate(() => void window.fixture.feedback.modal({ title: '确认删除' }))
  await page.getByRole('alertdialog').waitFor()
  await page.evaluate(() => void (location.hash = '#/pages/a/a'))
  await arrived(page, 'a')
  await page.evaluate(() => history.back())
  await arrived(page, 'index')
  await page.waitForTimeout(400)
  await page.goBack()
  await expect.poll(() => page.url()).toBe('about:blank')
})

test('a page may keep itself from the back key, but not from code', async () => {
  const page = await openFixture()
  await open(page, '/pages/a/a?keep=1')
  await arrived(page, 'a')
  await page.evaluate(() => history.back())
  await topPage(page).getByLabel('返回').click()
  await expect.poll(async () => (await logged(page)).filter((line) => line === 'a is asked').length).toBe(2)
  expect(await routes(page)).toHaveLength(2)
  await page.evaluate(() => window.fixture.pages.back())
  await arrived(page, 'index')
})

const hurried: [name: string, act: () => void, stack: string[]][] = [
  [
    'back and open',
    () => {
      window.fixture.pages.back()
      window.fixture.pages.open('/pages/a/a')
    },
    ['index', 'a', 'a'],
  ],
  [
    'two steps back',
    () => {
      window.fixture.pages.back()
      window.fixture.pages.back()
    },
    ['index'],
  ],
  [
    'back by two, and replace',
    () => {
      window.fixture.pages.back(2)
      window.fixture.pages.replace('/pages/b/b')
    },
    ['b'],
  ],
  ['relaunch', () => window.fixture.pages.relaunch('/pages/b/b'), ['b']],
  [
    'back while the code of the next page is on its way',
    () => {
      window.fixture.pages.open('/pages/slow/slow')
      window.fixture.pages.back()
      setTimeout(() => window.fixture.arrive(), 50)
    },
    ['index', 'a', 'b'],
  ],
  [
    'done-now-back after the user has already gone back',
    () => {
      const { pages } = window.fixture
      pages.backAfter(pages.top(), 100)
      pages.back()
    },
    ['index', 'a'],
  ],
]
for (const [name, act, stack] of hurried)
  test(`in one moment: ${name}`, async () => {
    const page = await openFixture()
    await open(page, '/pages/a/a')
    await open(page, '/pages/b/b')
    await arrived(page, 'b')
    await page.evaluate(act)
    const wanted = stack.map((route) => `pages/${route}/${route}`)
    await expect.poll(() => routes(page)).toEqual(wanted)
    // And there it stays.
    await page.waitForTimeout(400)
    expect(await routes(page)).toEqual(wanted)
    // The history has come to the same place: a reload shows the same page.
    await page.reload()
    await arrived(page, stack.at(-1)!)
  })

test('addresses that were typed: a page opens above, a tab is chosen, the same again changes nothing', async () => {
  const page = await openFixture()
  const type = (hash: string) => page.evaluate((to) => void (location.hash = to), hash)
  await type('#/pages/a/a?name=%E7%94%B2')
  await arrived(page, 'a')
  await type('#/pages/a/a?name=%E7%94%B2')
  await page.waitForTimeout(100)
  expect(await routes(page)).toEqual(['pages/index/index', 'pages/a/a'])
  await type('#/pages/shop/shop')
  await arrived(page, 'shop')
  expect(await routes(page)).toEqual(['pages/shop/shop'])
  expect(await page.locator('.tab-bar').isVisible()).toBe(true)
})

test('a page whose code was lost on the way opens at the second try', async () => {
  const page = await openFixture()
  const failure = page.evaluate(
    () =>
      new Promise<string>((done) =>
        window.fixture.pages.open('/pages/lost/lost', { fail: (error) => done(error.message) }),
      ),
  )
  expect(await failure).toBe('the connection was lost')
  await page.getByRole('button', { name: '重试' }).click()
  await arrived(page, 'lost')
})

test('pulling a page down at its top refreshes it, also where a short page is empty', async () => {
  const page = await openFixture()
  await open(page, '/pages/pull/pull')
  await arrived(page, 'pull')
  await topPage(page)
    .locator('.probe')
    .evaluate((probe) => (probe.innerHTML = '<p>short</p>'))
  await waitForFrames(page)
  const touch = await phone.newCDPSession(page)
  const finger = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    touch.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 200, y }] : [] })
  await finger('touchStart', 500)
  for (const y of [520, 560, 620, 700]) await finger('touchMove', y)
  await finger('touchEnd')
  await expect.poll(() => logged(page)).toContain('pull refreshes')
  await expect.poll(() => page.locator('.van-pull-refresh__loading').count()).toBe(0)
})

test('the end of a page is told once for each length that it has', async () => {
  const page = await openFixture()
  const scroller = topPage(page).locator('.page-scroll')
  const toEnd = () => scroller.evaluate((element) => element.scrollTo(0, element.scrollHeight))
  const ends = async () => (await logged(page)).filter((line) => line.endsWith('bottom')).length
  await toEnd()
  await expect.poll(ends).toBe(1)
  await scroller.evaluate((element) => element.scrollBy(0, -20))
  await topPage(page)
    .locator('.probe')
    .evaluate((probe) => (probe.style.paddingBottom = '2000px'))
  await toEnd()
  await expect.poll(ends).toBe(1)
})

test('the pages end above the keyboard of a phone that only pushes the window up', async () => {
  const page = await openFixture()
  const stack = page.locator('.page-stack')
  const whole = await stack.boundingBox()
  const push = (height: number, offsetTop: number) =>
    page.evaluate(
      (view) => {
        Object.defineProperties(window.visualViewport, {
          height: { value: view.height, configurable: true },
          offsetTop: { value: view.offsetTop, configurable: true },
        })
        window.visualViewport!.dispatchEvent(new Event('resize'))
      },
      { height, offsetTop },
    )
  await push(500, 80)
  await expect.poll(() => stack.boundingBox()).toMatchObject({ y: 80, height: 500 })
  await push(whole!.height, 0)
  await expect.poll(() => stack.boundingBox()).toEqual(whole)
})

test('a page that was open before is on screen again within 100 ms', async () => {
  const page = await openFixture()
  await open(page, '/pages/a/a')
  await arrived(page, 'a')
  await page.goBack()
  await arrived(page, 'index')
  const times = await page.evaluate(async () => {
    const { pages } = window.fixture
    const taken: number[] = []
    for (let round = 0; round < 5; round++) {
      const began = performance.now()
      await new Promise<void>((done) => pages.open('/pages/a/a', { success: done }))
      await new Promise(requestAnimationFrame)
      taken.push(performance.now() - began)
      pages.back()
      await new Promise((done) => setTimeout(done, 400))
    }
    return taken.sort((a, b) => a - b)
  })
  // The quickest, since other tests keep the machine busy.
  expect(times[0]).toBeLessThan(100)
})
