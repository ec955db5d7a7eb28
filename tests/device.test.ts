import type { BrowserContext, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, onTestFinished, test } from 'vitest'
import type {} from './fixture-app/main'
import { serveFixtureApp } from './support/fixture-app'
import { newPhone } from './support/phone'

let app: Awaited<ReturnType<typeof serveFixtureApp>>
let phone: BrowserContext
beforeAll(async () => {
  app = await serveFixtureApp()
  phone = await newPhone()
})
afterAll(() => app?.close())

async function openFixture(): Promise<Page> {
  const page = await phone.newPage()
  onTestFinished(() => page.close())
  await page.goto(app.url)
  await page.locator('.probe').first().waitFor()
  return page
}

test('toast and loading never end each other', async () => {
  const page = await openFixture()
  await page.evaluate(() => {
    const { feedback } = window.fixture
    feedback.showLoading({ title: '正在排盘', mask: true })
    feedback.toast({ title: '已复制', icon: 'success', durationMs: 400 })
  })
  const [loading, toast] = [page.getByText('正在排盘'), page.getByText('已复制')]
  await toast.waitFor()
  await toast.waitFor({ state: 'detached' })
  expect(await loading.isVisible()).toBe(true)
  await page.evaluate(() => {
    window.fixture.feedback.toast('保存成功')
    window.fixture.feedback.hideLoading()
  })
  await loading.waitFor({ state: 'detached' })
  expect(await page.getByText('保存成功').isVisible()).toBe(true)
})

test('one question at a time: a second waits, also while the user goes to another page', async () => {
  const page = await openFixture()
  const answers = page.evaluate(() => {
    const { feedback } = window.fixture
    return Promise.all([
      feedback.modal({ title: '第一' }),
      feedback.modal({ title: '第二' }),
      feedback.actionSheet({ items: ['微信支付', '支付宝'] }),
      feedback.modal({ title: '第四', editable: true }),
    ])
  })
  // The second of two quick taps must not answer the question that follows.
  await page.getByRole('button', { name: '确定' }).dblclick()
  await page.getByRole('alertdialog', { name: '第二' }).waitFor()
  await page.evaluate(() => window.fixture.pages.open('/pages/a/a'))
  await page.getByRole('button', { name: '支付宝' }).click()
  await page.getByRole('textbox', { name: '第四' }).fill('三画')
  await page.keyboard.press('Enter')
  expect(await answers).toEqual([
    { confirm: true, cancel: false },
    { confirm: false, cancel: false },
    1,
    { confirm: true, cancel: false, content: '三画' },
  ])
})

/** A camera's notes: it was held upright (6), and a place would follow. */
const notes = Buffer.from(
  'ffe1002245786966000049492a00080000000100120103000100000006000000000000000000',
  'hex',
)

test('photos come small, upright and without their place; drawings as they are; a cancel picks none', async () => {
  const page = await openFixture()
  const drawn = (type: string, width: number, height: number) =>
    page
      .evaluate(
        ([type, width, height]) =>
          Object.assign(document.createElement('canvas'), { width, height }).toDataURL(type).split(',')[1]!,
        [type, width, height] as const,
      )
      .then((bytes) => Buffer.from(bytes, 'base64'))
  const photo = await drawn('image/jpeg', 3200, 2400)
  const withNotes = Buffer.concat([photo.subarray(0, 2), notes, photo.subarray(2)])
  const jpeg = (name: string, buffer: Buffer) => ({ name, mimeType: 'image/jpeg', buffer })
  const png = { name: '命盘.png', mimeType: 'image/png', buffer: await drawn('image/png', 2000, 500) }
  const chart = jpeg('长图.jpeg', await drawn('image/jpeg', 780, 8000))

  for (const [given, expected] of [
    [[png], [['命盘.png', 2000, 500, png.buffer.length]]],
    [[png], [['命盘.png', 2000, 500, png.buffer.length]]],
    [
      [jpeg('IMG_1.JPG', withNotes), chart],
      [
        ['IMG_1.jpg', 1200, 1600, expect.any(Number)],
        ['长图.jpeg', 780, 8000, chart.buffer.length],
      ],
    ],
    [[], []],
  ] as const) {
    const chooser = page.waitForEvent('filechooser')
    const picked = page.evaluate(async () => {
      const { files, pictures } = window.fixture
      const found = await pictures.pickImages({ count: 2 })
      return Promise.all(
        found.map(async ({ path, name, size }) => {
          const file = await files.read(path)
          const { width, height } = await createImageBitmap(file)
          return { told: [name, width, height, size], hasNotes: (await file.text()).includes('Exif') }
        }),
      )
    })
    const field = (await chooser).element()
    if (given.length) await (await chooser).setFiles([...given])
    else await field.dispatchEvent('cancel')
    expect(await picked).toEqual(expected.map((told) => ({ told, hasNotes: false })))
  }
})

test('a long page is drawn whole, without the images that forbid it', async () => {
  const page = await openFixture()
  const drawn = await page.evaluate(
    async (foreign) => {
      const { capture } = window.fixture
      const root = document.querySelector<HTMLElement>('.probe')!
      root.innerHTML = `<img src="${foreign}" width="40" height="40"><div style="height:6000px"></div>
      <div style="height:100px;background:rgb(140,99,22)"></div>`
      const canvas = await capture.toCanvas(root, { scale: 1 })
      const { data } = canvas.getContext('2d')!.getImageData(100, canvas.height - 50, 1, 1)
      const visible = await capture.toCanvas(root, { scale: 1, visibleOnly: true })
      return {
        isWhole: canvas.height === root.scrollHeight,
        bottom: [...data.slice(0, 3)],
        type: (await capture.encode(canvas)).type,
        visibleHeight: visible.height,
        screenHeight: root.closest('.page-scroll')!.clientHeight,
      }
    },
    `${inject('appUrl')}/static/images/share-default.png`,
  )
  expect(drawn).toMatchObject({ isWhole: true, bottom: [140, 99, 22], type: 'image/jpeg' })
  expect(drawn.visibleHeight).toBe(drawn.screenHeight)
})

const logins: [name: string, reply: string, outcome: object | string][] = [
  ['allowed', `{ standIn: 'weixin', nonce, code: 'once' }`, { code: 'once' }],
  ['refused', `{ standIn: 'weixin', nonce, code: null }`, 'refused'],
  ['answered by somebody else, then closed', `{ standIn: 'weixin', nonce: 'other', code: 'x' }`, 'cancelled'],
]
for (const [name, reply, outcome] of logins)
  test(`a login with 微信 that is ${name}`, async () => {
    const page = await openFixture()
    const standIns = `http://127.0.0.1:${Number(new URL(app.url).port) + 1}`
    await page.route(`${standIns}/**`, (route) =>
      route.fulfill({
        contentType: 'text/html',
        body: `<script>const query = new URLSearchParams(location.search), nonce = query.get('nonce')
          parent.postMessage(${reply}, query.get('origin'))</script>`,
      }),
    )
    const result = page.evaluate(() =>
      window.fixture.oauth.authorize('weixin').catch((error: Error) => error.message),
    )
    if (outcome === 'cancelled') await page.getByRole('button', { name: '关闭' }).click()
    expect(await result).toEqual(outcome)
    await page.getByRole('dialog').waitFor({ state: 'detached' })
  })
