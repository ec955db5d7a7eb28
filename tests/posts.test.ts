/*
 * Follows posts from the author's form through the review desk to the readers. The author and the
 * guest act in the browser, `approve` decides for the desk, and askAsUser makes or reads posts
 * directly where the screen isn't the point. Titles carry the id of the user who signed in, so
 * that the desk's decision meets the post of this run. A decision changes nothing on a page that
 * is already open, so the tests open or reload one before they look for its effect.
 */
import type { Page, Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp, topPage, waitForNextTap } from './support/phone'
import { approve } from './support/review-desk'
import { askAsUser, signIn } from './support/sign-in'
import { writeStored } from './support/stored-data'

/**
 * One pixel wide, which is the width the guest's picture is checked for.
 */
const picture = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

/**
 * Changes the hash alone, so the app moves to the route without being loaded anew.
 */
const go = (page: Page, route: string) =>
  page.evaluate((route) => {
    location.hash = `#/${route}`
  }, route)

/**
 * The words may stand on the page more than once, and Playwright refuses to wait on a locator with
 * several matches; hence first().
 */
const toast = (page: Page, text: string) => page.getByText(text).first().waitFor()

test('a case becomes a post: its text outlives back key, closed app and lost network, and readers see its pictures', async () => {
  const page = await openApp()
  const { id } = await signIn(page)
  // Stays in place for the whole test and answers each file chooser, as the picture is inserted
  // twice.
  page.on('filechooser', (chooser) =>
    chooser.setFiles({ name: 'a.png', mimeType: 'image/png', buffer: picture }),
  )
  const matter = `问开店 ${id}`
  // Puts a case where the form looks for one, as if it came from a chart. It has to be written
  // before the route is opened.
  await writeStored(page, `account_data_v1:${id}:pendingCaseSave`, {
    tool: 'liuyao',
    typeName: '六爻',
    storageKey: 'liuyaoCaseList',
    savedCaseId: null,
    caseDraft: { matter, judgment: '可成', feedback: '' },
    baseData: { type: 'liuyao_case', dateStr: '2024年3月5日' },
  })
  await go(page, 'pages/case-save/case-save')
  await page.getByRole('button', { name: '案例投稿' }).click()

  const article = page.getByRole('textbox', { name: '内容' })
  await article.click()
  // The editor already holds the text made from the case; the cursor goes to its end so that the
  // typing comes after it.
  await page.keyboard.press('Control+End')
  await page.keyboard.type('\n' + '世应相生，用神得地。'.repeat(16))
  const insertPicture = async () => {
    await page.getByRole('button', { name: '插入图片' }).click()
    await article.locator('img').waitFor()
  }
  await insertPicture()
  await article.locator('img').click()
  await page.getByRole('button', { name: '删除这张图片' }).click()
  await article.locator('img').waitFor({ state: 'detached' })
  await waitForNextTap(page)
  await insertPicture()
  await page.goBack()
  await page.getByRole('button', { name: '继续填写' }).click()
  await page.reload()
  await toast(page, '已恢复上次未提交的内容')
  expect(await article.innerText()).toContain('世应相生')

  await page.getByRole('switch', { name: '付费阅读' }).click()
  await page.getByRole('checkbox').click()
  const send = page.getByRole('button', { name: '立即投稿' })
  // It arrives, but its author doesn't hear of it, and tries again after the phone has closed the app.
  const loseAnswer = async (call: Route) => {
    // Lets the server take the post before the page is told that the call failed.
    await call.fetch()
    await call.abort()
  }
  await page.route('**/api/community/posts', loseAnswer, { times: 1 })
  await send.click()
  await toast(page, '网络请求失败')
  await page.reload()
  await toast(page, '已恢复上次未提交的内容')
  // Ticked again, because the reload brings back the text but not this consent.
  await page.getByRole('checkbox').click()
  await send.click()
  await toast(page, '投稿成功，待审核')
  const { list } = await askAsUser(page, '/community/my/posts')
  // A single entry: the second attempt didn't make a second post out of the one that had already
  // arrived.
  expect(list).toMatchObject([{ title: matter, category: 'liuyao', is_case: true, case_tool: 'liuyao' }])

  await approve('posts', matter)
  await go(page, `pages/post-detail/post-detail?id=${list[0].id}`)
  const comment = page.getByRole('textbox', { name: '评论' })
  await comment.fill('应爻怎么看')
  await page.reload()
  await expect.poll(() => comment.inputValue()).toBe('应爻怎么看')
  // Adds to the field while the comment is on its way. What was sent, 应爻怎么看, has to go from the
  // field and the newer ？世爻 to stay.
  const typeOnThenSend = async (call: Route) => {
    await comment.fill('应爻怎么看？世爻')
    await call.continue()
  }
  await page.route('**/comments', typeOnThenSend, { times: 1 })
  await page.getByRole('button', { name: '发送' }).click()
  await toast(page, '评论成功')
  await expect.poll(() => comment.inputValue()).toBe('？世爻')

  // Opened without a context of the author's, so this reader isn't signed in; that is why the tap
  // on 点赞 ends on the profile page.
  const guest = await openApp(`pages/post-detail/post-detail?id=${list[0].id}`)
  await guest.getByText('断语：可成').waitFor()
  // naturalWidth is 0 until a picture has really loaded, so 1 means that the reader could fetch
  // it.
  await expect
    .poll(() => guest.getByAltText('文中图片').evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBe(1)
  await guest.getByRole('button', { name: '转发' }).click()
  await toast(guest, '链接已复制')
  await guest.getByRole('button', { name: '点赞' }).click()
  await expect.poll(() => topPage(guest).getAttribute('data-route')).toBe('pages/profile/profile')
})

test('a refused post is mended and sent again; a change that is refused leaves readers the version before', async () => {
  const page = await openApp()
  const { id: userId } = await signIn(page)
  const title = `一例官司 ${userId}`
  const content = '日支逢冲而不离，应在子月。'.repeat(20)
  const post = { title, content, htmlContent: '', images: [], category: 'bazi', price: 0.01, isCase: 1 }
  await askAsUser(page, '/community/posts', post)
  // The third argument is the reason for a refusal, and the author reads it in the list; without
  // it the post is accepted.
  await approve('posts', title, '标题太短')

  const send = async () => {
    await page.getByRole('checkbox').click()
    await page.getByRole('button', { name: '保存修改' }).click()
    await toast(page, '保存成功，待审核')
  }
  const list = topPage(page)
  await go(page, 'pages/my-posts/my-posts')
  await list.getByText('驳回原因：标题太短').waitFor()
  await list.getByRole('button', { name: '编辑' }).click()
  await page.getByPlaceholder('请输入标题').fill(`${title}，改判`)
  await send()
  await list.getByText('待审核').waitFor()
  await approve('posts', `${title}，改判`)

  await waitForNextTap(page)
  page.on('filechooser', (chooser) =>
    chooser.setFiles({ name: 'a.png', mimeType: 'image/png', buffer: picture }),
  )
  await list.getByRole('button', { name: '编辑' }).click()
  await page.getByRole('button', { name: '添加图片' }).click()
  await page.getByAltText('图片 1').waitFor()
  // The price field shows one of two hints, and either will do.
  await page.getByPlaceholder('0.00').or(page.getByPlaceholder('建议设置1元')).fill('5')
  await send()
  await list.getByText('修改正在审核，原版仍在展示').waitFor()
  await approve('posts', title, '太贵')
  await page.reload()
  await list.getByText('修改未通过，原版仍在展示（¥0.01）').waitFor()
  const [own] = (await askAsUser(page, '/community/my/posts')).list
  // The refused change keeps its price of 5 for the author to mend, while readers still see the
  // 0.01 that was accepted.
  expect(own).toMatchObject({
    price: 5,
    live_price: 0.01,
    images: [expect.stringContaining('/api/uploads/')],
  })
})
